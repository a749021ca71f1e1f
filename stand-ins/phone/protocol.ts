import { FireEvents } from '@shell/common/constants';
import type { EventBusMessage } from '@shell/common/types';
import { WEB_VIEWS, type WebViewName } from './web-views';

/** The reason why the shell rejects a message or a request. */
export class Refusal extends Error {}

/** Messages that the shell handles in addition to those of the page library. */
const SHELL_MESSAGES = [
  'AuthFlowDone',
  'getLoggerOptions',
  'setLoggerOptions',
  'onSubModuleError',
  'toolbarButtonPressed',
];
const KNOWN_ACTIONS = new Set<string>([...Object.values(FireEvents), ...SHELL_MESSAGES]);
const VIEW_IDS = Object.values(WEB_VIEWS).map(view => view.id) as number[];

/** Parses a message from a web view. Throws a `Refusal` with the reason if it is invalid. */
export function readMessage(text: unknown, from: WebViewName): EventBusMessage {
  if (typeof text !== 'string') throw new Refusal('A message must be handed over as JSON text.');
  let message: Partial<EventBusMessage> | null;
  try {
    message = JSON.parse(text) as Partial<EventBusMessage> | null;
  } catch {
    throw new Refusal('The message is not JSON.');
  }
  if (!isRecord(message)) throw new Refusal('The message is not a record.');
  const { sender, senderID, requestID, action, recipientID, respondingTo } = message;
  if (typeof action !== 'string' || !KNOWN_ACTIONS.has(action)) throw new Refusal(`Unknown action ${show(action)}.`);
  if (typeof sender !== 'string' || !sender) throw new Refusal('The message has no sender.');
  if (senderID !== WEB_VIEWS[from].id) {
    throw new Refusal(`senderID is ${show(senderID)}, but this web view has ${WEB_VIEWS[from].id}.`);
  }
  if (!/^\d+$/.test(String(requestID))) throw new Refusal(`requestID ${show(requestID)} is not a whole number.`);
  if (recipientID && !VIEW_IDS.includes(recipientID as number)) {
    throw new Refusal(`There is no web view with the id ${show(recipientID)}.`);
  }
  if (respondingTo !== undefined && typeof respondingTo !== 'string') throw new Refusal('respondingTo is not a text.');
  return message as EventBusMessage;
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const show = (value: unknown) => JSON.stringify(value) ?? 'missing';

/** Reads a text from a request's data. */
export function textOf(data: unknown, name: string): string {
  const value = isRecord(data) ? data[name] : undefined;
  if (typeof value !== 'string') throw new Refusal(`The data has no text "${name}".`);
  return value;
}

/** Whether a stored value is secret and must not be logged. */
const isSecretKey = (key: unknown): boolean => typeof key === 'string' && /token|secure|credential/i.test(key);

/** A copy of a message for the log, without tokens and without the content of requests. */
export function withoutSecrets(message: EventBusMessage): EventBusMessage {
  const { action, data } = message;
  if (!isRecord(data)) return typeof data === 'string' ? { ...message, data: '…' } : message;
  const copy = { ...data };
  if (isSecretKey(data['key']) && 'value' in copy) copy['value'] = '…';
  if ('configData' in copy) copy['configData'] = '…';
  if (action === FireEvents.PRIMARY_AUTH_DONE && 'tokens' in copy) copy['tokens'] = '…';
  return { ...message, data: copy };
}
