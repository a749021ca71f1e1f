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
  /** Called while the tap is handled: Safari blocks windows that open later. */
  onConfirm?: () => void;
}

/** Texts of buttons that delete or remove something: they are red. */
const DESTRUCTIVE = /\.(delete|remove)\w*$/i;

/** Shows messages with a single button, and questions. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly alertController = inject(AlertController);
  private readonly translation = inject(TranslationService);
  /** The questions that aren't on the screen yet. */
  private readonly opening = new Set<string>();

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
   * by itself, and nothing counts as confirmed. After a double tap, it opens once, and the second call resolves to false.
   */
  async confirm(
    { header, about, message, confirm, cancel, onConfirm }: Question,
    params?: Record<string, unknown>,
    outdated?: AbortSignal,
  ): Promise<boolean> {
    const texts = {
      header: this.translation.instant(header, params),
      subHeader: about,
      message: message && this.translation.instant(message, params),
    };
    const question = JSON.stringify(texts);
    if (this.opening.has(question)) return false;
    this.opening.add(question);
    let dismissal;
    try {
      const alert = await this.alertController.create({
        ...texts,
        buttons: [
          { text: this.translation.instant(cancel ?? 'pellora.Cancel'), role: 'cancel' },
          {
            text: this.translation.instant(confirm),
            role: 'confirm',
            handler: onConfirm,
            cssClass: DESTRUCTIVE.test(confirm) ? 'is-destructive' : undefined,
          },
        ],
      });
      if (outdated?.aborted) {
        alert.remove();
        return false;
      }
      dismissal = alert.onDidDismiss();
      outdated?.addEventListener('abort', () => void alert.dismiss());
      await alert.present();
    } finally {
      this.opening.delete(question);
    }
    return (await dismissal).role === 'confirm' && !outdated?.aborted;
  }
}
