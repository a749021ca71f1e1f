import { Injectable, inject } from '@angular/core';
import { AuthActions, pageWindow } from '@frame/contracts';
import { OpenUrlWindowService, type ReservedWindow } from '@frame/navigation/open-url-window.service';
import { Actions, ofType } from '@ngrx/effects';
import {
  defer,
  delay,
  filter,
  fromEvent,
  interval,
  map,
  merge,
  of,
  switchMap,
  take,
  takeUntil,
  type Observable,
} from 'rxjs';
import { REAUTHENTICATION_WINDOW, type ReauthenticationReturned } from './sign-in-return';

/** How often to check whether the user has closed the window, in ms. */
const WINDOW_CHECK_INTERVAL = 500;

/** The phone's plug-in that shows the identity server beside the app. */
export const identityBrowserOf = ({ cordova }: Window) =>
  cordova?.plugins?.browsertab ?? cordova?.plugins?.ASWebAuthSession;

/** In a browser, a signed-in user confirms who they are in a window beside the page. */
@Injectable({ providedIn: 'root' })
export class ReauthenticationWindow {
  private readonly page = inject(pageWindow);
  private readonly windows = inject(OpenUrlWindowService);
  private readonly loggedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  private reserved?: ReservedWindow;

  /** Call it while the tap is handled; the identity server's address takes requests. */
  reserve(): void {
    if (identityBrowserOf(this.page)) return;
    this.reserved = this.windows.reserveWindow({
      target: REAUTHENTICATION_WINDOW,
      features: 'popup,width=480,height=720',
      keepsOpener: true,
    });
  }

  /** It may be behind the page. */
  bringToFront(): void {
    this.reserved?.focus();
  }

  /** Shows the identity server. Gives the address with which it returns, or null if the user closes the window. */
  ask(address: string): Observable<string | null> {
    return defer(() => this.reserved?.show(address) ?? of(null)).pipe(
      switchMap(opened => (opened ? this.answerOf(opened) : of(null))),
      takeUntil(this.loggedOut$),
    );
  }

  close(): void {
    this.reserved?.close();
    this.reserved = undefined;
  }

  private answerOf(opened: Window): Observable<string | null> {
    const returned$ = fromEvent<MessageEvent<Partial<ReauthenticationReturned> | null>>(this.page, 'message').pipe(
      filter(({ source, origin }) => source === opened && origin === this.page.location.origin),
      map(({ data }) => (data?.kind === 'reauthenticationReturned' ? data.address : undefined)),
      filter(Boolean),
    );
    const closed$ = interval(WINDOW_CHECK_INTERVAL).pipe(
      filter(() => opened.closed),
      delay(WINDOW_CHECK_INTERVAL),
      map(() => null),
    );
    return merge(returned$, closed$).pipe(take(1));
  }
}
