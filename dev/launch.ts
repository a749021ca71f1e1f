import { onClick } from './shared/dom';
import { fileNameOf } from './shared/native-bridge';

const name = fileNameOf(window);
const senderID = window.ZUVIdProvider?.getID();
let counter = 0;

function fireEvent(action: string, sender = name, requestID = ++counter, data?: unknown, recipientID?: unknown): void {
  const json = JSON.stringify({ sender, senderID, requestID, action, recipientID, data });
  console.log(`Firing event: ${json}`);
  window.ZUVEvent?.fireEvent(json);
}

Object.assign(window, { fireEvent });
onClick('launch', () => fireEvent('AuthFlowDone'));
if (window.ZUVIdProvider) {
  window.addEventListener('ZUVEvent', event =>
    console.log(`${name} got: ${JSON.stringify((event as CustomEvent).detail, null, 2)}`),
  );
}
