/*
 * Shows a translated message in a dialog with an OK text. A caller that holds the component calls
 * `openDialog()`, which hands the dialog element to the function from `injectPresent()` and
 * returns its promise.
 */
import { Component, ElementRef, viewChild } from '@angular/core';
import { ZuvDialog, ZuvDialogText } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { injectPresent, type DialogRef } from './present';

@Component({
  selector: 'pta-no-swap-dialog',
  imports: [TranslatePipe, ZuvDialog, ZuvDialogText],
  template: `
    <zuv-dialog
      #dialog
      [trapFocus]="true"
      [header]="'pta.schedule.no_swap_title' | translate"
      [closeAriaLabel]="'mobile.common.close' | translate">
      <zuv-dialog-text [okString]="'pta.mob_ok' | translate">
        <span>{{ 'pta.schedule.no_swap_begun' | translate }}</span>
      </zuv-dialog-text>
    </zuv-dialog>
  `,
})
export class PtaNoSwapDialogComponent {
  private readonly present = injectPresent();
  /**
   * `read: ElementRef` makes the query yield the host element of `#dialog` instead of the
   * `ZuvDialog` instance.
   */
  private readonly dialog = viewChild<unknown, DialogRef>('dialog', { read: ElementRef });

  openDialog(): Promise<void> {
    // The signal itself is passed, not its value: the query has no result until the view has been
    // created.
    return this.present(this.dialog);
  }
}
