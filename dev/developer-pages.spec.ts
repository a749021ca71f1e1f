/*
 * Tests the parts that the developer pages share: event bus, samples, monitor, server check and
 * map launcher. `startBus` runs a bus on a plain `EventTarget` with a window's members added, so
 * each test chooses which bridges the bus finds. Console output is silenced before each test, and
 * mocks, globals and timers are restored after it.
 */
import { DATA_CHUNK_SIZE, showMap } from './plugin-runner/maps';
import { DeveloperEventBus } from './shared/event-bus';
import { isRealUrl } from './shared/servers';
import { setMonitorText } from './tester/monitor';
import { getDataForType, typesMap } from './tester/samples';

beforeEach(() => {
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function startBus(members: object) {
  // The last part of the path, `page.html`, becomes the sender's name.
  const page = Object.assign(new EventTarget(), { location: { pathname: '/dev/page.html' } }, members) as Window;
  const bus = new DeveloperEventBus(page);
  bus.start();
  return { bus, hear: (detail: object) => page.dispatchEvent(new CustomEvent('ZUVEvent', { detail })) };
}

test('the event bus numbers all messages that a page sends, doesn’t return them to the page, and survives the page’s errors', () => {
  const postMessage = vi.fn();
  // Throws for the first message alone, so the arrival of a later one shows that the bus still
  // listens.
  const handleEventBusMessage = vi.fn().mockImplementationOnce(() => {
    throw new Error('broken');
  });
  const { bus, hear } = startBus({
    ZUVIdProvider: { getID: () => 3 },
    webkit: { messageHandlers: { ZUVEvent: { postMessage } } },
    handleEventBusMessage,
  });
  bus.fireEvent('navigateBack');
  // The response gets the page's own next number, 2, rather than the request's 40, and `ask`
  // becomes `askResponse`.
  bus.sendMessage(bus.createResponse({ sender: 'shell', senderID: 0, requestID: 40, action: 'ask' }));
  expect(postMessage.mock.calls.flat()).toEqual([
    '{"senderID":3,"sender":"page.html","requestID":1,"action":"navigateBack","data":null}',
    '{"senderID":3,"sender":"page.html","requestID":2,"action":"askResponse"}',
  ]);
  // The middle message bears the page's own name and is held back, so two of the three arrive.
  for (const sender of ['shell', 'page.html', 'navbar']) hear({ sender });
  expect(handleEventBusMessage.mock.calls.flat()).toEqual([{ sender: 'shell' }, { sender: 'navbar' }]);
});

test('in a desktop browser the event bus only logs what is sent', () => {
  startBus({}).bus.fireEvent('a');
  expect(console.log).toHaveBeenLastCalledWith(
    'fake fire: {"sender":"page.html","requestID":1,"action":"a","data":null}',
  );
});

test('the tester’s samples keep their numbers and the lengths of their Base64 texts', () => {
  expect([typesMap.get('27'), typesMap.get('47'), typesMap.size]).toEqual(['navigateForward', 'upsertUser', 47]);
  expect(getDataForType('setUserData')).toHaveProperty('value.length', 52);
  expect(getDataForType('upsertTenant')).toHaveProperty('attributes.length', 624);
});

test('a monitor cell types one text after another, even after a message without an action', () => {
  vi.useFakeTimers();
  const cell = document.createElement('td');
  setMonitorText(cell, undefined);
  setMonitorText(cell, 'getUserData');
  // Three characters of the text for a missing action are typed by now, so `getUserData` waits its
  // turn instead of replacing them.
  vi.advanceTimersByTime(90);
  expect(cell.textContent).toBe('(no');
  vi.advanceTimersByTime(160);
  setMonitorText(cell, 'signOut');
  vi.runAllTimers();
  expect(cell.textContent).toBe('signOut');
});

test.each([
  ['https://a.example/b', true],
  ['ftp://a.example', false],
  ['javascript:alert(1)', false],
  ['/relative', false],
  ['junk', false],
])('the server entry takes %s: %s', (text, isTaken) => expect(isRealUrl(text)).toBe(isTaken));

test('a map’s data is sent in chunks, in order, before the map opens', () => {
  // These promises never settle, so the calls checked below are made without waiting for an
  // answer.
  const call = vi.fn<(...args: unknown[]) => Promise<unknown>>(() => new Promise(() => undefined));
  vi.stubGlobal('pzrPunchMap', { saveDataChunk: call, launchMap: call });
  // As JSON, the text gains two brackets and two quotes: 9997 characters become 10001, which split
  // into 5000, 5000 and 1.
  showMap('knownplaces', ['x'.repeat(2 * DATA_CHUNK_SIZE - 3)]);
  expect(call.mock.calls.map(([, second, , piece]) => [second, (piece as string | undefined)?.length])).toEqual([
    ['0', 5000],
    ['1', 5000],
    ['2', 1],
    [true, undefined],
  ]);
  // The chunks and the launch carry the same map id, which ties them together.
  expect(new Set(call.mock.calls.map(([mapId]) => mapId)).size).toBe(1);
});
