import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import {
  ptaFieldElement,
  SavePtaElapsedTimes,
  type PtaElapsedTime,
  type PtaElapsedTimeEntry,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { PlaForms } from '@tovira/ui';
import { PtaEntryForm, codeControls, codeNamesOf, codeValuesOf, totalMinutes, type CodeRow } from './entry-form';
import { PtaCodeFieldsComponent, PtaDurationFieldsComponent } from './pta-entry-fields';

/**
 * The day's only elapsed time, if it has no `ovrId`. A new entry has to be sent together with it, or it would replace
 * it.
 */
export function primaryElapsedTimeOf({ elapsedTimes = [] }: PtaWorkSummary): PtaElapsedTime | null {
  return elapsedTimes.length === 1 && !elapsedTimes[0].ovrId ? elapsedTimes[0] : null;
}

export function saveElapsedTime(
  { id, empId, workDate }: PtaWorkSummary,
  entry: Omit<PtaElapsedTimeEntry, 'ovrDate'>,
  primary: PtaElapsedTime | null,
) {
  const elapsedtimes = [...(primary ? [primary] : []), { ...entry, ovrDate: workDate }];
  return SavePtaElapsedTimes({ workSummaryId: id, elapsedTimes: { empId, worksDate: workDate, elapsedtimes } });
}

/** Adds or changes an amount of time without start and end. */
@Component({
  selector: 'pta-elapsed-time-form',
  imports: [PlaForms, PtaCodeFieldsComponent, PtaDurationFieldsComponent, TranslatePipe],
  template: `
    <pla-form
      [title]="(elapsedTime ? 'pta.mob_edit_elapsed_times' : 'pta.mob_add_elapsed_times') | translate"
      [subtitle]="[employeeName(), titleDay]"
      [submission]="submission"
      [submitLabel]="'pta.mob_save' | translate">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pta-duration-fields
          label="pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_hours"
          [hours]="form.controls.durationHours"
          [minutes]="form.controls.durationMinutes" />
        <pta-code-fields [rows]="codeRows" />
      </form>
    </pla-form>
  `,
})
export class PtaElapsedTimeFormComponent extends PtaEntryForm implements OnInit {
  @Input() elapsedTime?: PtaElapsedTime;
  @Input() primaryElapsedTime: PtaElapsedTime | null = null;

  readonly form = new FormGroup({
    durationHours: new FormControl<number | null>(null),
    durationMinutes: new FormControl<number | null>(null),
    ...codeControls(),
  });
  protected codeRows: CodeRow[] = [];

  ngOnInit(): void {
    if (!this.elapsedTime) this.beginAdding();
    const { durationHours, durationMinutes } = this.form.controls;
    if (this.elapsedTime) {
      const { minutes } = this.elapsedTime;
      this.form.patchValue({
        ...codeValuesOf(this.elapsedTime),
        durationHours: Math.floor(minutes / 60),
        durationMinutes: minutes % 60,
      });
    }
    this.requireDuration(durationHours, durationMinutes);
    this.guard(ptaFieldElement('ElapsedDetails', 'hours'), durationHours, durationMinutes);
    this.codeRows = this.codeRowsOf('ElapsedDetails', this.form.controls);
  }

  save(): void {
    if (this.form.invalid) return;
    const { controls } = this.form;
    const minutes = totalMinutes(controls.durationHours, controls.durationMinutes);
    const entry = { ovrId: this.elapsedTime?.ovrId ?? null, minutes, ...codeNamesOf(controls) };
    this.send(saveElapsedTime(this.workSummary, entry, this.primaryElapsedTime), entry);
  }
}
