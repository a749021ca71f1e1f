/*
 * Connects one PDF source to a toolbar and a viewer. The buffer from `pdf$` goes as it is to the
 * toolbar, for sharing, and as a `Blob` to the viewer. Errors and retries bypass these two
 * streams: the viewer reads the error from `pdf$` and calls `load` itself.
 */
import { Component, inject, Input, type OnInit } from '@angular/core';
import { ToastType } from '@frame/contracts';
import type { Loadable } from '@frame/state/loadable';
import { ModalController } from '@frame/ui/overlays';
import { PlaSharedModule, ToastService, type DateValue } from '@tovira/ui';
import { PdfViewerComponent } from '@tovira/ui/pdf-viewer';
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { PayPdfToolbarComponent } from './pay-pdf-toolbar.component';

/**
 * What the opener supplies. `load` returns nothing, so its result or error has to arrive through
 * `pdf$`.
 */
export interface PayPdf {
  title: string;
  date?: DateValue;
  /** Emits the current value at once. */
  pdf$: Observable<Loadable<ArrayBuffer | null>>;
  /** Requests the PDF. Also called to try again, if the last one can't be displayed. */
  load(): void;
}

@Component({
  selector: 'pla-pay-pdf-modal',
  imports: [PayPdfToolbarComponent, PdfViewerComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-pay-pdf-toolbar
        [pdfBuffer$]="content$"
        [pdfTitle]="pdf.title"
        [pdfDate]="pdf.date"
        (closeViewer)="modals.dismiss()"
        (pdfShareError)="tellOfFailure()" />
    </ion-header>
    <pla-pdf-viewer showRetry [pdfSource]="copy$ | async" [error]="(pdf.pdf$ | async)?.error" (retry)="pdf.load()" />
  `,
})
export class PayPdfModalComponent implements OnInit {
  private readonly toasts = inject(ToastService);
  protected readonly modals = inject(ModalController);

  @Input({ required: true }) pdf!: PayPdf;

  protected content$!: Observable<ArrayBuffer | null>;
  /** The viewer gets a copy, because it empties the buffer that it gets. */
  protected copy$!: Observable<Blob | null>;

  /**
   * The input isn't set yet while the fields are initialised, so the streams are built here.
   * `distinctUntilChanged` compares buffers by reference: a state in which only the error is new
   * emits nothing, and the viewer doesn't get another copy of the same document.
   */
  ngOnInit(): void {
    this.content$ = this.pdf.pdf$.pipe(
      map(({ value }) => value),
      distinctUntilChanged(),
    );
    this.copy$ = this.content$.pipe(map(content => content && new Blob([content], { type: 'application/pdf' })));
  }

  protected tellOfFailure(): void {
    this.toasts.showToastLocalized({ translationKey: 'mobile.pay.shareFailed', type: ToastType.Danger });
  }
}
