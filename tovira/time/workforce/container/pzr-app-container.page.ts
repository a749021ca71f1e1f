/*
 * Runs one feature of the workforce product in an iframe and serves the messages it sends. Once
 * the page has been entered and the origin is known, it stores the frame's window, attaches the
 * listeners and starts a load. Later reloads, retries, session restarts and moves to another route
 * go through the same loads$ subject, so a new load replaces an unfinished one. The back button
 * steps through the frame's history while there is one, and otherwise unloads the frame and
 * leaves. The page's subscriptions run through follow(), which ends them when the page is
 * destroyed.
 */
import { Component, DOCUMENT, DestroyRef, ElementRef, inject, signal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { LoggerService } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FeatureFlagsService } from '@frame/feature-flags';
import { isWebAddress } from '@frame/http';
import { TitleService } from '@frame/ui';
import { NavController } from '@ionic/angular/nav-controller';
import { Store } from '@ngrx/store';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { getIsOffline } from '@tovira/core/state/app.reducer';
import { PzrNavigationService } from '@session/workforce/pzr-navigation.service';
import { SessionManagementService } from '@session/auth/session-management.service';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import {
  BehaviorSubject,
  ReplaySubject,
  Subject,
  catchError,
  combineLatest,
  defer,
  filter,
  fromEvent,
  interval,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  timeout,
  type Observable,
} from 'rxjs';
import { FrameSessionError, PzrConnectionService } from '../frame/pzr-connection.service';
import { PZR_REQUEST_TIMEOUT, PzrIframeMessagingService } from '../frame/pzr-iframe-messaging.service';
import { UnsyncedOfflinePunchesComponent } from '../offline-punch/offline-punch-entries';
import { FULL_BACK_NAVIGATION, type PzrNavigationReply } from '../workforce-frame-api';
import { DeviceRequestsService } from './device-requests.service';
import { FrameHistory, embeddedAddress } from './frame-history';
import { OutsideAppsService } from './outside-apps.service';

/**
 * What the page knows about the frame's state. It counts as ready when it is neither loading nor
 * failed, so a new page starts as not ready. Back support is set anew from the capabilities that
 * the frame reports after each successful load.
 */
export class PzrEmbeddedApp {
  readonly isLoading = new BehaviorSubject(true);
  readonly hasError = new BehaviorSubject(false);
  readonly supportFullBackNavigation = new BehaviorSubject(false);
}

/**
 * In milliseconds.
 */
const HEARTBEAT = 1000;
const NAME = 'PzrAppContainerPage:';

/** A feature of the workforce product, in a frame of its own. The session comes from the bridge's hidden frame. */
@Component({
  selector: 'pzr-app-container-page',
  imports: [PlaSharedModule, UnsyncedOfflinePunchesComponent],
  providers: [OutsideAppsService],
  templateUrl: './pzr-app-container.page.html',
  styles: `
    .layout {
      position: relative;
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    iframe {
      flex: 1;
      width: 100%;
      border: 0;
    }
    /* The app doesn't hear of touches in the frame. On iPhones, users swipe from here to go back. */
    :host-context(.plt-ios) .edge {
      position: absolute;
      inset: 0 auto 0 0;
      width: 1rem;
    }
  `,
})
export class PzrAppContainerPage {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly device = inject(DeviceDetailsService);
  private readonly navController = inject(NavController);
  private readonly urlOpener = inject(OpenUrlWindowService);
  private readonly navigation = inject(PzrNavigationService);
  private readonly connection = inject(PzrConnectionService);
  private readonly messaging = inject(PzrIframeMessagingService);
  private readonly outsideApps = inject(OutsideAppsService);
  private readonly requests = inject(DeviceRequestsService);
  /**
   * Read once, so a page stays with the same feature for its whole life.
   */
  private readonly symbolicId = inject(ActivatedRoute).snapshot.paramMap.get('symbolicId') ?? '';
  /**
   * A load reads the frame's window and origin, so both must be set before this emits.
   */
  private readonly loads$ = new Subject<void>();
  /** If the frame rejects the new session as well, an error is shown instead of an endless loop. */
  private isRestarting = false;
  private readonly history = new FrameHistory();

  /** Offline, the app's banner has the link to the waiting punches. */
  protected readonly isOffline = this.store.selectSignal(getIsOffline);
  /**
   * A translation key, not the translated text.
   */
  protected readonly failureText = signal('');

  readonly pzrIframe = viewChild<ElementRef<HTMLIFrameElement>>('frame');
  readonly pzrEmbeddedApp = new PzrEmbeddedApp();
  readonly pageInView$ = new BehaviorSubject(false);
  /**
   * Starts with the menu's text. load() fills it in later if the menu wasn't there yet, and titles
   * from the frame replace it.
   */
  readonly pageTitle$ = new BehaviorSubject(this.navigation.pzrMenuItemsMap.get(this.symbolicId)?.text ?? '');
  readonly iframeContainerTitle$ = this.pageTitle$.asObservable();
  readonly pzrWindow$ = new BehaviorSubject<Window | null>(null);
  readonly targetOrigin$ = new BehaviorSubject<string | null>(null);
  /**
   * These are the history's own subjects, not copies: a value sent here changes what load() and
   * the back button see.
   */
  readonly currentRoute$ = this.history.currentRoute$;
  readonly historyStack$ = this.history.stack$;
  readonly fileExportWindowOpened$ = this.outsideApps.fileExportWindowOpened$;
  /**
   * It replays, so that a stream followed after the page is destroyed, for example when an awaited
   * call ends late, completes at once.
   */
  readonly onDestroy$ = new ReplaySubject<void>(1);
  readonly pageActions$ = of<AppBarAction[]>([
    {
      icon: 'refresh',
      description: { translationKey: 'velquist.reload' },
      isPrimary: true,
      handler: () => this.reload(),
    },
  ]);

  /**
   * Bound, because listen() passes these on as bare functions, which would otherwise lose their
   * service.
   */
  readonly provideWifiInformation = this.requests.provideWifiInformation.bind(this.requests);
  readonly challengeBiometrics = this.requests.challengeBiometrics.bind(this.requests);
  readonly doScan = this.requests.doScan.bind(this.requests);

  constructor() {
    const sessionManagementService = inject(SessionManagementService);
    const title = inject(TitleService);
    const document = inject(DOCUMENT);
    inject(DestroyRef).onDestroy(() => this.onDestroy$.next());
    // After the first tick, combineLatest also emits when the view changes, so a page that comes
    // back sends a beat without waiting for the next second.
    this.follow(combineLatest([this.pageInView$, interval(HEARTBEAT)]), ([isInView]) => {
      if (isInView && this.pzrIframe()) sessionManagementService.iframePageInView();
    });
    // A covered page may still get a new title. It is held back until the page is in view, so that
    // it doesn't replace the title of the page in front.
    this.follow(combineLatest([this.pageTitle$, this.pageInView$]), ([text, isInView]) => {
      if (text && isInView) title.setTitle(text);
    });
    // switchMap drops a load that is still running when the next one starts. load() catches its
    // own errors; if one got through, this subscription would end and no retry would work.
    this.follow(this.loads$.pipe(switchMap(() => this.load())));
    // A frame that is loading or has failed is left out: it has no working session to check.
    const tabIsBack$ = fromEvent(document, 'visibilitychange').pipe(
      filter(() => !document.hidden && this.pageInView$.value && this.isFrameReady),
    );
    this.follow(tabIsBack$.pipe(switchMap(() => this.connection.isTakenOver())), isTakenOver => {
      if (isTakenOver) this.loads$.next();
    });
  }

  /** Not earlier: Ionic moves a new page within the document, and a moved frame loads again. */
  ionViewDidEnter(): void {
    this.pageInView$.next(true);
    // The window is already known when the user comes back to this page. Going on would attach all
    // listeners twice and load the feature again.
    if (this.pzrWindow$.value) return;
    this.follow(this.connection.origin$.pipe(take(1)), origin => {
      // Without an origin there is nothing to load, so the page closes.
      if (!origin) return this.leave();
      const frameWindow = this.pzrIframe()!.nativeElement.contentWindow!;
      this.pzrWindow$.next(frameWindow);
      this.targetOrigin$.next(origin);
      // The listeners come before the load, so that messages sent while the frame starts up aren't
      // lost.
      this.listen(frameWindow, origin);
      this.loads$.next();
    });
  }

  ionViewWillLeave(): void {
    this.pageInView$.next(false);
  }

  backButtonClicked(): void {
    // This must come before the length check below. With one closed layer left, the history
    // becomes empty here and the click leaves the page, instead of asking the frame to close that
    // layer again.
    this.history.forgetClosedLayer();
    const [frameWindow, origin] = [this.pzrWindow$.value, this.targetOrigin$.value];
    if (!frameWindow || !origin) {
      const context = { pzrWindow: !!frameWindow, targetOrigin: !!origin };
      this.logger.warn(`${NAME} unexpected back button clicked: ~null window and/or origin`, { context });
    } else if (this.fileExportWindowOpened$.value && this.device.isIOS()) {
      this.fileExportWindowOpened$.next(false);
      this.loads$.next();
    } else if (!this.isFrameReady) this.leave();
    else if (this.historyStack$.value.length) this.doOnBackFlow(frameWindow, origin);
    else this.follow(this.doOnUnloadFlow(frameWindow, origin));
  }

  doOnBackFlow(frameWindow: Window, origin: string): void {
    // Taken before the question, because the history can change until the reply comes. Two quick
    // clicks on ['/a', '/b'] that share one reply both cut this same list, so ['/a'] remains and
    // only one step is lost.
    const stack = this.historyStack$.value;
    // A failed or unanswered request becomes null, which leaves the page, so the user isn't stuck
    // with a silent frame.
    const reply$ = this.messaging.goBack(frameWindow, origin, this.history.previous).pipe(catchError(() => of(null)));
    this.follow(reply$, reply => {
      if (!reply) return this.leave();
      // The frame has dealt with the step itself or refuses it, so its history stays as it is.
      if (reply.result?.cancel === true) return;
      this.history.pop(stack, this.pzrEmbeddedApp.supportFullBackNavigation.value);
    });
  }

  /**
   * Nothing happens until someone subscribes. Null means that the frame wasn't asked or didn't
   * answer, and both count as consent; only an explicit cancel keeps the page open. With
   * stayOnPage, the caller gets the reply and decides what follows.
   */
  doOnUnloadFlow(frameWindow: Window, origin: string, stayOnPage = false): Observable<PzrNavigationReply | null> {
    return this.flags.isOn('PZR_ON_UNLOAD_POST_MESSAGE_SUPPORTED').pipe(
      take(1),
      switchMap(isSupported => {
        if (isSupported) return this.messaging.doUnload(frameWindow, origin);
        this.logger.debug(`${NAME} PZR_ON_UNLOAD_POST_MESSAGE_SUPPORTED disabled, falling back to OnBack`);
        return of(null);
      }),
      tap(reply =>
        this.logger.debug(
          reply?.result?.cancel === true
            ? `${NAME} cancelling onUnload because PZR responded with cancellation request.`
            : `${NAME} continuing onUnload because PZR responded without cancellation request.`,
        ),
      ),
      catchError(() => of(null)),
      tap(reply => reply?.result?.cancel !== true && !stayOnPage && this.leave()),
    );
  }

  protected retry(): void {
    // The user asked for this load, so the frame may request one new session again before an error
    // is shown.
    this.isRestarting = false;
    this.loads$.next();
  }

  private get isFrameReady(): boolean {
    return !this.pzrEmbeddedApp.isLoading.value && !this.pzrEmbeddedApp.hasError.value;
  }

  /**
   * There is no error handler here: an error ends the stream and is reported by RxJS as unhandled.
   * Streams that are expected to fail need their own catchError first.
   */
  private follow<Value>(stream$: Observable<Value>, next?: (value: Value) => unknown): void {
    stream$.pipe(takeUntil(this.onDestroy$)).subscribe(next);
  }

  private listen(frameWindow: Window, origin: string): void {
    const { messaging, requests } = this;
    // Other pages of this kind may be open below this one, and get messages from the same origin.
    const on = <Value>(stream$: Observable<Value>, next: (value: Value) => unknown) =>
      this.follow(stream$.pipe(filter(() => this.pageInView$.value)), next);
    // Each request brings its own callback, so answers that finish in a different order still
    // reach the right request.
    const answer = <Reply>(stream$: Observable<{ responseCallback: Reply }>, run: (reply: Reply) => unknown) =>
      on(stream$, ({ responseCallback }) => run(responseCallback));

    // An empty title is ignored and the last one stays.
    on(messaging.getTitleUpdates(origin), title => title && this.pageTitle$.next(title));
    on(messaging.getNavigationForwards(origin), url => this.history.push(url));
    on(messaging.getNavigationRequests(origin), url => this.open(url, origin));
    on(messaging.getFileExports(origin), file => this.outsideApps.exportFile(file));
    on(messaging.getLaunchNativeMap(origin), message => this.outsideApps.launchMap(message));
    on(messaging.getLaunchUniversalLink(origin), message => this.outsideApps.openMessaging(message));
    on(messaging.getSessionRestarts(origin), () => this.restartSession());
    answer(messaging.getWifiInformationRequests(origin, frameWindow), this.provideWifiInformation);
    answer(messaging.getChallengeBiometricsRequests(origin, frameWindow), this.challengeBiometrics);
    answer(messaging.getScanRequest(origin, frameWindow), this.doScan);
    answer(messaging.getIsGeoAvailableMessages(origin, frameWindow), reply => requests.tellGeoAvailability(reply));
    answer(messaging.getGeoCoordinatesRequests(origin, frameWindow), reply => requests.provideCoordinates(reply));
    answer(messaging.getRequestLocationPermission(origin, frameWindow), reply =>
      requests.requestLocationPermission(reply),
    );
  }

  /** Shows the current route, or the feature's own at first. The history starts again from there. */
  private load(): Observable<unknown> {
    const { isLoading, hasError, supportFullBackNavigation } = this.pzrEmbeddedApp;
    const [frameWindow, origin] = [this.pzrWindow$.value!, this.targetOrigin$.value!];
    hasError.next(false);
    isLoading.next(true);
    // With defer, even an error thrown directly by the call reaches catchError below.
    return defer(() => this.connection.connectForPage()).pipe(
      switchMap(() => {
        const feature = this.navigation.pzrMenuItemsMap.get(this.symbolicId);
        // At first there is no current route and the feature's own is used. After open() or on a
        // reload, the current route wins.
        const route = this.currentRoute$.value || feature?.uri;
        if (!route) throw new Error(`The user has no feature ${this.symbolicId}.`);
        // Throws for a route on another origin, before the history or the frame is touched.
        const address = embeddedAddress(route, origin);
        this.pageTitle$.next(this.pageTitle$.value || (feature?.text ?? ''));
        // The route becomes the new start and the stack is emptied. After a move to /c, for
        // example, the back button leaves the page and doesn't return to the route before.
        this.history.startAt(route);
        // Setting `src` again would add an entry to the browser's history.
        frameWindow.location.replace(address);
        return this.messaging.getHandlerReady(origin, frameWindow).pipe(timeout(PZR_REQUEST_TIMEOUT));
      }),
      tap(capabilities => {
        // The frame has accepted the session, so a later expiry may restart it once more.
        this.isRestarting = false;
        supportFullBackNavigation.next(capabilities.includes(FULL_BACK_NAVIGATION));
        isLoading.next(false);
      }),
      catchError((error: unknown) => of(this.fail(error))),
    );
  }

  private fail(error: unknown): void {
    this.logger.warn(`${NAME} could not show the feature`, { error });
    this.failureText.set(error instanceof FrameSessionError ? 'velquist.sessionError' : 'velquist.loadError');
    // The error is set before loading ends. In the other order, the frame would count as ready for
    // a moment.
    this.pzrEmbeddedApp.hasError.next(true);
    this.pzrEmbeddedApp.isLoading.next(false);
  }

  private reload(): void {
    // A frame that isn't ready can't be asked whether it agrees, so it is loaded again right away.
    if (!this.isFrameReady) return this.retry();
    this.follow(this.doOnUnloadFlow(this.pzrWindow$.value!, this.targetOrigin$.value!, true), reply => {
      if (reply?.result?.cancel !== true) this.retry();
    });
  }

  private async restartSession(): Promise<void> {
    // This is the second request without a successful load or a retry in between.
    if (this.isRestarting) return this.fail(new FrameSessionError('The new session does not count in the frame.'));
    // Set before the wait, so that a request that arrives meanwhile counts as the second one.
    this.isRestarting = true;
    // The old session must be given up before the load connects, which is why this is awaited.
    await this.connection.expire();
    this.loads$.next();
  }

  private open(url: string, origin: string): void {
    // A relative address is resolved against the product's origin, so /c stays in the frame. Text
    // that can't be parsed gives null and is ignored.
    const address = URL.canParse(url, origin) ? new URL(url, origin) : null;
    if (address?.origin === origin) {
      // Set without a push, because load() reads the route from here and starts the history again
      // with it.
      this.currentRoute$.next(address.href);
      this.loads$.next();
    } else if (address && isWebAddress(address.href)) this.urlOpener.openInSystemBrowser(address.href);
  }

  private leave(): void {
    // replaceUrl takes this page out of the browser's history, so that going back from home
    // doesn't open it again.
    void this.navController.navigateBack('/home', { replaceUrl: true });
  }
}
