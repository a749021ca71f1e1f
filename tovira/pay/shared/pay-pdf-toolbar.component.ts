/*
 * Offers to close the viewer and, on the phone once the PDF has content, to share it. Sharing
 * takes the current buffer, encodes it as a data URL and joins it with a file name into one string
 * for the sharing plug-in. The outcome leaves through `pdfShared` or `pdfShareError`; the toolbar
 * shows no message of its own, so that is up to the parent.
 */
import { Component, inject, input, output } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { PlaDatePipe, PlaSharedModule, type DateValue } from '@tovira/ui';
import { firstValueFrom, type Observable } from 'rxjs';

/**
 * Wraps the reader's callbacks in a promise for the whole file as a base64 data URL.
 */
function dataUrlOf(content: ArrayBuffer): Promise<string> {
  // On the phone, the file plug-in replaces `FileReader` with one that can't read blobs.
  const given: FileReader & { _realReader?: FileReader } = new FileReader();
  const reader = given._realReader ?? given;
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = reject;
    reader.readAsDataURL(new Blob([content], { type: 'application/pdf' }));
  });
}

/** Above a PDF: closes the viewer and, on the phone, shares the document. */
@Component({
  selector: 'pla-pay-pdf-toolbar',
  imports: [IonButton, IonButtons, IonToolbar, PlaSharedModule],
  template: `
    <ion-toolbar color="primary">
      <ion-buttons slot="start">
        <ion-button [attr.aria-label]="'pellora.CloseButton' | translate" (click)="cancel()">
          <zuv-icon slot="icon-only" name="close-sharp" color="currentColor" />
        </ion-button>
      </ion-buttons>
      <ion-title role="heading" aria-level="1">
        <span>{{ pdfTitle() }}</span>
      </ion-title>
      @if (isOnPhone && (pdfBuffer$() | async)?.byteLength) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'mobile.pay.sharePdf' | translate" (click)="sharePdf()">
            <zuv-icon slot="icon-only" name="share-social-sharp" color="currentColor" />
          </ion-button>
        </ion-buttons>
      }
    </ion-toolbar>
  `,
})
export class PayPdfToolbarComponent {
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly dates = inject(PlaDatePipe);
  /**
   * Set before the first wait in `sharePdf`, so a second tap meanwhile does nothing.
   */
  private isSharing = false;
  protected readonly isOnPhone = inject(DeviceDetailsService).isCordova();

  readonly pdfBuffer$ = input.required<Observable<ArrayBuffer | null | undefined>>();
  /** Also names the shared file, after `pdfDate`. */
  readonly pdfTitle = input('');
  readonly pdfDate = input<DateValue | null>();
  readonly closeViewer = output<true>();
  readonly pdfShared = output<unknown>();
  readonly pdfShareError = output<unknown>();

  cancel(): void {
    this.closeViewer.emit(true);
  }

  async sharePdf(): Promise<void> {
    if (this.isSharing) return;
    this.isSharing = true;
    try {
      // Takes the first value the stream emits. A stream that ends without one rejects, which is
      // reported like other failures.
      const content = await firstValueFrom(this.pdfBuffer$());
      // Leaving here still runs `finally`, so a later tap can try again.
      if (!content) return;
      const files = [`df:${this.fileName()};${await dataUrlOf(content)}`];
      const sharing = this.page.plugins?.socialsharing;
      // Thrown inside the `try`, so the parent hears of it through `pdfShareError`.
      if (!sharing) throw new Error('This phone has no sharing plug-in.');
      // The plug-in answers by callbacks. Waiting for them keeps `isSharing` set until it has
      // answered, and not just until it was called.
      this.pdfShared.emit(await new Promise((resolve, reject) => sharing.shareWithOptions({ files }, resolve, reject)));
    } catch (error) {
      this.pdfShareError.emit(error);
    } finally {
      this.isSharing = false;
    }
  }

  /**
   * An empty part drops out together with its dash: an empty date text and the title `A/B` give
   * `A-B.pdf`.
   */
  private fileName(): string {
    const name = [this.dates.transform(this.pdfDate()), this.pdfTitle()].filter(Boolean).join('-');
    // These characters would change the file's path, or cut off the name in the share item.
    return `${name.replace(/[/\\:;]/g, '-')}.pdf`;
  }
}
