import { TestBed } from '@angular/core/testing';
import { NavigationDataService } from '@frame/navigation';
import { EffectsModule } from '@ngrx/effects';
import { Store, StoreModule } from '@ngrx/store';
import { coreFeature } from '../state/core.slice';
import { NotificationEffects } from './notification.effects';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

test.each([
  ['pta.timeoff-request-approve', null],
  ['talent.goal', null],
  ['community.broadcast', 'CommunityBroadcastInboxDetailsPage'],
  ['unified.inbox', 'UnifiedInboxDetailsPage'],
  ['constructor', 'InboxDetailsPage'],
  [undefined, 'InboxDetailsPage'],
])('a tapped notification of "%s" opens %s', (source, page) => {
  const navigation = { setRootPage: vi.fn() };
  TestBed.configureTestingModule({
    imports: [StoreModule.forRoot({ core: coreFeature.reducer }), EffectsModule.forRoot([NotificationEffects])],
    providers: [
      { provide: PushNotificationService, useValue: {} },
      { provide: NavigationDataService, useValue: navigation },
    ],
  });
  TestBed.inject(Store).dispatch(Push.PushNotificationNavigateToInboxItemDetail({ source, selfHref: '/items/1?x=2' }));
  if (page) {
    const options = { queryParams: { selfHref: '%2Fitems%2F1%3Fx%3D2' } };
    expect(navigation.setRootPage).toHaveBeenCalledExactlyOnceWith(page, options);
  } else expect(navigation.setRootPage).not.toHaveBeenCalled();
});
