import type { EventBusMessage } from '@shell/common/types';
import { BROWSER_ID, BROWSER_NOTICE, fileNameOf, handOver, listenToBus, simulateBridge } from './native-bridge';

declare global {
  interface Window extends Pick<DeveloperEventBus, 'generateMessage' | 'createResponse' | 'sendMessage' | 'fireEvent'> {
    /** Set by the page. Called with every message except its own. */
    handleEventBusMessage?: (message: EventBusMessage) => void;
  }
}

/** Lets a plain page exchange messages with the shell. */
export class DeveloperEventBus {
  private readonly sender: string;
  private senderID: unknown;
  private requestID = 0;

  constructor(private readonly page: Window) {
    this.sender = fileNameOf(page);
  }

  /** Call this when the page has loaded. */
  start(): void {
    const { page } = this;
    if (page.ZUVIdProvider) {
      console.log('listening');
      this.senderID = page.ZUVIdProvider.getID();
      listenToBus(page, message => this.receive(message));
    } else {
      console.error(BROWSER_NOTICE);
      simulateBridge(page);
      if (!page.handleEventBusMessage) {
        console.error('Your page must implment the handleEventBusMessage(message) function.');
      }
    }
    page.dispatchEvent(new CustomEvent('EventBusReady', { detail: this.senderID ?? String(BROWSER_ID) }));
  }

  readonly generateMessage = (action: string, data?: unknown): EventBusMessage => ({ ...this.envelope(action), data });

  readonly createResponse = ({ action }: EventBusMessage, data?: unknown): EventBusMessage => ({
    ...this.envelope(`${action}Response`),
    ...(data !== undefined && { data }),
  });

  readonly fireEvent = (action: string): void => this.sendMessage(this.generateMessage(action, null));

  readonly sendMessage = (message: EventBusMessage): void => {
    console.log(`Sending: \n${JSON.stringify(message, null, 2)}`);
    handOver(this.page, JSON.stringify(message));
  };

  private envelope(action: string) {
    return { senderID: this.senderID, sender: this.sender, requestID: ++this.requestID, action };
  }

  private receive(message: EventBusMessage): void {
    if (message.sender === this.sender) return console.log('bounceback.');
    console.log(`Incoming message: ${JSON.stringify(message, null, 2)}`);
    this.page.handleEventBusMessage!(message);
  }
}
