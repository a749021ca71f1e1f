import type { PhoneWindow } from './phone-plugins';
import { installProductPlugins } from './install';
import { morlekWifiLocation } from './velquist/faces';
import { TrustedGeolocation } from './velquist/geolocation';
import { VXHelper } from './vocora/vx-helper';

type Answer = (service: string, action: string) => { succeed?: unknown; fail?: unknown };

/** Replaces the platform's plug-in call. Without an answer the call stays open. */
function playPlugins(answer: Answer = () => ({})) {
  const calls: unknown[][] = [];
  const exec = (succeed: unknown, fail: unknown, service: string, action: string, args: unknown[]) => {
    calls.push([service, action, args]);
    const result = answer(service, action);
    // Tests for the key, not the value, so that `{ succeed: false }` still counts as an answer.
    // The callback itself may be missing, as in the calls of the first test.
    if ('succeed' in result) (succeed as (value: unknown) => void)?.(result.succeed);
    if ('fail' in result) (fail as (value: unknown) => void)?.(result.fail);
  };
  (window as PhoneWindow).cordova = { platformId: 'ios', exec } as unknown as PhoneWindow['cordova'];
  return calls;
}

// The fake lives on the shared window, so it would otherwise stay there for the next test.
afterEach(() => Reflect.deleteProperty(window, 'cordova'));

test('VXHelper calls the native actions by their names, with their arguments', () => {
  const calls = playPlugins();
  VXHelper.postSponsoredCue({ id: 1 });
  VXHelper.getUserInfo(['u1', 'u2']);
  VXHelper.setCache('key', 'data');
  VXHelper.sendMessageToApp({ type: 'open', data: 1, successCallback: () => undefined });
  VXHelper.sendMessageToApp();
  VXHelper.getTheme();
  // `toEqual` ignores properties that are undefined. That is why `[{}]` matches the last message,
  // which is really sent with an undefined `type` and `data`.
  expect(calls).toEqual([
    ['VXHelper', 'postSponsorFeed', [{ id: 1 }]],
    ['VXHelper', 'getUserInfo', ['u1', 'u2']],
    ['VXHelper', 'setCache', ['key', 'data']],
    ['VXHelper', 'receiveMessageFromWebView', [{ type: 'open', data: 1 }]],
    ['VXHelper', 'receiveMessageFromWebView', [{}]],
    ['VXHelper', 'getTheme', []],
  ]);
});

test('the workforce plug-ins are on the page’s window, and each calls its native service', async () => {
  // Only `launchMap` fails, so one run covers both the resolved and the rejected promise of the
  // map.
  const calls = playPlugins((_, action) => (action === 'launchMap' ? { fail: 'no map' } : { succeed: 'saved' }));
  installProductPlugins(window);
  const done = vi.fn();
  window.morlekDatabase?.setStringPropertyValue('GLOBAL_PROPERTY', 'GLOBAL_EA_STATUS', 'EA_SUCCESS', done);
  window.morlekLocalAuth?.bioAuth('Who is it?', done);
  morlekWifiLocation.setAddresFormatColon(done);
  expect(await window.pzrPunchMap?.saveDataChunk('1', '0', 'users', '{}')).toBe('saved');
  await expect(window.pzrPunchMap?.launchMap('1', true)).rejects.toBe('no map');
  // One entry for each of the three callback-style calls above. The two map calls return promises
  // and never get `done`.
  expect(done.mock.calls).toEqual([['saved'], ['saved'], ['saved']]);
  expect(calls).toEqual([
    ['DatabaseAccess', 'setStringPropertyValue', ['GLOBAL_PROPERTY', 'GLOBAL_EA_STATUS', 'EA_SUCCESS']],
    ['LocalAuth', 'bioAuth', ['Who is it?']],
    ['WifiLocation', 'performCommand', ['{"type":"WRITE","action":"ADDR_FORMAT","value":"AF_COLON"}']],
    ['PZRPunchMap', 'saveDataChunk', ['1', '0', 'users', '{}']],
    ['PZRPunchMap', 'launchMap', ['1', true]],
  ]);
});

describe('the position on Android', () => {
  const position = { coords: { latitude: 1, longitude: 2 } } as GeolocationPosition;
  // `getCurrentPosition` reports at once, while `watchPosition` only returns the id 7. The watch
  // test therefore fetches the callback and reports by hand.
  const native = {
    getCurrentPosition: vi.fn((success: PositionCallback) => success(position)),
    watchPosition: vi.fn<Geolocation['watchPosition']>(() => 7),
    clearWatch: vi.fn(),
  };
  const success = vi.fn();
  const failure = vi.fn();
  // A timer runs after the promise callbacks that are already queued, so the chain of permission
  // and mock check has finished by then.
  const settled = () => new Promise(resolve => setTimeout(resolve));
  // Clears the recorded calls but keeps the implementations given to `vi.fn`, which the following
  // tests still need.
  beforeEach(() => vi.clearAllMocks());

  test.each<[string, Answer, unknown]>([
    ['is given while nothing is mocked', () => ({ succeed: false }), undefined],
    ['is refused while a provider is mocked', () => ({ succeed: true }), { code: 2, message: '' }],
    ['is refused without permission', () => ({ fail: 'denied' }), { code: 1, message: 'Illegal Access' }],
  ])('%s', async (_, answer, refusal) => {
    // The same answer serves `getPermission` and `isAnyLocationProviderMocked`. With `succeed:
    // false` permission is still granted, because only a failure of that call counts as a refusal.
    playPlugins(answer);
    new TrustedGeolocation(native).getCurrentPosition(success, failure);
    await settled();
    expect(success.mock.calls).toEqual(refusal ? [] : [[position]]);
    expect(failure.mock.calls).toMatchObject(refusal ? [[refusal]] : []);
  });

  test('stops being watched once a provider is mocked', async () => {
    let mocked = false;
    playPlugins(() => ({ succeed: mocked }));
    const geolocation = new TrustedGeolocation(native);
    const id = geolocation.watchPosition(success, failure);
    await settled();
    // This is the checking callback that `TrustedGeolocation` handed to the web view, not
    // `success` itself.
    const report = native.watchPosition.mock.calls[0]![0];
    report(position);
    await settled();
    mocked = true;
    report(position);
    await settled();
    // The second report has ended the watch and cleared the native id 7. This third report and the
    // `clearWatch` after it must change nothing, so one success, one refusal and one native clear
    // are expected.
    report(position);
    geolocation.clearWatch(id);
    await settled();
    expect(success).toHaveBeenCalledTimes(1);
    expect(failure.mock.calls).toMatchObject([[{ code: 2 }]]);
    expect(native.clearWatch.mock.calls).toEqual([[7]]);
  });

  test('isn’t watched if the page clears the watch before the user has answered', async () => {
    playPlugins(() => ({ succeed: false }));
    const geolocation = new TrustedGeolocation(native);
    // The fake answers at once, but the promise callbacks run later. `clearWatch` has thus marked
    // the watch as ended before the permission callback looks at it.
    geolocation.clearWatch(geolocation.watchPosition(success, failure));
    await settled();
    expect(native.watchPosition).not.toHaveBeenCalled();
  });
});
