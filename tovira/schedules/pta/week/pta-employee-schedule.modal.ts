/*
 * Shows the entries of one employee's day, each with its times and either its work fields or the
 * code for being off. Two inputs work independently: `fullName` chooses the title, and
 * `isCoWorkerView` chooses the set of permissions. A manager's view of an employee thus has a
 * name, but uses the same checks as the user's own day. The template hands the queries built here
 * to `ptaIf`, which decides what appears.
 */
import { Component, Input, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  PtaCommonModule,
  PtaDateHelperApi,
  PtaFormName,
  PtaScheduleElement as Element,
  selectPtaPermission,
  type PtaEmployeeSchedule,
  type PtaFormElementQuery,
  type PtaWorkTexts,
} from '@tovira/time/pta';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { isFullDay, isOffShift, offCode } from '../schedule-entries';

const formName = PtaFormName.SCHEDULE;
/**
 * Builds the query for `ptaIf`. Being allowed to view is enough, as nothing can be changed here.
 */
const visible = (element: string, alwaysIf = false): PtaFormElementQuery => ({
  form: formName,
  element,
  permission: 'IS_ACT_OR_VIEW',
  alwaysIf,
});
/**
 * `field` must be a key of the work texts, because the template reads the value with
 * `entry[item.field]` and shows a dash if it is empty.
 */
const item = (field: keyof PtaWorkTexts, element: string, label: string) => ({ field, label, check: visible(element) });

/**
 * The times name the co-worker element but set `alwaysIf`, as that permission isn't meant for the
 * user's own day. The work fields have elements of their own and are checked.
 */
const OWN_VIEW = {
  times: visible(Element.CO_WORKER_TIMES, true),
  items: [
    item('job', Element.JOB, 'pta.form.mob_schedule.field_myschedule_tab_myschedule_job'),
    item('team', Element.TEAM, 'pta.form.mob_schedule.field_myschedule_tab_myschedule_team'),
    item('department', Element.DEPARTMENT, 'pta.form.mob_schedule.field_myschedule_tab_myschedule_department'),
    item('project', Element.PROJECT, 'pta.form.mob_schedule.field_myschedule_tab_myschedule_project'),
    item('docket', Element.DOCKET, 'pta.form.mob_schedule.field_myschedule_tab_myschedule_docket'),
  ],
};

/**
 * The same fields in the same order, but each with its co-worker element, and the times without
 * `alwaysIf`.
 */
const CO_WORKER_VIEW = {
  times: visible(Element.CO_WORKER_TIMES),
  items: [
    item('job', Element.CO_WORKER_JOB, 'pta.form.mob_schedule.field_myschedule_tab_coworkers_schedules_job'),
    item('team', Element.CO_WORKER_TEAM, 'pta.form.mob_schedule.field_myschedule_tab_coworkers_schedules_team'),
    item(
      'department',
      Element.CO_WORKER_DEPARTMENT,
      'pta.form.mob_schedule.field_myschedule_tab_coworkers_schedules_department',
    ),
    item(
      'project',
      Element.CO_WORKER_PROJECT,
      'pta.form.mob_schedule.field_myschedule_tab_coworkers_schedules_project',
    ),
    item('docket', Element.CO_WORKER_DOCKET, 'pta.form.mob_schedule.field_myschedule_tab_coworkers_schedules_docket'),
  ],
};

/** One employee's day. For a co-worker, only shows what the user may see. */
@Component({
  selector: 'pta-employee-schedule-modal',
  imports: [PlaForms, PlaSharedModule, PtaCommonModule],
  template: `
    <pla-form
      hideSubmitButton
      [title]="(empSchedule.fullName ? 'pellora.Schedule' : 'pta.mob_my_schedule') | translate"
      [subtitle]="[
        empSchedule.fullName,
        !isCoWorkerView || mayReadDate() ? (titleDate | plaDate: 'EEE MMM dd, yyyy') : null,
      ]">
      @for (entry of empSchedule.schedules; track $index) {
        <pla-section-heading
          *ptaIf="view.times"
          [label]="isFullDay(entry) ? ('pta.schedule.full_day' | translate) : (entry | ptaTimeRange)" />
        <div class="pla-surface pla-divided">
          @if (isOffShift(entry)) {
            <p class="pla-padded">{{ offCode(entry) ?? ('pta.schedule.off' | translate) }}</p>
          } @else {
            @for (item of view.items; track item.field) {
              <pla-detail *ptaIf="item.check" [label]="item.label | translate">{{
                entry[item.field] || '–'
              }}</pla-detail>
            }
          }
        </div>
      }
    </pla-form>
  `,
})
export class PtaEmployeeScheduleModal {
  private readonly dates = inject(PtaDateHelperApi);
  /**
   * Matters only in the co-worker view; otherwise the template shows the date without asking.
   */
  protected readonly mayReadDate = inject(Store).selectSignal(
    selectPtaPermission(formName, Element.CO_WORKER_DATE, 'IS_ACT_OR_VIEW'),
  );

  /** The user's own if it has no `fullName`. */
  @Input({ required: true }) empSchedule!: PtaEmployeeSchedule;
  /**
   * Must be set for a co-worker: the default applies the checks of the user's own day, which show
   * the times and the date regardless of the co-worker permissions.
   */
  @Input() isCoWorkerView = false;

  /**
   * Templates reach only members of the class, so the imported functions are exposed as fields.
   */
  protected readonly isFullDay = isFullDay;
  protected readonly isOffShift = isOffShift;
  protected readonly offCode = offCode;

  protected get view() {
    return this.isCoWorkerView ? CO_WORKER_VIEW : OWN_VIEW;
  }

  protected get titleDate() {
    // The first entry's date stands for the whole day. Without entries this is undefined, and so
    // is the title date.
    const first = this.empSchedule.schedules.at(0);
    return first && this.dates.toLocalZoneFromUtc(first.workDate).valueOf();
  }
}
