/*
 * Runs the real reducers, the device effects and the channel effects against a mocked gateway
 * service. A test first sets the mocked answers, then emits a login and dispatches what the phone
 * would report, and finally checks the gateway calls and the store. Most answers come
 * synchronously, so the checks can follow a dispatch directly. Only the test of the language needs
 * to wait.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { AuthDataService } from '@session/auth/auth-data.service';
import { LoggerService, tenantId$ } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { TranslationService } from '@frame/language';
import { EffectsModule } from '@ngrx/effects';
import { Store, StoreModule, type Action } from '@ngrx/store';
import { BehaviorSubject, Subject, from, of, throwError } from 'rxjs';
import { MyselfDataService } from '../people/myself-data.service';
import { coreFeature, getHasPushFailed, getPushChannels, getPushNotificationError } from '../state/core.slice';
import { appFeature } from '../state/app.reducer';
import { ChannelEffects } from './channel.effects';
import { DeviceRegistrationEffects } from './device-registration.effects';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

const api = {
  init: vi.fn(),
  getRegisteredDevice: vi.fn(),
  registerDevice: vi.fn(),
  updateDeviceRegistrationToken: vi.fn(),
  getSubscribedChannels: vi.fn(),
  subscribeToChannel: vi.fn(),
};
/**
 * Keeps no past login, so the effects must have subscribed before a test calls `next()`.
 */
const onLogin = new Subject<void>();
let store: Store;
let language: BehaviorSubject<string>;

beforeEach(() => {
  language = new BehaviorSubject('en-US');
  // Also drops implementations and unused one-time answers from the previous test, so the default
  // answer for the channels has to be set after it.
  vi.resetAllMocks();
  api.getSubscribedChannels.mockReturnValue(of([{ code: 'inbox.root', enabled: true, subChannels: [] }]));
  TestBed.configureTestingModule({
    imports: [
      StoreModule.forRoot({ core: coreFeature.reducer, app: appFeature.reducer }),
      EffectsModule.forRoot([DeviceRegistrationEffects, ChannelEffects]),
    ],
    providers: [
      { provide: PushNotificationService, useValue: api },
      { provide: LoggerService, useValue: { info: () => undefined } },
      { provide: AuthDataService, useValue: { getIsLoggedIn: () => of(true), onLogin: () => onLogin } },
      { provide: DeviceDetailsService, useValue: { deviceDetails: of({ uuid: 'phone-1' }) } },
      { provide: MyselfDataService, useValue: { getMyEeid: () => of('E1') } },
      { provide: TranslationService, useValue: { currentLang$: language } },
      { provide: tenantId$, useValue: of('T1') },
    ],
  });
  // Creates the test module too, which starts the effects. They therefore listen before the test
  // emits a login.
  store = TestBed.inject(Store);
});

const dispatch = (...actions: Action[]) => actions.forEach(action => store.dispatch(action));
const channels = () => store.selectSignal(getPushChannels)();

/**
 * The first lookup of the device waits until both the token and the permission are there, so it
 * starts with the second action.
 */
const permitted = [
  Push.RegistrationTokenReceived({ registrationToken: 'new' }),
  Push.NotificationPermissionChecked({ isEnabled: true }),
];

/**
 * The defaults match the mocked session: user E1, tenant T1, language en-US. With the token 'new',
 * the record is up to date, and each test changes just the part it is about.
 */
const registered = (registrationToken: string, eeid = 'E1') => ({
  registrationToken,
  eeid,
  tenantId: 'T1',
  languageTag: 'en-US',
});

test.each([
  ['that the gateway does not know', () => throwError(() => new HttpErrorResponse({ status: 404 }))],
  ['of the phone’s last user', () => of(registered('new', 'E2'))],
])('a device %s is registered, and its channels are loaded', (_name, answer) => {
  // Both answers lead to a registration by different ways: the 404 through the failed lookup, the
  // other record because E2 isn't E1. That record has the current token, so only its owner can be
  // the reason.
  api.getRegisteredDevice.mockImplementation(answer);
  api.registerDevice.mockReturnValue(of({}));
  onLogin.next();
  dispatch(...permitted);
  expect(api.registerDevice).toHaveBeenCalledExactlyOnceWith('T1', 'E1', 'new', 'phone-1', 'en-US');
  expect(channels()).toHaveLength(1);
});

test.each(['getRegisteredDevice', 'getSubscribedChannels'] as const)('a failure of %s ends the wait', request => {
  api.getRegisteredDevice.mockReturnValue(of(registered('new')));
  // The one-time answer goes before the lasting one, so the first request fails and the next one
  // succeeds without more setup.
  api[request].mockReturnValueOnce(throwError(() => new HttpErrorResponse({ status: 500 })));
  const hasFailed = store.selectSignal(getHasPushFailed);
  onLogin.next();
  dispatch(...permitted);
  expect(hasFailed()).toBe(true);

  // The settings list dispatches the same action when the user tries again.
  dispatch(Push.GetRegisteredDevice());
  expect(hasFailed()).toBe(false);
  expect(channels()).toHaveLength(1);
});

test('after the phone has failed to register the app, another attempt asks it again', () => {
  api.getRegisteredDevice.mockReturnValue(of(registered('new')));
  onLogin.next();
  dispatch(Push.NotificationPermissionChecked({ isEnabled: true }), Push.PhoneRegistrationFail('no network'));
  // Forgets the call that the granted permission has caused. The count below then covers just the
  // new attempt.
  api.init.mockReset();

  dispatch(Push.GetRegisteredDevice());
  expect(api.init).toHaveBeenCalledOnce();
  expect(api.getRegisteredDevice).not.toHaveBeenCalled();
  // The effect that has waited since the login for a token now looks up the device by itself,
  // without another attempt.
  dispatch(Push.RegistrationTokenReceived({ registrationToken: 'new' }));
  expect(channels()).toHaveLength(1);
});

test('a new token replaces the old one at the gateway, and a failed update is sent again', () => {
  api.getRegisteredDevice.mockReturnValue(of(registered('old')));
  api.updateDeviceRegistrationToken.mockReturnValueOnce(throwError(() => new Error('down'))).mockReturnValue(of({}));
  onLogin.next();
  dispatch(...permitted);
  expect(store.selectSignal(getPushNotificationError)()).toBeTruthy();
  // While the gateway has a failed update, a change of a channel must not be sent.
  dispatch(Push.SubscribeToChannel({ channelCode: 'inbox' }));
  expect(api.subscribeToChannel).not.toHaveBeenCalled();

  // The mocked record still has the token 'old', so the comparison finds the same difference and
  // sends the update again.
  dispatch(Push.GetRegisteredDevice());
  expect(api.updateDeviceRegistrationToken).toHaveBeenLastCalledWith('T1', 'E1', 'old', 'new', 'phone-1', 'en-US');
  expect(store.selectSignal(getPushNotificationError)()).toBeNull();
});

test('after a change of the language, notifications come in the new one', async () => {
  // Answers through a promise, as a real request would come back later. `followLanguage$`
  // subscribes to the language before the effect that compares the records does, so after a
  // synchronous answer that effect would still compare with en-US and send no update.
  api.getRegisteredDevice.mockImplementation(() => from(Promise.resolve(registered('new'))));
  api.updateDeviceRegistrationToken.mockReturnValue(of({}));
  onLogin.next();
  dispatch(...permitted);
  await vi.waitFor(() => expect(channels()).toHaveLength(1));
  // Shows that the record was up to date before, so the update below can come only from the change
  // of the language.
  expect(api.updateDeviceRegistrationToken).not.toHaveBeenCalled();
  language.next('fr-CA');
  await vi.waitFor(() => expect(api.updateDeviceRegistrationToken).toHaveBeenCalledOnce());
  // The old and the new token are the same here, because only the language differs.
  expect(api.updateDeviceRegistrationToken).toHaveBeenCalledWith('T1', 'E1', 'new', 'new', 'phone-1', 'fr-CA');
});
