/*
 * Turns the page's "message" events into one stream per kind of frame message, and posts the app's
 * own messages to the frames. Incoming data passes a filter on origin, then one on action, and is
 * logged before it is mapped; requests from the frame also get a callback that posts the answer.
 * Outgoing messages carry a number from a shared counter, by which the reply is recognised. A map
 * of pending requests lets callers with the same key share one reply.
 */
import { Injectable, inject } from '@angular/core';
import { AppLogLevel, LoggerService, pageWindow } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { outlineForLog } from '@shell/common/log-outline';
import { EMPTY, combineLatest, filter, fromEvent, map, share, take, tap, timeout, type Observable } from 'rxjs';
import {
  LAYER_WITHOUT_URL,
  PZR_FILE_EXPORT_ACTION,
  PZR_IFRAME_SOURCE,
  PZR_UNIVERSAL_LINK_ACTION,
  type PzrFileExport,
  type PzrIframeMessage,
  type PzrLinkMessage,
  type PzrMapMessage,
  type PzrNavigationReply,
  type PzrReply,
} from '../workforce-frame-api';

/**
 * In ms. The default wait for a reply, and also the limit that the connection service sets for a
 * new frame to become ready and for its startup calls.
 */
export const PZR_REQUEST_TIMEOUT = 60_000;

/**
 * The tuple gives the arguments of the callback, so a handler passes plain values and the method
 * that made the request decides which fields the frame receives.
 */
type PzrRequest<Reply extends unknown[]> = PzrIframeMessage & { responseCallback: (...reply: Reply) => void };
export type WifiReply = [isWifiAvailable: boolean, ssid: string | null, bssid: string | null];
export type BiometricsReply = [isBiometricAuthAvailable: boolean, result: boolean];
export type ScanReply = [scanResult: unknown, error?: unknown];
export type CoordinatesReply = [isGeoAvailable: boolean, spoofed: boolean, timeStamp: unknown, coordinates: unknown];

type FrameEvent = MessageEvent<PzrIframeMessage | null>;

/**
 * The key type is unknown because the level comes unchecked from the frame. A level that is not
 * listed here, or a missing one, is logged as debug.
 */
const LOG_LEVELS = new Map<unknown, AppLogLevel>([
  ['trace', AppLogLevel.trace],
  ['info', AppLogLevel.info],
  ['warn', AppLogLevel.warn],
  ['error', AppLogLevel.error],
  ['silent', AppLogLevel.silent],
]);
const source = PZR_IFRAME_SOURCE;

/** The window messages between the app and the workforce product's frames. Messages from other origins are ignored. */
@Injectable({ providedIn: 'root' })
export class PzrIframeMessagingService {
  private readonly page = inject(pageWindow);
  private readonly logger = inject(LoggerService);
  private readonly featureFlagsService = inject(FeatureFlagsService);
  /**
   * An entry exists while its request is pending. It goes with the reply, an error or the end of
   * the last subscription.
   */
  private readonly activeSequentialPostMessages = new Map<string, Observable<PzrReply>>();
  /**
   * Shared by all frames, so two requests of this service that are pending at once can't have the
   * same number. The first one is 1.
   */
  private requestCounter = 0;

  // Notifications from the frame

  logAllWindowMessages(origin: string): Observable<FrameEvent> {
    // Log messages are left out because getLogs handles them. A message without data passes the
    // filter, which is why the action is read with "?.".
    return this.eventsFrom(origin).pipe(
      filter(({ data }) => data?.action !== 'log'),
      tap(({ data }) =>
        this.logger.debug(`PzrIframeMessaging: Received a message "${data?.action}" from "${origin}"`, {
          context: outlineForLog(data),
        }),
      ),
    );
  }

  getLogs(origin: string): Observable<[boolean, PzrIframeMessage]> {
    // Nothing is logged until the flag has its first value, and of the messages that came before
    // it just the latest is kept. If the flag emits again, the latest message is handled again.
    return combineLatest([this.featureFlagsService.isOn('PZR_ALLOW_LOGS'), this.messages(origin, ['log'])]).pipe(
      tap(([isAllowed, { level, message }]) => {
        // This suppresses the logging alone: the pair is still emitted to subscribers.
        if (!isAllowed) return;
        this.logger.message(
          LOG_LEVELS.get(level) ?? AppLogLevel.debug,
          `PzrIframeMessaging: Received logs: '${String(message)}'`,
        );
      }),
    );
  }

  getTitleUpdates(origin: string): Observable<string> {
    return this.received(origin, ['setTitle'], 'a setTitle').pipe(map(({ title }) => String(title ?? '')));
  }

  /** @param frameWindow only messages from this frame, if there are several of the same origin */
  getHandlerReady(origin: string, frameWindow?: Window): Observable<unknown[]> {
    // Events are not replayed, so subscribe in the same task that creates the frame, as the
    // connection service does. The stream completes after the first match.
    return this.messages(origin, ['handlerReady'], frameWindow).pipe(
      take(1),
      tap(data =>
        this.logger.info('[QDL] PzrIframeMessaging: Received handlerReady message', { context: outlineForLog(data) }),
      ),
      map(({ capabilities }) => (Array.isArray(capabilities) ? capabilities : [])),
    );
  }

  getNavigationRequests(origin: string): Observable<string> {
    return this.received(origin, ['navigationRequest']).pipe(map(({ url }) => String(url ?? '')));
  }

  getNavigationForwards(origin: string): Observable<string> {
    // With "||" an empty URL also becomes the placeholder, whereas getNavigationRequests passes an
    // empty URL on as it is.
    return this.received(origin, ['navigateForward', 'navigatedForward']).pipe(
      map(({ url }) => String(url || LAYER_WITHOUT_URL)),
    );
  }

  getSessionRestarts(origin: string): Observable<true> {
    return this.received(origin, ['reStartSession']).pipe(map(() => true));
  }

  getFileExports(origin: string): Observable<PzrFileExport> {
    return this.received(origin, [PZR_FILE_EXPORT_ACTION], `a ${PZR_FILE_EXPORT_ACTION}`).pipe(
      map(message => {
        // All listeners of an event get the same data object. Without the copy, the change of the
        // file name below would show up in theirs.
        const copy: PzrFileExport = structuredClone(message);
        if (typeof copy.data?.fileName === 'string') {
          // The folder goes first, since its own name contains a space that the second step would
          // replace: "/Report Output/Time Card 08:30.pdf" becomes "Time-Card-08-30.pdf".
          copy.data.fileName = copy.data.fileName.replace('/Report Output/', '').replace(/[:\s]/g, '-');
        }
        return copy;
      }),
    );
  }

  getLaunchNativeMap(origin: string): Observable<PzrMapMessage> {
    return this.received(origin, ['launchNativeMap']).pipe(map(message => structuredClone(message)));
  }

  getLaunchUniversalLink(origin: string): Observable<PzrLinkMessage> {
    return this.received(origin, [PZR_UNIVERSAL_LINK_ACTION]).pipe(map(message => structuredClone(message)));
  }

  // Requests from the frame

  getIsGeoAvailableMessages(origin: string, frameWindow: Window) {
    return this.requests(origin, frameWindow, 'isGeoAvailable', (result: boolean) => ({ source, result }));
  }

  getRequestLocationPermission(origin: string, frameWindow: Window) {
    return this.requests(origin, frameWindow, 'requestLocationPermission', (result: boolean) => ({ source, result }));
  }

  getGeoCoordinatesRequests(origin: string, frameWindow: Window) {
    const reply = (...[isGeoAvailable, spoofed, timeStamp, coordinates]: CoordinatesReply) => ({
      source,
      isGeoAvailable,
      spoofed,
      timeStamp,
      coordinates,
    });
    return this.requests(origin, frameWindow, 'getGeoCoordinates', reply);
  }

  getWifiInformationRequests(origin: string, frameWindow: Window) {
    const reply = (...[isWifiAvailable, ssid, bssid]: WifiReply) => ({ source, isWifiAvailable, ssid, bssid });
    return this.requests(origin, frameWindow, 'getWifiInformation', reply);
  }

  getScanRequest(origin: string, frameWindow: Window) {
    // An omitted error is posted as null, so the field is there in both cases.
    const reply = (...[scanResult, error = null]: ScanReply) => ({ scanResult, error });
    return this.requests(origin, frameWindow, 'scan', reply, 'request scan');
  }

  getChallengeBiometricsRequests(origin: string, frameWindow: Window) {
    const reply = (...[isBiometricAuthAvailable, result]: BiometricsReply) => ({
      source,
      isBiometricAuthAvailable,
      result,
    });
    return this.requests(origin, frameWindow, 'challengeBiometrics', reply);
  }

  // Requests from the app

  /** Posts once per call and asynchronously, so that callers who subscribe right away don't miss the reply. */
  postMessage(
    message: PzrIframeMessage,
    expectsReply: boolean,
    targetWindow: Window,
    targetOrigin: string,
    timeoutMs = PZR_REQUEST_TIMEOUT,
  ): Observable<PzrReply> {
    // This runs on the call itself, not on subscription: subscribing twice to the result doesn't
    // send the message twice.
    const requestId = ++this.requestCounter;
    // The number and the source come last, so they replace fields of the same name in the message.
    const outgoing = { ...message, requestId, source };
    setTimeout(() => this.post(outgoing, targetWindow, targetOrigin));
    // Completes without a value, so waiting for a first value here would fail.
    if (!expectsReply) return EMPTY;
    // The time limit counts from the subscription. A reply that comes after it is dropped, because
    // nothing listens for that number any longer.
    return this.eventsFrom(targetOrigin).pipe(
      map(({ data }) => data),
      filter((data): data is PzrReply => data?.requestId === requestId),
      take(1),
      timeout(timeoutMs),
      tap({
        next: reply =>
          this.logger.info('PzrIframeMessagingService: received response', { context: outlineForLog(reply) }),
        error: (error: unknown) =>
          this.logger.warn(`PzrIframeMessagingService: unexpected error with request ${requestId}`, {
            error,
            context: outlineForLog(outgoing),
          }),
      }),
    );
  }

  /** While a request with this key is pending, further ones share its reply instead of being sent. */
  postSequentialMessage(
    key: string,
    message: PzrIframeMessage,
    targetWindow: Window,
    targetOrigin: string,
  ): Observable<PzrReply> {
    const active = this.activeSequentialPostMessages;
    if (active.has(key)) return active.get(key)!;
    // The comparison protects a newer request. The reply releases the key, a subscriber may then
    // post again with the same key, and when the first stream is finalized afterwards, it must not
    // delete the new entry.
    const release = () => void (active.get(key) === reply$ && active.delete(key));
    // Sharing gives all callers one listener and one time limit. The result has to be subscribed
    // to, because the key is released by events of that subscription.
    const reply$: Observable<PzrReply> = this.postMessage(message, true, targetWindow, targetOrigin).pipe(
      tap({ next: release, error: release, finalize: release }),
      share(),
    );
    active.set(key, reply$);
    return reply$;
  }

  login(frameWindow: Window, origin: string, idToken: string): Observable<PzrReply> {
    return this.postMessage({ action: 'login', idToken }, true, frameWindow, origin);
  }

  logout(frameWindow: Window, origin: string): Observable<PzrReply> {
    return this.postMessage({ action: 'logout' }, true, frameWindow, origin);
  }

  goBack(frameWindow: Window, origin: string, previousUrl: string): Observable<PzrNavigationReply> {
    const message = { action: 'goBack', previousUrl };
    // The key doesn't contain the URL: a second call while one is pending gets the first one's
    // reply, even if its previousUrl differs.
    return this.postSequentialMessage('goBack', message, frameWindow, origin) as Observable<PzrNavigationReply>;
  }

  doUnload(frameWindow: Window, origin: string): Observable<PzrNavigationReply> {
    const message = { action: 'doUnload' };
    return this.postSequentialMessage('doUnload', message, frameWindow, origin) as Observable<PzrNavigationReply>;
  }

  private eventsFrom(origin: string): Observable<FrameEvent> {
    // Each subscription adds its own listener and removes it when it ends.
    return fromEvent<FrameEvent>(this.page, 'message').pipe(filter(event => event.origin === origin));
  }

  private messages(origin: string, actions: unknown[], frameWindow?: Window): Observable<PzrIframeMessage> {
    // Null data has no action and so matches none, which makes the non-null assertion in the next
    // step valid.
    return this.eventsFrom(origin).pipe(
      filter(event => actions.includes(event.data?.action) && (!frameWindow || event.source === frameWindow)),
      map(({ data }) => data!),
    );
  }

  private received(origin: string, actions: string[], nameInLog?: string): Observable<PzrIframeMessage> {
    return this.messages(origin, actions).pipe(
      tap(message =>
        this.logger.info(`PzrIframeMessaging: Received ${nameInLog ?? message.action} message`, {
          context: outlineForLog(message),
        }),
      ),
    );
  }

  private requests<Reply extends unknown[]>(
    origin: string,
    frameWindow: Window,
    action: string,
    fieldsOf: (...reply: Reply) => PzrIframeMessage,
    nameInLog?: string,
  ): Observable<PzrRequest<Reply>> {
    return this.received(origin, [action], nameInLog).pipe(
      map(data => ({
        ...data,
        // Nothing is posted until the handler calls this. The frame's own requestId goes back with
        // the answer, so that the frame can match the two.
        responseCallback: (...reply: Reply) =>
          this.post({ requestId: data.requestId, ...fieldsOf(...reply) }, frameWindow, origin),
      })),
    );
  }

  private post(message: PzrIframeMessage, targetWindow: Window, targetOrigin: string): void {
    this.logger.info('PzrIframeMessagingService: sending postMessage', { context: outlineForLog(message) });
    // The browser drops the message without an exception if the window's document has another
    // origin by now. A caller who expects a reply then runs into the time limit.
    targetWindow.postMessage(message, targetOrigin);
  }
}
