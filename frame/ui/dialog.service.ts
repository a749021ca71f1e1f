import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Observable } from 'rxjs';
import { AlertController } from './overlays';

/** A message that the user closes with its one button. */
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
}
