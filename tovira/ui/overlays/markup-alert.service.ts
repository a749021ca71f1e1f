import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import type { AlertOptions } from '@ionic/core/components';

/** For the few alerts whose message needs formatting. All others show their message as text. */
@Injectable({ providedIn: 'root' })
export class MarkupAlertService {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);

  /** Presents an alert whose `message` is markup, sanitised. Without `buttons` it has "OK". */
  async show({ message, ...options }: Omit<AlertOptions, 'message'> & { message: string }) {
    const { DEFAULT, sanitizeHtml } = await import('../formats/sanitize-html');
    const buttons = [{ text: this.translation.instant('pellora.OK'), role: 'cancel' }];
    // With a message the alert names that element as its description.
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
