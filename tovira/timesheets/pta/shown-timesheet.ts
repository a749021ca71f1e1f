import { DestroyRef, computed, effect, inject, untracked } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { isCurrent, loading, notLoaded } from '@frame/state/loadable';
import { Store, createSelector, type Action } from '@ngrx/store';
import { injectIsChanging } from '@tovira/core/state/write-queue';
import { loadWithPage } from '@tovira/time';
import {
  AuthorizePtaWorkSummaries,
  LoadPtaEmployeeLookup,
  LoadPtaEmployeeTimesheet,
  minutesById,
  PtaFormName,
  ptaTimesheetId,
  ptaTimesheetsOf,
  ptaWeekFrom,
  ptaWeekOf,
  selectPtaAccessibleElements,
  selectPtaEmployeeLookups,
  selectPtaEmployeeTimesheets,
  selectPtaFirstDayOfTheWeekName,
  selectPtaUserName,
  workDayOf,
  type PtaPremiumField,
  type PtaSeenDays,
  type PtaTimesheetParams,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { dayAfter, isDay, isoDay } from '@tovira/ui/formats/local-days';
import { filter, firstValueFrom } from 'rxjs';
import { injectEmployeeName } from './forms/employee-name';

export const selectPtaWeekOf = (day?: string) =>
  createSelector(selectPtaFirstDayOfTheWeekName, firstDay => ptaWeekOf(day, firstDay));

export const isAuthorization = (write: Action): write is ReturnType<typeof AuthorizePtaWorkSummaries> =>
  write.type === AuthorizePtaWorkSummaries.type;

/** What the user may do with the elements of the timesheet form. Reactive in templates and `computed`. */
export function injectTimesheetRights() {
  const forms = inject(Store).selectSignal(selectPtaAccessibleElements);
  const access = (element: string) => forms()[PtaFormName.TIMESHEET]?.[element];
  return {
    mayAct: (element: string) => access(element) === 'ACT',
    maySee: (element: string) => !!access(element),
  };
}

/** Returns whose timesheet is shown, unless it is the user's own, and its days. */
export function injectPtaTimesheetTitle(): () => string {
  const employeeName = injectEmployeeName();
  const timesheets = inject(Store).selectSignal(selectPtaEmployeeTimesheets);
  const ranges = inject(DateRangePipe);
  return () => titleLine(employeeName(), ranges.transform(timesheets().current));
}

/** The timesheet given by the page's query `empName`, `startDate` and `endDate`; by default, the user's own week. */
export class ShownTimesheet {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly userName = this.store.selectSignal(selectPtaUserName);
  private readonly lookups = this.store.selectSignal(selectPtaEmployeeLookups);
  private readonly timesheets = this.store.selectSignal(selectPtaEmployeeTimesheets);

  private readonly empName = injectQuery('empName');
  private readonly startDate = injectQuery('startDate');
  private readonly endDate = injectQuery('endDate');
  private readonly workDate = injectQuery('workDate');
  private readonly workSummaryId = injectQuery('workSummaryId');

  /** Null until the user is known. */
  readonly params = computed(
    (): PtaTimesheetParams | null => {
      const [userName, startDate, endDate, workDate] = [
        this.userName(),
        this.startDate(),
        this.endDate(),
        this.workDate(),
      ];
      if (!userName) return null;
      const empName = this.empName() ?? userName;
      if (isDay(startDate) && isDay(endDate)) return { empName, startDate, endDate };
      return { empName, ...this.store.selectSignal(selectPtaWeekOf(isDay(workDate) ? workDate : undefined))() };
    },
    { equal: (one, other) => JSON.stringify(one) === JSON.stringify(other) },
  );

  readonly state = computed(() => {
    const params = this.params();
    return (params && this.timesheets().byId[ptaTimesheetId(params)]) ?? loading(notLoaded(null));
  });
  readonly timesheet = computed(() => this.state().value);
  /** Whether none of the days can be changed any more. */
  readonly isLocked = computed(() => !!this.timesheet()?.workSummaries.every(({ readOnly }) => readOnly));
  readonly isTeamView = computed(() => !!this.params() && this.params()?.empName !== this.userName());

  private readonly isChanging = injectIsChanging(() => ptaTimesheetsOf(this.params()?.empName ?? ''));
  /** Whether the days on screen are outdated or being changed, so that they can't be approved or submitted yet. */
  readonly isBusy = computed(() => this.isChanging() || !isCurrent(this.state()));

  /** Undefined on the user's own timesheet. */
  readonly employeeName = computed(() =>
    this.isTeamView() ? this.lookups()[this.params()?.empName ?? '']?.fullname : undefined,
  );

  /** The day given by the query `workDate`; by default, today. */
  readonly workSummary = computed(() => {
    const records = this.recordsOn(this.workDate() ?? isoDay());
    return records.find(({ id }) => String(id) === this.workSummaryId()) ?? records.at(0);
  });

  /**
   * Loads the timesheet now, when the query changes, and when the page is entered again. Called by one component per
   * page.
   */
  keepLoaded(entered: Action): this {
    effect(() => this.params() && untracked(() => this.reload()));
    effect(() => {
      const empName = this.isTeamView() && this.params()?.empName;
      untracked(() => empName && !this.lookups()[empName] && this.store.dispatch(LoadPtaEmployeeLookup({ empName })));
    });
    loadWithPage(() => {
      this.store.dispatch(entered);
      this.reload();
    });
    return this;
  }

  /** Shows the week that begins the given number of days after this one. */
  moveBy(days: number): void {
    const params = this.params();
    if (!params) return;
    const { startDate, endDate } = ptaWeekFrom(dayAfter(params.startDate, days));
    this.startDate.set(startDate);
    this.endDate.set(endDate);
  }

  reload(): void {
    const params = this.params();
    if (params) this.store.dispatch(LoadPtaEmployeeTimesheet(params));
  }

  /** @param leavesOut whether the user wanted all days, but some have errors or warnings */
  authorize(days: PtaWorkSummary[], authorized: boolean, leavesOut = false, seen = this.seen(days)): void {
    const workSummaryIds = days.map(({ id }) => id);
    if (seen) this.store.dispatch(AuthorizePtaWorkSummaries({ ...seen, workSummaryIds, authorized, leavesOut }));
  }

  /** For the action that decides on these days. */
  seen(days: PtaWorkSummary[], premiumFields?: PtaPremiumField[]): PtaSeenDays | undefined {
    const params = this.params();
    return params ? { ...params, minutes: minutesById(days, premiumFields) } : undefined;
  }

  /**
   * Waits until changes are saved and the timesheet has reloaded, so that a form opens with the latest values, and nobody
   * enters again what is only missing on the screen.
   */
  async settled(): Promise<boolean> {
    const params = this.params();
    if (!params) return false;
    const hasSettled = ({ pendingWrites, byId }: ReturnType<typeof this.timesheets>) => {
      const timesheet = byId[ptaTimesheetId(params)];
      return !pendingWrites.length && (!timesheet || isCurrent(timesheet));
    };
    await firstValueFrom(this.store.select(selectPtaEmployeeTimesheets).pipe(filter(hasSettled)));
    return !this.destroyRef.destroyed && !!this.timesheet();
  }

  /** The address of a page about this timesheet, to return to. */
  href(path: string): string {
    return `${path}?${new URLSearchParams({ ...this.params() })}`;
  }

  /** The query of a page about a day. Somebody with two jobs has two records on the same day. */
  queryOf(record: PtaWorkSummary): Record<string, string> {
    const workDate = workDayOf(record);
    return {
      ...this.params(),
      workDate,
      ...(this.recordsOn(workDate).length > 1 && { workSummaryId: String(record.id) }),
    };
  }

  private recordsOn(day: string): PtaWorkSummary[] {
    return this.timesheet()?.workSummaries.filter(record => workDayOf(record) === day) ?? [];
  }
}
