/*
 * Shows a single schedule day from the store and opens the forms that change it. The day id comes
 * from the route, and each displayed figure is a signal over a selector bound to that id. If the
 * store doesn't hold the day, `load` dispatches a navigation action with the team and date from
 * the query, and the signals fill in once the store has the days. Adding shifts depends on a
 * feature flag, which the toolbar actions and `addEmployeeShift` both check.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { TeamSchedulePageNavigated, VaqPersonAvatarComponent, VaqTimeHelperService } from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import * as Days from './schedule-day.selectors';
import { VaqScheduleShiftDisplayComponent } from './shift-display.component';
import type { VaqShiftFormComponent } from './shift-form.component';
import { selectTeamScheduleError, selectTeamScheduleLoading } from './team-schedule.selectors';

/** One day of a team's schedule. */
@Component({
  selector: 'vaq-schedule-day-page',
  imports: [PlaSharedModule, VaqPersonAvatarComponent, VaqScheduleShiftDisplayComponent],
  templateUrl: './schedule-day.page.html',
})
export class VaqScheduleDayPage {
  private readonly store = inject(Store);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly forms = inject(FormOpener);
  /**
   * Must stay above the fields that use it: `selectScheduleDay(this.dayId)` below reads the id
   * while the fields are being initialized.
   */
  private readonly dayId = String(inject(ActivatedRoute).snapshot.params['dayId']);
  private readonly teamId = injectQuery('teamId');
  private readonly date = injectQuery('date');
  private readonly shifts = this.ofThisDay(Days.selectScheduleDayShifts());

  /** Leads back to the day's week and team after a reload. */
  protected readonly weekHref = computed(() => {
    // Leaves out empty values, so a missing date doesn't become `date=null`. A team id of `a b`
    // gives `teamId=a%20b`.
    const query = Object.entries({ teamId: this.teamId(), date: this.date() }).flatMap(([name, value]) =>
      value ? `${name}=${encodeURIComponent(value)}` : [],
    );
    return query.length ? `/team-schedule?${query.join('&')}` : '/team-schedule';
  });
  /**
   * False until the flag service has answered, so the add buttons stay hidden at first instead of
   * appearing and then vanishing.
   */
  protected readonly canDisplayAddShiftButton = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_SCHEDULE_VIEW'), {
    initialValue: false,
  });
  protected readonly isLoading = this.store.selectSignal(selectTeamScheduleLoading);
  protected readonly error = this.store.selectSignal(selectTeamScheduleError);
  protected readonly scheduleDay = this.store.selectSignal(Days.selectScheduleDay(this.dayId));
  protected readonly currentDayCoverageLabel = this.ofThisDay(Days.selectDayCoverageLabel());
  protected readonly getTotalMinsOnDay = this.ofThisDay(Days.selectScheduledMinutesOfDay());
  protected readonly unscheduledEmployees = this.ofThisDay(Days.selectUnscheduledEmployeesOfDay());
  /**
   * Undefined while no week is loaded, which differs from an empty list: that means a loaded day
   * without such shifts.
   */
  protected readonly assignedShifts = computed(() => this.shifts()?.filter(({ employee }) => employee));
  protected readonly unassignedShifts = computed(() => this.shifts()?.filter(({ employee }) => !employee));
  protected readonly commentKey = computed(() =>
    this.scheduleDay()?.note
      ? 'vaq.sched.page.request.scheduleChange.comment.edit'
      : 'vaq.sched.page.request.scheduleChange.comment.add',
  );
  protected readonly commentActions = computed((): AppBarAction[] => [
    { label: { translationKey: this.commentKey() }, isPrimary: true, handler: () => this.showCommentPrompt() },
  ]);
  protected readonly shiftActions = this.addAction(() => this.addShift());
  protected readonly unassignedActions = this.addAction(
    () => this.addUnassignedShift(),
    'vaq.sched.page.schedule.shift.addUnassignedShift',
  );

  constructor() {
    // The page was opened by its address, without the week's page before it.
    if (!this.scheduleDay()) this.load();
  }

  /** The page that covered this one may have shown another week. */
  ionViewWillEnter(): void {
    // On the first entry the constructor may already have started loading; the check of the
    // loading state avoids a second request.
    if (!this.scheduleDay() && !this.isLoading()) this.load();
  }

  addShift(): void {
    this.openShiftForm();
  }

  addUnassignedShift(): void {
    this.openShiftForm({ isUnassignedShift: true });
  }

  /**
   * Checks the flag itself, because it doesn't go through `addAction`, which leaves the toolbar
   * empty while the flag is off.
   */
  addEmployeeShift(assigneeEeid: string): void {
    if (this.canDisplayAddShiftButton()) this.openShiftForm({ assigneeEeid });
  }

  viewShift({ id }: Days.ShiftDisplay): void {
    const load = () => import('./shift-summary.component').then(file => file.VaqShiftSummaryComponent);
    void this.forms.open(load, { id, dayId: this.dayId, canAddShifts: this.canDisplayAddShiftButton() });
  }

  showCommentPrompt(): void {
    const load = () => import('./day-comment.component').then(file => file.VaqDayCommentComponent);
    void this.forms.open(load, () => ({ dayId: this.dayId }));
  }

  /**
   * Sends null if the day is already in the store, and otherwise the team and date from the
   * address. The constructor and `ionViewWillEnter` call it only without a day, so they send the
   * address.
   */
  protected load(): void {
    const [teamId, date] = [this.teamId() ?? undefined, this.date() ?? undefined];
    this.store.dispatch(TeamSchedulePageNavigated({ params: this.scheduleDay() ? null : { teamId, date } }));
  }

  /**
   * The default covers undefined, which `getTotalMinsOnDay` holds while there are no days.
   */
  protected getTotalHours(minutes = 0): string {
    return this.vaqTimeHelperService.getHourMinutesForTotalMinutes(minutes);
  }

  protected getEmployee(eeid: string) {
    return this.scheduleDay()?.personaSchedules.find(({ persona }) => persona?.employee.eeId === eeid)?.persona
      ?.employee;
  }

  /**
   * The form's class is imported above as a type only, so its code is loaded when a form is first
   * opened. A normal import would pull it into this page.
   */
  private openShiftForm(inputs: Partial<VaqShiftFormComponent> = {}): void {
    const load = () => import('./shift-form.component').then(file => file.VaqShiftFormComponent);
    void this.forms.open(load, { dayId: this.dayId, ...inputs });
  }

  /**
   * Expects a selector made for this field alone, since each one remembers just its last result.
   */
  private ofThisDay<Result>(selector: (state: object, props: { id: string }) => Result) {
    return this.store.selectSignal(state => selector(state, { id: this.dayId }));
  }

  /**
   * The action object is built once; the computed list only switches between holding it and being
   * empty as the flag changes.
   */
  private addAction(handler: () => void, accessibleKey?: string) {
    const action: AppBarAction = {
      label: { translationKey: 'vaq.sched.page.schedule.shift.addShift' },
      accessibleLabel: accessibleKey ? { translationKey: accessibleKey } : undefined,
      isPrimary: true,
      handler,
    };
    return computed(() => (this.canDisplayAddShiftButton() ? [action] : []));
  }
}
