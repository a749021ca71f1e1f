/*
 * Shows the user's week with a banner for whatever needs attention, and handles acknowledging,
 * refreshing and opening a shift or a day's co-workers. The address and the store are kept in
 * step: an effect watches the team and date in the address and starts a load only if the store
 * hasn't requested them yet. What is displayed is read from store selections, and user input goes
 * back as actions or opens a dialog.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { injectQuery } from '@frame/navigation';
import { injectCurrentTime, loadWithPage } from '@tovira/time';
import {
  AcknowledgeSchedule,
  ALL_SCHEDULE_TEAMS,
  EmployeeScheduleInit,
  LoadEmployeeScheduleTeamData,
  RefreshEmployeeScheduleWithoutRange,
  selectCurrentSchedPersonaId,
  SetEmployeeScheduleDateRange,
  VaqTimeHelperService,
  type VaqShift,
} from '@tovira/time/vaq';
import { DecisionsDirective, PlaSharedModule, STATUS_TONES } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { filter, map, type Observable } from 'rxjs';
import { scrollToToday } from '../../scroll-to-today';
import { dayInZone } from '../core/schedule-dates';
import {
  isSubmittedBy,
  selectChangeRequests,
  selectRequestApprovalsLoading,
  selectShiftRequests,
  waitsFor,
} from '../requests/change-requests';
import { VaqShiftTexts } from '../shared/shift-texts';
import { EmployeeScheduleBase } from './employee-schedule-base';
import * as Selectors from './employee-schedule.selectors';

/** Who has to decide on a shift's pending request. */
export enum PendingApprovalStatus {
  OTHERS = 'OTHERS',
  MYSELF = 'MYSELF',
}

/**
 * A stage that isn't listed gives undefined, which getPendingApprovalStatus turns into null, so
 * the shift has no pending status.
 */
const PENDING_BY_STAGE: Record<string, PendingApprovalStatus | undefined> = {
  MANAGER: PendingApprovalStatus.OTHERS,
  RECEIVER: PendingApprovalStatus.OTHERS,
  SUBMITTER: PendingApprovalStatus.MYSELF,
};

/** The user's week, day by day. */
@Component({
  selector: 'vaq-employee-schedule',
  imports: [DecisionsDirective, PlaSharedModule, ZuvBanner],
  templateUrl: './employee-schedule.component.html',
  styleUrl: '../shared/schedule-days.css',
})
export class VaqEmployeeScheduleComponent extends EmployeeScheduleBase {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly teamId = injectQuery('teamId');
  /** Any day of the week to show; without it, this week is shown. */
  private readonly date = injectQuery('date');
  private readonly scheduleFilters = this.store.selectSignal(Selectors.selectVaqEmployeeScheduleFilters);
  private readonly currentTeam = this.store.selectSignal(Selectors.selectCurrentScheduleTeam);
  private readonly requests = this.store.selectSignal(selectChangeRequests);
  private readonly personaId = this.store.selectSignal(selectCurrentSchedPersonaId);
  private readonly hasDraft = this.store.selectSignal(Selectors.selectHasDraftSchedule);
  private readonly shiftRequests$ = this.store.select(selectShiftRequests);
  /**
   * Keyed by the shift object itself: shifts that arrive as new objects get new streams, and the
   * entries of discarded ones can be garbage collected.
   */
  private readonly pendingStatuses = new WeakMap<VaqShift, Observable<PendingApprovalStatus | null>>();

  protected readonly texts = inject(VaqShiftTexts);
  protected readonly tones = STATUS_TONES;
  protected readonly allTeams = ALL_SCHEDULE_TEAMS;
  protected readonly pendingApprovalStatus = PendingApprovalStatus;
  protected readonly personaScheduleDays$ = this.store.select(Selectors.selectPersonaScheduleDays);
  protected readonly totalMins$ = this.store.select(Selectors.selectTotalScheduledMinutes);
  protected readonly lmDisplayType$ = this.store.select(Selectors.selectLmDisplayType);
  protected readonly error$ = this.store.select(Selectors.selectEmployeeScheduleError);
  protected readonly teamNames = this.store.selectSignal(Selectors.selectScheduleTeamNames);
  protected readonly showAcknowledgement = this.store.selectSignal(Selectors.selectAwaitsAcknowledgement);
  protected readonly isSchedulePosted = this.store.selectSignal(Selectors.selectIsSchedulePosted);
  protected readonly isAcknowledging = this.store.selectSignal(Selectors.selectIsAcknowledging);

  /**
   * One message at a time, the most pressing first: an outstanding acknowledgement, then requests
   * that wait for this user, then the user's own pending ones. Null means no banner, which also
   * lets the page scroll to today.
   */
  protected readonly bannerMessage = computed(() => {
    if (this.showAcknowledgement()) return 'vaq.sched.mobile.page.schedule.banner.acknowledge';
    const requests = this.requests();
    if (requests.some(request => waitsFor(request, this.personaId(), this.teamManagerships())))
      return 'vaq.sched.mobile.page.schedule.banner.requestsWaiting';
    const isOwnPending = requests.some(
      request => request.status === 'PENDING' && isSubmittedBy(request, this.personaId()),
    );
    return isOwnPending ? 'vaq.sched.mobile.page.schedule.banner.requestsPending' : null;
  });
  /**
   * Only the acknowledgement is a warning; both messages about requests are informational.
   */
  protected readonly bannerType = computed(() => (this.showAcknowledgement() ? 'warning' : 'info'));
  protected readonly hoursCaption = computed(() => (this.hasDraft() ? 'vaq.sched.mobile.page.schedule.notPosted' : ''));

  private readonly days = this.store.selectSignal(Selectors.selectPersonaScheduleDays);
  private readonly timeZone = this.store.selectSignal(Selectors.selectEmployeeTimeZone);
  private readonly areRequestsLoading = this.store.selectSignal(selectRequestApprovalsLoading);
  private readonly now = injectCurrentTime();
  /**
   * Today is taken in the schedule's zone, so near midnight it can differ from the device's date.
   * UTC stands in until the zone is known.
   */
  protected readonly today = computed(() => dayInZone(this.now().getTime(), this.timeZone() ?? 'UTC'));

  /**
   * Scrolling gets its days only once the requests have loaded and left no banner; before that the
   * banner can't be ruled out.
   */
  constructor() {
    super();
    // The banner above the days asks the user to do something, so don't scroll past it.
    scrollToToday(() => !this.areRequestsLoading() && !this.bannerMessage() && this.days());
    loadWithPage(() => this.start());
    // Reading the two address values outside untracked makes them the triggers. If the store check
    // were tracked as well, a step to another week could rerun this while the address still names
    // the old one, and start would go back to it.
    effect(() => {
      const isRequested = Selectors.selectIsRequested(this.teamId(), this.date() ?? undefined);
      untracked(() => {
        if (!this.store.selectSignal(isRequested)()) this.start();
      });
    });
  }

  acknowledgeSchedule(): void {
    const { startDate, endDate } = this.scheduleFilters();
    // Needs both ends of the week, and ignores further taps while an acknowledgement is under way.
    if (startDate && endDate && !this.isAcknowledging())
      this.store.dispatch(AcknowledgeSchedule({ startDate, endDate }));
  }

  openCoworkerScheduleModal(date: string): void {
    // The team's settings may not have loaded; the selected team then supplies the name.
    this.openCoworkers(this.teamConfig()?.name ?? this.currentTeam().name, date);
  }

  /**
   * The shift's team is passed in by the caller, because with all teams shown the selection
   * doesn't name a single one.
   */
  viewShift(shift: VaqShift, dayId: string, teamId: string): void {
    void this.forms.open(() => import('./my-shift-details.component').then(file => file.VaqMyShiftDetailsComponent), {
      shift,
      dayId,
      teamId,
      teamManagerships: this.teamManagerships(),
      isManagerApprovalRequired: this.teamConfig()?.managerApprovalRequiredForShiftSwapEnabled,
    });
  }

  handleRefresh(): void {
    // Sets the same range again to refresh the week. If either end is missing, a separate action
    // asks for a refresh without a range. Team data is requested only for a single team, since the
    // entry for all teams isn't one that could be loaded.
    const { startDate: from, endDate: to } = this.scheduleFilters();
    const scheduleTeamId = this.currentTeam().id;
    this.store.dispatch(SetEmployeeScheduleDateRange({ from, to }));
    if (!from || !to) this.store.dispatch(RefreshEmployeeScheduleWithoutRange());
    if (scheduleTeamId && scheduleTeamId !== this.allTeams)
      this.store.dispatch(LoadEmployeeScheduleTeamData({ scheduleTeamId }));
  }

  /** Returns the same stream for the same shift, because the template calls this whenever it renders. */
  getPendingApprovalStatus(shift: VaqShift): Observable<PendingApprovalStatus | null> {
    const status$ =
      this.pendingStatuses.get(shift) ??
      this.shiftRequests$.pipe(
        map(requests => Object.values(requests)),
        filter(requests => requests.length > 0),
        map(requests => {
          // Compares the first change of each pending request, which in a swap is the shift the
          // submitter hands over, and matches it by start and end time. The first match decides:
          // at stage MANAGER the result is OTHERS, at SUBMITTER it is MYSELF, and with no match it
          // is null.
          const request = requests.find(({ status, changes }) => {
            const part = changes?.at(0)?.scheduleDayPart;
            return status === 'PENDING' && part?.startTime === shift.startTime && part.endTime === shift.endTime;
          });
          return PENDING_BY_STAGE[request?.stage ?? ''] ?? null;
        }),
      );
    this.pendingStatuses.set(shift, status$);
    return status$;
  }

  protected start(): void {
    // A missing team is passed on as undefined, leaving the choice to the store, whereas a missing
    // date is replaced with today here.
    this.store.dispatch(EmployeeScheduleInit({ teamId: this.teamId() ?? undefined, date: this.date() ?? isoDay() }));
  }

  protected getDuration(minutes: number | null): string {
    // A total that isn't there yet is formatted as zero minutes.
    return this.vaqTimeHelperService.getHourMinutesForTotalMinutes(minutes ?? 0);
  }
}
