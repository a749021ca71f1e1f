/*
 * Wraps a dialog element that the parent opens with `present()` and that reports agreement through
 * `confirmed`. Both buttons close it by way of `dismiss()`, and a private flag tracks whether a
 * question is still open.
 */
import { Component, ElementRef, input, output, viewChild } from '@angular/core';
import { ZuvButton, ZuvDialog, ZuvDialogFooter } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { EndsWithPageDirective } from './ends-with-page.directive';

/** Asks the question inside it. Without a `confirmLabel` it only tells, and has one button. */
@Component({
  selector: 'bs-pa-confirm-dialog',
  imports: [EndsWithPageDirective, TranslatePipe, ZuvButton, ZuvDialog, ZuvDialogFooter],
  template: `
    <zuv-dialog #dialog [header]="header()" maxWidth="32rem">
      <div class="content"><ng-content /></div>
      <zuv-dialog-footer>
        <zuv-button slot="button1" [emphasis]="confirmLabel() ? 'low' : 'high'" (zuvMenuTrigger)="dismiss()">
          {{ cancelLabel() || ((confirmLabel() ? 'cxhr.positionStructure.cancelButton' : 'pellora.OK') | translate) }}
        </zuv-button>
        @if (confirmLabel()) {
          <zuv-button slot="button2" [disabled]="confirmDisabled()" (zuvMenuTrigger)="confirm()">{{
            confirmLabel()
          }}</zuv-button>
        }
      </zuv-dialog-footer>
    </zuv-dialog>
  `,
  styles: `
    .content {
      padding: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_24) var(--zuv_ref_spacing_16);
      min-height: 0;
      overflow-y: auto;
      line-height: 1.5;
    }
  `,
})
export class ConfirmDialogComponent {
  readonly header = input.required<string>();
  /**
   * Empty means there is no second button, and the remaining one gets high emphasis and the "OK"
   * text unless `cancelLabel` is set.
   */
  readonly confirmLabel = input('');
  /** In place of "Cancel". */
  readonly cancelLabel = input('');
  readonly confirmDisabled = input(false);
  /** Asked when the user confirms; false keeps the dialog open. */
  readonly mayConfirm = input<() => boolean>(() => true);
  /** At most once for each opening. */
  readonly confirmed = output();

  private readonly dialog = viewChild.required<unknown, ElementRef<HTMLZuvDialogElement>>('dialog', {
    read: ElementRef,
  });
  /**
   * True from `present()` until `dismiss()`. A second click on the confirm button while the dialog
   * is closing finds it false and does nothing.
   */
  private isAsking = false;

  present(): void {
    this.isAsking = true;
    void this.dialog().nativeElement.present();
  }

  dismiss(): void {
    this.isAsking = false;
    void this.dialog().nativeElement.dismiss();
  }

  protected confirm(): void {
    // The first call reads the input signal, the second runs the function it holds.
    if (!this.isAsking || !this.mayConfirm()()) return;
    // Close before emitting: if a listener of `confirmed` calls `present()` again, a later
    // dismissal would close that new question.
    this.dismiss();
    this.confirmed.emit();
  }
}
