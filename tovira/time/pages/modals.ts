import { ElementRef, inject, type Type } from '@angular/core';
import { TranslationService } from '@frame/language';
import { AlertController, ModalController, ToastController } from '@frame/ui/overlays';
import { Store, type Action } from '@ngrx/store';
import { SentForms } from './sent-forms.service';

/** Opens a component as a modal. A second tap counts only once the modal of the first is there. */
export function injectOpenModal() {
  const modals = inject(ModalController);
  const toasts = inject(ToastController);
  let isOpening = false;
  return async <T>(component: Type<T> | Promise<Type<T>>, componentProps?: Partial<T>): Promise<void> => {
    if (isOpening) return;
    isOpening = true;
    try {
      // The notice of the last save would lie over this modal's buttons. A refusal stays.
      const toast = await toasts.getTop();
      if (toast?.color === 'success') void toast.dismiss();
      await (await modals.create({ component: await component, componentProps, cssClass: 'tmb-form' })).present();
    } finally {
      isOpening = false;
    }
  };
}

/** For a modal's component: closes it and dispatches its outcome, once, however often it is tapped while it leaves. */
export function injectCloseWith() {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const store = inject(Store);
  let isClosed = false;
  return async (action?: Action): Promise<void> => {
    if (isClosed) return;
    isClosed = true;
    if (action) store.dispatch(action);
    await host.closest('ion-modal')?.dismiss();
  };
}

/**
 * The same for a form: it comes back with what the user has entered if the action fails, whose effect has to follow it
 * with `SentForms`. What is given besides goes to whoever waits for the modal.
 */
export function injectSendForm() {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const store = inject(Store);
  const sentForms = inject(SentForms);
  let isSent = false;
  return (action: Action, data?: unknown): void => {
    if (isSent) return;
    isSent = true;
    const modal = host.closest('ion-modal');
    if (modal) void sentForms.close(modal, action, () => (isSent = false), data);
    store.dispatch(action);
  };
}

/** Asks before something that cannot be taken back. Both arguments are translation keys. */
export function injectConfirm() {
  const alerts = inject(AlertController);
  const translation = inject(TranslationService);
  return async (question: string, answer: string, params?: Record<string, unknown>): Promise<boolean> => {
    const alert = await alerts.create({
      header: translation.instant(question, params),
      buttons: [
        { text: translation.instant('pellora.Cancel'), role: 'cancel' },
        { text: translation.instant(answer), role: 'confirm' },
      ],
    });
    await alert.present();
    return (await alert.onDidDismiss()).role === 'confirm';
  };
}
