/*
 * Groups a flat list of employees' days under date headings and opens the details of the one that
 * is clicked. The parent loads the data and passes it in, and requests for more or for a reload go
 * back to it as events. `isCoWorkerView` tells co-workers from a manager's team: it decides
 * whether the times need a permission, both in the rows and in the details. The user's own row is
 * an exception when opened.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  PtaCommonModule,
  PtaFormName,
  PtaScheduleElement,
  PtaSharedModule,
  selectPtaUserName,
  type PtaEmployeeSchedule,
} from '@tovira/time/pta';
import { FormOpener, PlaSharedModule, isoDay } from '@tovira/ui';
import { isFullDay, isOffShift, offCode } from '../schedule-entries';

/** Who works when, day by day: the user's co-workers, or a manager's team. */
@Component({
  selector: 'pta-team-schedule-list',
  imports: [PlaSharedModule, PtaCommonModule, PtaSharedModule],
  template: `
    <pla-infinite-list
      lblEmptyToken="pta.schedule.nobody_scheduled"
      emptyIcon="calendar-outline"
      [wrapInCard]="false"
      [items]="days()"
      [loading]="loading()"
      [hasMore]="hasMore()"
      [error]="error()"
      [lblErrorToken]="errorToken()"
      (loadMore)="loadMore.emit()"
      (refreshData)="reload.emit()">
      @for (day of days(); track day.date) {
        <pla-section-heading [label]="day.date | plaDate: 'materialDate'" />
        <div class="pla-surface pla-divided" role="list">
          @for (employee of day.employees; track employee.empName ?? employee) {
            <zuv-list-item (zuvListItemClicked)="open(employee)">
              <pta-employee-avatar slot="left" aria-hidden="true" [empName]="employee.empName" />
              <p class="zuv-line-primary">{{ employee.fullName }}</p>
              <p class="zuv-line-tertiary">
                <ng-container *ptaIf="timesCheck()">
                  @for (entry of employee.schedules; track $index) {
                    @if (!$first) {
                      <span class="separator">,</span>
                    }
                    @if (!isFullDay(entry)) {
                      {{ entry | ptaTimeRange }}
                    }
                    @if (isOffShift(entry)) {
                      {{ offCode(entry) ?? ('pta.schedule.off' | translate) }}
                    }
                  }
                </ng-container>
              </p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </div>
      }
    </pla-infinite-list>
  `,
  // Removes the space after the times before it.
  styles: '.separator { margin-inline-start: -0.25em; }',
})
export class PtaTeamScheduleListComponent {
  private readonly forms = inject(FormOpener);
  /**
   * Compared with `empName` to recognise the user's own row.
   */
  private readonly myEmpName = inject(Store).selectSignal(selectPtaUserName);

  /** One for each employee and day, in the order of the days. */
  readonly schedules = input<PtaEmployeeSchedule[]>([]);
  readonly loading = input(false);
  readonly hasMore = input(false);
  readonly error = input<unknown>();
  readonly errorToken = input<string>();
  readonly isCoWorkerView = input(false);
  readonly loadMore = output();
  readonly reload = output();

  protected readonly isFullDay = isFullDay;
  protected readonly isOffShift = isOffShift;
  protected readonly offCode = offCode;
  /**
   * For a manager's team `alwaysIf` is true, so the co-worker permission counts only in the
   * co-worker view. `as const` keeps the permission a literal, as the query's type needs.
   */
  protected readonly timesCheck = computed(() => ({
    form: PtaFormName.SCHEDULE,
    element: PtaScheduleElement.CO_WORKER_TIMES,
    permission: 'IS_ACT_OR_VIEW' as const,
    alwaysIf: !this.isCoWorkerView(),
  }));
  /**
   * Derived from the whole input each time, so a further page of results that continues the last
   * day joins its group and doesn't start a second one.
   */
  protected readonly days = computed(() => {
    const days: { date: string; employees: PtaEmployeeSchedule[] }[] = [];
    // Employees without entries are left out: the date is read from the first entry, and they have
    // none.
    for (const employee of this.schedules().filter(({ schedules }) => schedules.length)) {
      const date = isoDay(employee.schedules[0].workDate);
      // Compares with the last group only. Dates 8, 8, 9 give two groups, but 8, 9, 8 would give
      // three, two of them with the same date, which is also the key that the template tracks. The
      // input must therefore be in order of days.
      if (days.at(-1)?.date !== date) days.push({ date, employees: [] });
      days.at(-1)!.employees.push(employee);
    }
    return days;
  });

  protected open(employee: PtaEmployeeSchedule): void {
    // The first check matters while the user's name is unknown: two undefined names would be
    // equal, and a nameless colleague would pass for the user.
    const isMine = !!employee.empName && employee.empName === this.myEmpName();
    const load = () => import('./pta-employee-schedule.modal').then(file => file.PtaEmployeeScheduleModal);
    // The modal treats a schedule without `fullName` as the user's own. The copy leaves the object
    // in the input unchanged, so the list keeps showing the name. Turning off the co-worker view
    // also spares the user the co-worker permissions for their own day.
    void this.forms.open(load, {
      empSchedule: isMine ? { ...employee, fullName: undefined } : employee,
      isCoWorkerView: this.isCoWorkerView() && !isMine,
    });
  }
}
