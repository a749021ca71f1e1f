import { Injectable, inject } from '@angular/core';
import { SenderName, appSenderName, pageWindow, type AuthTokens, type TokenResponse } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { EventBusService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import { delay, take } from 'rxjs';
import { authFeature } from './auth.slice';
import { identityOf } from './token-entry';

/** The shell usually loads the page itself after a sign-in. If it hasn't by then, the page does. In milliseconds. */
const SHELL_HEAD_START = 1000;

/**
 * Inside the shell, a page may outlive its session: the sign-in opens above it, and another user may sign in there, or
 * one of another company. The page never takes the tokens of that session, because it would send them to the gateway of
 * its own company. It is loaded again instead, and then reads the company, the user and the tokens together.
 */
@Injectable({ providedIn: 'root' })
export class SessionOfPageService {
  private readonly eventBusService = inject(EventBusService);
  private readonly page = inject(pageWindow);
  private readonly isSignInApp = inject(appSenderName) === SenderName.ZUV_AUTH_FLOW;
  private readonly state = inject(Store).selectSignal(authFeature.selectAuthState);
  private isOver = false;

  /** Whether these tokens, which the shell stores for all web views, are of this page's session. */
  includes(response: TokenResponse): boolean {
    const { isRestored, isLoggedIn, tokens } = this.state();
    // The sign-in app begins the sessions.
    if (!response.accessToken?.value || !isRestored || this.isSignInApp) return true;
    return isLoggedIn && (!tokens.accessToken?.value || ownerOf(response) === ownerOf(tokens));
  }

  /**
   * Loads the page again when the sign-in is finished, and hides it until then. Not earlier, because the shell's user
   * data may still be those of the previous user.
   */
  startAnew(): void {
    if (this.isOver) return;
    this.isOver = true;
    const { document, location } = this.page;
    document.documentElement.hidden = true;
    this.eventBusService
      .fromMessage(FireEvents.AUTH_FLOW_DONE)
      .pipe(take(1), delay(SHELL_HEAD_START))
      .subscribe(() => location.replace(new URL('index.html', document.baseURI)));
  }
}

function ownerOf(tokens: AuthTokens): string {
  const { iss, sub } = identityOf(tokens);
  return JSON.stringify([iss, sub]);
}
