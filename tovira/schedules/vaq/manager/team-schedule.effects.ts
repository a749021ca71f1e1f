import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import * as Time from '@tovira/time';
import { isoDay } from '@tovira/ui/formats/local-days';
import { filter, map, mergeMap, switchMap, take, takeUntil, withLatestFrom } from 'rxjs';
import { ONE_WEEK, VaqScheduleDateHelper, calendarDatesOf, todayAtNoon } from '../core/schedule-dates';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { TEAM_SCHEDULE_WRITE_FAILURES } from '../core/schedule.effects';
import {
  selectLinkedTeamId,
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
  private readonly companies = this.store.selectSignal(Time.selectSchedComponentCompanies);
  private readonly companyId = this.store.selectSignal(Time.selectCurrentSchedCompanyId);
  private readonly linkedTeamId = this.store.selectSignal(selectLinkedTeamId);
  private readonly team = this.store.selectSignal(selectSelectedScheduleTeam);
  private readonly startDay = this.store.selectSignal(selectScheduleTeamStartDayOfWeek);
  private readonly range = this.store.selectSignal(selectTeamScheduleRange);
  private readonly week = this.store.selectSignal(selectShownTeamWeek);

  readonly openPage$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.TeamSchedulePageNavigated),
      withLatestFrom(this.flags.isOn('VAQ_TEAM_SCHEDULE_VIEW')),
      filter(([, isOn]) => isOn),
      map(([{ payload }]) => Time.InitVaqTeamSchedule({ params: payload.params })),
    ),
  );

  /** The teams wait for a load of the companies, so each opening makes one. */
  readonly start$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.InitVaqTeamSchedule),
      mergeMap(() => [Time.VaqTeamScheduleInit(), Time.LoadVaqComponentCompanies({ sourceProduct: 'sched' })]),
    ),
  );

  readonly loadTeamsOfCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.VaqTeamScheduleInit),
      switchMap(() =>
        this.actions.pipe(
          ofType(Time.VaqComponentCompaniesReady),
          switchMap(() => this.store.select(Time.selectSchedComponentCompanies)),
          filter(Boolean),
          take(1),
          takeUntil(this.signedOut$),
        ),
      ),
      map(companies => {
        const now = Date.now();
        return Time.LoadManagedScheduleTeams({
          ...(this.range() ?? { from: now, to: now }),
          coids: companies.map(({ coId }) => coId),
        });
      }),
    ),
  );

  readonly followLoadedTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ManagedScheduleTeamsLoaded),
      mergeMap(({ payload: { teams, from, to } }): Action[] => {
        if (this.team().id) return [Time.SetTeamScheduleDateRange({ from, to })];
        if (!teams.length) return [];
        const isOfCompany = (team: Time.VaqScheduleTeam) => team.componentCompany.coId === this.companyId();
        const linked = teams.find(({ id }) => id === this.linkedTeamId());
        const { id: teamId, componentCompany } = linked ?? teams.find(isOfCompany) ?? teams[0];
        return [
          // Every request names the company, which has to be the team's.
          ...(componentCompany.coId === this.companyId()
            ? []
            : [Time.VaqCompanySelected({ product: 'sched', coId: componentCompany.coId })]),
          Time.SelectScheduleTeam({ teamId }),
        ];
      }),
    ),
  );

  readonly followTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SelectScheduleTeam),
      mergeMap(() => [Time.ScheduleTeamChanged(), Time.InitTeamScheduleDateRange()]),
    ),
  );

  readonly followRange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SetTeamScheduleDateRange),
      map(() => Time.TeamScheduleFilterChanged()),
    ),
  );

  /** If the response to a change was lost, the change may still have been made: users must see it before they try again. */
  readonly reloadAfterFailedWrite$ = createEffect(() =>
    this.actions.pipe(
      ofType(...TEAM_SCHEDULE_WRITE_FAILURES),
      map(() => Time.TeamScheduleFilterChanged()),
    ),
  );

  readonly reloadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.RefreshTeamSchedule),
      map(() => Time.ScheduleTeamChanged()),
    ),
  );

  readonly showWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.InitTeamScheduleDateRange),
      mergeMap(() => {
        const startDay = this.startDay();
        if (!startDay) return [];
        const { start, end } = this.dates.getWeekRange(startDay, this.range()?.from ?? todayAtNoon());
        return [Time.SetTeamScheduleDateRange({ from: start, to: end })];
      }),
    ),
  );

  readonly loadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ScheduleTeamChanged),
      switchMap(() =>
        this.store.select(selectSelectedScheduleTeam).pipe(
          map(({ id }) => id),
          filter(Boolean),
          take(1),
          takeUntil(this.signedOut$),
        ),
      ),
      mergeMap(scheduleTeamId => [
        Time.LoadScheduleTeamData({ scheduleTeamId }),
        Time.LoadScheduleTeamSchedules({ scheduleTeamId }),
        Time.LoadScheduleTemplates({ scheduleTeamId }),
        Time.LoadTeamMembersForScheduleTeam({ scheduleTeamId, asOfDate: isoDay() }),
        Time.LoadScheduleTeamExtras({ scheduleTeamId }),
        Time.LoadTeamById({ teamId: scheduleTeamId }),
        Time.LoadComplianceRuleTypes(),
        Time.LoadSkills({ page: 1, pageSize: 30 }),
      ]),
    ),
  );

  readonly loadWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.TeamScheduleFilterChanged),
      mergeMap(() => {
        const week = this.week();
        if (!week) return [];
        return [
          Time.LoadTeamSchedules(week),
          Time.LoadTeamComplianceRules({ scheduleTeamId: week.scheduleTeamId, ...calendarDatesOf(week) }),
          Time.ResetTeamScheduleRangeData(),
          Time.LoadTeamScheduleRangeExtras(week),
        ];
      }),
    ),
  );

  readonly moveWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.TeamSchedulePreviousWeek, Time.TeamScheduleNextWeek),
      mergeMap(({ type }) => {
        const range = this.range();
        const companies = this.companies();
        if (!range || !companies) return [];
        const step = type === Time.TeamScheduleNextWeek.type ? ONE_WEEK : -ONE_WEEK;
        const coids = companies.map(({ coId }) => coId);
        return [
          Time.ResetTeamSchedule(),
          Time.LoadManagedScheduleTeams({ from: range.from + step, to: range.to + step, coids }),
          Time.SetTeamScheduleFocus({ focus: 0 }),
        ];
      }),
    ),
  );
}
