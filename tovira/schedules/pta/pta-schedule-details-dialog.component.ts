/*
 * Shows the details of one schedule entry in a form without a submit button. The title is the
 * entry's day in the local zone, and each detail becomes a block with the same six labelled rows.
 */
import { Component, Input, inject } from '@angular/core';
import { PtaDateHelperApi, type PtaScheduleShift } from '@tovira/time/pta';
import { PlaForms, PlaSharedModule } from '@tovira/ui';

/**
 * Each pair holds a property of a detail and the key of its label. `as const` keeps the property
 * names as literal types, so that `detail[row[0]]` can be type-checked. A detail without a name
 * for a row shows "–" there.
 */
const ROWS = [
  ['job', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_job'],
  ['team', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_team'],
  ['dept', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_department'],
  ['project', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_project'],
  ['docket', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_docket'],
  ['activity', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_activity'],
] as const;

/** The work details of one entry. */
@Component({
  selector: 'pta-schedule-details-dialog',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form hideSubmitButton [title]="dates.toLocalZoneFromUtc(schedule.workDate) | plaDate: 'EEE MMM d'">
      @for (detail of schedule.details; track $index) {
        <div class="pla-surface pla-divided">
          @for (row of rows; track row[0]) {
            <pla-detail [label]="row[1] | translate">{{ detail[row[0]]?.locName || '–' }}</pla-detail>
          }
        </div>
      }
    </pla-form>
  `,
})
export class PtaScheduleDetailsDialogComponent {
  protected readonly dates = inject(PtaDateHelperApi);
  /**
   * Templates reach only members of the class, not constants of the module.
   */
  protected readonly rows = ROWS;

  @Input({ required: true }) schedule!: PtaScheduleShift;
}
