import { TestBed } from '@angular/core/testing';
import { LostChange } from '@frame/http/explained-error';
import { LoggerService } from '@frame/contracts';
import { EffectsModule } from '@ngrx/effects';
import { Store, StoreModule } from '@ngrx/store';
import { of, throwError } from 'rxjs';
import { MyselfDataService } from '../people/myself-data.service';
import { coreFeature, getPushChannels } from '../state/core.slice';
import { ChannelEffects, ROOT_CHANNEL_SYNC_DELAY } from './channel.effects';
import { type ChannelConfiguration } from './push-api';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

const send = (_token: string, _eeid: string, _channelCode: string) => of({});
const api = {
  subscribeToChannel: vi.fn(send),
  unsubscribeFromChannel: vi.fn(send),
  getSubscribedChannels: vi.fn(() => of<ChannelConfiguration[]>([])),
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    imports: [StoreModule.forRoot({ core: coreFeature.reducer }), EffectsModule.forRoot([ChannelEffects])],
    providers: [
      { provide: PushNotificationService, useValue: api },
      { provide: LoggerService, useValue: { info: () => undefined } },
      { provide: MyselfDataService, useValue: { getMyEeid: () => of('E1') } },
    ],
  });
});
afterEach(() => vi.useRealTimers());

const channel = (code: string, enabled: boolean, ...subChannels: [string, boolean][]): ChannelConfiguration => ({
  code,
  enabled,
  subChannels: subChannels.map(([subCode, isOn]) => ({ code: subCode, enabled: isOn })),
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
  const store = TestBed.inject(Store);
  store.dispatch(Push.GetSubscribedChannelsSuccess({ pushChannelConfigurations: [root] }));
  store.dispatch((on ? Push.SubscribeToChannel : Push.UnsubscribeFromChannel)({ channelCode: 'a' }));
  vi.advanceTimersByTime(ROOT_CHANNEL_SYNC_DELAY);
  expect(store.selectSignal(getPushChannels)()[0]!.enabled).toBe(follows ? on : root.enabled);
  const calls = (on ? api.subscribeToChannel : api.unsubscribeFromChannel).mock.calls.map(([, , code]) => code);
  expect(calls).toEqual(follows ? ['a', 'r'] : ['a']);
});

test('a root channel follows a sub-channel whose response was lost, once the channels have loaded again', () => {
  const store = TestBed.inject(Store);
  store.dispatch(Push.GetSubscribedChannelsSuccess({ pushChannelConfigurations: [channel('r', false, ['a', false])] }));
  api.subscribeToChannel.mockReturnValueOnce(throwError(() => new LostChange()));
  api.getSubscribedChannels.mockReturnValueOnce(of([channel('r', false, ['a', true])]));
  store.dispatch(Push.SubscribeToChannel({ channelCode: 'a' }));
  vi.advanceTimersByTime(ROOT_CHANNEL_SYNC_DELAY);
  expect(api.subscribeToChannel.mock.calls.map(([, , code]) => code)).toEqual(['a', 'r']);
  expect(store.selectSignal(getPushChannels)()).toEqual([channel('r', true, ['a', true])]);
});
