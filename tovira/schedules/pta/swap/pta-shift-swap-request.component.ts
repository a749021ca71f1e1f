/*
 * Collects a swap request: the user's own shift, a co-worker's shift, a part of each and a
 * comment. `chooseShift` opens the co-worker dialog and stores the choice, which also resets the
 * co-worker's times. `handleSubmit` then checks the choice and both parts, asks the user to
 * acknowledge the swap, and only after that posts it. The success and fail actions tell the
 * submission how the request ended. The chosen shift and the times live outside the form group, so
 * the form doesn't notice changes to them by itself.
 */
import { Component, Input, inject, signal, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { ZuvAssistiveMessage } from '@bindings/generated/elements';
import { DialogService } from '@frame/ui/dialog.service';
import {
  PostShiftSwap,
  PostShiftSwapFail,
  PostShiftSwapSuccess,
  PtaDateHelperApi,
  PtaShiftSwapType,
  SWAP_NOTE_LENGTH,
  type PtaScheduleShift,
  type PtaShiftSwapRequest,
  type PtaSwapFilters,
} from '@tovira/time/pta';
import { FormOpener, PlaForms, PlaSharedModule } from '@tovira/ui';
import { ptaSubmission } from '../pta-submission';
import { PtaShiftPartComponent } from './pta-shift-part.component';
import type { PtaSelectedCoworkerShift } from './pta-shift-swap-select-coworker.component';
import { ShiftPart } from './shift-part';

/** The form to swap one of the user's shifts, or a part of it, with a co-worker's. */
@Component({
  selector: 'pta-shift-swap-request',
  imports: [PlaForms, PlaSharedModule, PtaShiftPartComponent, ZuvAssistiveMessage],
  templateUrl: './pta-shift-swap-request.component.html',
  styles: `
    h3 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }

    pta-shift-part:not(:last-child) {
      margin-bottom: var(--pla-gap);
    }
  `,
})
export class PtaShiftSwapRequestComponent implements OnInit {
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);

  @Input({ required: true }) shift!: PtaScheduleShift;

  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly submission = ptaSubmission('pta.schedule.shift_swap_fail');
  protected readonly noteLength = SWAP_NOTE_LENGTH;
  protected readonly selectShift = signal<PtaSelectedCoworkerShift | undefined>(undefined);
  protected readonly isShiftMissing = signal(false);
  /** Kept for the next time that the user looks for a co-worker. */
  private readonly filters = signal<PtaSwapFilters>({});
  /**
   * Each part holds its own times and errors. `mine` is filled in `ngOnInit`, when the input is
   * available, and `coWorker` once a shift is chosen.
   */
  protected readonly mine = new ShiftPart();
  protected readonly coWorker = new ShiftPart();
  protected readonly form = new FormGroup({ comments: new FormControl('', { nonNullable: true }) });
  /**
   * `valueChanges` doesn't emit the current value, so the signal needs one to start with.
   */
  protected readonly comments = toSignal(this.form.controls.comments.valueChanges, { initialValue: '' });

  ngOnInit(): void {
    this.mine.resetTimes(this.shift);
  }

  protected async chooseShift(): Promise<void> {
    const load = () =>
      import('./pta-shift-swap-select-coworker.component').then(file => file.PtaShiftSwapSelectCoworkerComponent);
    const chosen = await this.forms.open(load, { shift: this.shift, filters: this.filters });
    // Closing the dialog without a choice keeps the earlier one.
    if (chosen) this.onSelectShiftChange(chosen as PtaSelectedCoworkerShift);
  }

  protected onSelectShiftChange(chosen: PtaSelectedCoworkerShift): void {
    this.selectShift.set(chosen);
    this.isShiftMissing.set(false);
    // Times picked for a shift chosen earlier would not fit this one.
    this.coWorker.resetTimes(chosen.shift);
    // The choice isn't a form control, so the form has to be marked by hand.
    this.form.markAsDirty();
  }

  protected async handleSubmit(): Promise<void> {
    // Checked before the parts, because without a chosen shift `coWorker` has had no `resetTimes`
    // yet.
    this.isShiftMissing.set(!this.selectShift());
    if (this.isShiftMissing() || this.mine.hasError() || this.coWorker.hasError()) return;
    const isAcknowledged = await this.dialogs.confirm({
      header: 'pta.schedule.shift_swap_acknowledgement',
      message: 'pta.mob_swap_shift_note',
      confirm: 'pta.schedule.shift_swap_acknowledge',
    });
    if (isAcknowledged) await this.postShiftSwap();
  }

  private postShiftSwap(): Promise<boolean> {
    const shiftSwap = this.createShiftSwapDto();
    return this.submission.send(PostShiftSwap({ shiftSwap }), PostShiftSwapSuccess, PostShiftSwapFail);
  }

  private createShiftSwapDto(): PtaShiftSwapRequest {
    // Relies on `handleSubmit`, which stops when no shift is chosen.
    const { empName, empId, fullName } = this.selectShift()!.coworker;
    return {
      type: PtaShiftSwapType.REQUEST,
      substitute: { name: empName, id: empId, fullname: fullName },
      myShift: this.mine.toTimeSpan(),
      otherShift: this.coWorker.toTimeSpan(),
      comments: this.form.getRawValue().comments || undefined,
      clientDate: this.dates.toIsoDateTimeString(new Date(), 'minutes'),
    };
  }
}
