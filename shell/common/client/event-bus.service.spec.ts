/*
 * Tests the event bus service against a fake phone, with fake timers. `startApp` puts the phone's
 * native objects on the window and starts a service; `watch` records what a stream emits. The
 * tests then read what the service sent from `phone.sent`, and play the shell with `answer` for
 * replies and `deliver` for other messages. `phone`, `logger` and `bus` are shared by all tests,
 * so each one calls `startApp` before it uses them.
 */
import { firstValueFrom, type Observable } from 'rxjs';
import { RecordingLogger } from '../testing/recording-logger';
import { FakePhone } from '../testing/fake-phone';
import { EventBusService } from './event-bus.service';

let phone: FakePhone;
let logger: RecordingLogger;
let bus: EventBusService;

function startApp({ ready = true, mocked = false } = {}) {
  phone = new FakePhone();
  logger = new RecordingLogger();
  bus = new EventBusService(Object.assign(window, phone.page), logger, 'APP', mocked);
  bus.init();
  // With `ready: false` the clock stands still, so the test can post messages before the service
  // has noticed the bridge.
  return ready ? vi.advanceTimersByTimeAsync(200) : undefined;
}

/** Collects the values of a stream, and how it ends. */
function watch(stream: Observable<unknown>) {
  const seen: { values: unknown[]; error?: unknown } = { values: [] };
  // The error callback also keeps a failing stream from being reported as an unhandled error,
  // which would fail the test elsewhere.
  stream.subscribe({ next: value => seen.values.push(value), error: error => (seen.error = error) });
  return seen;
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  // `startApp` puts these on the real window. If `ZUVIdProvider` stayed, the next test would begin
  // with a bridge that is already there.
  for (const name of ['ZUVIdProvider', 'ZuvPlatform', 'ZUVEvent', 'ZUVMobileLog']) Reflect.deleteProperty(window, name);
  vi.useRealTimers();
});

test('messages from before the bridge exists are sent in order once it does', async () => {
  await startApp({ ready: false });
  const answer = watch(bus.postMessageWithSingleResponse('getDeviceInfo'));
  bus.postMessageWithoutResponse('goModal', undefined, { modal: true, title: null });
  bus.postMessageWithoutResponse('navigateBack', 'webview-2');
  expect(phone.sent).toEqual([]);
  await vi.advanceTimersByTimeAsync(200);
  // Request numbers start at 0 and follow the order of posting. The `title: null` of a message
  // without response is kept, whereas requests lose such fields.
  expect(phone.sent).toMatchObject([
    { requestID: 0, action: 'getDeviceInfo', senderID: 'webview-1' },
    { requestID: 1, action: 'goModal', data: { modal: true, title: null } },
    { requestID: 2, action: 'navigateBack', recipientID: 'webview-2' },
  ]);
  // The number comes back as the text '0' and must still match the request with the number 0.
  phone.answer({ success: true }, phone.sent[0], { requestID: '0' });
  expect(answer.values).toMatchObject([{ data: { success: true } }]);
});

test('null fields are left out of a request at any depth, null elements of a list are kept', async () => {
  await startApp();
  watch(bus.postMessageWithSingleResponse('upsertUser', { a: null, b: 1, c: { d: null, e: [null, 2] } }));
  expect(phone.lastSent.data).toEqual({ b: 1, c: { e: [null, 2] } });
});

test('the page library’s answers aren’t taken for the app’s, even with the same request number', async () => {
  await startApp();
  const mine = watch(bus.postMessageWithSingleResponse('getUserData', { key: 'a' }));
  // Same request number, but addressed to 'APP', the name the service was created with. The number
  // alone must not decide whose answer it is.
  phone.answer({ success: true, value: 'of the library' }, { ...phone.lastSent, sender: 'APP' });
  expect(mine.values).toEqual([]);
  phone.answer({ success: true, value: 'mine' });
  expect(mine.values).toMatchObject([{ data: { value: 'mine' } }]);
});

// Without a given time-out, `httpRequest` waits 20,000 ms; a given one replaces that, as the 5,000
// ms in the second row shows.
test.each([
  ['httpRequest', undefined, 20_000],
  ['httpRequest', 5_000, 5_000],
  ['getDeviceInfo', 5_000, 5_000],
])('%s with a time-out of %s ends after %i ms, and a late answer is dropped', async (action, given, expected) => {
  await startApp();
  const answer = watch(bus.postMessageWithSingleResponse(action, {}, undefined, given));
  // Stops one millisecond short of the limit, at 19,999 ms in the first row, so that an early
  // time-out fails the test as well.
  await vi.advanceTimersByTimeAsync(expected - 1);
  expect(answer.error).toBeUndefined();
  await vi.advanceTimersByTimeAsync(1);
  expect(answer.error).toMatchObject({ name: 'TimeoutError' });
  phone.answer({ success: true });
  expect(answer.values).toEqual([]);
});

test('an answer that reports no success fails with the reason', async () => {
  await startApp();
  const silent = watch(bus.postSuccessResponseMessage('httpRequest'));
  // Through this method even `httpRequest` has given up after 3,000 ms, not after the 20,000 ms
  // that it gets from `postMessageWithSingleResponse`.
  await vi.advanceTimersByTimeAsync(3_000);
  expect(silent.error).toMatchObject({ name: 'TimeoutError' });

  const empty = watch(bus.postSuccessResponseMessage('upsertUser'));
  // Answers go to the request sent last, so this one has to come before the next request is
  // posted.
  phone.answer(undefined);
  const refused = watch(bus.postSuccessResponseMessage('upsertUser'));
  phone.answer({ success: false });
  const texts = [
    "EventBusService: postSuccessResponseMessage('upsertUser') Expected data field to be defined in message.",
    "EventBusService: postSuccessResponseMessage('upsertUser') Non-success occurred.",
  ];
  expect([empty.error, refused.error]).toEqual(texts.map(text => new Error(text)));
  expect(logger.lines('error')).toEqual(texts);
});

test('listeners get the messages of others, to all web views or to this one', async () => {
  await startApp();
  const [first, second] = [watch(bus.fromMessage('onPause')), watch(bus.fromMessage('onPause'))];
  const message = { sender: 'shell', action: 'onPause' };
  // This message and the next three must be ignored: one is for another web view, one has the
  // app's own sender name, one differs in case, and one has no detail.
  phone.deliver({ ...message, recipientID: 'webview-2' });
  phone.deliver({ ...message, sender: 'APP' });
  phone.deliver({ ...message, action: 'onpause' });
  document.dispatchEvent(new CustomEvent('ZUVEvent'));
  phone.deliver({ ...message, recipientID: 'webview-1', requestID: 1 });
  // Without a `recipientID` the message is for all web views, and a `respondingTo` that names
  // somebody else doesn't hide it from listeners.
  phone.deliver({ ...message, respondingTo: 'FOOTER', requestID: 2 });
  expect(first.values).toMatchObject([{ requestID: 1 }, { requestID: 2 }]);
  expect(second.values).toEqual(first.values);
});

test('stored tokens and the data of requests are never logged', async () => {
  await startApp();
  const value = btoa('secret');
  bus.postMessageWithoutResponse('setUserData', undefined, { key: 'tov.auth.tokens', value });
  bus.postMessageWithoutResponse('httpRequest', undefined, { url: 'https://a.test', configData: { body: value } });
  phone.deliver({
    sender: 'shell',
    action: 'getUserDataSubscriptionResponse',
    data: { key: 'tov.auth.tokens', value },
  });
  // The phone must get the value in both messages; otherwise its absence from the log would prove
  // nothing.
  expect(phone.sent.map(message => JSON.stringify(message).includes(value))).toEqual([true, true]);
  expect(JSON.stringify(logger.entries)).not.toContain(value);
  // An empty log would pass the check above, so the name of a request's field must still appear in
  // it.
  expect(JSON.stringify(logger.entries)).toContain('data.url');
});

test('a mocked client is ready at once and sends nothing', async () => {
  await startApp({ ready: false, mocked: true });
  // The clock hasn't moved and no bridge has been awaited, yet the first value is already true.
  expect(await firstValueFrom(bus.isReady)).toBe(true);
  bus.postMessageWithoutResponse('signOut');
  expect(phone.sent).toEqual([]);
  expect(logger.lines('info').at(-1)).toMatch(/^MOCKED LumenoCommon#fireEvent: .*"action":"signOut"/);
});
