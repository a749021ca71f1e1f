/*
 * Checks the order of requests without a server or a rendered template. No effects are registered,
 * so the test dispatches the outcomes itself and decides when each request ends. The spy lets
 * actions through to the real reducer, which keeps the component's channels up to date.
 */
import { TestBed } from '@angular/core/testing';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { EffectsModule } from '@ngrx/effects';
import { Store, StoreModule } from '@ngrx/store';
import { EMPTY, of } from 'rxjs';
import { coreFeature, getPushChannels } from '../state/core.feature';
import * as Push from './push.actions';
import { ToggleNotificationSettingsComponent } from './toggle-notification-settings.component';

test('a switch goes where the user has left it, also when he changes his mind before the answer', () => {
  TestBed.configureTestingModule({
    imports: [StoreModule.forRoot({ core: coreFeature.reducer }), EffectsModule.forRoot([])],
    providers: [
      { provide: FeatureFlagsService, useValue: { getEnabledFlags: () => of([]) } },
      { provide: TranslationService, useValue: { currentLang$: EMPTY } },
    ],
  });
  const store = TestBed.inject(Store);
  const sent = vi.spyOn(store, 'dispatch');
  const subChannel = { code: 'a', enabled: true };
  const pushChannelConfigurations = [{ code: 'r', enabled: true, subChannels: [subChannel] }];
  store.dispatch(Push.GetSubscribedChannelsSuccess({ pushChannelConfigurations }));

  const screen = TestBed.createComponent(ToggleNotificationSettingsComponent);
  screen.componentRef.setInput('channelCode', 'r');
  // One object stands for the switch throughout, so that the value the component writes back after
  // a failure can be read from it.
  const toggle = { checked: true };
  const leaveAt = (checked: boolean) =>
    screen.componentInstance.notificationToggled(subChannel, { target: Object.assign(toggle, { checked }) } as never);
  const change = { channelCode: 'a' };

  leaveAt(false);
  leaveAt(true);
  // The last action is still the first request: the second change has been noted but not sent.
  expect(sent).toHaveBeenLastCalledWith(Push.UnsubscribeFromChannel(change));
  store.dispatch(Push.UnsubscribeFromChannelSuccess(change));
  expect(sent).toHaveBeenLastCalledWith(Push.SubscribeToChannel(change));
  store.dispatch(Push.SubscribeToChannelSuccess(change));
  // The two successes set the stored value to false and then to true, which is where it started.
  expect(store.selectSignal(getPushChannels)()[0]!.subChannels).toEqual([subChannel]);

  // The failure leaves the store at true, so the switch must return from false to true.
  leaveAt(false);
  store.dispatch(Push.UnsubscribeFromChannelFail({ ...change, error: 'down' }));
  expect(toggle.checked).toBe(true);
});
