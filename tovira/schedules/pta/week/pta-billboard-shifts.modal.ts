/*
 * Lists the open shifts handed in and lets the user claim one after a confirmation. The list is an
 * input and stays as it was when the form opened, while the week in the store decides which of its
 * shifts still have a button. A shift that has left the week therefore remains on screen, but
 * can't be claimed from here any more.
 */
import { Component, Input, inject } from '@angular/core';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  ClaimBillboardShift,
  ClaimBillboardShiftFail,
  ClaimBillboardShiftSuccess,
  PtaDateHelperApi,
  PtaTimeRangePipe,
  selectPtaWeekSchedule,
  type PtaBillboardShift,
} from '@tovira/time/pta';
import { PlaDatePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';
import { ptaSubmission } from '../pta-submission';

/** The open shifts of a day, with their comments. The user can claim one. */
@Component({
  selector: 'pta-billboard-shifts-modal',
  imports: [PlaForms, PlaSharedModule, PtaShiftLinesComponent],
  providers: [PtaTimeRangePipe],
  template: `
    <pla-form
      hideSubmitButton
      [title]="'pta.schedule.open_shifts' | translate"
      [subtitle]="dates.toLocalZoneFromUtc(billboardShifts[0].workDate) | plaDate: 'materialDate'"
      [submission]="submission">
      <div class="pla-surface pla-divided">
        @for (shift of billboardShifts; track shift.id) {
          <div class="shift" role="group" [attr.aria-labelledby]="'open-shift-' + shift.id">
            <div>
              <pta-shift-lines [id]="'open-shift-' + shift.id" [shift]="shift" />
              @if (shift.comment) {
                <p>{{ shift.comment }}</p>
              }
            </div>
            @if (isOpen(shift)) {
              <zuv-button emphasis="mid" [disabled]="submission.busy()" (zuvMenuTrigger)="askToClaim(shift)">
                {{ 'pta.mob_billboard_claim' | translate }}
              </zuv-button>
            }
          </div>
        }
      </div>
    </pla-form>
  `,
  styles: `
    .shift {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
      padding: 12px var(--pla-gap);
    }

    .shift > div {
      flex: 1 1 9rem;
    }

    p {
      margin: var(--zuv_ref_spacing_04) 0 0;
      font-size: 0.875rem;
      overflow-wrap: anywhere;
    }
  `,
})
export class PtaBillboardShiftsModal {
  private readonly dialogs = inject(DialogService);
  private readonly days = inject(PlaDatePipe);
  /**
   * Called from code and not from the template, hence its place in the component's `providers`.
   */
  private readonly times = inject(PtaTimeRangePipe);

  /**
   * Needs at least one shift: the subtitle takes its date from the first one.
   */
  @Input({ required: true }) billboardShifts!: PtaBillboardShift[];

  protected readonly dates = inject(PtaDateHelperApi);
  /**
   * Shared by the form and by the button of each shift, so that one claim under way disables them
   * all.
   */
  protected readonly submission = ptaSubmission('pta.schedule.claim_fail');
  private readonly week = inject(Store).selectSignal(selectPtaWeekSchedule);

  /** A colleague may have taken it meanwhile: the week reloads after a refusal. */
  protected isOpen({ id }: PtaBillboardShift): boolean {
    // Looks through all days of the week by id. A day without a list of open shifts gives
    // undefined, which counts as no match.
    return this.week().value.some(({ billboardShifts }) => billboardShifts?.some(shift => shift.id === id));
  }

  protected async askToClaim(shift: PtaBillboardShift): Promise<void> {
    const claim = ClaimBillboardShift({ shift });
    // Goes through the same zone conversion as the subtitle, so that the question names the same
    // day as the form.
    const date = this.days.transform(this.dates.toLocalZoneFromUtc(shift.workDate).valueOf());
    const isSure = await this.dialogs.confirm(
      {
        header: 'pta.schedule.claim_title',
        message: 'pta.mob_billboard_claim_message',
        confirm: 'pta.mob_billboard_claim',
      },
      { time: this.times.transform(shift), date },
    );
    // Nothing is sent unless the user confirms. The two other actions are the possible outcomes of
    // the claim.
    if (isSure) await this.submission.send(claim, ClaimBillboardShiftSuccess, ClaimBillboardShiftFail);
  }
}
