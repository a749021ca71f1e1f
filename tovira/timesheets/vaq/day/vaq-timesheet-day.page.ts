/*
 * Shows one day of a timesheet and starts what the user can do with it. Data and permissions
 * arrive as signals from VaqTimesheetDayState, and computed lists turn them into buttons. Moving
 * to another day only dispatches to the store; the new day comes back through the same signals.
 * Details open as modals that answer with a word, and on "edit" or "add" the page opens the
 * matching form, provided it is still shown. Methods that use the day getter need a loaded day.
 */
import { Component, computed, inject } from '@angular/core';
import { injectPage } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import {
  timeOfPunch,
  vaqEmployeeTimesheetsLoadNextDay,
  vaqEmployeeTimesheetsLoadPreviousDay,
  vaqEmployeeTimesheetsRefresh,
  VaqPunchDetailComponent,
  VaqTimeHelperService,
  type VaqTimeCode,
  type VaqTimeEdit,
  type VaqTimesheetDay,
  type VaqTimesheetIssue,
  type VaqTimesheetPunch,
  type VaqWorkDetail,
} from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { injectEmployeeName } from '../core/employee-name';
import { VaqLoadFailureComponent } from '../core/load-failure.component';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import { selectIsTimesheetOutdated, selectOpenedEmployee, selectTimesheetLoad } from '../core/vaq-timesheet.selectors';
import { VaqTimesheetSummaryBarComponent } from '../period/vaq-timesheet-summary-bar.component';
import { VaqTimesheetIssueListComponent, VaqTimesheetIssuesModalComponent, injectIssueResolution } from './vaq-issues';
import { VaqNoteRowsComponent, VaqNotesModalComponent } from './vaq-notes';
import { VaqHolidayEligibilityModal, VaqTimeEditDetailComponent } from './vaq-time-edit-detail';
import { VaqTimesheetDayState } from './vaq-timesheet-day.state';

/** Another name of the modal. @public */
export { VaqPunchDetailComponent as VaqPunchDetailsModal } from '@tovira/time/vaq';

type DataType = VaqTimeCode['timeCodeDataType'];

/**
 * Returns a list of one button or an empty list, so callers can bind the result directly. The
 * condition is tested for truthiness, which lets callers pass chains that end in undefined or an
 * object. A busy button is still in the list; isBusy only marks it.
 */
const offer = (isOffered: unknown, translationKey: string, handler: () => unknown, isBusy = false): AppBarAction[] =>
  isOffered ? [{ label: { translationKey }, isPrimary: true, isBusy, handler }] : [];

/**
 * Finds the current state of an entry by its id, since the store can have replaced the object
 * after the user clicked on it. If the id is gone, the entry that was shown is used, so a form
 * never starts without one.
 */
const latestOf = <Entry extends { id: string }>(entries: Entry[], shown: Entry) =>
  entries.find(({ id }) => id === shown.id) ?? shown;

/** One day of a timesheet: its entries, issues, punches, computed hours, shift and notes. */
@Component({
  selector: 'vaq-timesheet-day-page',
  imports: [
    PlaSharedModule,
    VaqLoadFailureComponent,
    VaqNoteRowsComponent,
    VaqTimesheetIssueListComponent,
    VaqTimesheetSummaryBarComponent,
  ],
  templateUrl: './vaq-timesheet-day.page.html',
  styleUrl: './vaq-timesheet-day.page.css',
})
export class VaqTimesheetDayPage {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly page = injectPage();
  private readonly employee = this.store.selectSignal(selectOpenedEmployee);
  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  protected readonly texts = inject(VaqEntryTextsService);
  protected readonly selectors = inject(VaqTimesheetDayState);
  /**
   * Passed as a function so that the role and the types are read when they are needed, not when
   * the page is created. Anyone but a manager gets null, and so does a manager without the right
   * to edit.
   */
  protected readonly resolution = injectIssueResolution(() =>
    this.selectors.isManagerLoggedIn() ? this.selectors.timesheetResolutionTypes() : null,
  );
  protected readonly employeeName = injectEmployeeName();
  /** Further notes are behind "View all". */
  private readonly numberOfNotes = 3;

  /** For a page that was opened by its address. The period is the one that contains the day. */
  protected readonly periodHref = computed(() => {
    // Empty values are left out, because URLSearchParams would write them as the text "undefined".
    // An employee with plaEmployeeId 17 and no personaId gives startDate and plaEmployeeId=17
    // only; with no employee opened, just the date remains.
    const { plaEmployeeId, personaId } = this.employee() ?? {};
    const query = Object.entries({ startDate: this.selectors.currentDate(), plaEmployeeId, personaId });
    return `/employee-timesheets?${new URLSearchParams(query.flatMap(([name, value]) => (value ? [[name, value]] : [])))}`;
  });
  /** The buttons that add something wait until the day has loaded again. */
  private readonly isOutdated = this.store.selectSignal(selectIsTimesheetOutdated);
  /**
   * The time form needs a time code to choose, so permission alone isn't enough. A configuration
   * that hasn't loaded counts as having none.
   */
  private readonly mayAddTime = computed(
    () => this.selectors.displayAddTime() && !!this.selectors.timesheetConfigGroup()?.timeCodeSettings.length,
  );
  /** Without time entries, the button to add time is here instead of in a section's heading. */
  protected readonly frameActions = computed(() =>
    offer(
      this.mayAddTime() && !this.selectors.currentDayDurationHourlyEdits().length,
      'vaq.ta.page.employee.timesheet.day.addTime',
      () => this.openTimeForm(),
      this.isOutdated(),
    ),
  );
  protected readonly entrySections = computed(() => {
    const section = (title: string, button: string, edits: VaqTimeEdit[], dataType: DataType) => ({
      title,
      edits,
      actions: offer(this.mayAddTime(), button, () => this.openTimeForm({ dataType }), this.isOutdated()),
    });
    // Sections without entries are dropped together with their buttons. On a day with one amount
    // and nothing else, only the currency section is left, and the button for adding time comes
    // from frameActions. A section's button opens the form with its own data type.
    return [
      section(
        'vaq.ta.page.employee.timesheet.day.timeEntry',
        'vaq.ta.page.employee.timesheet.day.addTime',
        this.selectors.currentDayDurationHourlyEdits(),
        'TIME',
      ),
      section(
        'vaq.ta.page.employee.timesheet.day.currencyEntry',
        'vaq.ta.page.employee.timesheet.day.addAmount',
        this.selectors.currentDayCurrencyEdits(),
        'CURRENCY',
      ),
      section(
        'vaq.ta.page.employee.timesheet.day.numericEntry',
        'vaq.ta.page.employee.timesheet.day.addAmount',
        this.selectors.currentDayNumericEdits(),
        'NUMERIC',
      ),
    ].filter(({ edits }) => edits.length);
  });
  /**
   * Needs no computed: the button is always offered, and its handler reads the state on click.
   */
  protected readonly issueActions = offer(true, 'pellora.ViewAll', () => this.viewAllIssues());
  /**
   * Only an empty list of punch types blocks the button; a missing list gives undefined !== 0,
   * which is true. The check of canEditPunches also matters for openPunchForm: the state clears
   * that flag while there is no configuration, and the form's inputs rely on having one.
   */
  protected readonly punchActions = computed(() =>
    offer(
      this.selectors.displayAddOrDeletePunch() &&
        this.selectors.currentTimesheetDay()?.canEditPunches &&
        this.selectors.timesheetConfigGroup()?.punchTypes?.length !== 0,
      'vaq.ta.page.employee.timesheet.add.punch',
      () => this.openPunchForm(),
      this.isOutdated(),
    ),
  );
  protected readonly shiftActions = computed(() =>
    offer(
      this.selectors.displayAddShiftButton(),
      'vaq.ta.page.employee.timesheet.day.scheduledShift.update',
      () => this.openScheduleShiftModal(),
      this.isOutdated(),
    ),
  );
  /** The newest ones. */
  protected readonly shownNotes = computed(() =>
    [...this.selectors.notes()]
      .sort((one, other) => (other.note.createdTimestamp ?? '').localeCompare(one.note.createdTimestamp ?? ''))
      .slice(0, this.numberOfNotes),
  );

  /**
   * There is room for one button. With 4 notes it is "View all", and the list behind it offers to
   * add one; with 3 or fewer all are visible and the button adds a note directly.
   */
  protected readonly noteActions = computed(() =>
    this.selectors.notes().length > this.numberOfNotes
      ? offer(true, 'pellora.ViewAll', () => this.viewAllNotes())
      : offer(
          this.selectors.displayAddNoteButton(),
          'vaq.ta.page.employee.timesheet.notes.addNote',
          () => this.addNote(),
          this.isOutdated(),
        ),
  );

  constructor() {
    // The refresh is handed over as a callback, so this line alone dispatches nothing; keepCurrent
    // calls it depending on the state of the load.
    keepCurrent(this.store.selectSignal(selectTimesheetLoad), () =>
      this.store.dispatch(vaqEmployeeTimesheetsRefresh()),
    );
  }

  /**
   * Asserts that a day is loaded. Call it only from handlers and texts that belong to a visible
   * day, otherwise the first property read on the result throws.
   */
  private get day(): VaqTimesheetDay {
    return this.selectors.currentTimesheetDay()!;
  }

  protected previousDay(): void {
    this.store.dispatch(vaqEmployeeTimesheetsLoadPreviousDay());
  }

  protected nextDay(): void {
    this.store.dispatch(vaqEmployeeTimesheetsLoadNextDay());
  }

  // Texts

  protected formatPunchTime(punch: VaqTimesheetPunch): string {
    return this.texts.timeOn(this.day.date, timeOfPunch(punch), this.day.timeZone);
  }

  protected entryTitle(edit: VaqTimeEdit): string {
    // An hourly entry that lacks its start or end can't be shown as a range and falls back to the
    // general title.
    const { timeEditType, startTime, endTime } = edit;
    return timeEditType === 'HOURLY_TIME_EDIT' && startTime && endTime
      ? this.formatStartAndEndTime(startTime, endTime)
      : this.texts.entryTitle(edit, this.day.timeZone);
  }

  /** Only a part that has nothing but times gets them as its title. */
  protected partTitle(part: VaqWorkDetail): string {
    // The amounts are tested for truthiness: a part with both times and a currency of 12 is titled
    // by its amount, but one with a currency of 0 is titled by its times.
    const { startTime, endTime, currency, numeric } = part;
    if (!startTime || !endTime || currency || numeric) return this.texts.amountOf(part);
    return this.selectors.isTimeClockTimesheet()
      ? this.formatStartAndEndTime(startTime, endTime)
      : this.vaqTimeHelperService.formatTime(startTime, endTime, this.day.timeZone);
  }

  protected codesOf({ timeCode, payType }: VaqWorkDetail): string {
    // Empty labels are removed before joining, so a part without a pay type gets no trailing
    // comma.
    return [this.texts.timeCodeLabel(timeCode), this.texts.payTypeLabel(payType)].filter(Boolean).join(', ');
  }

  /** The punches of a night shift are listed on the day on which it began. */
  protected formatStartAndEndTime(start: string, end: string): string {
    return this.vaqTimeHelperService.formatTimeBasedOffCurrentDate(start, end, this.day.date, this.day.timeZone);
  }

  // Modals

  protected async viewPunchDetails(punch: VaqTimesheetPunch): Promise<void> {
    // Read before the modal opens, because the current day can change while it waits. The later
    // choice of laborOnly therefore matches what the modal offered: with canEdit true and
    // canEditPunches false, only the labor part of the punch can be edited.
    const { canEdit, canEditPunches } = this.day;
    const laborMetricDisplayType = this.selectors.timesheetConfigGroup()?.laborMetricDisplayType;
    const answer = await this.forms.open(async () => VaqPunchDetailComponent, {
      punch,
      canEditPunch: canEditPunches,
      canEdit,
      fromTimeClock: false,
      laborMetricDisplayType,
      employeeName: this.employeeName(),
    });
    // The user may have left the page while the modal was open; without the second check a form
    // would open over another page.
    if (answer === 'edit' && this.page.isShown()) this.openPunchForm({ punch, laborOnly: !canEditPunches });
  }

  protected async viewTimeDetails(edit: VaqTimeEdit): Promise<void> {
    const { date, timeZone, canEdit, canEditPunches } = this.day;
    const answer = await this.forms.open(async () => VaqTimeEditDetailComponent, {
      edit,
      timeZone,
      displayAddTime: this.selectors.displayAddTime(),
      currentDayDate: date,
      timesheetConfigGroup: this.selectors.timesheetConfigGroup(),
      canEdit: canEdit || canEditPunches,
      durationTimeFormatDisplayOption: this.selectors.durationTimeFormatDisplayOption(),
    });
    if (answer === 'edit' && this.page.isShown()) this.openTimeForm({ edit });
  }

  protected openIssueResolutionModal(issue: VaqTimesheetIssue): void {
    this.resolution.resolve(issue);
  }

  private addNote(): void {
    void this.forms.open(() => import('../forms/vaq-add-note.component').then(file => file.VaqAddNoteComponent), {
      noteItems: this.selectors.addNoteItems(),
      timeZone: this.day.timeZone,
      isManager: this.selectors.isManagerLoggedIn(),
      durationTimeFormatDisplayOption: this.selectors.durationTimeFormatDisplayOption(),
    });
  }

  private async viewAllNotes(): Promise<void> {
    // The modal gets the notes as they are now and in the order of the state, not the newest-first
    // order of the page. It isn't updated afterwards, which is why adding a note closes it first.
    const answer = await this.forms.open(async () => VaqNotesModalComponent, {
      notes: this.selectors.notes(),
      currentDayDate: this.day.date,
      timeZone: this.day.timeZone,
      displayAddNote: this.selectors.displayAddNoteButton(),
    });
    if (answer === 'add' && this.page.isShown()) this.addNote();
  }

  protected openScheduleShiftModal(): void {
    const load = () =>
      import('../forms/vaq-scheduled-shift-form.component').then(file => file.VaqScheduledShiftFormComponent);
    void this.forms.open(load, () => ({}));
  }

  protected openHolidayEligibilityModal(): void {
    // Explains the first holiday entry only, so the day must have at least one; the modal reads
    // its fields without checking for undefined.
    void this.forms.open(async () => VaqHolidayEligibilityModal, { edit: this.selectors.holidayEdits()[0] });
  }

  private openTimeForm(inputs?: { edit?: VaqTimeEdit; dataType?: DataType }): void {
    const load = () => import('../forms/vaq-time-edit-form.component').then(file => file.VaqTimeEditFormComponent);
    const edit = inputs?.edit;
    // For an existing entry the inputs are a function, so the lookup by id happens when the opener
    // calls it and not at the click. A new entry has nothing to look up, and its optional data
    // type is passed as it is.
    void this.forms.open(load, edit ? () => ({ edit: latestOf(this.selectors.edits(), edit) }) : inputs);
  }

  private openPunchForm(inputs?: { punch: VaqTimesheetPunch; laborOnly: boolean }): void {
    const { date, timeZone } = this.day;
    const timesheetConfigGroup = this.selectors.timesheetConfigGroup()!;
    const load = () => import('../forms/vaq-punch-form.component').then(file => file.VaqPunchFormComponent);
    const day = { date, timeZone, timesheetConfigGroup };
    // Date, time zone and configuration are fixed when the form is requested; only the punch is
    // looked up again when this runs.
    const latest = ({ punch, laborOnly }: NonNullable<typeof inputs>) => ({
      ...day,
      laborOnly,
      punch: latestOf(this.selectors.currentDayPunches(), punch),
    });
    // Without inputs the form is for a new punch and receives just the data of the day.
    void this.forms.open(load, inputs ? () => latest(inputs) : day);
  }

  private viewAllIssues(): void {
    void this.forms.open(async () => VaqTimesheetIssuesModalComponent, {
      ...(this.selectors.isManagerLoggedIn() && {
        managerLoggedIn: true,
        resolutionTypes: this.selectors.timesheetResolutionTypes(),
      }),
      durationTimeFormatDisplayOption: this.selectors.durationTimeFormatDisplayOption(),
    });
  }
}
