import { Injectable, inject } from '@angular/core';
import { overlayOpened } from '@bindings/open-overlays';
import { DialogService } from '@frame/ui/dialog.service';
import { AlertController, oneAtATime } from '@frame/ui/overlays';
import type { AlertOptions } from '@ionic/core/components';
import { discardQuestion } from '../forms/discard-question';

/** For alerts with a text field, such as a comment on a decision. */
@Injectable({ providedIn: 'root' })
export class TextAlertService {
  private readonly alerts = inject(AlertController);
  private readonly dialogs = inject(DialogService);

  /**
   * Creates an alert, which the caller presents. Its buttons close it at once. Whatever else closes it (Escape, Back, a
   * tap outside, a tapped notification) asks first if the user has changed the text.
   */
  async create(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const alert = await this.alerts.create(options);
    const initialTexts = options.inputs?.map(({ value }) => String(value ?? ''));
    const isChanged = () =>
      Array.from(alert.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('input, textarea')).some(
        ({ value }, index) => value !== initialTexts?.[index],
      );
    const leave = oneAtATime(async () => {
      if (!isChanged() || (await this.dialogs.confirm(discardQuestion))) await alert.dismiss(undefined, 'backdrop');
    });
    // Both come before Ionic's own way of closing the alert.
    alert.addEventListener('ionAlertWillPresent', () => overlayOpened(alert, leave));
    const onTapOutside = (event: Event) => {
      event.stopPropagation();
      void leave();
    };
    alert.addEventListener('ionBackdropTap', onTapOutside, { capture: true });
    return alert;
  }

  /**
   * Call this when a button's handler keeps the alert open: says above the text field why, until the user has corrected
   * the text, and focuses the field.
   */
  refuse(alert: HTMLIonAlertElement, faultOf: (text: string) => string | undefined): void {
    const field = alert.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea')!;
    const showFault = () => {
      const fault = faultOf(field.value);
      alert.message = fault;
      field.setAttribute('aria-invalid', String(!!fault));
    };
    showFault();
    // The placeholder may say the same as the message.
    field.placeholder = '';
    field.oninput = showFault;
    // Ionic gives the message this id.
    field.setAttribute('aria-describedby', `alert-${alert.overlayIndex}-msg`);
    field.focus();
  }
}
