import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import * as Time from '@tovira/time';
import { switchMap } from 'rxjs';
import { calendarDatesOf } from '../core/schedule-dates';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import {
  VaqComplianceRuleService,
  VaqScheduleService,
  VaqScheduleTeamService,
  VaqScheduleTemplateService,
  VaqSkillService,
} from '../core/schedule.services';
import { selectSelectedScheduleTeam, selectVaqTeamScheduleFilters } from './team-schedule.selectors';

/** Answers the load actions of a manager's team schedule. */
@Injectable()
export class VaqTeamScheduleLoadEffects extends ScheduleEffectsBase {
  private readonly teams = inject(VaqScheduleTeamService);
  private readonly schedules = inject(VaqScheduleService);
  private readonly templates = inject(VaqScheduleTemplateService);
  private readonly rules = inject(VaqComplianceRuleService);
  private readonly skills = inject(VaqSkillService);
  private readonly team = this.store.selectSignal(selectSelectedScheduleTeam);
  private readonly filters = this.store.selectSignal(selectVaqTeamScheduleFilters);

  readonly loadManagedTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadManagedScheduleTeams),
      switchMap(({ payload: { coids, from, to } }) =>
        this.load(
          this.teams.getManagedTeams(coids, calendarDatesOf({ from, to })),
          teams => Time.ManagedScheduleTeamsLoaded({ from, to, teams }),
          'Unable to load the managed schedule teams',
          Time.LoadManagedScheduleTeamsFailure,
        ),
      ),
    ),
  );

  readonly loadTeamSchedules$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamSchedules),
      switchMap(({ payload }) =>
        this.load(
          this.schedules.getTeamSchedules(...this.shownOr(payload)),
          schedules => Time.LoadTeamSchedulesSuccess({ schedules }),
          'Unable to load the team schedule',
          Time.LoadTeamSchedulesFailure,
        ),
      ),
    ),
  );

  /** The cost follows the shifts, so it loads again with each reload of the week. */
  readonly loadCost$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamScheduleRangeExtras, Time.LoadTeamSchedules),
      switchMap(({ payload }) =>
        this.load(
          this.schedules.getCost(...this.shownOr(payload)),
          cost => Time.TeamScheduleCostLoaded({ cost }),
          'Unable to load the schedule cost',
          Time.LoadTeamScheduleDetailsFailure,
        ),
      ),
    ),
  );

  readonly loadScheduleList$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadScheduleTeamSchedules),
      switchMap(({ payload }) =>
        this.load(
          this.schedules.getScheduleList(this.team().id ?? payload.scheduleTeamId),
          schedules => Time.LoadScheduleTeamSchedulesSuccess({ schedules }),
          'Unable to load the schedules of the team',
          Time.LoadTeamScheduleDetailsFailure,
        ),
      ),
    ),
  );

  readonly loadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamById),
      switchMap(({ payload }) =>
        this.load(
          this.teams.getTeam(payload.teamId),
          team => Time.LoadTeamByIdSuccess({ team }),
          'Unable to load the team',
          Time.LoadTeamScheduleDetailsFailure,
        ),
      ),
    ),
  );

  readonly loadMembers$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamMembersForScheduleTeam),
      switchMap(({ payload }) =>
        this.load(
          this.teams.getMembers(payload.scheduleTeamId, payload.asOfDate),
          members => Time.LoadTeamMembersForScheduleTeamSuccess({ members }),
          'Unable to load the members of the schedule team',
          Time.LoadTeamMembersForScheduleTeamFailure,
        ),
      ),
    ),
  );

  readonly loadTemplates$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadScheduleTemplates),
      switchMap(({ payload }) =>
        this.load(
          this.templates.getScheduleTemplatesForTeam(payload.scheduleTeamId),
          templates => Time.LoadScheduleTemplatesSuccess({ templates }),
          'Unable to load the schedule templates',
          Time.LoadScheduleTemplatesFailure,
        ),
      ),
    ),
  );

  readonly loadComplianceRules$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamComplianceRules),
      switchMap(({ payload: { scheduleTeamId, startDate, endDate } }) =>
        this.load(
          this.rules.getTeamComplianceRules(scheduleTeamId, startDate, endDate),
          rules => Time.LoadTeamComplianceRulesSuccess({ rules }),
          'Unable to load the compliance rules',
          Time.LoadTeamScheduleDetailsFailure,
        ),
      ),
    ),
  );

  readonly loadComplianceRuleTypes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadComplianceRuleTypes),
      switchMap(() =>
        this.load(
          this.rules.getTeamComplianceRuleTypes(),
          types => Time.LoadComplianceRuleTypesSuccess({ types }),
          'Unable to load the compliance rule types',
          Time.LoadTeamScheduleDetailsFailure,
        ),
      ),
    ),
  );

  readonly loadSkills$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadSkills),
      switchMap(({ payload }) =>
        this.load(
          this.skills.getSkills(payload.page, payload.pageSize),
          skills => Time.LoadSkillsSuccess({ skills }),
          'Unable to load the skills',
          Time.LoadTeamScheduleDetailsFailure,
        ),
      ),
    ),
  );

  /** The reload after a slow write may name a team or week that the user has left: what is shown now is what loads. */
  private shownOr(asked: Time.ScheduleTeamId & Time.ScheduleRange): [string, Time.VaqDayRange] {
    const { from = asked.from, to = asked.to } = this.filters();
    return [this.team().id ?? asked.scheduleTeamId, calendarDatesOf({ from, to })];
  }
}
