/*
 * Drives the library's public object with a simulated phone and a fake clock, and checks which
 * messages go out and how each promise ends. A typical request test asks, moves the clock 200 ms
 * so that the bridge is found, lets the phone answer, and moves the clock another interval,
 * because a waiting request looks at its stored answer only when its timer ticks. The clock stands
 * still unless a test moves it, so awaiting a request too early would hang the test. Message
 * numbers start at 1 in every test, and several expectations depend on that.
 */
import type { EventBusMessage } from './types';
import { FakePhone } from './testing/fake-phone';

/**
 * Both variables take only types from the library, which vanish at run time, so these lines don't
 * load it before the reset.
 */
let library: typeof import('./index');
let common: typeof import('./index').LumenoCommon;

// Load the library again for each test: it keeps the message counter and whether the bridge is ready.
beforeEach(async () => {
  // Has to come before the import, which would otherwise return the copy that the previous test
  // used.
  vi.resetModules();
  vi.useFakeTimers();
  library = await import('./index');
  common = library.LumenoCommon;
});
afterEach(() => vi.useRealTimers());

/** Waits one interval, after which the bridge is found and the waiting messages are sent. */
const untilSent = () => vi.advanceTimersByTimeAsync(200);
/**
 * Turns a rejection into a plain value straight away. A request may fail while the clock is being
 * moved, before the test awaits it, and would then count as an unhandled rejection.
 */
const outcomeOf = (promise: Promise<unknown>) => promise.then(result => ({ result })).catch(failure => ({ failure }));

describe('the vocabulary', () => {
  test('has 69 messages, and each answer is named after its request', () => {
    const texts = Object.values(library.FireEvents) as string[];
    const answers = texts.filter(text => text.endsWith('Response'));
    // A set drops duplicates, so two members sharing one text would make the size fall below 69.
    expect(new Set(texts).size).toBe(69);
    expect(answers).toHaveLength(21);
    // Cuts the suffix off each answer and looks for the rest among all texts:
    // 'httpRequestResponse' needs 'httpRequest'.
    expect(texts).toEqual(expect.arrayContaining(answers.map(text => text.slice(0, -'Response'.length))));
  });
});

describe('waiting for the bridge', () => {
  test('finds a provider that appears just before the last check, after 15 seconds', async () => {
    const page: FakePhone['page'] = {};
    const ready = outcomeOf(common.zuvReady(page));
    // Polls are 200 ms apart. The 74th falls at 14,800 ms and still finds nothing; the 75th and
    // last, at 15,000 ms, finds the provider added in between.
    await vi.advanceTimersByTimeAsync(14_900);
    page.ZUVIdProvider = { getID: () => 1 };
    await vi.advanceTimersByTimeAsync(100);
    expect(await ready).toEqual({ result: { status: true, msg: 'ZUV Ready success.' } });
  });

  test('gives up after 15 seconds without a provider', async () => {
    const ready = outcomeOf(common.zuvReady({}));
    await vi.advanceTimersByTimeAsync(15_000);
    expect(await ready).toEqual({ failure: { status: false, msg: 'ZUV Ready failed.' } });
  });

  test('delays only the first message', async () => {
    const phone = new FakePhone();
    // Not awaited, since it can't resolve until the clock has moved. The second call can be
    // awaited directly: the bridge is known by then, so no timer is involved.
    void common.UI.toggleNav(phone.page, 'drawer');
    await vi.advanceTimersByTimeAsync(199);
    expect(phone.sent).toHaveLength(0);
    await vi.advanceTimersByTimeAsync(1);
    await common.UI.toggleNav(phone.page, 'drawer');
    expect(phone.sent.map(({ requestID }) => requestID)).toEqual([1, 2]);
  });
});

describe('sending', () => {
  test.each(['android', 'ios'] as const)('speaks the bridge of %s', async platform => {
    const phone = new FakePhone(platform, 7);
    expect(common.devicePlatform(phone.page)).toBe(platform);
    void common.NAV.forward(phone.page, 'drawer', { id: 'tov.1' });
    await untilSent();
    const message = { sender: 'drawer', senderID: 7, requestID: 1, action: 'navigateForward', data: { id: 'tov.1' } };
    expect(phone.sent).toEqual([message]);
  });

  test('fails at once on a page without the shell', async () => {
    expect(() => common.getProvider({})).toThrow('ZUVIdProvider');
    // Building the envelope asks for the provider before the request is recorded. The error
    // therefore arrives as a rejection without any waiting, and the list of open requests stays
    // empty.
    await expect(common.DATA.getCurrentTenant({}, 'drawer')).rejects.toThrow('ZUVIdProvider');
    // This is the bridge's own function, which doesn't wait for readiness first, so the clock
    // needn't move.
    await expect(common.fireEvent({ ZuvPlatform: {} }, 'text')).rejects.toEqual({
      status: false,
      msg: 'Fire Event failed.',
      data: 'text',
    });
    expect(library.getRequestArray()).toEqual([]);
  });

  test('forgets a request that the bridge refuses', async () => {
    // Takes over the provider alone: the bridge counts as ready, but handing over the message
    // fails. The request was recorded before sending and has to be removed again.
    const { ZUVIdProvider } = new FakePhone().page;
    const asked = outcomeOf(common.DATA.getCurrentTenant({ ZUVIdProvider }, 'drawer'));
    await untilSent();
    expect(await asked).toMatchObject({ failure: { status: false, msg: 'Fire Event failed.' } });
    expect(library.getRequestArray()).toEqual([]);
  });

  test('leaves out empty data, and sends a fatal error’s details instead of data', async () => {
    const phone = new FakePhone();
    void common.DATA.sendMenuItems(phone.page, 'handler', null);
    void common.UI.fatalError(phone.page, 'handler');
    // False by itself would be dropped like the null above. It survives because `modal` wraps it
    // in an object.
    void common.UI.modal(phone.page, 'handler', false);
    void common.UI.spinner.hide(phone.page, 'handler', 'menu');
    await untilSent();
    const [menu, fatalError, modal, spinner] = phone.sent;
    expect(menu).not.toHaveProperty('data');
    expect(fatalError).toMatchObject({ action: 'fatalError', details: '' });
    expect(fatalError).not.toHaveProperty('data');
    expect(modal?.data).toEqual({ modal: false });
    expect(spinner?.data).toEqual({ show: false, title: '', message: '', key: 'menu' });
  });
});

describe('a request', () => {
  // Returns the outcome inside an object. An async function that returned the bare promise would
  // wait for it, and no answer can come before the caller has the phone.
  async function askFor(key: string, sender = 'drawer') {
    const phone = new FakePhone();
    const outcome = outcomeOf(common.DATA.getUserData(phone.page, sender, { key }));
    await untilSent();
    return { phone, outcome };
  }

  test('resolves with its answer at the next poll, even if the request number comes back as text', async () => {
    const { phone, outcome } = await askFor('common.i18n');
    // The number is converted before it is compared, so '1' matches request 1.
    phone.answer({ success: true, value: 'e30=' }, undefined, { requestID: '1' });
    await vi.advanceTimersByTimeAsync(200);
    expect(await outcome).toMatchObject({
      result: { status: true, msg: 'Fire Event success.', respondingTo: 'drawer', data: { value: 'e30=' } },
    });
    expect(library.getRequestArray()).toEqual([]);
  });

  test('rejects with the message of an answer that reports a failure', async () => {
    const { phone, outcome } = await askFor('common.i18n');
    phone.answer({ success: false, message: 'The store is full.' });
    await vi.advanceTimersByTimeAsync(200);
    expect(await outcome).toEqual({ failure: { status: false, msg: 'The store is full.' } });
  });

  // Each case spoils one of the three things that must agree: the sender, the number or the
  // answer's name, which is compared exactly.
  test.each<[string, Partial<EventBusMessage>]>([
    ['that answers another sender', { respondingTo: 'footer' }],
    ['that answers another request', { requestID: 2 }],
    ["that bears the request's own name", { action: 'getUserData' }],
    ['whose name differs in case', { action: 'GetUserDataResponse' }],
  ])('takes no message %s, and times out', async (_, changes) => {
    const { phone, outcome } = await askFor('common.i18n');
    phone.answer({ success: true }, undefined, changes);
    // Number and name are right here, but `respondingTo` is absent, so the message counts as no
    // answer at all.
    phone.deliver({ requestID: 1, action: 'getUserDataResponse', data: { success: true } });
    // The wait for an answer starts once the message is sent, 200 ms into the test, and lasts 75
    // polls of 200 ms.
    await vi.advanceTimersByTimeAsync(15_000);
    const msg = 'getUserDataResponse has timed out. No response received.';
    expect(await outcome).toEqual({ failure: { status: false, msg } });
    expect(library.getRequestArray()).toEqual([]);
  });

  test('isn’t settled by the answer to another one on the same page', async () => {
    const { phone, outcome } = await askFor('a', 'drawer');
    const second = outcomeOf(common.DATA.getUserData(phone.page, 'velquist-handler', { key: 'b' }));
    // The bridge is already known, so letting the pending promise steps run is enough to send the
    // second message.
    await vi.advanceTimersByTimeAsync(0);
    const [first, other] = phone.sent;
    // Answered in reverse order, to show that answers are matched by number and sender and not by
    // arrival.
    phone.answer({ success: true, value: 'B' }, other);
    phone.answer({ success: true, value: 'A' }, first);
    await vi.advanceTimersByTimeAsync(200);
    expect(await outcome).toMatchObject({ result: { data: { value: 'A' } } });
    expect(await second).toMatchObject({ result: { data: { value: 'B' } } });
  });

  test('through the shell resolves with the decoded response, whatever its status code and script', async () => {
    const phone = new FakePhone();
    const ask = () =>
      outcomeOf(common.DATA.httpRequest(phone.page, 'drawer', { url: 'https://a.test', method: 'GET' }));
    // `btoa` accepts only characters up to code 255 and throws on 'ł' (322). The text is therefore
    // turned into UTF-8 bytes first, and each byte into one character.
    const bytes = new TextEncoder().encode(JSON.stringify({ responseCode: 500, body: 'Błąd' }));
    const first = ask();
    await untilSent();
    phone.answer(btoa(String.fromCharCode(...bytes)));
    await vi.advanceTimersByTimeAsync(200);
    expect(await first).toMatchObject({ result: { data: { responseCode: 500, body: 'Błąd' } } });

    const second = ask();
    await vi.advanceTimersByTimeAsync(0);
    // HTTP answers are judged only by whether their data decodes to JSON. The `success` field
    // isn't looked at, which is why the message is about parsing.
    phone.answer({ success: false });
    await vi.advanceTimersByTimeAsync(200);
    expect(await second).toEqual({ failure: { status: false, msg: 'Failed to parse HTTP Response' } });
  });

  test('for a confirmation resolves with the button that was pressed', async () => {
    const phone = new FakePhone();
    const pressed = outcomeOf(common.UI.confDialog(phone.page, 'drawer', { message: 'Sign out?' }));
    await untilSent();
    // This answer has no `success` field. Confirmations are exempt from that check; another
    // request would reject here.
    phone.answer({ buttonPressed: 'negative' });
    await vi.advanceTimersByTimeAsync(200);
    expect(await pressed).toMatchObject({ result: { data: { buttonPressed: 'negative' } } });
  });
});

describe('the native log', () => {
  test('gets every field, at once', async () => {
    const phone = new FakePhone('ios');
    await common.LOG.info(phone.page, { message: 'Menu loaded' });
    // Without a payload the four fields are still sent, as null. The levels are the enum's
    // numbers: INFO is 3 and OFF is 0.
    await common.LOG.off(phone.page);
    const empty = { message: null, correlationCode: null, supportCode: null, logContext: null };
    expect(phone.logged).toEqual([
      { ...empty, message: 'Menu loaded', level: 3 },
      { ...empty, level: 0 },
    ]);
    await expect(common.LOG.error({}, { message: 'lost' })).rejects.toMatchObject({ msg: 'log Event failed.' });
  });
});

describe('extended authentication', () => {
  test('passes only the host to the plug-in', async () => {
    const performCommand = vi.fn((_command: string, done?: (result: unknown) => void) => done?.({ status: true }));
    const page = { morlekUtilities: { performCommand } };
    expect(await common.CORDOVA.checkForEA(page, 'https://acme.test:8443/pzr/home')).toEqual({ status: true });
    expect(JSON.parse(performCommand.mock.calls[0]![0])).toEqual({
      type: 'READ',
      action: 'EXTENDED_AUTH_CHECK',
      value: 'acme.test',
    });
    // Without a scheme the text is no URL. Parsing happens before the promise is made, so the call
    // throws instead of rejecting.
    expect(() => common.CORDOVA.clearAllTokens(page, 'acme')).toThrow();
  });

  test('resolves with a failure when the plug-in is missing or reports an error', async () => {
    const failure = { status: false, msg: 'Plugin call has failed.' };
    const getStringPropertyValue = (
      _command: string,
      _key: string,
      _done?: unknown,
      failed?: (error: unknown) => void,
    ) => failed?.('no such table');
    // Calling the absent plug-in throws inside the promise, which turns that into the same failure
    // record as a reported error. The plug-in's own error text is dropped.
    expect(await common.CORDOVA.getGlobalEAStatus({})).toEqual(failure);
    const morlekDatabase = { getStringPropertyValue, setStringPropertyValue: () => undefined };
    expect(await common.CORDOVA.getGlobalEAStatus({ morlekDatabase })).toEqual(failure);
  });
});
