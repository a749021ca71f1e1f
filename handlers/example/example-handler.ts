/*
 * Waits for the page's shell library, registers as started, then listens to the event bus. Each
 * matching request passes from `answer` through `exampleMenu` to `send`, which wraps the menu in
 * an envelope and fires it as JSON text.
 */
import { markStarted } from '@shell/chrome/handler-loader';
import { FireEvents } from '@shell/common/constants';
import type {} from '@shell/common/lumeno-common';
import type { EventBusMessage } from '@shell/common/types';
import { exampleMenu } from './example-menu';

const HANDLER = 'example-handler';

/** Shows how a product handler works: it answers every `getMenuItems` with a menu of the developer pages. */
export class ExampleHandler {
  private senderID: unknown;
  /**
   * Last number given out. A call that passes its own number leaves it unchanged.
   */
  private requestID = 0;

  constructor(private readonly page: Window) {}

  async start(): Promise<void> {
    const { zuvReady, getProvider } = this.page.LumenoCommon;
    try {
      await zuvReady(this.page);
    } catch {
      // `start` still resolves here, but the handler isn't marked as started and never listens.
      return console.log('ZUV Ready failed to fire within the Example Handler.');
    }
    console.log('ZUV Ready has fired with the Example Handler.');
    console.log('bootstrapping example-handler');
    markStarted(this.page, HANDLER);
    // Set before listening, so that the first answer already carries it.
    this.senderID = getProvider(this.page);
    this.page.LumenoCommon.UTIL.listenToZUVEvent(({ detail }) => this.answer(detail));
  }

  /** Counts the requests, unless the caller passes a number. */
  send(action: string, data?: unknown, requestID: number | string = ++this.requestID, recipientID?: unknown): void {
    const envelope: EventBusMessage = { sender: HANDLER, senderID: this.senderID, requestID, action };
    if (recipientID !== undefined) envelope.recipientID = recipientID;
    // Only undefined leaves the field out; null is sent.
    if (data !== undefined) envelope.data = data;
    const text = JSON.stringify(envelope);
    console.log(`Firing event: ${text}`);
    this.page.LumenoCommon.fireEvent(this.page, text).catch(() => undefined);
  }

  private answer(message: EventBusMessage | null): void {
    // A null detail or any other action gets no answer.
    if (message?.action !== FireEvents.GET_MENU_ITEMS) return;
    console.log(`example-handler getMenuItems request:\n${JSON.stringify(message, null, 2)}`);
    this.send(FireEvents.MENU_ITEMS_RESP, exampleMenu(this.page.LumenoCommon.isIos(this.page)));
  }
}
