import { fireEvent, getProvider, type HandOffResult, zuvReady } from './bridge';
import {
  FIRE_EVENT_RESULTS,
  FireEvents,
  INTERVAL,
  NOT_RESPONDING,
  READY_TIMEOUT,
  ZERO,
  ZUV_READY_RESULTS,
} from './constants';
import { type LogPayload, type LumenoLogLevel, logNatively } from './native-log';
import type { AnswerData, EventBusAnswer, EventBusMessage, NativeObjects, OperationResult } from './types';
import { b64DecodeText, clearRequestArrayItem } from './utilities';

/** A request without an answer so far. */
interface PendingRequest {
  requestID: number;
  sender: string;
  /** The expected answer's name, not the request's own. */
  action: string;
  responseData?: EventBusMessage;
}

/** The page's message counter and its open requests, shared by all senders on the page. */
export class EventBusRequests {
  requestID = 0;
  readonly requestArray: PendingRequest[] = [];
  isZUVReady = false;
  isListeningForResponses = false;

  addRequest(entry: PendingRequest): void {
    this.requestArray.push(entry);
  }

  clearRequestArrayItem(entry: { requestID: number | string }): void {
    clearRequestArrayItem(this.requestArray, entry);
  }

  /** Waits for the bridge. Once it has been found, resolves at once. */
  async zuvReady(page: NativeObjects, polls: number = READY_TIMEOUT): Promise<OperationResult> {
    if (this.isZUVReady) return { ...ZUV_READY_RESULTS.SUCCESS };
    const result = await zuvReady(page, polls);
    this.isZUVReady = true;
    this.listenForResponses();
    return result;
  }

  listenForResponses(): void {
    if (this.isListeningForResponses) return;
    this.isListeningForResponses = true;
    document.addEventListener('ZUVEvent', event => this.fileAnswer(event.detail));
  }

  /** Passes a message to the shell as soon as the bridge is ready. */
  async fireEvent(page: NativeObjects, text: string): Promise<HandOffResult> {
    try {
      await this.zuvReady(page);
    } catch (failure) {
      throw { ...(failure as OperationResult), data: text };
    }
    return fireEvent(page, text);
  }

  log(page: NativeObjects, level: LumenoLogLevel, payload?: LogPayload): Promise<HandOffResult> {
    return logNatively(page, level, payload);
  }

  /** Starts a message: who sends it, and its number on this page. */
  createEnvelope(page: NativeObjects, sender: string, action: string) {
    const senderID = getProvider(page);
    return { sender, senderID, requestID: ++this.requestID, action };
  }

  private fileAnswer(message: EventBusMessage | null): void {
    if (!message) return;
    const entry = this.requestArray.find(({ requestID }) => requestID === Number(message.requestID));
    const respondingTo = 'respondingTo' in message ? message.respondingTo : NOT_RESPONDING;
    if (entry?.action === message.action && entry.sender === respondingTo) entry.responseData = message;
  }
}

export const eventBusRequests = new EventBusRequests();

let responsePolls: number = READY_TIMEOUT;

/** Changes how many polls later requests wait for their answer. @public */
export function setTestingTimeout(count: number): void {
  responsePolls = count;
}

/** The requests that have no answer yet. @public */
export function getRequestArray(): PendingRequest[] {
  return eventBusRequests.requestArray;
}

/** Sends a message and resolves when the shell has it. Falsy data is left out. */
export async function sendMsgNoResp(
  page: NativeObjects,
  sender: string,
  action: string,
  data?: unknown,
): Promise<HandOffResult> {
  const envelope = eventBusRequests.createEnvelope(page, sender, action);
  return eventBusRequests.fireEvent(page, JSON.stringify(data ? { ...envelope, data } : envelope));
}

/**
 * Sends a request and resolves with its answer. Rejects with {`status` false, `msg`} if the message can't be sent, if
 * the answer reports an error, and if there is no answer.
 */
export async function sendMsgWithResp<Data = AnswerData>(
  page: NativeObjects,
  sender: string,
  action: string,
  responseAction: string,
  data?: unknown,
): Promise<EventBusAnswer<Data>> {
  const envelope = eventBusRequests.createEnvelope(page, sender, action);
  const { requestID } = envelope;
  const text = JSON.stringify(data ? { ...envelope, data } : envelope);
  eventBusRequests.addRequest({ requestID, sender, action: responseAction });
  try {
    await eventBusRequests.fireEvent(page, text);
  } catch (failure) {
    eventBusRequests.clearRequestArrayItem({ requestID });
    throw failure;
  }
  const entry = eventBusRequests.requestArray.find(item => item.requestID === requestID && item.sender === sender);
  if (!entry) {
    throw { status: false, msg: `Could not find a matching request ID for ${requestID} or sender for ${sender}` };
  }
  return settle(await waitForAnswer(entry)) as EventBusAnswer<Data>;
}

function waitForAnswer(entry: PendingRequest): Promise<EventBusMessage> {
  return new Promise((resolve, reject) => {
    const limit = responsePolls;
    let count: number = ZERO;
    const timer = setInterval(() => {
      if (!entry.responseData && ++count < limit) return;
      clearInterval(timer);
      eventBusRequests.clearRequestArrayItem(entry);
      if (entry.responseData) resolve(entry.responseData);
      else reject({ status: false, msg: `${entry.action} has timed out. No response received.` });
    }, INTERVAL);
  });
}

/** Returns an answer together with the success record, or throws the error that it reports. */
function settle(answer: EventBusMessage): OperationResult & EventBusMessage {
  if (answer.action === FireEvents.HTTP_RESPONSE) {
    try {
      return { ...FIRE_EVENT_RESULTS.SUCCESS, ...answer, data: JSON.parse(b64DecodeText(answer.data as string)) };
    } catch {
      throw { status: false, msg: 'Failed to parse HTTP Response' };
    }
  }
  const outcome = answer.data as AnswerData | null | undefined;
  if (answer.action !== FireEvents.CONF_DIALOG_RESPONSE && !outcome?.success) {
    throw outcome ? { status: false, msg: outcome.message } : { status: false };
  }
  return { ...FIRE_EVENT_RESULTS.SUCCESS, ...answer };
}
