/*
 * Answers each load action with one service request and then with a success or a failure action.
 * The fields differ just in what they pass to the inherited `loadOn`: the action, the request, the
 * two result mappings and a message. The class keeps no data of its own, so results are passed on
 * solely as actions. The managed teams, the schedules, the members and the templates have their
 * own failure actions; the other loads share `LoadTeamScheduleDetailsFailure`.
 */
import { Injectable, inject } from '@angular/core';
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

  /**
   * The success mapping also receives the action that started the load. It repeats `from` and `to`
   * in the result, which thereby says for which range these teams were loaded.
   */
  readonly loadManagedTeams$ = this.loadOn(
    LoadManagedScheduleTeams,
    ({ payload: { coids, from, to } }) => this.teams.getManagedTeams(coids, calendarDatesOf({ from, to })),
    (teams, { payload: { from, to } }) => ManagedScheduleTeamsLoaded({ from, to, teams }),
    error => LoadManagedScheduleTeamsFailure({ error }),
    'Unable to load the managed schedule teams',
  );

  /**
   * One `LoadTeamSchedules` starts both this request and the one for the cost. They end
   * separately: a failed cost request is reported as a failure of the details, not as
   * `LoadTeamSchedulesFailure`.
   */
  readonly loadTeamSchedules$ = this.loadOn(
    LoadTeamSchedules,
    ({ payload }) => this.schedules.getTeamSchedules(payload.scheduleTeamId, calendarDatesOf(payload)),
    schedules => LoadTeamSchedulesSuccess({ schedules }),
    error => LoadTeamSchedulesFailure({ error }),
    'Unable to load the team schedule',
  );

  /** The cost depends on the shifts, so it loads with them. */
  readonly loadCost$ = this.loadOn(
    LoadTeamSchedules,
    ({ payload }) => this.schedules.getCost(payload.scheduleTeamId, calendarDatesOf(payload)),
    cost => TeamScheduleCostLoaded({ cost }),
    error => LoadTeamScheduleDetailsFailure({ error }),
    'Unable to load the schedule cost',
  );

  /**
   * Covers the team's schedules without a date range. The change effects request it together with
   * the week after a schedule was created or copied.
   */
  readonly loadScheduleList$ = this.loadOn(
    LoadScheduleTeamSchedules,
    ({ payload }) => this.schedules.getScheduleList(payload.scheduleTeamId),
    schedules => LoadScheduleTeamSchedulesSuccess({ schedules }),
    error => LoadTeamScheduleDetailsFailure({ error }),
    'Unable to load the schedules of the team',
  );

  /**
   * Shares its failure action with other details, so whoever handles that action can't tell from
   * its type which of the loads failed.
   */
  readonly loadTeam$ = this.loadOn(
    LoadTeamById,
    ({ payload }) => this.teams.getTeam(payload.teamId),
    team => LoadTeamByIdSuccess({ team }),
    error => LoadTeamScheduleDetailsFailure({ error }),
    'Unable to load the team',
  );

  /**
   * Membership depends on the date: the shift summary passes the day of its shift, so the answer
   * fits that day and not today.
   */
  readonly loadMembers$ = this.loadOn(
    LoadTeamMembersForScheduleTeam,
    ({ payload }) => this.teams.getMembers(payload.scheduleTeamId, payload.asOfDate),
    members => LoadTeamMembersForScheduleTeamSuccess({ members }),
    error => LoadTeamMembersForScheduleTeamFailure({ error }),
    'Unable to load the members of the schedule team',
  );

  readonly loadTemplates$ = this.loadOn(
    LoadScheduleTemplates,
    ({ payload }) => this.templates.getScheduleTemplatesForTeam(payload.scheduleTeamId),
    templates => LoadScheduleTemplatesSuccess({ templates }),
    error => LoadScheduleTemplatesFailure({ error }),
    'Unable to load the schedule templates',
  );

  /**
   * Takes `startDate` and `endDate` as they are in the action, whereas the loads with `from` and
   * `to` convert them with `calendarDatesOf` first.
   */
  readonly loadComplianceRules$ = this.loadOn(
    LoadTeamComplianceRules,
    ({ payload: { scheduleTeamId, startDate, endDate } }) =>
      this.rules.getTeamComplianceRules(scheduleTeamId, startDate, endDate),
    rules => LoadTeamComplianceRulesSuccess({ rules }),
    error => LoadTeamScheduleDetailsFailure({ error }),
    'Unable to load the compliance rules',
  );

  /**
   * Needs nothing from the action, since the request has no parameters: it is bound to neither a
   * team nor a week.
   */
  readonly loadComplianceRuleTypes$ = this.loadOn(
    LoadComplianceRuleTypes,
    () => this.rules.getTeamComplianceRuleTypes(),
    types => LoadComplianceRuleTypesSuccess({ types }),
    error => LoadTeamScheduleDetailsFailure({ error }),
    'Unable to load the compliance rule types',
  );

  /**
   * Fetches the one page that the action names. Nothing here asks for a following page, so the
   * sender has to choose a size that is large enough or dispatch again.
   */
  readonly loadSkills$ = this.loadOn(
    LoadSkills,
    ({ payload }) => this.skills.getSkills(payload.page, payload.pageSize),
    skills => LoadSkillsSuccess({ skills }),
    error => LoadTeamScheduleDetailsFailure({ error }),
    'Unable to load the skills',
  );
}
