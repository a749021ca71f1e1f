import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Observable } from 'rxjs';
import { AlertController } from './overlays';

/** Translation keys. Without `cancel` the button that changes nothing reads "Cancel". */
export interface Question {
  header: string;
  message?: string;
  confirm: string;
  cancel?: string;
}

/** Messages that the user closes with their one button, and questions. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly alertController = inject(AlertController);
  private readonly translation = inject(TranslationService);

  /** Opens the dialog for whoever listens, and gives null once it is closed. */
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

  /** Tells whether the user confirmed. Both texts may use the same `params`. */
  async confirm({ header, message, confirm, cancel }: Question, params?: Record<string, unknown>): Promise<boolean> {
    const alert = await this.alertController.create({
      header: this.translation.instant(header, params),
      message: message && this.translation.instant(message, params),
      buttons: [
        { text: this.translation.instant(cancel ?? 'pellora.Cancel'), role: 'cancel' },
        { text: this.translation.instant(confirm), role: 'confirm' },
      ],
    });
    const dismissal = alert.onDidDismiss();
    await alert.present();
    return (await dismissal).role === 'confirm';
  }
}
