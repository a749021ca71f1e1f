/*
 * Runs the real reducer and effects in a store whose surrounding services are stubs. `setup` wires
 * them, and its arguments decide what can happen: a plug-in with `uploadOfflinePunches` makes the
 * app online, and a `refresh` function lets the connection succeed. The tests drive the effects
 * with actions, forms and a document event, and read the results from the action stream, the
 * selectors and the calls of the stubs.
 */
import { TestBed } from '@angular/core/testing';
import type { FormGroup } from '@angular/forms';
import { LoggerService, ShowToastLocalized } from '@frame/contracts';
import { Writes } from '@frame/http/writes';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { ModalController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Actions, EffectsModule, ofType } from '@ngrx/effects';
import { Store, StoreModule } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { NEVER, firstValueFrom, of } from 'rxjs';
import { GeolocationService } from '../../geolocation/geolocation.service';
import { PzrConnectionService } from '../frame/pzr-connection.service';
import type { PzrOfflinePerson } from '../library/records';
import { PzrPluginService } from '../pzr-plugin.service';
import { OfflinePersonService } from './offline-person.service';
import { isAppOffline$ } from './offline-punch.service';
import {
  CreateOfflinePunchSuccess,
  OfflinePersonLoaded,
  PresentOfflinePunchModal,
  UnsyncedPunchesLoaded,
  offlinePunchFeature,
  selectIsOfflinePunchModalOpen,
  selectLastUserPunch,
} from './offline-punch.slice';
import { PzrOfflinePunchEffects } from './pzr-offline-punch.effects';
import { PzrOfflinePunchModal } from './pzr-offline-punch.modal';

function setup(
  plugin: Partial<PzrPluginService> = {},
  modals: Partial<ModalController> = {},
  refresh?: () => Promise<PzrOfflinePerson>,
) {
  // Without `refresh`, connecting never settles, so no refreshed person gets in the way of what a
  // test puts into the store itself.
  const connect = () => (refresh ? Promise.resolve() : new Promise(() => undefined));
  // These only have to be injectable. The tests take no path that calls a method of theirs.
  const unused = [DialogService, GeolocationService, ShellDialogService];
  TestBed.configureTestingModule({
    imports: [
      StoreModule.forRoot({ [offlinePunchFeature.name]: offlinePunchFeature.reducer }),
      EffectsModule.forRoot([PzrOfflinePunchEffects]),
    ],
    providers: [
      ...unused.map(provide => ({ provide, useValue: {} })),
      { provide: OfflinePersonService, useValue: { restore: () => Promise.resolve(null), refresh } },
      { provide: TranslationService, useValue: { instant: (key: string) => key } },
      { provide: isAppOffline$, useValue: of(!plugin.uploadOfflinePunches) },
      { provide: AuthDataService, useValue: { getIsLoggedIn: () => NEVER, onLogoutOrTenantCleared: () => NEVER } },
      { provide: PzrConnectionService, useValue: { connected$: NEVER, connect } },
      { provide: PzrPluginService, useValue: { getOfflinePunches: () => Promise.resolve([]), ...plugin } },
      { provide: ModalController, useValue: modals },
      { provide: LoggerService, useValue: { error: vi.fn(), debug: vi.fn() } },
    ],
  });
  return { store: TestBed.inject(Store), actions: TestBed.inject(Actions) };
}

test('the user is told when the form for an offline punch does not open', async () => {
  const { store, actions } = setup({}, { create: () => Promise.reject(new Error('no files')) });
  // Subscribed before the dispatch, because the action stream doesn't replay a toast that has
  // already gone by.
  const told = firstValueFrom(actions.pipe(ofType(ShowToastLocalized)));
  store.dispatch(PresentOfflinePunchModal());
  expect((await told).payload.translationKey).toBe('mobile.core.error');
});

test('a form that is opened while the punch before it is being saved stays open, and its own punch is saved', async () => {
  // Keeps the resolver of each save, so that the test decides when the plug-in answers. Taking
  // them from the front answers the oldest punch first.
  const saved: (() => void)[] = [];
  const createOfflinePunch = vi.fn(() => new Promise<void>(resolve => saved.push(resolve)));
  // With an empty template, the form's elements and their imports aren't needed; the test is about
  // the class.
  TestBed.overrideComponent(PzrOfflinePunchModal, { set: { imports: [], template: '' } });
  const { store, actions } = setup({ createOfflinePunch });
  // Creating a punch needs a person in the store. As the location isn't required, the check
  // returns at once and doesn't touch the empty geolocation stub.
  store.dispatch(OfflinePersonLoaded({ person: { offlineData: { mustShareLocation: false } } as PzrOfflinePerson }));
  const open = () => TestBed.createComponent(PzrOfflinePunchModal);
  const isOpen = store.selectSignal(selectIsOfflinePunchModalOpen);
  const success = () => firstValueFrom(actions.pipe(ofType(CreateOfflinePunchSuccess)));

  const first = open();
  first.componentInstance.doOfflinePunch();
  first.componentInstance.dismissModal();
  first.destroy();
  // Sets the modal's flag to true again while the first punch is still unanswered.
  const second = open().componentInstance;
  (second as unknown as { form: FormGroup }).form.patchValue({ transfer: 'NORTH' });
  second.doOfflinePunch();
  // The first round answers the punch of the closed form, which must leave the second form open.
  // The second round answers that form's own punch, which closes it.
  for (const stillOpen of [true, false]) {
    const answered = success();
    saved.shift()!();
    await answered;
    expect(isOpen()).toBe(stillOpen);
  }
  // Index 1 is the transfer. The first form was left at its default, which is sent as null, and
  // the second one sent 'NORTH'.
  expect(createOfflinePunch.mock.calls.map((call: unknown[]) => call[1])).toEqual([null, 'NORTH']);
});

test('if the user punches on the product’s own pages and leaves the app, the form knows that punch', async () => {
  let localTimeFormatted = 'Yesterday 5:00 PM';
  const person = () => ({ offlineData: { lastUserPunch: { localTimeFormatted } } }) as PzrOfflinePerson;
  // Each refresh builds a new person from the variable's current value, so changing it acts like a
  // punch made elsewhere.
  const { store } = setup({}, {}, async () => person());
  const lastPunch = store.selectSignal(selectLastUserPunch);
  await expect.poll(lastPunch).toBe('Yesterday 5:00 PM');
  localTimeFormatted = 'Today 8:00 AM';
  // Stands for leaving the app, one of the triggers of `refreshPerson$`.
  document.dispatchEvent(new Event('pause'));
  await expect.poll(lastPunch).toBe('Today 8:00 AM');
});

test('after an upload, open pages load again: a clock or timesheet doesn’t show these punches yet', async () => {
  const uploadOfflinePunches = vi.fn(() => of({ partialResult: false, count: 1 }));
  // Passing a `refresh` lets the connection succeed, which the upload needs. As it never settles,
  // no person is loaded.
  const { store } = setup({ uploadOfflinePunches }, {}, () => new Promise(() => undefined));
  const { reloads } = TestBed.inject(Writes);
  expect(reloads()).toBe(0);
  // Moves the last punch time from 0 to 1, which starts the upload.
  store.dispatch(UnsyncedPunchesLoaded({ punches: [{ punchTime: 1 }] }));
  await expect.poll(reloads).toBe(1);
  // After the success, the list is read again and the stub returns no punches, so no second upload
  // may follow.
  expect(uploadOfflinePunches).toHaveBeenCalledOnce();
});
