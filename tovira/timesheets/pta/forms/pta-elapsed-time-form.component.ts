/*
 * Lets the user enter hours, minutes and codes, and hands the result to the base class for saving.
 * Init splits the stored minutes into two fields, then adds the duration check and the limits from
 * the user's rights, and finally builds the code rows for the template. Saving joins the two
 * fields to a total again.
 */
import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { ptaFieldElement, type PtaElapsedTime } from '@tovira/time/pta';
import { PlaForms } from '@tovira/ui';
import { PtaEntryForm, codeControls, codeNamesOf, totalMinutes, type CodeRow } from './entry-form';
import { PtaCodeFieldsComponent, PtaDurationFieldsComponent } from './pta-entry-fields';

/** Adds or changes an amount of time without start and end. */
@Component({
  selector: 'pta-elapsed-time-form',
  imports: [PlaForms, PtaCodeFieldsComponent, PtaDurationFieldsComponent, TranslatePipe],
  template: `
    <pla-form
      [title]="(elapsedTime ? 'pta.mob_edit_elapsed_times' : 'pta.mob_add_elapsed_times') | translate"
      [subtitle]="[employeeName(), dayText(workDay)]"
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
  /**
   * Handed on when saving, because a new entry is sent together with the day's primary one.
   */
  @Input() primaryElapsedTime: PtaElapsedTime | null = null;

  readonly form = new FormGroup({
    durationHours: new FormControl<number | null>(null),
    durationMinutes: new FormControl<number | null>(null),
    ...codeControls(),
  });
  protected codeRows: CodeRow[] = [];

  ngOnInit(): void {
    const { durationHours, durationMinutes } = this.form.controls;
    if (this.elapsedTime) {
      const { minutes } = this.elapsedTime;
      // For example, 90 minutes become 1 hour and 30 minutes.
      this.form.patchValue({
        durationHours: Math.floor(minutes / 60),
        durationMinutes: minutes % 60,
      });
    }
    this.requireDuration(durationHours, durationMinutes);
    this.guard(ptaFieldElement('ElapsedDetails', 'hours'), durationHours, durationMinutes);
    this.codeRows = this.codeRowsOf('ElapsedDetails', this.form.controls, this.elapsedTime);
  }

  save(): void {
    if (this.form.invalid) return;
    const { controls } = this.form;
    // Takes the controls rather than form.value, which leaves out disabled ones, so a duration
    // that may only be viewed is sent unchanged.
    const minutes = totalMinutes(controls.durationHours, controls.durationMinutes);
    // The id is null for a new entry, but also for a stored one without an id. The stored entry is
    // therefore passed along separately to tell the two cases apart.
    const entry = { ovrId: this.elapsedTime?.ovrId ?? null, minutes, ...codeNamesOf(controls) };
    this.saveElapsedTime(entry, this.elapsedTime, this.primaryElapsedTime);
  }
}
