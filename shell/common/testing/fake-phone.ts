/*
 * Plays the shell's part on the event bus in tests. Text that the page sends through the objects
 * on `page` is parsed into `sent` or `logged`, and `deliver` goes the other way with a `ZUVEvent`
 * on `document`. `answer` ties the two together: it builds its reply from a sent message. The
 * constructor leaves `window` alone.
 */
import type { EventBusMessage, NativeObjects } from '../types';

/** A phone for tests. Puts the shell's objects on `page`, collects sent messages, and delivers messages to the page. */
export class FakePhone {
  readonly sent: EventBusMessage[] = [];
  readonly logged: Record<string, unknown>[] = [];
  readonly page: NativeObjects;

  constructor(platform: 'android' | 'ios' = 'android', webviewId: unknown = 'webview-1') {
    const fireEvent = (text: string) => void this.sent.push(JSON.parse(text));
    const log = (text: string) => void this.logged.push(JSON.parse(text));
    const ZUVIdProvider = { getID: () => webviewId };
    this.page =
      platform === 'android'
        ? { ZUVIdProvider, ZuvPlatform: {}, ZUVEvent: { fireEvent }, ZUVMobileLog: { log } }
        : {
            ZUVIdProvider,
            webkit: { messageHandlers: { ZUVEvent: { postMessage: fireEvent }, ZUVMobileLog: { postMessage: log } } },
          };
  }

  /**
   * Throws instead of returning undefined, so a test that answers before the page has asked fails
   * here and not later.
   */
  get lastSent(): EventBusMessage {
    const message = this.sent.at(-1);
    if (!message) throw new Error('The page has sent nothing yet.');
    return message;
  }

  deliver(message: Partial<EventBusMessage>): void {
    document.dispatchEvent(new CustomEvent('ZUVEvent', { detail: message, bubbles: true }));
  }

  /** Answers the last message, or `request`, as the shell does. */
  answer(data: unknown, request: EventBusMessage = this.lastSent, changes: Partial<EventBusMessage> = {}): void {
    const { sender, requestID, action } = request;
    // A request with action `read` and id 7 gets `readResponse` with id 7. `changes` is spread
    // last in the delivered message, so it can replace even these fields.
    const answer = { sender: 'shell', senderID: 'shell', requestID, action: `${action}Response`, respondingTo: sender };
    this.deliver({ ...answer, data, ...changes });
  }
}
