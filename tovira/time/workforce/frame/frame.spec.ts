/*
 * Checks the message exchange with a frame and the sign-in and sign-out built on it. Incoming
 * messages are real events on the test's window, while outgoing ones are collected in an array by
 * a fake frame. Replies repeat the id of the last posted message, and a fake clock gets past the
 * time limits.
 */
import { PzrUrlProvider } from '@session/workforce/pzr-url-provider';
import { startApp } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { PzrIframeMessagingService } from './pzr-iframe-messaging.service';
import { PzrIframeService } from './pzr-iframe.service';

const ORIGIN = 'https://acme.velquist.example';
/**
 * Another origin makes the message come from a stranger.
 */
const send = (data: unknown, origin = ORIGIN) => window.dispatchEvent(new MessageEvent('message', { data, origin }));

async function setup() {
  const app = await startApp({ providers: [PzrUrlProvider] });
  vi.useFakeTimers();
  const posted: Record<string, unknown>[] = [];
  const frame = { postMessage: (message: Record<string, unknown>) => posted.push(message) } as unknown as Window;
  const frames = app.get(PzrIframeService);
  // The copy swaps in the fake window but shares the element and the subjects with the session
  // that the service created.
  const session = { ...frames.createPzrIframe(ORIGIN), window: frame };
  const reply = (result: unknown) => {
    // Requests are posted from a timer, so it has to run before there is an id to answer.
    vi.advanceTimersByTime(0);
    send({ requestId: posted.at(-1)!['requestId'], result });
  };
  return { app, posted, frame, frames, session, reply, messaging: app.get(PzrIframeMessagingService) };
}

afterEach(() => vi.useRealTimers());

test('only the reply with the same id, from the frame’s origin, answers a request', async () => {
  const { messaging, frame, posted } = await setup();
  const reply = firstValueFrom(messaging.postMessage({ action: 'x', requestId: 'own' }, true, frame, ORIGIN));
  vi.advanceTimersByTime(0);
  // The id is read from the posted message, because the sender's own one isn't what the reply must
  // carry.
  const { requestId } = posted[0];
  send({ requestId, result: 'stranger' }, 'https://evil.example');
  // The same id as text must not match.
  send({ requestId: String(requestId), result: 'text id' });
  send(null);
  // The right reply comes last: had one of the earlier messages been accepted, the promise would
  // already hold another result.
  send({ requestId, result: 'right' });
  expect(await reply).toMatchObject({ result: 'right' });
});

test('two back steps before the reply post one message, and the next one posts again', async () => {
  const { messaging, frame, posted, reply } = await setup();
  const both = Promise.all([1, 2].map(() => firstValueFrom(messaging.goBack(frame, ORIGIN, ''))));
  reply({ cancel: true });
  expect(await both).toMatchObject([{ result: { cancel: true } }, { result: { cancel: true } }]);
  // Both callers got the same reply from a single message. Once it is answered, a further step has
  // to post its own.
  expect(posted).toHaveLength(1);
  messaging.goBack(frame, ORIGIN, '').subscribe();
  reply({});
  expect(posted).toHaveLength(2);
});

test('a scan is answered without a source, and an export’s name is cleaned', async () => {
  const { messaging, frame, posted } = await setup();
  // The promise must exist before the message is sent, since events aren't kept for later
  // listeners.
  const file = firstValueFrom(messaging.getFileExports(ORIGIN));
  const scans = messaging.getScanRequest(ORIGIN, frame).subscribe(request => request.responseCallback('code'));
  send({ action: 'scan', requestId: 7 }, 'https://evil.example');
  send({ action: 'scan', requestId: 8 });
  send({ action: 'exportFile', data: { fileName: '/Report Output/Hours: May.pdf' } });
  scans.unsubscribe();
  // Request 7 came from the stranger and gets no answer. The event names no source, so the answer
  // goes to the window given to getScanRequest.
  expect(posted).toEqual([{ requestId: 8, scanResult: 'code', error: null }]);
  // The folder is cut off, and the colon and the space each become a hyphen.
  expect((await file).data?.fileName).toBe('Hours--May.pdf');
});

test('the log has the names of a message and its fields, but not their values', async () => {
  const { app, messaging, frame } = await setup();
  messaging.logAllWindowMessages(ORIGIN).subscribe();
  messaging.getFileExports(ORIGIN).subscribe();
  messaging
    .getGeoCoordinatesRequests(ORIGIN, frame)
    .subscribe(request => request.responseCallback(true, false, 1, 'here'));
  send({ action: 'exportFile', data: { fileName: 'Ann.pdf', file: 'JVBERi0x' } });
  send({ action: 'getGeoCoordinates', requestId: 3 });
  // The whole log is searched as text, so a value is found at any depth.
  const log = JSON.stringify(app.logger);
  expect(log).toContain('data.fileName');
  expect(log).not.toMatch(/Ann|JVBERi0x|here/);
});

test.each([
  ['accepts', true, 'secret-id-token'],
  ['refuses', false, null],
  ['never answers', undefined, null],
])('a frame that %s the sign-in; the token is never logged', async (_what, result, idToken) => {
  const { app, frames, session, reply } = await setup();
  const login = firstValueFrom(frames.login(session, 'secret-id-token'));
  // The wait outlasts the request's time limit, which must end like a refusal: no token kept and
  // no sign-in still running.
  if (result === undefined) vi.advanceTimersByTime(60_000);
  else reply(result);
  expect(Boolean(await login)).toBe(result === true);
  expect([session.idToken, session.isLoggedIn$.value, session.isLoggingInOrOut$.value]).toEqual([
    idToken,
    !!result,
    false,
  ]);
  // Shows first that the request was logged at all; otherwise, an empty log would pass the next
  // check.
  expect(JSON.stringify(app.logger)).toContain('sending postMessage');
  expect(JSON.stringify(app.logger)).not.toContain('secret-id-token');
});

test('a frame that does not respond to the sign-out is removed anyway', async () => {
  const { frames, session } = await setup();
  session.isLoggedIn$.next(true);
  frames.destroyPzrIframe(session).subscribe();
  // The element stays while the frame may still answer, and goes once the minute is over.
  expect(session.element.isConnected).toBe(true);
  vi.advanceTimersByTime(60_000);
  expect([session.element.isConnected, session.isLoggedIn$.value, frames._pzrIframe$.value]).toEqual([
    false,
    false,
    null,
  ]);
});
