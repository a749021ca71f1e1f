import { Injectable, inject } from '@angular/core';
import { LoggerService, accessToken$, pageSession, runningInLumeno } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { PzrNavigationService } from '@session/workforce/pzr-navigation.service';
import { PzrUrlProvider } from '@session/workforce/pzr-url-provider';
import { type WorkforceMenuItem } from '@session/workforce/workforce-menu';
import { getIsOffline } from '@tovira/core/state/app.reducer';
import {
  Subject,
  catchError,
  combineLatest,
  firstValueFrom,
  forkJoin,
  from,
  map,
  merge,
  of,
  race,
  share,
  switchMap,
  take,
  takeUntil,
  tap,
  timeout,
  timer,
  type Observable,
} from 'rxjs';
import { abandonApiCalls, getThroughFrame, setRelayOrigin } from '../library/api-calls';
import { buildPzrSessionInfo, type PzrSessionInfo } from '../library/records';
import { PERSON_ID_KEY, setCurrentSession } from '../library/session';
import { PzrPluginService } from '../pzr-plugin.service';
import { FramePath, type PzrSignInAnswer } from '../workforce-frame-api';
import { PZR_REQUEST_TIMEOUT, PzrIframeMessagingService } from './pzr-iframe-messaging.service';
import { PzrIframeService, type PzrIframeSession } from './pzr-iframe.service';

export interface PzrConnection {
  frame: PzrIframeSession;
  signIn: PzrSignInAnswer;
  session: PzrSessionInfo;
}

/** The frame could sign in, but its next requests were refused: the browser may block its cookies. */
export class FrameSessionError extends Error {}

/** In ms. Clearing the cookies later could delete those of the next sign-in. */
const SIGN_OUT_TIMEOUT = 3000;

/** Signs the user in to the workforce product when it is first needed, and out when they sign out of the app. */
@Injectable({ providedIn: 'root' })
export class PzrConnectionService {
  private readonly frames = inject(PzrIframeService);
  private readonly messaging = inject(PzrIframeMessagingService);
  private readonly plugin = inject(PzrPluginService);
  private readonly navigation = inject(PzrNavigationService);
  private readonly auth = inject(AuthDataService);
  private readonly accessToken$ = inject(accessToken$);
  private readonly urls = inject(PzrUrlProvider);
  private readonly logger = inject(LoggerService);
  private readonly session = inject(pageSession);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly isOffline = inject(Store).selectSignal(getIsOffline);
  private readonly frameEnded$ = new Subject<void>();
  private readonly connections$ = new Subject<PzrConnection>();
  private frame?: PzrIframeSession;
  private connection?: Promise<PzrConnection>;

  /** Emits each further sign-in. */
  readonly connected$ = this.connections$.asObservable();
  /** Null for a company without the workforce product. */
  readonly origin$ = (this.urls.getPzrVanityUrl() ?? of(null)).pipe(map(url => (url ? new URL(url).origin : null)));

  connect(): Promise<PzrConnection> {
    if (this.connection) return this.connection;
    const connection: Promise<PzrConnection> = firstValueFrom(
      this.signIn().pipe(takeUntil(this.auth.onLogoutOrTenantCleared())),
    ).catch((error: unknown) => {
      if (this.connection === connection) this.connection = undefined;
      this.logger.warn('PzrConnectionService: could not connect', { error });
      throw error;
    });
    return (this.connection = connection);
  }

  /**
   * For a page that is about to be shown. In a browser, all tabs share the product's session: if another user has signed
   * in in another tab, or signed out there, this tab signs in again.
   */
  async connectForPage(): Promise<PzrConnection> {
    const connection = await this.connect();
    if (this.runningInLumeno || (await this.currentUser(connection)) === userOf(connection)) return connection;
    await this.expire();
    return this.connect();
  }

  /** Whether the session is that of another tab's user by now. */
  async isTakenOver(): Promise<boolean> {
    const connection = this.runningInLumeno ? null : await this.connection?.catch(() => null);
    const user = connection && (await this.currentUser(connection));
    return Boolean(user) && user !== userOf(connection!);
  }

  /** Call this if the product's session may have expired: the next `connect` signs in again. */
  async expire(): Promise<void> {
    const { connection } = this;
    await connection?.catch(() => null);
    if (this.connection === connection) this.connection = undefined;
  }

  disconnect(): void {
    const { frame } = this;
    this.frame = this.connection = undefined;
    this.frameEnded$.next();
    abandonApiCalls();
    this.plugin._currentSession$.next(null);
    this.navigation.clearPzrMenu();
    this.session.removeItem(PERSON_ID_KEY);
    void setCurrentSession(null);
    if (!frame) return;
    const destroyed$ = this.frames.destroyPzrIframe(frame).pipe(share({ resetOnRefCountZero: false }));
    race(destroyed$, timer(SIGN_OUT_TIMEOUT))
      .pipe(switchMap(() => this.frames.clearSessionCookies()))
      .subscribe({ error: (error: unknown) => this.logger.warn('PzrConnectionService: cookies stay', { error }) });
  }

  /** The user whose session the frame has now. Null if there is none, or if the server doesn't answer. */
  private currentUser({ frame }: PzrConnection): Promise<number | string | null> {
    const answer$ = from(getThroughFrame<PzrSignInAnswer>(frame.window, frame.targetOrigin, FramePath.startup));
    return firstValueFrom(
      answer$.pipe(
        timeout(PZR_REQUEST_TIMEOUT),
        map(({ userDetails }) => userDetails.userId),
        catchError(() => of(null)),
      ),
    );
  }

  private signIn(): Observable<PzrConnection> {
    // Tokens are renewed together, so wait for the access token: the id token may have expired.
    const idToken$ = this.accessToken$.pipe(
      take(1),
      switchMap(() => this.auth.getIdToken()),
    );
    return combineLatest([this.origin$, idToken$]).pipe(
      take(1),
      switchMap(([origin, token]) => {
        const idToken = token?.value;
        if (!origin || !idToken) throw new Error('There is no workforce product to sign in to.');
        if (this.isOffline()) throw new Error('There is no network.');
        return this.readyFrame(origin).pipe(
          switchMap(frame =>
            this.frames.login(frame, idToken).pipe(
              map(reply => {
                if (!reply) throw new Error('The frame did not sign in.');
                return frame;
              }),
            ),
          ),
        );
      }),
      switchMap(frame => this.startSession(frame)),
      tap(connection => this.connections$.next(connection)),
    );
  }

  /** A frame that has never signed in may not even have loaded, so it is replaced. */
  private readyFrame(origin: string): Observable<PzrIframeSession> {
    if (this.frame?.idToken) return of(this.frame);
    this.frameEnded$.next();
    if (this.frame) {
      this.frame.isLoggedIn$.next(false);
      this.frames.destroyPzrIframe(this.frame).subscribe();
    }
    const frame = (this.frame = this.frames.createPzrIframe(origin));
    setRelayOrigin(origin);
    merge(this.messaging.logAllWindowMessages(origin), this.messaging.getLogs(origin))
      .pipe(takeUntil(this.frameEnded$))
      .subscribe();
    return this.messaging.getHandlerReady(origin, frame.window).pipe(
      timeout(PZR_REQUEST_TIMEOUT),
      map(() => frame),
    );
  }

  private startSession(frame: PzrIframeSession): Observable<PzrConnection> {
    const { window, targetOrigin } = frame;
    return forkJoin([
      getThroughFrame<PzrSignInAnswer>(window, targetOrigin, FramePath.startup),
      getThroughFrame<{ menus: WorkforceMenuItem[] }>(window, targetOrigin, FramePath.menu),
    ]).pipe(
      catchError((cause: unknown) => {
        throw new FrameSessionError('The frame has no session after its sign-in.', { cause });
      }),
      timeout(PZR_REQUEST_TIMEOUT),
      switchMap(async ([signIn, { menus }]) => {
        const session = buildPzrSessionInfo(signIn, targetOrigin);
        const { hasPunchTile, communicationsConfig: vocora, xsrf, knownPlacesInMap } = signIn;
        Object.assign(session.mobileExtras, { hasPunchTile, vocora, xsrf, knownPlacesInMap });
        await setCurrentSession(session);
        return { signIn, session, menus };
      }),
      map(({ signIn, session, menus }) => {
        this.session.setItem(PERSON_ID_KEY, session.personId);
        this.plugin._currentSession$.next({ iframe: window, pzrSessionInfo: session });
        this.navigation.setPzrMenu(menus);
        return { frame, signIn, session };
      }),
    );
  }
}

const userOf = ({ signIn }: PzrConnection): number | string => signIn.userDetails.userId;
