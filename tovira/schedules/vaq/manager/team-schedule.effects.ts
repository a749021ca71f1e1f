/*
 * Turns the actions of a manager's schedule page into the requests that fill it. Opening the page
 * loads the companies, then the teams of those companies; once the teams are there, a team is
 * chosen and a week is set. From there the path splits: `ScheduleTeamChanged` loads what belongs
 * to the team, `TeamScheduleFilterChanged` what belongs to the week. The effects call no service
 * for data themselves: they read the store and dispatch further actions, so the order of the
 * dispatched actions matters.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  InitTeamScheduleDateRange,
  InitVaqTeamSchedule,
  LoadComplianceRuleTypes,
  LoadManagedScheduleTeams,
  LoadScheduleTeamData,
  LoadScheduleTeamExtras,
  LoadScheduleTeamSchedules,
  LoadScheduleTemplates,
  LoadSkills,
  LoadTeamById,
  LoadTeamComplianceRules,
  LoadTeamMembersForScheduleTeam,
  LoadTeamScheduleRangeExtras,
  LoadTeamSchedules,
  LoadVaqComponentCompanies,
  ManagedScheduleTeamsLoaded,
  ONE_WEEK,
  RefreshTeamSchedule,
  ResetTeamSchedule,
  ResetTeamScheduleRangeData,
  ScheduleTeamChanged,
  selectCurrentSchedCompanyId,
  selectSchedComponentCompanies,
  SelectScheduleTeam,
  SetTeamScheduleDateRange,
  SetTeamScheduleFocus,
  TeamScheduleFilterChanged,
  TeamScheduleNextWeek,
  TeamSchedulePageNavigated,
  TeamSchedulePreviousWeek,
  VaqCompanySelected,
  VaqComponentCompaniesReady,
  VaqTeamScheduleInit,
  rangeOfDay,
  type VaqScheduleTeam,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { filter, map, mergeMap, switchMap, take, takeUntil, withLatestFrom } from 'rxjs';
import { VaqScheduleDateHelper, calendarDatesOf, todayAtNoon } from '../core/schedule-dates';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { TEAM_SCHEDULE_WRITE_FAILURES } from '../core/schedule.effects';
import {
  selectLinkedTeamId,
  selectRequestedTeamWeek,
  selectScheduleTeamStartDayOfWeek,
  selectSelectedScheduleTeam,
  selectShownTeamWeek,
  selectTeamScheduleRange,
} from './team-schedule.selectors';

/** Which team and week a manager's schedule shows, and what loads when that changes. */
@Injectable()
export class VaqTeamScheduleEffects extends ScheduleEffectsBase {
  private readonly flags = inject(FeatureFlagsService);
  private readonly dates = inject(VaqScheduleDateHelper);
  /**
   * These are signals so that a handler reads the store at the moment it runs. NgRx runs the
   * reducers before the effects, so a handler already sees what its own action changed.
   */
  private readonly companies = this.store.selectSignal(selectSchedComponentCompanies);
  private readonly companyId = this.store.selectSignal(selectCurrentSchedCompanyId);
  private readonly linkedTeamId = this.store.selectSignal(selectLinkedTeamId);
  private readonly team = this.store.selectSignal(selectSelectedScheduleTeam);
  private readonly startDay = this.store.selectSignal(selectScheduleTeamStartDayOfWeek);
  private readonly range = this.store.selectSignal(selectTeamScheduleRange);
  private readonly requested = this.store.selectSignal(selectRequestedTeamWeek);
  private readonly week = this.store.selectSignal(selectShownTeamWeek);

  /**
   * While the feature flag is off, the page loads nothing. `withLatestFrom` also drops a
   * navigation that comes before the flag has had its first value.
   */
  readonly openPage$ = createEffect(() =>
    this.actions.pipe(
      ofType(TeamSchedulePageNavigated),
      withLatestFrom(this.flags.isOn('VAQ_TEAM_SCHEDULE_VIEW')),
      filter(([, isOn]) => isOn),
      map(([{ payload }]) => InitVaqTeamSchedule({ params: payload.params })),
    ),
  );

  /** The teams load after the companies, so each opening loads those. */
  readonly start$ = createEffect(() =>
    this.actions.pipe(
      ofType(InitVaqTeamSchedule),
      mergeMap(() => [VaqTeamScheduleInit(), LoadVaqComponentCompanies({ sourceProduct: 'sched' })]),
    ),
  );

  /**
   * Starts listening at `VaqTeamScheduleInit`, which `start$` dispatches before it asks for the
   * companies, so the answer cannot be missed. `take(1)` ends the wait at the first list, so a
   * later change of the companies does not load the teams again by itself. Without a requested
   * week, the range of a day stands in for it.
   */
  readonly loadTeamsOfCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(VaqTeamScheduleInit),
      switchMap(() =>
        this.actions.pipe(
          ofType(VaqComponentCompaniesReady),
          switchMap(() => this.store.select(selectSchedComponentCompanies)),
          filter(Boolean),
          take(1),
          takeUntil(this.signedOut$),
        ),
      ),
      map(companies =>
        LoadManagedScheduleTeams({
          ...(this.requested() ?? rangeOfDay()),
          coids: companies.map(({ coId }) => coId),
        }),
      ),
    ),
  );

  /**
   * Keeps the team on the screen where possible and otherwise picks one. Both ways end in
   * `InitTeamScheduleDateRange`, here directly or through `followTeam$`.
   */
  readonly followLoadedTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(ManagedScheduleTeamsLoaded),
      mergeMap(({ payload: { teams } }): Action[] => {
        // Stays undefined if the linked team is not among the loaded ones; the link then has no
        // influence on the choice.
        const linked = teams.find(({ id }) => id === this.linkedTeamId());
        const { id: shownId } = this.team();
        // The shown team stays unless the link names another loaded team. With "A" shown and no
        // linked team found, "A" is compared with itself and only the week is set again; with "B"
        // linked, the comparison fails and "B" is selected below. `shownId` is undefined if the
        // selected team is not in the store's list.
        if (shownId && (linked?.id ?? shownId) === shownId) return [InitTeamScheduleDateRange()];
        if (!teams.length) return [];
        const isOfCompany = (team: VaqScheduleTeam) => team.componentCompany?.coId === this.companyId();
        // The order of preference is the linked team, the first team of the selected company, then
        // the first team at all. The check for an empty list above is what makes `teams[0]` exist.
        const { id: teamId, componentCompany } = linked ?? teams.find(isOfCompany) ?? teams[0];
        return [
          // Every request contains the selected company, which has to be the team's.
          ...(!componentCompany || componentCompany.coId === this.companyId()
            ? []
            : [VaqCompanySelected({ product: 'sched', coId: componentCompany.coId })]),
          SelectScheduleTeam({ teamId }),
        ];
      }),
    ),
  );

  /**
   * The week is set again too, because its first day depends on the team.
   */
  readonly followTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(SelectScheduleTeam),
      mergeMap(() => [ScheduleTeamChanged(), InitTeamScheduleDateRange()]),
    ),
  );

  /**
   * Loading is an action of its own, so the same week can be loaded again without setting the
   * range, as after a failed write.
   */
  readonly followRange$ = createEffect(() =>
    this.actions.pipe(
      ofType(SetTeamScheduleDateRange),
      map(() => TeamScheduleFilterChanged()),
    ),
  );

  /** If the response to a change was lost, the change may still have been made: users must see it before they try again. */
  readonly reloadAfterFailedWrite$ = createEffect(() =>
    this.actions.pipe(
      ofType(...TEAM_SCHEDULE_WRITE_FAILURES),
      map(() => TeamScheduleFilterChanged()),
    ),
  );

  /**
   * Unlike `followTeam$`, this does not set the week again.
   */
  readonly reloadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(RefreshTeamSchedule),
      map(() => ScheduleTeamChanged()),
    ),
  );

  /**
   * Uses the requested week, or today if none is requested. Without a team it does nothing, as the
   * start day would then be the fallback 1 and not the team's own.
   */
  readonly showWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(InitTeamScheduleDateRange),
      mergeMap(() => {
        if (!this.team().id) return [];
        const { start, end } = this.dates.getWeekRange(this.startDay(), this.requested()?.from ?? todayAtNoon());
        return [SetTeamScheduleDateRange({ from: start, to: end })];
      }),
    ),
  );

  /**
   * Waits until the selected team is in the store's list, since a team can be selected before the
   * list has it. If the team changes again during the wait, `switchMap` drops the old wait, so no
   * requests go out for the earlier team.
   */
  readonly loadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(ScheduleTeamChanged),
      switchMap(() =>
        this.store.select(selectSelectedScheduleTeam).pipe(
          map(({ id }) => id),
          filter(Boolean),
          take(1),
          takeUntil(this.signedOut$),
        ),
      ),
      mergeMap(scheduleTeamId => [
        LoadScheduleTeamData({ scheduleTeamId }),
        LoadScheduleTeamSchedules({ scheduleTeamId }),
        LoadScheduleTemplates({ scheduleTeamId }),
        LoadTeamMembersForScheduleTeam({ scheduleTeamId, asOfDate: isoDay() }),
        LoadScheduleTeamExtras({ scheduleTeamId }),
        LoadTeamById({ teamId: scheduleTeamId }),
        LoadComplianceRuleTypes(),
        LoadSkills({ page: 1, pageSize: 30 }),
      ]),
    ),
  );

  /**
   * Does nothing until both a team and a complete range are known. The reset is dispatched before
   * the extras are requested; the other way round it could discard the new ones.
   */
  readonly loadWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(TeamScheduleFilterChanged),
      mergeMap(() => {
        const week = this.week();
        if (!week) return [];
        return [
          LoadTeamSchedules(week),
          LoadTeamComplianceRules({ scheduleTeamId: week.scheduleTeamId, ...calendarDatesOf(week) }),
          ResetTeamScheduleRangeData(),
          LoadTeamScheduleRangeExtras(week),
        ];
      }),
    ),
  );

  /**
   * Asks only for the teams of the new week. The schedule follows when they arrive, through
   * `followLoadedTeams$`, `showWeek$`, `followRange$` and `loadWeek$`.
   */
  readonly moveWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(TeamSchedulePreviousWeek, TeamScheduleNextWeek),
      mergeMap(({ type }) => {
        // Read before the reset is dispatched. This is the requested week even while it is
        // loading: if it is already one week past the loaded one, another step forward asks for
        // the second week, not for the first again.
        const range = this.range();
        const companies = this.companies();
        if (!range || !companies) return [];
        const step = type === TeamScheduleNextWeek.type ? ONE_WEEK : -ONE_WEEK;
        const coids = companies.map(({ coId }) => coId);
        return [
          ResetTeamSchedule(),
          LoadManagedScheduleTeams({ from: range.from + step, to: range.to + step, coids }),
          SetTeamScheduleFocus({ focus: 0 }),
        ];
      }),
    ),
  );
}
