import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';

/** The questions before notes are given up. Each is true when the user agrees. */
@Injectable({ providedIn: 'root' })
export class Confirmations {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);

  confirmCloseWithError(): Promise<boolean> {
    return this.ask(
      'mobile.perf.checkins.saveMeeting.closeWithError.header',
      'mobile.perf.checkins.saveMeeting.closeWithError.message',
      'mobile.common.close',
    );
  }

  confirmReload(): Promise<boolean> {
    return this.ask(
      'mobile.perf.checkins.edit.reload.header',
      'mobile.perf.checkins.edit.reload.message',
      'mobile.perf.checkins.edit.reload',
    );
  }

  confirmRemoveTopic(): Promise<boolean> {
    return this.ask(
      'mobile.perf.checkins.edit.removeTopic.header',
      'mobile.perf.checkins.edit.removeTopic.message',
      'pellora.Delete',
    );
  }

  private async ask(header: string, message: string, agree: string): Promise<boolean> {
    const text = (key: string) => this.translation.instant(key);
    const alert = await this.alerts.create({
      header: text(header),
      message: text(message),
      buttons: [
        { text: text('mobile.perf.checkins.saveMeeting.closeWithError.keepEditing'), role: 'cancel' },
        { text: text(agree), role: 'destructive' },
      ],
    });
    const closed = alert.onDidDismiss();
    await alert.present();
    return (await closed).role === 'destructive';
  }
}
