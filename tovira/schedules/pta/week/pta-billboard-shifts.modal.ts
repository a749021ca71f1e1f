import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { ZuvDialog, ZuvDialogText } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { ClaimBillboardShift, PtaDateHelperApi, PtaTimePipe, type PtaBillboardShift } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { injectPresent, type DialogRef } from '../present';
import { PtaModalComponent } from '../pta-modal.component';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';

/** The open shifts of a day. The user reads their comments and claims one. */
@Component({
  selector: 'pta-billboard-shifts-modal',
  imports: [PlaSharedModule, PtaModalComponent, PtaShiftLinesComponent, PtaTimePipe, ZuvDialog, ZuvDialogText],
  template: `
    <pta-modal
      [heading]="'pta.schedule.open_shifts' | translate"
      [subtitle]="
        billboardShifts()[0] && dates.toLocalZoneFromUtc(billboardShifts()[0].workDate) | plaDate: 'materialDate'
      "
      (closeRequested)="modal().dismiss()">
      <pla-content-area>
        <div class="pla-surface pla-divided">
          @for (shift of billboardShifts(); track shift.id) {
            <div class="shift" role="group" [attr.aria-labelledby]="'open-shift-' + shift.id">
              <pta-shift-lines [id]="'open-shift-' + shift.id" [shift]="shift" />
              @if (shift.comment) {
                <zuv-button
                  emphasis="low"
                  iconOnly
                  [attr.aria-label]="'pta.mob_comment' | translate"
                  (zuvMenuTrigger)="showComment(shift)">
                  <zuv-icon slot="icon-only" name="info" />
                </zuv-button>
              }
              <zuv-button emphasis="mid" (zuvMenuTrigger)="askToClaim(shift)">
                {{ 'pta.mob_billboard_claim' | translate }}
              </zuv-button>
            </div>
          }
        </div>
      </pla-content-area>
    </pta-modal>
    @if (selectedBillboardShift(); as shift) {
      @let start = { date: shift.startTime, withMeridiem: true } | ptaTime;
      @let end = { date: shift.endTime, withMeridiem: true } | ptaTime;
      @let date = dates.toLocalZoneFromUtc(shift.workDate) | plaDate;
      <zuv-dialog
        #cmtDialog
        [trapFocus]="true"
        [header]="'pta.mob_comment' | translate"
        [closeAriaLabel]="'mobile.common.close' | translate">
        <zuv-dialog-text [okString]="'pta.mob_ok' | translate">
          <span>{{ shift.comment }}</span>
        </zuv-dialog-text>
      </zuv-dialog>
      <zuv-dialog
        #claimDialog
        [trapFocus]="true"
        [header]="getClaimTitle()"
        [closeAriaLabel]="'mobile.common.close' | translate">
        <zuv-dialog-text
          [cancelString]="'pta.mob_cancel' | translate"
          [okString]="'pta.mob_billboard_claim' | translate"
          [buttonsHandler]="handleButtons">
          <span>{{ 'pta.mob_billboard_claim_message' | translate: { time: start + ' - ' + end, date } }}</span>
        </zuv-dialog-text>
      </zuv-dialog>
    }
  `,
  styles: `
    .shift {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_04);
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
    }

    pta-shift-lines {
      flex: 1;
    }
  `,
})
export class PtaBillboardShiftsModal {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly present = injectPresent();
  private readonly cmtDialog = viewChild<unknown, DialogRef>('cmtDialog', { read: ElementRef });
  private readonly claimDialog = viewChild<unknown, DialogRef>('claimDialog', { read: ElementRef });
  private isClaimed = false;

  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly modal = viewChild.required(PtaModalComponent);
  protected readonly billboardShifts = signal<PtaBillboardShift[]>([]);
  protected readonly selectedBillboardShift = signal<PtaBillboardShift | undefined>(undefined);

  protected readonly handleButtons = (label?: string) => {
    const shift = this.selectedBillboardShift();
    if (!shift || this.isClaimed || label !== this.translation.instant('pta.mob_billboard_claim')) return;
    this.isClaimed = true;
    this.store.dispatch(ClaimBillboardShift({ id: shift.id }));
    void this.modal().dismiss();
  };

  openModal(billboardShifts: PtaBillboardShift[]): Promise<void> {
    this.billboardShifts.set(billboardShifts);
    return this.modal().present();
  }

  protected getClaimTitle(): string {
    return this.translation.instant('pta.schedule.claim_title');
  }

  protected showComment(shift: PtaBillboardShift): Promise<void> {
    this.selectedBillboardShift.set(shift);
    return this.present(this.cmtDialog);
  }

  protected askToClaim(shift: PtaBillboardShift): Promise<void> {
    this.selectedBillboardShift.set(shift);
    this.isClaimed = false;
    return this.present(this.claimDialog);
  }
}
