import { DOCUMENT, Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { runningInLumeno } from '@frame/contracts';
import { first, map, of, switchMap, tap, timer } from 'rxjs';

/**
 * How long the splash screen stays if the user is still signed in, in milliseconds. Most users are in the product app by
 * then, and needn't wait for a spinner to load.
 */
const TIME_FOR_SIGNED_IN_USERS = 1000;

/** The splash screen of `index.html`, which stays until the first page is open. */
@Injectable({ providedIn: 'root' })
export class SplashScreen {
  private readonly element = inject(DOCUMENT).getElementById('splash');
  private readonly runningInLumeno = inject(runningInLumeno);

  readonly isOver = toSignal(
    inject(Router).events.pipe(
      first(event => event instanceof NavigationEnd),
      switchMap(({ urlAfterRedirects }) => {
        const isSignedIn = this.runningInLumeno && /home|post-logon/.test(urlAfterRedirects);
        return isSignedIn ? timer(TIME_FOR_SIGNED_IN_USERS) : of(0);
      }),
      tap(() => this.element?.remove()),
      map(() => true),
    ),
    { initialValue: false },
  );
}
