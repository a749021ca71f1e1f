import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Observable } from 'rxjs';
import { AlertController } from './overlays';

/** Translation keys, except `about`. The default for `cancel` is "Cancel". */
export interface Question {
  header: string;
  /** Below the header: what the question is about, such as the employee's name and the day. */
  about?: string;
  message?: string;
  confirm: string;
  cancel?: string;
}

/** Shows messages with a single button, and questions. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly alertController = inject(AlertController);
  private readonly translation = inject(TranslationService);

  /** Opens the dialog on subscription, and emits null once it is closed. */
  show$(message: string, header?: string, subHeader?: string): Observable<null> {
    return new Observable(subscriber => {
      const present = async () => {
        const buttons = [{ text: this.translation.instant('pellora.OK'), role: 'cancel' }];
        const alert = await this.alertController.create({ message, header, subHeader, buttons });
        await alert.present();
        await alert.onDidDismiss();
        subscriber.next(null);
        subscriber.complete();
      };
      present().catch((error: unknown) => subscriber.error(error));
    });
  }

  show(message: string, header?: string, subHeader?: string): void {
    this.show$(message, header, subHeader).subscribe();
  }

  /**
   * Resolves to whether the user confirmed. `params` are for both texts. Once `outdated` is aborted, the question closes
   * by itself, and nothing counts as confirmed.
   */
  async confirm(
    { header, about, message, confirm, cancel }: Question,
    params?: Record<string, unknown>,
    outdated?: AbortSignal,
  ): Promise<boolean> {
    const alert = await this.alertController.create({
      header: this.translation.instant(header, params),
      subHeader: about,
      message: message && this.translation.instant(message, params),
      buttons: [
        { text: this.translation.instant(cancel ?? 'pellora.Cancel'), role: 'cancel' },
        { text: this.translation.instant(confirm), role: 'confirm' },
      ],
    });
    if (outdated?.aborted) {
      alert.remove();
      return false;
    }
    const dismissal = alert.onDidDismiss();
    outdated?.addEventListener('abort', () => void alert.dismiss());
    await alert.present();
    return (await dismissal).role === 'confirm' && !outdated?.aborted;
  }
}
