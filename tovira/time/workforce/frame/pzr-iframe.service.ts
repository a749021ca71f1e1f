/*
 * Creates the hidden frame, signs the user in and out through window messages, and removes the
 * frame and the cookies again. The state of a sign-in lives in the session object that
 * createPzrIframe returns and the other methods update. Signing in, signing out, removing and
 * clearing are lazy: each starts when its result is subscribed to. The frame must have reported
 * that it is ready before the login is posted, and the connection service waits for that.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { clearCookies } from '@plugins/web-session';
import { outlineForLog } from '@shell/common/log-outline';
import { BehaviorSubject, Subject, catchError, defer, from, map, of, tap, type Observable } from 'rxjs';
import { FramePath, type PzrReply } from '../workforce-frame-api';
import { PzrIframeMessagingService } from './pzr-iframe-messaging.service';

export interface PzrIframeSession {
  window: Window;
  targetOrigin: string;
  iframeId: string;
  element: HTMLIFrameElement;
  /**
   * Set by a successful login and null until then or after a failed one. The connection service
   * reuses a frame that has a token and replaces one that has none.
   */
  idToken: string | null;
  isLoggedIn$: BehaviorSubject<boolean>;
  /**
   * True from the start of a login or logout until its reply, refusal or timeout.
   */
  isLoggingInOrOut$: BehaviorSubject<boolean>;
  /**
   * Emits failed logins. Failed logouts are just logged.
   */
  error$: Subject<unknown>;
}

const NAME = '[QDL] PzrIframeService:';

/** The hidden frame that holds the user's session with the workforce product. */
@Injectable({ providedIn: 'root' })
export class PzrIframeService {
  private readonly messaging = inject(PzrIframeMessagingService);
  private readonly logger = inject(LoggerService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private frameCount = 0;

  readonly _pzrIframe$ = new BehaviorSubject<PzrIframeSession | null>(null);

  createPzrIframe(targetOrigin: string): PzrIframeSession {
    const element = this.page.document.createElement('iframe');
    // The number keeps the ids distinct while an old frame that is still signing out shares the
    // document with its successor.
    const iframeId = `pzr-session-${++this.frameCount}`;
    Object.assign(element, { id: iframeId, hidden: true, src: targetOrigin + FramePath.session });
    this.page.document.body.append(element);
    // Built after the frame is appended, because contentWindow is null for a frame outside the
    // document.
    const session: PzrIframeSession = {
      window: element.contentWindow!,
      targetOrigin,
      iframeId,
      element,
      idToken: null,
      isLoggedIn$: new BehaviorSubject(false),
      isLoggingInOrOut$: new BehaviorSubject(false),
      error$: new Subject(),
    };
    this._pzrIframe$.next(session);
    return session;
  }

  /** Emits null if the product refuses the login or doesn't respond in time. */
  login(session: PzrIframeSession, idToken: string): Observable<PzrReply | null> {
    return defer(() => {
      this.logger.info(`${NAME} Begin User Login...`);
      session.isLoggingInOrOut$.next(true);
      return this.messaging.login(session.window, session.targetOrigin, idToken);
    }).pipe(
      tap(reply => {
        // Throws a string, because an Error would be logged as "{}".
        if (!reply.result) throw `Login response did not have expected result: ${JSON.stringify(outlineForLog(reply))}`;
        this.logger.info(`${NAME} User Login Success!`);
        // The token is stored before the flag changes, so subscribers of isLoggedIn$ already find
        // it.
        session.idToken = idToken;
        session.isLoggedIn$.next(true);
      }),
      catchError((error: unknown) => {
        this.logger.error(`${NAME} User Login Error! ${JSON.stringify(error)}`);
        session.idToken = null;
        // Refusals and timeouts both end here. The stream goes on with null instead of failing, so
        // the busy flag is reset below and the caller has to check for null.
        session.error$.next(error);
        return of(null);
      }),
      tap(() => session.isLoggingInOrOut$.next(false)),
    );
  }

  /** The user is signed out afterwards, even if the frame reports a failure. */
  logout(session: PzrIframeSession): Observable<PzrReply | null> {
    return defer(() => {
      this.logger.info(`${NAME} Begin User Logout...`);
      session.isLoggingInOrOut$.next(true);
      return this.messaging.logout(session.window, session.targetOrigin);
    }).pipe(
      tap(reply => {
        if (reply.result === true) this.logger.info(`${NAME} User Logout Success!`);
        else
          this.logger.error(`${NAME} User Logout Error! Did not get expected response`, {
            context: outlineForLog(reply),
          });
      }),
      catchError((error: unknown) => {
        this.logger.error(`${NAME} User Logout Error!`, { context: error });
        return of(null);
      }),
      tap(() => {
        // Also reached after a timeout, which the step above turns into null. destroyPzrIframe
        // relies on that value to go on and remove the frame.
        session.isLoggedIn$.next(false);
        session.isLoggingInOrOut$.next(false);
      }),
    );
  }

  destroyPzrIframe(session: PzrIframeSession): Observable<void> {
    return defer(() => {
      this.logger.info(`${NAME} Destroying Iframe '${session.iframeId}'...`);
      // Without a login the removal happens at once on subscription. Otherwise it waits for the
      // logout's reply, since the request needs the frame's page to be loaded still.
      return session.isLoggedIn$.value ? this.logout(session) : of(null);
    }).pipe(
      map(() => {
        session.element.src = '';
        session.element.remove();
        this._pzrIframe$.next(null);
        this.logger.info(`${NAME} Iframe '${session.iframeId}' Destroyed`);
      }),
    );
  }

  clearSessionCookies(): Observable<unknown> {
    return defer(() => {
      // Without the cookie plugin this emits null and logs a warning, so callers don't have to
      // handle an error.
      if (!this.page.cookies?.clear) {
        this.logger.warn(`${NAME} Unable to clear Session Cookies`);
        return of(null);
      }
      this.logger.info(`${NAME} Clearing Session Cookies`);
      return from(clearCookies(this.page));
    });
  }
}
