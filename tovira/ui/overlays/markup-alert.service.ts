import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import type { AlertOptions } from '@ionic/core/components';

/** For the few alerts whose message needs HTML formatting. Other alerts show plain text. */
@Injectable({ providedIn: 'root' })
export class MarkupAlertService {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);

  /** Shows an alert whose `message` is sanitised HTML. Without `buttons`, it has an "OK" button. */
  async show({ message, ...options }: Omit<AlertOptions, 'message'> & { message: string }) {
    const { DEFAULT, sanitizeHtml } = await import('../formats/sanitize-html');
    const buttons = [{ text: this.translation.instant('pellora.OK'), role: 'cancel' }];
    // If there is a `message`, the alert's `aria-describedby` refers to that element.
    const alert = await this.alerts.create({ buttons, ...options, message: ' ' });
    const markup = sanitizeHtml(message, {
      allowedTags: DEFAULT.allowedTags,
      allowedAttributes: { ...DEFAULT.allowedAttributes, '*': ['class'] },
    });
    alert.addEventListener('ionAlertWillPresent', () => {
      const content = alert.ownerDocument.createElement('div');
      content.style.whiteSpace = 'normal';
      content.innerHTML = markup;
      alert.querySelector('.alert-message')?.append(content);
    });
    await alert.present();
    return alert;
  }
}
