/*
 * Asks the user a yes-or-no question in an alert. Call injectConfirm where Angular allows inject,
 * such as in a field; the function that it returns keeps the services and can be called later,
 * from an event handler for example.
 */
import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';

/** Translation keys. */
interface Question {
  header: string;
  /**
   * The only one of the texts that gets the params.
   */
  message: string;
  no: string;
  yes: string;
}

export const DISCARD: Question = {
  header: 'mobile.perf.feedback.discard.header',
  message: 'mobile.perf.feedback.discard.message',
  no: 'mobile.perf.feedback.discard.keepEditing',
  yes: 'mobile.perf.feedback.discard.confirm',
};

/** Gives a function that asks the user and tells whether they said yes. */
export function injectConfirm(): (question: Question, params?: Record<string, string>) => Promise<boolean> {
  const alerts = inject(AlertController);
  const translate = inject(TranslationService);
  return async ({ header, message, no, yes }, params) => {
    const alert = await alerts.create({
      header: translate.instant(header),
      message: translate.instant(message, params),
      buttons: [
        { text: translate.instant(no), role: 'cancel' },
        { text: translate.instant(yes), role: 'confirm' },
      ],
    });
    // Requested before the alert is shown, so that even a quick answer isn't missed.
    const dismissal = alert.onDidDismiss();
    await alert.present();
    // Only the yes button has this role. The no button counts as a no, and so does a dismissal
    // without a button.
    return (await dismissal).role === 'confirm';
  };
}
