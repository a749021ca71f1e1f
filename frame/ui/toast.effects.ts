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
import { TranslationService } from '@frame/language';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, filter, fromEvent, map, switchMap, take, tap } from 'rxjs';
import { ToastController } from './overlays';

const DURATION = 6000;
/** These are in the middle of the screen, and not opened by the user. */
const APART_FROM_TOASTS = 'ion-alert, ion-loading';
const COLORS = { [ToastType.Informational]: 'dark', [ToastType.Success]: 'success', [ToastType.Danger]: 'danger' };

/** Shows toasts, one at a time. */
@Injectable()
export class ToastEffects {
  private readonly actions = inject(Actions);
  private readonly toastController = inject(ToastController);
  private readonly translation = inject(TranslationService);
  private readonly document = inject(DOCUMENT);
  private current?: HTMLIonToastElement;
  /** The last toast that was requested. */
  private latest?: Action;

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
      this.actions.pipe(
        ofType(ShowToast, AuthActions.Logout),
        tap(() => void this.current?.dismiss()),
      ),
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
    this.actions.pipe(
      ofType(ShowToast),
      switchMap(async action => {
        this.latest = action;
        const { id, type, message, duration = DURATION } = action.payload;
        const toast = await this.toastController.create({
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
        if (this.current === toast) this.current = undefined;
        return role === 'timeout' ? ToastDismissedAutomatically({ id }) : ToastDismissedByUser({ id });
      }),
    ),
  );
}
