import {
  BehaviorSubject,
  concat,
  EMPTY,
  filter,
  finalize,
  first,
  fromEvent,
  map,
  NEVER,
  type Observable,
  Subject,
  type Subscription,
  take,
  timeout,
} from 'rxjs';
import { fireEvent, getProvider, zuvReady } from '../bridge';
import { outlineForLog } from '../log-outline';
import type { AnswerData, EventBusMessage } from '../types';
import { EventBusAction } from './event-bus-action';
import type { ClientLogger } from './logger';

/** How long to wait for the shell's answer, in milliseconds. */
const DEFAULT_TIMEOUT = 10_000;
/** The same for a request that the shell sends to a server. */
const HTTP_REQUEST_TIMEOUT = 20_000;
/** The same for reading and writing stored values. */
const SUCCESS_TIMEOUT = 3_000;

/** An app's client of the shell's event bus: one for the whole app. Call `init` once at start, or no answer arrives. */
export class EventBusService {
  readonly isReady = new BehaviorSubject(false);

  /**
   * The sender name of this client. The app also sends through `LumenoCommon`, which counts its requests separately:
   * with the same name, an answer to one could be taken for an answer to the other.
   */
  private readonly ownSender: string;
  private requestIdCounter = 0;
  private readonly messageListenersMap = new Map<string, Subject<EventBusMessage>>();
  private readonly messagesWaitingForResponse = new Map<number, Subject<EventBusMessage>>();
  private windowMessageSubscription?: Subscription;

  /**
   * @param appSender the app's name on the bus
   * @param provideMockedGlobalObjects true: the client works without a shell, and only logs what it would send
   * @param bridge for an app that has begun to wait for the shell's bridge before it creates this client
   */
  constructor(
    private readonly window: Window,
    private readonly logger: ClientLogger,
    private readonly appSender: string,
    private readonly provideMockedGlobalObjects?: boolean,
    bridge?: Promise<unknown>,
  ) {
    this.ownSender = `${appSender}_CLIENT`;
    if (provideMockedGlobalObjects === true) {
      this.logger.info('MOCKED EventBusService#ctor');
      this.isReady.next(true);
      return;
    }
    (bridge ?? zuvReady(window)).then(
      () => {
        this.logger.info('EventBusService#ctor LumenoCommon zuvReady .then()');
        this.isReady.next(true);
      },
      () => undefined, // Without a bridge, requests end with a timeout.
    );
  }

  /** Starts listening to the shell. */
  init(): void {
    this.windowMessageSubscription ??= fromEvent<CustomEvent<EventBusMessage>>(
      this.window.document,
      'ZUVEvent',
    ).subscribe(event => this.processEvent(event));
  }

  /** The messages with this action that others send from now on. */
  fromMessage<Data = unknown>(action: string): Observable<EventBusMessage<Data>> {
    if (!action) {
      this.logger.warn(`EventBusService: cannot listen to empty action "${action}"`);
      return EMPTY;
    }
    let listeners = this.messageListenersMap.get(action);
    if (!listeners) this.messageListenersMap.set(action, (listeners = new Subject()));
    return listeners.asObservable() as Observable<EventBusMessage<Data>>;
  }

  /** Sends a message once the bridge is ready. */
  postMessageWithoutResponse(action: string, recipientID?: unknown, data?: unknown): void {
    this.whenReady(() => {
      const requestID = this.requestIdCounter++;
      const message = {
        sender: this.ownSender,
        senderID: this.getLumenoProvider(),
        requestID,
        recipientID,
        action,
        data,
      };
      this.logger.debug(`EventBusService: sending message "${action}"`, { context: outlineForLog(message) });
      this.fireLumenoEvent(JSON.stringify(message));
    });
  }

  /**
   * Sends a request once the bridge is ready, even without a subscriber, and emits its answer. Subscribe at once: an
   * answer that comes earlier is lost. Null fields of the data are left out.
   */
  postMessageWithSingleResponse<Data = unknown>(
    action: string,
    data?: unknown,
    recipientID?: unknown,
    timeoutMs: number = action === EventBusAction.HttpRequest ? HTTP_REQUEST_TIMEOUT : DEFAULT_TIMEOUT,
  ): Observable<EventBusMessage<Data>> {
    const requestID = this.requestIdCounter++;
    const response = new Subject<EventBusMessage>();
    this.whenReady(() => {
      const message = { sender: this.ownSender, senderID: this.getLumenoProvider(), requestID, action, data };
      this.messagesWaitingForResponse.set(requestID, response);
      this.logger.debug(`EventBusService: sending message #${requestID}: "${action}"`);
      this.fireLumenoEvent(JSON.stringify(recipientID ? { ...message, recipientID } : message, leaveOutNull));
    });
    return concat(response as Observable<EventBusMessage<Data>>, NEVER).pipe(
      take(1),
      timeout(timeoutMs),
      finalize(() => this.messagesWaitingForResponse.delete(requestID)),
    );
  }

  /** Sends a request and emits the data of its answer. Fails unless the answer reports success. */
  postSuccessResponseMessage<Data extends AnswerData = AnswerData>(
    action: string,
    data?: unknown,
    recipientID?: unknown,
    timeoutMs = SUCCESS_TIMEOUT,
  ): Observable<Data> {
    const fail = (reason: string, context: unknown): never => {
      const text = `EventBusService: postSuccessResponseMessage('${action}') ${reason}`;
      this.logger.error(text, { context: outlineForLog(context) });
      throw new Error(text);
    };
    return this.postMessageWithSingleResponse<Data>(action, data, recipientID, timeoutMs).pipe(
      map(response => {
        if (!response.data) return fail('Expected data field to be defined in message.', response);
        if (response.data.success !== true) return fail('Non-success occurred.', response);
        return response.data;
      }),
    );
  }

  private whenReady(send: () => void): void {
    this.isReady.pipe(filter(Boolean), first()).subscribe(send);
  }

  private fireLumenoEvent(text: string): void {
    if (this.provideMockedGlobalObjects === true) {
      this.logger.info(`MOCKED LumenoCommon#fireEvent: ${JSON.stringify(outlineForLog(JSON.parse(text)))}`);
      return;
    }
    fireEvent(this.window, text).catch(() => undefined);
  }

  private getLumenoProvider(): unknown {
    if (this.provideMockedGlobalObjects !== true) return getProvider(this.window);
    this.logger.info('MOCKED LumenoCommon#getProvider');
    return 'tovira';
  }

  private processEvent(event: CustomEvent<EventBusMessage>): void {
    // Log only the event's own JSON, which doesn't include `detail`: there may be tokens in it.
    this.logger.info(`EventBusService: Received LumenoZuvEvent: ${JSON.stringify(event)}`);
    const message: Partial<EventBusMessage> = event.detail ?? {};
    const { sender, recipientID, respondingTo, requestID, action } = message;
    if (sender === this.ownSender || sender === this.appSender) {
      this.logger.debug('EventBusService: ignoring message sent by us');
    } else if (recipientID && recipientID !== this.getLumenoProvider()) {
      this.logger.debug(`EventBusService: ignoring message for other recipient: '${recipientID}'`);
    } else if (respondingTo === this.ownSender) {
      this.settleRequest(requestID, message as EventBusMessage);
    } else if (typeof action !== 'string') {
      this.logger.debug('EventBusService: received invalid event detail: action is not a string');
    } else {
      const listeners = this.messageListenersMap.get(action);
      this.logger.debug(`EventBusService: received ${listeners ? 'matched' : 'unmatched'} event: ${action}`);
      listeners?.next(message as EventBusMessage);
    }
  }

  private settleRequest(requestID: unknown, response: EventBusMessage): void {
    const id = parseInt(String(requestID), 10);
    if (Number.isNaN(id)) {
      this.logger.error(`EventBusService: invalid request id in response: '${requestID}'`);
      return;
    }
    this.logger.debug(`EventBusService: received response to request "${id}"`);
    const waiting = this.messagesWaitingForResponse.get(id);
    this.messagesWaitingForResponse.delete(id);
    waiting?.next(response);
    waiting?.complete();
  }
}

/** For `JSON.stringify`: leaves out null fields at every depth; a list keeps its elements. */
function leaveOutNull(this: unknown, _key: string, value: unknown): unknown {
  return value === null && !Array.isArray(this) ? undefined : value;
}
