/*
 * Sorts the employees of the current schedule by whether they have acknowledged it, and shows each
 * group in a tab with its size. The acknowledgement component computes the groups from the store,
 * and the tabs component draws whatever groups it is given, without knowing the store.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { Store } from '@ngrx/store';
import { VaqPersonAvatarComponent, type VaqScheduledPersona } from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { placedShiftsOf } from './schedule-day.selectors';
import { selectCurrentTeamSchedule } from './team-schedule.selectors';

/**
 * `header` is a translation key. `view` identifies the tab for tracking and for counting, so it
 * must be unique within a list. The employees are tracked by `eeId`, so nobody may appear twice in
 * one group.
 */
interface StatusView {
  header: string;
  view: string;
  personas: VaqScheduledPersona['employee'][];
}

/** A tab for each status, with its employees. */
@Component({
  selector: 'vaq-schedule-status-tabs',
  imports: [PlaSharedModule, VaqPersonAvatarComponent],
  template: `
    <pla-tabs idPrefix="vaq-schedule" [(selectedIndex)]="selectedView">
      @for (status of views(); track status.view) {
        <pla-tab [label]="(status.header | translate) + ' ' + getTotalInStatus(status.view)">
          <div class="pla-surface pla-divided">
            @for (employee of status.personas; track employee.eeId) {
              <div class="pla-row person">
                <vaq-person-avatar aria-hidden="true" [employee]="employee" />
                <p>{{ employee.preferredName }}</p>
              </div>
            } @empty {
              <p class="pla-note">{{ 'vaq.sched.controls.table.empty' | translate }}</p>
            }
          </div>
        </pla-tab>
      }
    </pla-tabs>
  `,
  styleUrl: '../shared/person-row.css',
})
export class VaqScheduleStatusTabsComponent {
  readonly views = input.required<StatusView[]>();
  /**
   * The index of the open tab, bound both ways to the tabs; 0 opens the first group.
   */
  readonly selectedView = model(0);

  /**
   * Takes the first group with this `view`, and gives 0 if there is none.
   */
  protected getTotalInStatus(status: string): number {
    return this.views().find(({ view }) => view === status)?.personas.length ?? 0;
  }
}

/** Shows which employees with a shift have acknowledged the posted week. */
@Component({
  selector: 'vaq-acknowledgements',
  imports: [PlaForms, PlaSharedModule, VaqScheduleStatusTabsComponent],
  template: `
    <pla-form hideSubmitButton [title]="'vaq.sched.page.schedule.acknowledgement.title' | translate">
      <vaq-schedule-status-tabs [views]="views()" />
    </pla-form>
  `,
})
export class VaqAcknowledgementsComponent {
  private readonly schedule = inject(Store).selectSignal(selectCurrentTeamSchedule);

  protected readonly views = computed((): StatusView[] => {
    // Without a schedule all three fall back, so both tabs are still there, each with 0 employees.
    const { days = [], acknowledgedBy = [], scheduleTeam } = this.schedule() ?? {};
    // Drops unassigned shifts and shifts that belong to another team than the schedule's own;
    // returning an empty array removes the entry in `flatMap`.
    const scheduled = days
      .flatMap(placedShiftsOf)
      .flatMap(({ shift, persona }) =>
        persona && shift.scheduleTeam.id === scheduleTeam?.id ? [persona.employee] : [],
      );
    // Leaves one entry for each `eeId`, however many shifts somebody has. Shifts of A, B and A
    // again give A, B: the first shift decides the position, the last one supplies the employee
    // object.
    const personas = [...new Map(scheduled.map(employee => [employee.eeId, employee])).values()];
    // The two filters are exact opposites, so each scheduled employee is in one tab and never in
    // both. Somebody who acknowledged but has no shift here is in neither.
    return [
      {
        header: 'vaq.sched.page.schedule.acknowledgement.open',
        view: 'OPEN',
        personas: personas.filter(({ eeId }) => !acknowledgedBy.includes(eeId)),
      },
      {
        header: 'vaq.sched.page.schedule.acknowledgement.done',
        view: 'ACKNOWLEDGED',
        personas: personas.filter(({ eeId }) => acknowledgedBy.includes(eeId)),
      },
    ];
  });
}
