import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import {
  LoadComplianceRuleTypes,
  LoadComplianceRuleTypesSuccess,
  LoadManagedScheduleTeams,
  LoadManagedScheduleTeamsFailure,
  LoadScheduleTeamSchedules,
  LoadScheduleTeamSchedulesSuccess,
  LoadScheduleTemplates,
  LoadScheduleTemplatesFailure,
  LoadScheduleTemplatesSuccess,
  LoadSkills,
  LoadSkillsSuccess,
  LoadTeamById,
  LoadTeamByIdSuccess,
  LoadTeamComplianceRules,
  LoadTeamComplianceRulesSuccess,
  LoadTeamMembersForScheduleTeam,
  LoadTeamMembersForScheduleTeamFailure,
  LoadTeamMembersForScheduleTeamSuccess,
  LoadTeamScheduleDetailsFailure,
  LoadTeamSchedules,
  LoadTeamSchedulesFailure,
  LoadTeamSchedulesSuccess,
  ManagedScheduleTeamsLoaded,
  TeamScheduleCostLoaded,
} from '@tovira/time/vaq';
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

/** Returns the load actions of a manager's team schedule. */
@Injectable()
export class VaqTeamScheduleLoadEffects extends ScheduleEffectsBase {
  private readonly teams = inject(VaqScheduleTeamService);
  private readonly schedules = inject(VaqScheduleService);
  private readonly templates = inject(VaqScheduleTemplateService);
  private readonly rules = inject(VaqComplianceRuleService);
  private readonly skills = inject(VaqSkillService);

  readonly loadManagedTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadManagedScheduleTeams),
      switchMap(({ payload: { coids, from, to } }) =>
        this.settle(
          this.teams.getManagedTeams(coids, calendarDatesOf({ from, to })),
          teams => ManagedScheduleTeamsLoaded({ from, to, teams }),
          error => LoadManagedScheduleTeamsFailure({ error }),
          'Unable to load the managed schedule teams',
        ),
      ),
    ),
  );

  readonly loadTeamSchedules$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamSchedules),
      switchMap(({ payload }) =>
        this.settle(
          this.schedules.getTeamSchedules(payload.scheduleTeamId, calendarDatesOf(payload)),
          schedules => LoadTeamSchedulesSuccess({ schedules }),
          error => LoadTeamSchedulesFailure({ error }),
          'Unable to load the team schedule',
        ),
      ),
    ),
  );

  /** The cost depends on the shifts, so it loads with them. */
  readonly loadCost$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamSchedules),
      switchMap(({ payload }) =>
        this.settle(
          this.schedules.getCost(payload.scheduleTeamId, calendarDatesOf(payload)),
          cost => TeamScheduleCostLoaded({ cost }),
          error => LoadTeamScheduleDetailsFailure({ error }),
          'Unable to load the schedule cost',
        ),
      ),
    ),
  );

  readonly loadScheduleList$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadScheduleTeamSchedules),
      switchMap(({ payload }) =>
        this.settle(
          this.schedules.getScheduleList(payload.scheduleTeamId),
          schedules => LoadScheduleTeamSchedulesSuccess({ schedules }),
          error => LoadTeamScheduleDetailsFailure({ error }),
          'Unable to load the schedules of the team',
        ),
      ),
    ),
  );

  readonly loadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamById),
      switchMap(({ payload }) =>
        this.settle(
          this.teams.getTeam(payload.teamId),
          team => LoadTeamByIdSuccess({ team }),
          error => LoadTeamScheduleDetailsFailure({ error }),
          'Unable to load the team',
        ),
      ),
    ),
  );

  readonly loadMembers$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamMembersForScheduleTeam),
      switchMap(({ payload }) =>
        this.settle(
          this.teams.getMembers(payload.scheduleTeamId, payload.asOfDate),
          members => LoadTeamMembersForScheduleTeamSuccess({ members }),
          error => LoadTeamMembersForScheduleTeamFailure({ error }),
          'Unable to load the members of the schedule team',
        ),
      ),
    ),
  );

  readonly loadTemplates$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadScheduleTemplates),
      switchMap(({ payload }) =>
        this.settle(
          this.templates.getScheduleTemplatesForTeam(payload.scheduleTeamId),
          templates => LoadScheduleTemplatesSuccess({ templates }),
          error => LoadScheduleTemplatesFailure({ error }),
          'Unable to load the schedule templates',
        ),
      ),
    ),
  );

  readonly loadComplianceRules$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamComplianceRules),
      switchMap(({ payload: { scheduleTeamId, startDate, endDate } }) =>
        this.settle(
          this.rules.getTeamComplianceRules(scheduleTeamId, startDate, endDate),
          rules => LoadTeamComplianceRulesSuccess({ rules }),
          error => LoadTeamScheduleDetailsFailure({ error }),
          'Unable to load the compliance rules',
        ),
      ),
    ),
  );

  readonly loadComplianceRuleTypes$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadComplianceRuleTypes),
      switchMap(() =>
        this.settle(
          this.rules.getTeamComplianceRuleTypes(),
          types => LoadComplianceRuleTypesSuccess({ types }),
          error => LoadTeamScheduleDetailsFailure({ error }),
          'Unable to load the compliance rule types',
        ),
      ),
    ),
  );

  readonly loadSkills$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadSkills),
      switchMap(({ payload }) =>
        this.settle(
          this.skills.getSkills(payload.page, payload.pageSize),
          skills => LoadSkillsSuccess({ skills }),
          error => LoadTeamScheduleDetailsFailure({ error }),
          'Unable to load the skills',
        ),
      ),
    ),
  );
}
