import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';

/** Standard alerts for failed requests. For screens without a place of their own for an error. */
@Injectable({ providedIn: 'root' })
export class ErrorDialogService {
  private readonly alertController = inject(AlertController);
  private readonly translation = inject(TranslationService);

  /** @param subHeaderKey translation key of the text that says what failed */
  showDetailedException(subHeaderKey: string): void {
    void this.alertController
      .create({
        header: this.translation.instant('mobile.error.somethingAwry'),
        subHeader: this.translation.instant(subHeaderKey),
        buttons: [{ text: this.translation.instant('pellora.OK'), role: 'cancel' }],
      })
      .then(alert => alert.present());
  }

  /** Says that an error has occurred. @public */
  showGenericException(): void {
    this.showDetailedException('mobile.error.errorOccurred');
  }
}
