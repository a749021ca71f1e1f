/*
 * Carries the employee schedule page from its opening to its requests, as a chain of actions in
 * which one effect starts the next. Opening loads the companies, then the teams of the personas;
 * the loaded teams decide the selected team and the week, and a set week ends in the requests for
 * shifts, extras and persona data. Moving by a week enters the chain again at the teams. The state
 * lives in the store, and the effects read it through signals at the moment they need it.
 */
import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { SeenHoursCheck, type SeenHours } from '@tovira/time';
import {
  AcknowledgeSchedule,
  AcknowledgeScheduleFailure,
  AcknowledgeScheduleSuccess,
  ALL_SCHEDULE_TEAMS,
  EmployeeScheduleFilterChanged,
  EmployeeScheduleInit,
  EmployeeScheduleNextWeek,
  EmployeeSchedulePreviousWeek,
  EmployeeScheduleRangeUnchanged,
  EmployeeScheduleTeamChanged,
  InitEmployeeScheduleDateRange,
  LoadCoworkerSchedule,
  LoadCoworkerScheduleFailure,
  LoadCoworkerScheduleSuccess,
  LoadEmployeePersonaData,
  LoadEmployeePersonaDataFailure,
  LoadEmployeePersonaDataSuccess,
  LoadEmployeeSchedule,
  LoadEmployeeScheduleFailure,
  LoadEmployeeScheduleRangeExtras,
  LoadEmployeeScheduleSuccess,
  LoadEmployeeScheduleTeamData,
  LoadEmployeeScheduleTeamExtras,
  LoadScheduleTeams,
  LoadScheduleTeamsFailure,
  LoadVaqComponentCompanies,
  ONE_WEEK,
  RefreshEmployeeScheduleWithoutRange,
  ResetEmployeeSchedule,
  ScheduleTeamsLoaded,
  selectCurrentSchedCompanyId,
  selectCurrentSchedPersona,
  SelectEmployeeScheduleTeam,
  selectVaqPersonaEntities,
  SetEmployeeScheduleDateRange,
  VaqCompanySelected,
  VaqPersonasLoaded,
  rangeOfDay,
  type VaqDayRange,
  type VaqScheduleTeam,
  type VaqShift,
} from '@tovira/time/vaq';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { combineLatest, filter, map, mergeMap, switchMap, take, takeUntil } from 'rxjs';
import { VaqScheduleDateHelper, calendarDatesOf, todayAtNoon } from '../core/schedule-dates';
import { ScheduleEffectsBase, toast } from '../core/schedule-effects-base';
import { VaqScheduleEmployeeService, VaqScheduleTeamService } from '../core/schedule.services';
import {
  isShown,
  selectCurrentScheduleTeam,
  selectCurrentScheduleTeamId,
  selectEmployeeScheduleStartDayOfTheWeek,
  selectScheduleTeamsList,
  selectEmployeeScheduleRange,
  selectLinkedTeamId,
  selectMyScheduleShifts,
  selectRequestedWeek,
  selectWeekOffset,
} from './employee-schedule.selectors';

/**
 * Reduces shifts to a set of start and end times, kept as the keys of an object. Two shifts with
 * the same times give one key, and a changed note or team makes no difference to the result.
 */
const timesOf = (shifts: VaqShift[]): SeenHours =>
  Object.fromEntries(shifts.map(({ startTime, endTime }) => [`${startTime} ${endTime}`, 1]));

/** The user's own schedule: its teams, its week, and the acknowledgement. */
@Injectable()
export class VaqEmployeeScheduleEffects extends ScheduleEffectsBase {
  private readonly queueWrites = injectWriteQueue();
  private readonly dates = inject(VaqScheduleDateHelper);
  private readonly ranges = inject(DateRangePipe);
  private readonly schedules = inject(VaqScheduleEmployeeService);
  private readonly teams = inject(VaqScheduleTeamService);
  private readonly startDay = this.store.selectSignal(selectEmployeeScheduleStartDayOfTheWeek);
  /**
   * Already includes the week offset: while the next week is loading, this is the next week and
   * not the loaded one.
   */
  private readonly range = this.store.selectSignal(selectEmployeeScheduleRange);
  private readonly requested = this.store.selectSignal(selectRequestedWeek);
  private readonly weekOffset = this.store.selectSignal(selectWeekOffset);
  private readonly teamId = this.store.selectSignal(selectCurrentScheduleTeamId);
  private readonly shifts = this.store.selectSignal(selectMyScheduleShifts);
  private readonly hours = new SeenHoursCheck();
  private readonly linkedTeamId = this.store.selectSignal(selectLinkedTeamId);
  private readonly companyId = this.store.selectSignal(selectCurrentSchedCompanyId);
  private readonly personas = this.store.selectSignal(selectVaqPersonaEntities);
  private readonly persona = this.store.selectSignal(selectCurrentSchedPersona);

  /** The user's personas load with the companies. */
  readonly loadCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(EmployeeScheduleInit),
      map(() => LoadVaqComponentCompanies({ sourceProduct: 'sched' })),
    ),
  );

  /** Once, because other pages load the personas, too. */
  readonly loadTeamsOfPersonas$ = createEffect(() =>
    this.actions.pipe(
      ofType(EmployeeScheduleInit),
      switchMap(() => this.actions.pipe(ofType(VaqPersonasLoaded), take(1), takeUntil(this.signedOut$))),
      map(() => Object.keys(this.personas() ?? {})),
      filter(personaIds => personaIds.length > 0),
      map(personaIds => LoadScheduleTeams({ personaIds, ...(this.requested() ?? rangeOfDay()) })),
    ),
  );

  /**
   * Widens the requested day, or today, to a full week that begins on the selected team's start
   * day. It runs after the team is selected, since teams can begin their weeks on different days.
   */
  readonly showWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(InitEmployeeScheduleDateRange),
      mergeMap(() => {
        const { start, end } = this.requestedWeek();
        return [SetEmployeeScheduleDateRange({ from: start, to: end })];
      }),
    ),
  );

  /**
   * Waits until the list has a team, then decides once for each load. A linked team that differs
   * from the current one wins; otherwise a current team stays and only the week is set; with no
   * team yet, the persona's own team is taken before the first of the list. A newer load replaces
   * a wait that is still open.
   */
  readonly followLoadedTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(ScheduleTeamsLoaded),
      switchMap(() =>
        combineLatest([this.store.select(selectScheduleTeamsList), this.store.select(selectCurrentScheduleTeam)]).pipe(
          filter(([teams]) => teams.length > 0),
          take(1),
          mergeMap(([teams, current]): Action[] => {
            const linked = this.linkedTeam(teams);
            if (linked && linked.id !== current.id) return this.select(linked);
            if (current.id) {
              const { start: from, end: to } = this.requestedWeek();
              const shown = this.range();
              // The range has the offset added, so on its own it would match a requested week that
              // differs from the loaded one. With a loaded week from day 1 and a request from day
              // 8, the range also starts at day 8, and only the offset of seven days tells them
              // apart.
              const isSame = !this.weekOffset() && shown?.from === from && shown.to === to;
              return [isSame ? EmployeeScheduleRangeUnchanged() : SetEmployeeScheduleDateRange({ from, to })];
            }
            const own = teams.find(team => team.personaId === this.persona()?.id);
            return own ? [SelectEmployeeScheduleTeam({ teamId: own.id })] : this.select(teams[0]);
          }),
          takeUntil(this.signedOut$),
        ),
      ),
    ),
  );

  /**
   * The team's settings are requested before the week is set, and the week is worked out anew
   * because the start day may have changed with the team.
   */
  readonly followTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(SelectEmployeeScheduleTeam),
      mergeMap(() => [EmployeeScheduleTeamChanged(), InitEmployeeScheduleDateRange()]),
    ),
  );

  /** Also for the same week, so that opening the page again shows what has changed. */
  readonly followRange$ = createEffect(() =>
    this.actions.pipe(
      ofType(SetEmployeeScheduleDateRange, EmployeeScheduleRangeUnchanged),
      map(() => EmployeeScheduleFilterChanged()),
    ),
  );

  readonly startAgain$ = createEffect(() =>
    this.actions.pipe(
      ofType(RefreshEmployeeScheduleWithoutRange),
      map(() => EmployeeScheduleInit()),
    ),
  );

  /**
   * Waits for the id of a single team. "ALL" has an id as well, but it is filtered out, so nothing
   * is requested for it.
   */
  readonly loadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(EmployeeScheduleTeamChanged),
      switchMap(() =>
        this.store.select(selectCurrentScheduleTeam).pipe(
          map(team => team?.id),
          filter((id): id is string => !!id && id !== ALL_SCHEDULE_TEAMS),
          take(1),
          takeUntil(this.signedOut$),
        ),
      ),
      mergeMap(scheduleTeamId => [
        LoadEmployeeScheduleTeamData({ scheduleTeamId }),
        LoadEmployeeScheduleTeamExtras({ scheduleTeamId }),
      ]),
    ),
  );

  readonly loadWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(EmployeeScheduleFilterChanged),
      mergeMap(() => {
        const week = this.shownWeek();
        if (!week) return [];
        return [
          LoadEmployeeSchedule(week),
          LoadEmployeeScheduleRangeExtras(week),
          LoadEmployeePersonaData({ personaId: week.personaId }),
        ];
      }),
    ),
  );

  /** The shifts load once the teams of the new week have been loaded. */
  readonly moveWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(EmployeeSchedulePreviousWeek, EmployeeScheduleNextWeek),
      mergeMap(({ type }) => {
        // Read before the reset is dispatched, and with the offset of a pending move included: a
        // second tap on next while week 2 is loading asks for week 3, not for week 2 again.
        const range = this.range();
        if (!range) return [];
        const step = type === EmployeeScheduleNextWeek.type ? ONE_WEEK : -ONE_WEEK;
        const personaIds = Object.keys(this.personas() ?? {});
        return [
          ResetEmployeeSchedule(),
          LoadScheduleTeams({ personaIds, from: range.from + step, to: range.to + step }),
        ];
      }),
    ),
  );

  /**
   * The write queue gets the request with its two outcomes, a key made from the start date alone,
   * and the text of the week on the screen. The dates to acknowledge come from the action and not
   * from the store.
   */
  readonly acknowledgeSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(AcknowledgeSchedule),
      this.queueWrites(
        write =>
          this.settle(
            this.acknowledge(calendarDatesOf({ from: write.payload.startDate, to: write.payload.endDate })),
            () => [
              AcknowledgeScheduleSuccess({ write }),
              toast('vaq.sched.page.acknowledgement.acknowledged', this.persona()?.id ?? ''),
              ...this.reload(),
            ],
            // If only the response was lost, the week no longer asks for it.
            error => [AcknowledgeScheduleFailure({ write, error }), this.failureToast(error), ...this.reload()],
            'Unable to acknowledge the schedule',
          ),
        ({ payload }) => `acknowledgement ${payload.startDate}`,
        () => this.ranges.transform(this.shownWeek()),
      ),
    ),
  );

  /**
   * The requested range travels on with the answer, so ScheduleTeamsLoaded states which week the
   * teams belong to. The service gets calendar dates, while the action keeps the numbers.
   */
  readonly loadScheduleTeams$ = this.loadOn(
    LoadScheduleTeams,
    ({ payload: { personaIds, from, to } }) => this.teams.getMyTeams(personaIds, calendarDatesOf({ from, to })),
    (teams, { payload: { from, to } }) => ScheduleTeamsLoaded({ from, to, teams }),
    error => LoadScheduleTeamsFailure({ error }),
    'Unable to load the schedule teams',
  );

  readonly loadEmployeeSchedule$ = this.loadOn(
    LoadEmployeeSchedule,
    ({ payload: { personaId, ...range } }) => this.schedules.getSchedule(personaId, range),
    LoadEmployeeScheduleSuccess,
    error => LoadEmployeeScheduleFailure({ error }),
    'Unable to load the employee schedule',
  );

  readonly loadPersonaData$ = this.loadOn(
    LoadEmployeePersonaData,
    ({ payload }) => this.schedules.getPersonaData(payload.personaId),
    LoadEmployeePersonaDataSuccess,
    error => LoadEmployeePersonaDataFailure({ error }),
    'Unable to load the scheduling settings of the persona',
  );

  readonly loadCoworkerSchedule$ = this.loadOn(
    LoadCoworkerSchedule,
    ({ payload: { scheduleTeamId, ...range } }) => this.schedules.getCoworkers(scheduleTeamId, range),
    days => LoadCoworkerScheduleSuccess({ days }),
    error => LoadCoworkerScheduleFailure({ error }),
    'Unable to load the co-worker schedule',
  );

  /** Employees confirm the shifts on the screen. If one has moved since, they are told first. */
  private acknowledge(week: VaqDayRange) {
    const [personaId, teamId] = [this.persona()?.id ?? '', this.teamId()];
    // Filters the fresh shifts by the same team as the ones on the screen. Otherwise the shifts of
    // another team would count as changes whenever a single team is shown.
    const latest$ = this.schedules
      .getSchedule(personaId, week)
      .pipe(map(({ days }) => timesOf(days.flatMap(({ parts }) => parts.filter(shift => isShown(shift, teamId))))));
    return this.hours.sendIfSeen(
      `${personaId} ${week.startDate}`,
      timesOf(this.shifts() ?? []),
      latest$,
      this.schedules.acknowledgeSchedule(personaId, week),
    );
  }

  /** The team that the page's address names, if the user is in it. */
  private linkedTeam(teams: VaqScheduleTeam[]): (Pick<VaqScheduleTeam, 'id'> & Partial<VaqScheduleTeam>) | undefined {
    // "ALL" counts only with two or more teams. With one team it is looked up like any other id,
    // and an id that isn't in the list gives undefined, so the selection goes on without the link.
    const id = this.linkedTeamId();
    return id === ALL_SCHEDULE_TEAMS && teams.length > 1 ? { id } : teams.find(team => team.id === id);
  }

  /** Every request contains the selected company, which has to be the team's. */
  private select({ id: teamId, componentCompany }: Pick<VaqScheduleTeam, 'id'> & Partial<VaqScheduleTeam>): Action[] {
    // A team without a company, such as the bare id of "ALL", keeps the selected company. If the
    // company does change, it is announced first, so that the requests that follow from the team
    // already carry it.
    const coId = componentCompany?.coId ?? this.companyId();
    return [
      ...(coId && coId !== this.companyId() ? [VaqCompanySelected({ product: 'sched', coId })] : []),
      SelectEmployeeScheduleTeam({ teamId }),
    ];
  }

  /**
   * The requested start may be any day of the wanted week, since the helper finds the week around
   * it; without a request it is the current week.
   */
  private requestedWeek() {
    return this.dates.getWeekRange(this.startDay(), this.requested()?.from ?? todayAtNoon());
  }

  /** The week on the screen, for the requests. */
  private shownWeek() {
    const [range, persona] = [this.range(), this.persona()];
    return range && persona ? { personaId: persona.id, ...calendarDatesOf(range) } : undefined;
  }

  /**
   * Loads only the shifts again, without the extras and the persona data that loadWeek$ adds. The
   * week is read when the write has finished, so it is the one on the screen by then.
   */
  private reload(): Action[] {
    const week = this.shownWeek();
    return week ? [LoadEmployeeSchedule(week)] : [];
  }
}
