/*
 * Shows the opened employee's pay period from store signals and turns the user's actions into
 * dispatched actions, lazily loaded forms or navigation. It holds no copy of the timesheet:
 * refreshing and processing punches go out as actions, and the view follows when the store
 * changes. The methods that take a day or its parts derive the texts for that day's issues, times
 * and hours and change nothing.
 */
import { Component, inject } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import {
  selectVaqShownTimesheet,
  timeOfPunch,
  vaqApiProcessPunches,
  vaqEmployeeTimesheetsRefresh,
  VaqTimeHelperService,
  type VaqTimesheetDay,
  type VaqTimesheetDayPart,
} from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { pullToRefresh } from '@tovira/ui/list/pull-to-refresh';
import { VaqIssueIconComponent } from '../core/issue-icon.component';
import { VaqLoadFailureComponent } from '../core/load-failure.component';
import { injectIsBusy } from '../core/is-busy';
import { injectMayEdit } from '../core/may-edit';
import { issuesOf, minutesOf } from '../core/totals';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import * as Select from '../core/vaq-timesheet.selectors';
import { VaqTimesheetBannersComponent } from './vaq-timesheet-banners.component';
import { VaqTimesheetSummaryBarComponent } from './vaq-timesheet-summary-bar.component';

/** The loaded pay period: its banners, its hours and its days. */
@Component({
  selector: 'vaq-employee-timesheet',
  imports: [
    PlaSharedModule,
    VaqIssueIconComponent,
    VaqLoadFailureComponent,
    VaqTimesheetBannersComponent,
    VaqTimesheetSummaryBarComponent,
    ZuvBanner,
  ],
  templateUrl: './vaq-employee-timesheet.component.html',
  styleUrl: '../core/banners.css',
  styles: '.summary { cursor: pointer; }',
})
export class VaqEmployeeTimesheetComponent {
  private readonly store = inject(Store);
  private readonly nav = inject(NavigationDataService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly texts = inject(VaqEntryTextsService);
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  /**
   * This is what the punch processing action receives, while currentTimesheet supplies the status
   * that decides about the question.
   */
  private readonly shown = this.store.selectSignal(selectVaqShownTimesheet);

  protected readonly openedEmployee = this.store.selectSignal(Select.selectOpenedEmployee);
  protected readonly mayEdit = injectMayEdit();
  protected readonly timesheetLoadingErrors = this.store.selectSignal(Select.selectTimesheetLoadingErrors);
  protected readonly isBusy = injectIsBusy();
  protected readonly isOtherPeriodLoading = this.store.selectSignal(Select.selectIsOtherPeriodLoading);
  protected readonly currentTimesheet = this.store.selectSignal(Select.selectTimesheet);
  protected readonly payTypeSummaries = this.store.selectSignal(Select.selectPayTypeSummaries);
  protected readonly timesheetConfigGroup = this.store.selectSignal(Select.selectConfigGroup);
  protected readonly currentTimesheetMinutesSummary = this.store.selectSignal(Select.selectMinutesSummary);
  protected readonly durationTimeFormatDisplayOption = this.store.selectSignal(Select.selectDurationOption);
  protected readonly analyticsActions = [
    {
      label: { translationKey: 'vaq.ta.page.employee.timesheet.analytics' },
      isPrimary: true,
      handler: () => this.viewAnalytics(),
    },
  ];

  constructor() {
    // Uses the same refresh action as the pull gesture and the payroll export result, so these
    // ways of reloading end in the same store update.
    keepCurrent(this.store.selectSignal(Select.selectTimesheetLoad), () =>
      this.store.dispatch(vaqEmployeeTimesheetsRefresh()),
    );
    pullToRefresh(
      () => true,
      ({ target }) => {
        this.store.dispatch(vaqEmployeeTimesheetsRefresh());
        // The gesture's spinner ends right after the dispatch and does not wait for the answer, so
        // progress and failure have to show through the store's signals.
        void target.complete();
      },
    );
  }

  protected viewAnalytics(): void {
    // The dynamic import keeps the chart code out of this component's bundle until the form is
    // first opened.
    void this.forms.open(() => import('./vaq-timesheet-analytics').then(file => file.VaqTimesheetAnalyticsComponent));
  }

  protected openDay(currentDate: string): void {
    // The employee's parameters are spread first, so currentDate wins if both should hold the same
    // key. The day page gets what it needs from the address.
    this.nav.forward('VaqTimesheetDayPage', { queryParams: { ...this.openedEmployee(), currentDate } });
  }

  /** The result is part of the timesheet. */
  protected payrollExportResultRefresh(): void {
    this.store.dispatch(vaqEmployeeTimesheetsRefresh());
  }

  /** That changes the hours, so a submitted timesheet must be submitted again. */
  protected readonly processPunches = oneAtATime(async () => {
    // Read before the dialog is awaited, so the action concerns the timesheet that was shown at
    // the start, even if the store moves to another one while the question is open.
    const timesheet = this.shown();
    const question = {
      header: 'vaq.ta.page.employee.timesheet.action.processPunches',
      message: 'vaq.ta.page.employee.timesheet.processPunches.question',
      confirm: 'vaq.ta.page.employee.timesheet.action.processPunches',
    };
    if (!timesheet) return;
    const needsQuestion = this.currentTimesheet()?.status === 'SUBMITTED';
    // The dialog opens just for a submitted timesheet; with another status the first operand is
    // already true and the action goes out at once. If the user declines, nothing is dispatched.
    if (!needsQuestion || (await this.dialogs.confirm(question)))
      this.store.dispatch(vaqApiProcessPunches({ timesheet }));
  });

  protected getEmployeeStatus(date: string): string | undefined {
    // The assertion makes a loaded timesheet a precondition: the template may call this only while
    // currentTimesheet has a value. A missing status history counts as an empty one.
    const sheet = this.currentTimesheet()!;
    return this.vaqTimeHelperService.getEmployeeStatusObj(sheet.employmentStatusHistory ?? [], sheet, date)?.status;
  }

  protected getTimesheetIssueText(parts: VaqTimesheetDayPart[]): string | null {
    const issues = issuesOf(parts);
    // Must come before the test with every, which is true for an empty list and would report
    // errors on a day without issues.
    if (!issues.length) return null;
    if (issues.every(({ error }) => error)) return 'vaq.ta.page.employee.timesheet.day.hasErrors';
    // Not all issues are errors here, so one error means a mixture and none means exceptions
    // alone. Two errors and one exception give the text for both.
    return this.hasError(parts)
      ? 'vaq.ta.page.employee.timesheet.day.hasBoth'
      : 'vaq.ta.page.employee.timesheet.day.hasExceptions';
  }

  protected hasError(parts: VaqTimesheetDayPart[]): boolean {
    // An issue without the error mark is an exception, and a day without issues gives false.
    return issuesOf(parts).some(({ error }) => error);
  }

  /** The working times of the day, and what else was entered for it. */
  protected outlineOf({ date, parts, timeZone }: VaqTimesheetDay): string {
    // Joins the punches of the day's parts in their given order. The first and last of them become
    // the range, so the parts and their punches must come in order of time.
    const punches = parts.flatMap(part => part.punches ?? []);
    const times = punches.map(punch => this.texts.timeOn(date, timeOfPunch(punch), timeZone));
    // After a meal, for example, the employee is at work again. Some companies have only plain punches.
    const hasEnd = times.length > 1 && /OUT$|^PUNCH$/.test(punches.at(-1)!.type);
    const codes = parts.flatMap(part => part.edits ?? []).map(({ timeCode }) => this.texts.timeCodeLabel(timeCode));
    // Punches at 08:00 and 17:00 give a range if the last type ends in OUT or is exactly PUNCH.
    // Otherwise the day counts as still open and just the first time is shown. Without punches the
    // slice is empty and adds nothing.
    const worked = hasEnd ? [this.vaqTimeHelperService.range(times[0], times.at(-1)!)] : times.slice(0, 1);
    // The Set removes repeated labels and keeps the order of first appearance, so two edits with
    // the same time code are named once.
    return [...worked, ...new Set(codes)].join(', ');
  }

  protected hoursOf({ details }: VaqTimesheetDay): string {
    // A day without minutes gives an empty text instead of a zero duration.
    return minutesOf(details) ? this.texts.duration(minutesOf(details)) : '';
  }
}
