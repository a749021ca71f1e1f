import { DOCUMENT, Injectable, inject } from '@angular/core';
import { openOverlays } from '@bindings/open-overlays';
import {
  AuthActions,
  ShowToast,
  ShowToastLocalized,
  ToastDismissedAutomatically,
  ToastDismissedByUser,
  ToastType,
} from '@frame/contracts';
import { Writes } from '@frame/http/writes';
import { TranslationService } from '@frame/language';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  concatMap,
  filter,
  finalize,
  fromEvent,
  map,
  merge,
  mergeMap,
  of,
  share,
  startWith,
  switchMap,
  take,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { ToastController } from './overlays';

/** How long a toast is shown, in ms, unless it says otherwise. */
const DURATION = 6000;
/** Other toasts don't replace an error before this time, in ms, so that it can be read. */
const ERROR_READ = 4000;
/** The same for a message with a header: the next one is often about another record, and doesn't replace its news. */
const HEADER_READ = 2500;
/** These are in the middle of the screen. Only an alert with a text field comes down to the toast, above the keyboard. */
const APART_FROM_TOASTS = 'ion-alert:not(:has(input, textarea)), ion-loading';
const COLORS = { [ToastType.Informational]: 'dark', [ToastType.Success]: 'success', [ToastType.Danger]: 'danger' };

/** Shows toasts, one at a time. */
@Injectable()
export class ToastEffects {
  private readonly actions = inject(Actions);
  private readonly toastController = inject(ToastController);
  private readonly translation = inject(TranslationService);
  private readonly document = inject(DOCUMENT);
  private readonly writes = inject(Writes);
  private current?: HTMLIonToastElement;
  /** The last toast whose turn has come. */
  private latest?: Action;
  /** The last toast that others wait for, and when the user has had time to read it. */
  private awaited = { text: '', readAt: 0 };
  /**
   * The toasts to show. While the user reads an error or a message with a header, others wait: a "Saved" could otherwise
   * replace the message that another change was refused. The same text again doesn't wait, as several failures often
   * have the same cause.
   */
  private readonly inTurn$ = this.actions.pipe(
    ofType(AuthActions.Logout),
    startWith(null),
    tap(() => (this.awaited.readAt = 0)),
    switchMap(() =>
      this.actions.pipe(
        ofType(ShowToast),
        mergeMap(action => {
          const { type, header, message } = action.payload;
          const text = [header, message].join();
          // An update of the app would lose a toast that is still waiting.
          const endWaiting = this.writes.begin();
          return this.onceOthersAreRead(text).pipe(
            tap(() => {
              const time = type === ToastType.Danger ? ERROR_READ : header ? HEADER_READ : 0;
              if (time) this.awaited = { text, readAt: Date.now() + time };
            }),
            map(() => action),
            finalize(endWaiting),
          );
        }),
      ),
    ),
    share(),
  );

  readonly showToastLocalized$ = createEffect(() =>
    this.actions.pipe(
      ofType(ShowToastLocalized),
      concatMap(({ payload: { translationKey, translationParams, ...toast } }) =>
        this.translation.get(translationKey, translationParams).pipe(
          take(1),
          map(message => ShowToast({ ...toast, message })),
        ),
      ),
    ),
  );

  /** Closes a toast when a newer one comes or the user signs out. */
  readonly hideToastEarly$ = createEffect(
    () =>
      merge(this.inTurn$, this.actions.pipe(ofType(AuthActions.Logout))).pipe(tap(() => void this.current?.dismiss())),
    { dispatch: false },
  );

  /** A success message would cover the buttons of a form, or the lower entries of a menu, that the user opens next. */
  readonly makeRoom$ = createEffect(
    () =>
      fromEvent(this.document, 'zuvOverlayOpened').pipe(
        filter(() => !openOverlays().pop()?.matches(APART_FROM_TOASTS)),
        switchMap(() => this.toastController.getTop()),
        tap(toast => toast?.color === 'success' && void toast.dismiss()),
      ),
    { dispatch: false },
  );

  readonly showToast$ = createEffect(() =>
    this.inTurn$.pipe(
      switchMap(async action => {
        this.latest = action;
        const { id, type, header, message, duration = DURATION } = action.payload;
        // An update of the app waits until the user has read how a change went.
        const endReading = this.writes.begin();
        setTimeout(endReading, DURATION);
        const toast = await this.toastController.create({
          header,
          message,
          duration,
          color: COLORS[type],
          position: 'bottom',
          buttons: [{ text: this.translation.instant('pellora.CloseButton'), role: 'cancel' }],
        });
        // A newer one may have come while this one was being created.
        if (this.latest !== action) {
          toast.remove();
          return ToastDismissedAutomatically({ id });
        }
        this.current = toast;
        await toast.present();
        const { role } = await toast.onDidDismiss();
        endReading();
        if (this.current === toast) this.current = undefined;
        return role === 'timeout' ? ToastDismissedAutomatically({ id }) : ToastDismissedByUser({ id });
      }),
    ),
  );

  /** Checks again after waiting, because another such toast may have been shown meanwhile. */
  private onceOthersAreRead(nextText: string): Observable<unknown> {
    const { text, readAt } = this.awaited;
    const rest = text === nextText ? 0 : readAt - Date.now();
    return rest > 0 ? timer(rest).pipe(switchMap(() => this.onceOthersAreRead(nextText))) : of(null);
  }
}
