/*
 * Derives everything the day page displays or permits from the store, as signals that recompute
 * when their sources change. It keeps no data of its own and dispatches nothing, so its single
 * app-wide instance follows whichever day is current. The stored day feeds the contents, while
 * currentTimesheetDay is the version with reduced permissions; anything that decides on editing
 * should start from that one or from mayEdit.
 */
import { Injectable, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { VaqTimeHelperService, type VaqTimeEditType } from '@tovira/time/vaq';
import { getDayNoteItems, getDayNoteTargets } from '../core/day-notes';
import { injectMayEdit } from '../core/may-edit';
import * as Select from '../core/vaq-timesheet.selectors';

/** What the day page shows, and what it lets the user do. */
@Injectable({ providedIn: 'root' })
export class VaqTimesheetDayState {
  private readonly store = inject(Store);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly timesheet = this.store.selectSignal(Select.selectTimesheet);
  private readonly storedDay = this.store.selectSignal(Select.selectCurrentDay);
  private readonly loadedResolutionTypes = this.store.selectSignal(Select.selectResolutionTypes);
  private readonly mayEdit = injectMayEdit();
  private readonly parts = computed(() => this.storedDay()?.parts ?? []);
  /**
   * Flattens the entries of all parts into one list, in the order of the parts. The lists by type
   * and the holiday entries are filtered from it.
   */
  readonly edits = computed(() => this.parts().flatMap(part => part.edits ?? []));

  readonly currentDate = this.store.selectSignal(Select.selectVaqEmployeeTimesheetsCurrentFiltersCurrentDate);
  readonly errors = this.store.selectSignal(Select.selectTimesheetLoadingErrors);
  readonly isManagerLoggedIn = this.store.selectSignal(Select.selectIsManager);
  readonly timesheetConfigGroup = this.store.selectSignal(Select.selectConfigGroup);
  readonly payTypeSummaries = this.store.selectSignal(Select.selectPayTypeSummaries);
  readonly durationTimeFormatDisplayOption = this.store.selectSignal(Select.selectDurationOption);
  readonly timesheetResolutionTypes = computed(() => (this.mayEdit() ? this.loadedResolutionTypes() : null));

  /** With the server's permissions, minus those that the app doesn't support. The forms need the configuration. */
  readonly currentTimesheetDay = computed(() => {
    // The stored object is never changed; a reduced day is a copy. If the server allows both but
    // the configuration is missing, the copy has both flags false. No day stays no day.
    const day = this.storedDay();
    return !day || (this.mayEdit() && this.timesheetConfigGroup())
      ? day
      : { ...day, canEdit: false, canEditPunches: false };
  });
  /** The server can leave out days of the period, such as those before somebody was hired. */
  readonly isDayMissing = computed(() => {
    // Both ends of the period count as inside. Without a loaded timesheet the answer is false, so
    // a day that is still loading isn't reported as missing.
    const [sheet, date] = [this.timesheet(), this.currentDate()];
    return !!sheet && !!date && !this.storedDay() && sheet.startDate <= date && date <= sheet.endDate;
  });
  readonly isTimeClockTimesheet = computed(() => this.storedDay()?.type === 'TIME_CLOCK');
  readonly displayAddTime = computed(() => !!this.currentTimesheetDay()?.canEdit);
  /** Why nothing can be added any more. */
  readonly lockedText = computed(() => {
    // The order matters: a day that can be edited has no text, whatever the status. A submitted
    // timesheet gives a text to the employee but null to a manager.
    const status = this.timesheet()?.status;
    if (this.displayAddTime()) return null;
    if (status === 'APPROVED') return 'mobile.time.timesheetApproved';
    return status === 'SUBMITTED' && !this.isManagerLoggedIn() ? 'mobile.time.timesheetSubmitted' : null;
  });
  /**
   * Doesn't look at the day's canEditPunches, so whoever offers a change has to check that too.
   */
  readonly displayAddOrDeletePunch = computed(() => this.isTimeClockTimesheet() && this.mayEdit());
  readonly displayAddShiftButton = computed(() => this.isManagerLoggedIn() && this.displayAddTime());
  /**
   * Independent of the day's canEdit: notes can still be added to a day whose hours are locked,
   * until the timesheet is approved.
   */
  readonly displayAddNoteButton = computed(() => this.mayEdit() && this.timesheet()?.status !== 'APPROVED');

  /**
   * Durations and start-to-end entries share one list, because the page shows them in one section.
   */
  readonly currentDayDurationHourlyEdits = this.editsOf('DURATION_EDIT', 'HOURLY_TIME_EDIT');
  readonly currentDayCurrencyEdits = this.editsOf('CURRENCY_EDIT');
  readonly currentDayNumericEdits = this.editsOf('NUMERIC_EDIT');
  readonly holidayEdits = computed(() => this.edits().filter(({ holiday }) => holiday));
  readonly currentDayPunches = computed(() => this.parts().flatMap(part => part.punches ?? []));
  readonly currentDayPartDetails = computed(() => this.storedDay()?.details ?? []);
  /**
   * Keeps one list for each part, even an empty one, so an index here is also the index of the
   * part.
   */
  readonly issueGroups = computed(() => this.parts().map(part => part.issues ?? []));
  /** Managers can change the first one. */
  readonly scheduledShifts = computed(() =>
    this.parts().flatMap(({ scheduleStartTime: start, scheduleEndTime: end }) => (start && end ? { start, end } : [])),
  );
  readonly orderedLaborMetrics = computed(
    () => this.timesheetConfigGroup()?.laborMetricSettings.map(({ laborMetric }) => laborMetric) ?? [],
  );
  readonly currentDayEmployeeStatus = computed(() => {
    const sheet = this.timesheet();
    // Three cases end in null: no timesheet, no matching record, and a record with an empty
    // status.
    const record =
      sheet &&
      this.vaqTimeHelperService.getEmployeeStatusObj(sheet.employmentStatusHistory ?? [], sheet, this.currentDate());
    return record?.status ? record : null;
  });
  readonly notes = computed(() => getDayNoteItems(this.storedDay()));
  readonly addNoteItems = computed(() => getDayNoteTargets(this.storedDay()));

  private readonly isMoving = this.store.selectSignal(Select.selectDateRangeLoading);
  readonly canMoveBack = computed(() => {
    const sheet = this.timesheet();
    // Inside the period the date decides; on its first day an earlier period is needed. Both
    // directions are blocked while a move is loading.
    return !!sheet && !this.isMoving() && (this.currentDate() > sheet.startDate || Select.hasEarlierPeriod(sheet));
  });
  readonly canMoveForward = computed(() => {
    const sheet = this.timesheet();
    // Only an explicit false stops the user at the end date; an unknown next period counts as
    // available.
    return !!sheet && !this.isMoving() && (this.currentDate() < sheet.endDate || sheet.hasNextPeriod !== false);
  });

  private editsOf(...types: VaqTimeEditType[]) {
    // The entries are read lazily, when the signal is first used, so field initializers can call
    // this method.
    return computed(() => this.edits().filter(({ timeEditType }) => types.includes(timeEditType)));
  }
}
