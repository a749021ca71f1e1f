/*
 * Relays HTTP calls through the frame and matches the replies to their promises by request id.
 * callApi stores a settling function in the shared map and posts the request; the window listener
 * or abandonApiCalls settles it and removes it. The origin must be set before the first call. The
 * two "ThroughFrame" functions add the listener themselves.
 */
import { PZR_IFRAME_SOURCE, type PzrReply, type PzrUploadAnswer } from '../workforce-frame-api';
import { libraryLog } from './log';

/** Sends a plain request. @public */
export { makeRequest } from '@frame/http';

type ApiReply = PzrReply<{ status?: unknown; payload?: unknown } | null>;

const pending = new Map<unknown, (reply: ApiReply) => void>();
let counter = 0;
let frameOrigin = '';

function receive({ origin, data }: MessageEvent<ApiReply | null>): void {
  if (origin !== frameOrigin || !data) return;
  pending.get(data.requestId)?.(data);
  pending.delete(data.requestId);
}

/** Listens for the frame's replies. Can be called repeatedly. */
export function init(): void {
  // The browser ignores a second registration of the same function, so replies are not handled
  // twice.
  window.addEventListener('message', receive);
}

export function setRelayOrigin(origin: string): void {
  frameOrigin = origin;
}

/** Fails all pending calls. Used when the frame is gone or doesn't respond. */
export function abandonApiCalls(): void {
  // A made-up reply with a false status takes the same path as a refusal, so the promises reject.
  pending.forEach((settle, requestId) => settle({ requestId, result: { status: false } }));
  pending.clear();
}

/** Lets the frame call its server and returns the response as JSON text. The caller needs a timeout. */
export function callApi(
  frameWindow: Window,
  source: string,
  server: string,
  endpoint: string,
  method: string,
  headers: unknown = null,
  body: unknown = null,
): Promise<string> {
  // The prefix keeps these ids apart from the plain numbers of the messaging service, which
  // listens on the same window.
  const requestId = `api-${counter++}`;
  const apiPayload = {
    server,
    endpoint,
    method,
    ...(headers !== null && { headers: JSON.stringify(headers) }),
    ...(body !== null && { bodyData: JSON.stringify(body) }),
  };
  return new Promise((resolve, reject) => {
    pending.set(requestId, reply =>
      reply.result?.status ? resolve(JSON.stringify(reply.result.payload ?? null)) : reject(reply),
    );
    frameWindow.postMessage({ requestId, source, action: 'apiCalls', apiPayload }, frameOrigin);
  });
}

export async function getThroughFrame<Answer>(frameWindow: Window, server: string, endpoint: string): Promise<Answer> {
  init();
  return JSON.parse(await callApi(frameWindow, PZR_IFRAME_SOURCE, server, endpoint, 'GET')) as Answer;
}

export async function postThroughFrame(
  frameWindow: Window,
  source: string,
  server: string,
  endpoint: string,
  headers: unknown,
  body: unknown,
): Promise<{ body: string; status: number }> {
  init();
  const text = await callApi(frameWindow, source, server, endpoint, 'POST', headers, body);
  // An answer with errorCode "LATE" gives 207, one without an errorCode 200.
  const status = (JSON.parse(text) as PzrUploadAnswer | null)?.offlineSyncResult?.errorCode === undefined ? 200 : 207;
  libraryLog.consoleAndInfo('apiCalls', `postThroughFrame answered with status ${status}`);
  return { body: text, status };
}
