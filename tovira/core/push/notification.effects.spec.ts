import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { AuthDataService } from '@auth-flow/auth/auth-data.service';
import { LoggerService, tenantId$ } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import { Platform } from '@ionic/angular';
import { EffectsModule } from '@ngrx/effects';
import { Store, StoreModule, type Action } from '@ngrx/store';
import { Subject, of, throwError } from 'rxjs';
import { MyselfDataService } from '../people/myself-data.service';
import { coreFeature, getHasPushFailed, getPushChannels, getPushNotificationError } from '../state/core.slice';
import { appFeature } from '../state/app.reducer';
import { NotificationPermissionEnabledPollService } from './notification-permission-enabled-poll.service';
import { NotificationEffects, ROOT_CHANNEL_SYNC_DELAY } from './notification.effects';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';
import { type ChannelConfiguration } from './push-api';

const channel = (code: string, enabled: boolean, ...subChannels: [string, boolean][]): ChannelConfiguration => ({
  code,
  enabled,
  subChannels: subChannels.map(([subCode, isOn]) => ({ code: subCode, enabled: isOn })),
});

const api = {
  init: vi.fn(),
  getRegisteredDevice: vi.fn(),
  registerDevice: vi.fn(),
  updateDeviceRegistrationToken: vi.fn(),
  getSubscribedChannels: vi.fn(),
  subscribeToChannel: vi.fn(),
  unsubscribeFromChannel: vi.fn(),
};
const navigation = { setRootPage: vi.fn() };
const onLogin = new Subject<void>();
let store: Store;

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  api.subscribeToChannel.mockReturnValue(of({}));
  api.unsubscribeFromChannel.mockReturnValue(of({}));
  api.getSubscribedChannels.mockReturnValue(of([channel('inbox.root', true, ['inbox', true])]));
  TestBed.configureTestingModule({
    imports: [
      StoreModule.forRoot({ core: coreFeature.reducer, app: appFeature.reducer }),
      EffectsModule.forRoot([NotificationEffects]),
    ],
    providers: [
      { provide: PushNotificationService, useValue: api },
      { provide: LoggerService, useValue: { info: () => undefined } },
      { provide: NotificationPermissionEnabledPollService, useValue: { check: async () => true } },
      { provide: NavigationDataService, useValue: navigation },
      { provide: ModalController, useValue: {} },
      { provide: Platform, useValue: { is: () => false } },
      { provide: AuthDataService, useValue: { getIsLoggedIn: () => of(true), onLogin: () => onLogin } },
      { provide: DeviceDetailsService, useValue: { deviceDetails: of({ uuid: 'phone-1' }) } },
      { provide: MyselfDataService, useValue: { getMyEeid: () => of('E1') } },
      { provide: TranslationService, useValue: { currentLang$: of('en-US') } },
      { provide: tenantId$, useValue: of('T1') },
    ],
  });
  store = TestBed.inject(Store);
});
afterEach(() => vi.useRealTimers());

const dispatch = (...actions: Action[]) => actions.forEach(action => store.dispatch(action));
const channels = () => store.selectSignal(getPushChannels)();

const permitted = [
  Push.RegistrationTokenReceived({ registrationToken: 'new' }),
  Push.NotificationPermissionChecked({ isEnabled: true }),
];

const registered = (registrationToken: string, eeid = 'E1') => ({ registrationToken, eeid, tenantId: 'T1' });

test.each([
  ['that the gateway does not know', () => throwError(() => new HttpErrorResponse({ status: 404 }))],
  ['of the phone’s last user', () => of(registered('new', 'E2'))],
])('a device %s is registered, and its channels are loaded', (_name, answer) => {
  api.getRegisteredDevice.mockImplementation(answer);
  api.registerDevice.mockReturnValue(of({}));
  onLogin.next();
  dispatch(...permitted);
  expect(api.registerDevice).toHaveBeenCalledExactlyOnceWith('T1', 'E1', 'new', 'phone-1', 'en-US');
  expect(channels()).toHaveLength(1);
});

test.each(['getRegisteredDevice', 'getSubscribedChannels'] as const)('a failure of %s ends the wait', request => {
  api.getRegisteredDevice.mockReturnValue(of(registered('new')));
  api[request].mockReturnValueOnce(throwError(() => new HttpErrorResponse({ status: 500 })));
  const hasFailed = store.selectSignal(getHasPushFailed);
  onLogin.next();
  dispatch(...permitted);
  expect(hasFailed()).toBe(true);

  dispatch(Push.GetRegisteredDevice());
  expect(hasFailed()).toBe(false);
  expect(channels()).toHaveLength(1);
});

test('after the phone has failed to register the app, another attempt asks it again', () => {
  api.getRegisteredDevice.mockReturnValue(of(registered('new')));
  onLogin.next();
  dispatch(Push.NotificationPermissionChecked({ isEnabled: true }), Push.PhoneRegistrationFail('no network'));
  api.init.mockReset();

  dispatch(Push.GetRegisteredDevice());
  expect(api.init).toHaveBeenCalledOnce();
  expect(api.getRegisteredDevice).not.toHaveBeenCalled();
  dispatch(Push.RegistrationTokenReceived({ registrationToken: 'new' }));
  expect(channels()).toHaveLength(1);
});

test('a new token replaces the old one at the gateway, and a failed update is sent again', () => {
  api.getRegisteredDevice.mockReturnValue(of(registered('old')));
  api.updateDeviceRegistrationToken.mockReturnValueOnce(throwError(() => new Error('down'))).mockReturnValue(of({}));
  onLogin.next();
  dispatch(...permitted);
  expect(store.selectSignal(getPushNotificationError)()).toBeTruthy();
  dispatch(Push.SubscribeToChannel({ channelCode: 'inbox' }));
  expect(api.subscribeToChannel).not.toHaveBeenCalled();

  dispatch(Push.GetRegisteredDevice());
  expect(api.updateDeviceRegistrationToken).toHaveBeenLastCalledWith('T1', 'E1', 'old', 'new', 'phone-1', 'en-US');
  expect(store.selectSignal(getPushNotificationError)()).toBeNull();
});

test.each([
  { name: 'on with its first sub-channel', root: channel('r', false, ['a', false]), on: true, follows: true },
  {
    name: 'off with its last sub-channel',
    root: channel('r', true, ['a', true], ['b', false]),
    on: false,
    follows: true,
  },
  {
    name: 'not off while another is on',
    root: channel('r', true, ['a', true], ['b', true]),
    on: false,
    follows: false,
  },
])('a root channel goes $name', ({ root, on, follows }) => {
  dispatch(Push.GetSubscribedChannelsSuccess({ pushChannelConfigurations: [root] }));
  dispatch((on ? Push.SubscribeToChannel : Push.UnsubscribeFromChannel)({ channelCode: 'a' }));
  vi.advanceTimersByTime(ROOT_CHANNEL_SYNC_DELAY);
  expect(channels()[0]!.enabled).toBe(follows ? on : root.enabled);
  const calls = (on ? api.subscribeToChannel : api.unsubscribeFromChannel).mock.calls.map(([, , code]) => code);
  expect(calls).toEqual(follows ? ['a', 'r'] : ['a']);
});

test.each([
  ['pta.timeoff-request-approve', null],
  ['talent.goal', null],
  ['community.broadcast', 'CommunityBroadcastInboxDetailsPage'],
  ['unified.inbox', 'UnifiedInboxDetailsPage'],
  ['constructor', 'InboxDetailsPage'],
  [undefined, 'InboxDetailsPage'],
])('a tapped notification of "%s" opens %s', (source, page) => {
  dispatch(Push.PushNotificationNavigateToInboxItemDetail({ source, selfHref: '/items/1?x=2' }));
  if (page) {
    const options = { queryParams: { selfHref: '%2Fitems%2F1%3Fx%3D2' } };
    expect(navigation.setRootPage).toHaveBeenCalledExactlyOnceWith(page, options);
  } else expect(navigation.setRootPage).not.toHaveBeenCalled();
});
