import { Component, ElementRef, booleanAttribute, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvDialog, ZuvDialogText } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { ClipboardService } from '@frame/ui/clipboard.service';
import { dangerToast, selectPtaCalendarLink, successToast, type PtaDateRange } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { injectPresent, type DialogRef } from '../present';

/** The week with its arrows, and the link by which another calendar shows the schedule. */
@Component({
  selector: 'pta-date-range-toolbar',
  imports: [PlaSharedModule, ZuvDialog, ZuvDialogText],
  template: `
    <pla-date-range-toolbar
      [dateRange]="dateRange()"
      [disablePreviousArrow]="disablePreviousArrow()"
      [disableNextArrow]="disableNextArrow()"
      (moveBack)="back()"
      (moveForward)="forward()">
      @if (calendarLink(); as link) {
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="'pta.schedule.share_title' | translate"
          (zuvMenuTrigger)="presentSyncCalenderDialog(link.url)">
          <zuv-icon slot="icon-only" name="share-social-sharp" />
        </zuv-button>
      }
    </pla-date-range-toolbar>
    @if (url()) {
      <zuv-dialog
        #dialog
        [trapFocus]="true"
        [header]="'pta.schedule.share_title' | translate"
        [closeAriaLabel]="'mobile.common.close' | translate">
        <zuv-dialog-text
          [cancelString]="'pta.mob_schedule_share_copy_btn' | translate"
          [okString]="'pta.mob_cancel' | translate"
          [buttonsHandler]="handleButtons">
          <p>{{ 'pta.mob_schedule_share_text' | translate }}</p>
          <p>{{ 'pta.mob_schedule_share_add_disclaimer' | translate }}</p>
        </zuv-dialog-text>
      </zuv-dialog>
    }
  `,
})
export class PtaDateRangeToolbarComponent {
  private readonly store = inject(Store);
  private readonly clipboard = inject(ClipboardService);
  private readonly translation = inject(TranslationService);
  private readonly present = injectPresent();
  private readonly dialog = viewChild<unknown, DialogRef>('dialog', { read: ElementRef });

  readonly dateRange = input<PtaDateRange>();
  readonly disablePreviousArrow = input(false, { transform: booleanAttribute });
  readonly disableNextArrow = input(false, { transform: booleanAttribute });
  readonly moveBack = output();
  readonly moveForward = output();

  /** The link that is being shared. */
  protected readonly url = signal('');
  protected readonly calendarLink = this.store.selectSignal(selectPtaCalendarLink);

  protected readonly handleButtons = (label?: string) => {
    if (label === this.translation.instant('pta.mob_schedule_share_copy_btn')) void this.copy();
  };

  protected back(): void {
    this.moveBack.emit();
  }

  protected forward(): void {
    this.moveForward.emit();
  }

  protected presentSyncCalenderDialog(url: string): Promise<void> {
    this.url.set(url);
    return this.present(this.dialog);
  }

  private async copy(): Promise<void> {
    const isCopied = await this.clipboard.copyText(this.url());
    this.store.dispatch(
      isCopied ? successToast('pta.schedule.share_copied') : dangerToast(null, 'pta.schedule.share_not_copied'),
    );
  }
}
