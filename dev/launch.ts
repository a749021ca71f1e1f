/*
 * Sends numbered messages straight to the native bridge and logs them, along with incoming ones if
 * the page has an id provider.
 */
import { onClick } from './shared/dom';
import { fileNameOf } from './shared/native-bridge';

const name = fileNameOf(window);
/**
 * Undefined until the page has loaded, and `JSON.stringify` leaves it out of messages until then.
 */
let senderID: unknown;
let counter = 0;

function fireEvent(action: string, sender = name, requestID = ++counter, data?: unknown, recipientID?: unknown): void {
  const json = JSON.stringify({ sender, senderID, requestID, action, recipientID, data });
  console.log(`Firing event: ${json}`);
  window.ZUVEvent?.fireEvent(json);
}

Object.assign(window, { fireEvent });
onClick('launch', () => fireEvent('AuthFlowDone'));
window.addEventListener('load', () => {
  if (!window.ZUVIdProvider) return;
  senderID = window.ZUVIdProvider.getID();
  window.addEventListener('ZUVEvent', event =>
    console.log(`${name} got: ${JSON.stringify((event as CustomEvent).detail, null, 2)}`),
  );
});
