/*
 * Checks the conversion of punch times, permissions, links and the upload of stored punches. The
 * upload tests run the real relay code against a fake database and a fake frame, both of which
 * answer synchronously. The fake frame records what it was sent and dispatches its replies as
 * window events, so they pass through the same origin check and request ids as real ones.
 */
import type { OfflinePunch } from '@plugins/velquist/commands';
import { setRelayOrigin } from './api-calls';
import { buildPunchSummary, formatUtcDateAndTime, isAllowed } from './records';
import { applyPunchTimeOffset, saveOfflinePunches } from './save-punches';
import { librarySettings } from './session';
import { launchVocoraLink } from './vocora-links';

const ORIGIN = 'https://acme.velquist.example';

// The link test leaves an entry in the session storage and the upload tests a global database, and
// neither may reach the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  sessionStorage.clear();
});

// The three offsets differ, so the result shows which one was used: 02:30 UTC less 5 hours is
// 21:30 on the day before, less 6 hours 20:30, and less 4 hours 22:30.
test.each([
  ['2023-03-11T01:00:00', '2023-03-11T02:00:00', '2023-03-11t21:30:00.000'],
  ['2023-03-12T03:00:00', '2023-03-12T04:00:00', '2023-03-11t20:30:00.000'],
  ['2023-03-12T02:00:00', '2023-03-12T03:00:00', '2023-03-11t22:30:00.000'],
])('with a transition from %s to %s a punch at 02:30 UTC is at %s', (dateTimeBefore, dateTimeAfter, local) => {
  const offsets = { offsetBefore: { totalSeconds: -21_600 }, offsetAfter: { totalSeconds: -14_400 } };
  const seconds = Date.parse('2023-03-12T02:30:00Z') / 1000;
  expect(applyPunchTimeOffset([{ dateTimeBefore, dateTimeAfter, ...offsets }], -18_000, seconds)).toBe(local);
});

// A time without an offset counts as UTC, and a date alone as midnight UTC. With an offset of
// -05:00, 08:00 is 13:00 UTC.
test.each([
  ['2023-05-01T08:00:00', '2023-05-01T08:00:00Z'],
  ['2023-05-01T08:00:00-05:00', '2023-05-01T13:00:00Z'],
  ['2023-05-01', '2023-05-01T00:00:00Z'],
])('the punch time %s is the instant %s', (punchDtm, instant) => {
  expect(buildPunchSummary({ punchDtm }).dateMilliseconds).toBe(Date.parse(instant));
});

test('a local time is shown unchanged, and so is a text that is not a date', () => {
  // The text has no offset, so 23:05 must stay 23:05 in whatever time zone the test runs.
  expect(formatUtcDateAndTime('2023-05-01T23:05:00', ['de'])).toEqual({ date: '1.5.2023', time: '23:05' });
  expect(formatUtcDateAndTime('soon')).toEqual({ date: 'soon', time: '' });
});

test('the last entry for a permission counts', () => {
  const entries = [['ALLOWED'], []].map(actions => ({ name: 'P', actions }));
  // The first call sees the empty entry last. The reversal works in place and is evaluated after
  // it, so the second call sees "ALLOWED" last.
  expect([isAllowed(entries, 'P'), isAllowed(entries.reverse(), 'P')]).toEqual([false, true]);
});

test('a link of the partner edition has its own path, and may contain any character', () => {
  const open = vi.fn();
  librarySettings.openPage = open;
  sessionStorage.setItem('mobileAppFlavor', 'hxn');
  launchVocoraLink('/チーム', 'T1', 'https://acme.vocora.example', 'QDL', '7');
  const link = new URL(open.mock.calls[0][0]);
  expect(link.pathname).toBe('/hxnvocora/');
  // btoa fails on characters beyond Latin-1, so this path shows that the payload is escaped before
  // it is encoded.
  expect(JSON.parse(atob(link.searchParams.get('payload')!))).toMatchObject({
    launchedBy: 'MYPANE',
    redirectUrl: '/チーム',
  });
  expect(() => launchVocoraLink('/', 'T1', 'javascript:alert(1)//')).toThrow();
});

describe('uploading stored punches', () => {
  const punchAt = (punchTime: number): OfflinePunch => ({
    punchTime,
    punchValid: true,
    punchXferJson: '',
    punchLocationData: '',
  });

  /** @param serve the `result` of each upload in turn */
  function setup(...serve: ((phone: { stored: OfflinePunch[] }) => object)[]) {
    const phone = { stored: [punchAt(1000), punchAt(2000)] };
    const properties = new Map<string, string>();
    type Done = (answer: object) => void;
    vi.stubGlobal('morlekDatabase', {
      getObjectValues(command: string, _criteria: string, done: Done) {
        // Any other command gets the stored punches, read at the time of the call, so a test can
        // change them between two reads.
        const value = command === 'CURRENT_SESSION' ? { serverUrl: ORIGIN, personId: '7' } : phone.stored;
        done({ status: true, value: JSON.stringify(value) });
      },
      // Any write empties the store. The assignment yields an array, which is truthy, so the
      // status is true.
      setObjectValues: (_delete: string, _value: string, done: Done) => done({ status: !!(phone.stored = []) }),
      getStringPropertyValue: (_: string, key: string, done: Done) =>
        done({ status: true, value: properties.get(key) }),
      setStringPropertyValue: (_: string, key: string, value: string, done: Done) =>
        done({ status: !!properties.set(key, value) }),
    });
    const sent: number[][] = [];
    const frame = {
      postMessage({ requestId, apiPayload }: { requestId: string; apiPayload: { bodyData: string } }) {
        sent.push(JSON.parse(apiPayload.bodyData).punches.map(({ id }: { id: number }) => id));
        const reply = (result: object, origin: string) =>
          window.dispatchEvent(new MessageEvent('message', { data: { requestId, result }, origin }));
        // A success from a foreign origin comes first and has to be ignored. If it counted, the
        // failed upload below would not reject.
        reply({ status: true, payload: {} }, 'https://evil.example');
        // The function runs before the reply is sent, so it can change the store as if during the
        // upload. An upload without a function left for it throws.
        reply(serve.shift()!(phone), ORIGIN);
      },
    } as unknown as Window;
    setRelayOrigin(ORIGIN);
    return { phone, sent, upload: () => saveOfflinePunches(0, frame, 'tovira', 'en') };
  }
  const takeAll = () => ({ status: true, payload: {} });

  test('a failed upload keeps them, and two uploads at once send them once', async () => {
    const { phone, sent, upload } = setup(() => ({ status: false }), takeAll);
    await expect(upload()).rejects.toMatchObject({ result: { status: false } });
    expect(await Promise.all([upload(), upload()])).toMatchObject([
      { code: 'SUCCESS_PUNCHES_SAVED', count: 2, is207: false },
      { code: 'SUCCESS_NO_SAVE_REQUIRED', count: 0 },
    ]);
    // Two requests in all: the failed one, and one for the two simultaneous uploads.
    expect([sent.length, phone.stored]).toEqual([2, []]);
  });

  test('a punch made during the upload is not lost, and the others are not sent again', async () => {
    // Stores a third punch while the first two are on their way, then accepts them. The next
    // upload must contain 3000 alone.
    const { phone, sent, upload } = setup(({ stored }) => (stored.push(punchAt(3000)), takeAll()), takeAll);
    await upload();
    expect(await upload()).toMatchObject({ code: 'SUCCESS_PUNCH_SAVED', count: 1 });
    expect([sent, phone.stored]).toEqual([[[1000, 2000], [3000]], []]);
  });

  test('if some are refused, the user is told once, and none is sent again', async () => {
    // The errorCode makes postThroughFrame answer 207. There is a single reply, so a second
    // request would make the test fail.
    const { phone, sent, upload } = setup(() => ({
      status: true,
      payload: { offlineSyncResult: { errorCode: 'LATE' } },
    }));
    expect(await upload()).toMatchObject({ is207: true, count: 2 });
    expect(await upload()).toMatchObject({ is207: false, count: 0 });
    expect([sent.length, phone.stored]).toEqual([1, []]);
  });
});
