import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import * as Vaq from '@tovira/time';
import { isoDay } from '@tovira/ui/formats/local-days';
import { filter, forkJoin, map, mergeMap, switchMap } from 'rxjs';
import { injectRequest } from '../core/request';
import { convertTeamsToFilterOptions } from '../core/vaq-filter-options';
import { VaqPayGroupService, VaqTeamsService } from '../core/vaq-ta.services';
import { VaqTimesheetService } from '../core/vaq-timesheet.services';

@Injectable()
export class VaqTeamTimesheetEffects {
  private readonly actions = inject(Actions);
  private readonly teams = inject(VaqTeamsService);
  private readonly payGroups = inject(VaqPayGroupService);
  private readonly timesheets = inject(VaqTimesheetService);
  private readonly request = injectRequest();
  private readonly state = inject(Store).selectSignal(Vaq.selectVaqTimesheetsState);

  readonly open$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.navigatedToVaqTeamTimesheets),
      map(() => Vaq.vaqApiLoadTeams()),
    ),
  );

  readonly followCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.VaqCompanySelected),
      filter(({ payload }) => payload.product === 'ta' && !!this.state().teams),
      map(() => Vaq.vaqApiLoadTeams()),
    ),
  );

  readonly loadTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadTeams),
      switchMap(() =>
        this.request(
          this.teams.getAllTeams(true),
          teams => Vaq.vaqApiLoadTeamsSuccess({ teams }),
          Vaq.vaqApiLoadTeamsFailure,
          'Unable to load the teams',
        ),
      ),
    ),
  );

  /** The chosen team while the user still has it, else all. */
  readonly chooseTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadTeamsSuccess),
      map(({ payload }) => {
        const values = convertTeamsToFilterOptions(payload.teams).map(({ value }) => value);
        const teamUuids = values.find(value => value === this.state().teamFilters.teamUuids) ?? values.find(Boolean);
        return Vaq.vaqApiLoadTeamTimesheet({ teamUuids });
      }),
    ),
  );

  readonly loadTeamTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadTeamTimesheet),
      switchMap(() => {
        const { teams, teamFilters } = this.state();
        const { date = isoDay(), teamUuids = '' } = teamFilters;
        const isAdminTeam = !!teams?.find(({ id }) => id === teamUuids)?.adminTeam;
        return this.request(
          forkJoin({
            teamTimesheet: this.timesheets.getTeamTimesheet({ ...teamFilters, date, teamUuids }),
            groups: this.payGroups.getPayGroupInfoForTeams(date, teamUuids, isAdminTeam),
          }),
          Vaq.vaqApiLoadTeamTimesheetSuccess,
          Vaq.vaqApiLoadTeamTimesheetFailure,
          'Unable to load the timesheets of the team',
        );
      }),
    ),
  );

  readonly approve$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiApproveTeamTimesheets),
      mergeMap(({ payload }) =>
        this.request(
          this.timesheets.approveTeamTimesheets(payload.startDate, payload.personaIds),
          () => Vaq.vaqApiApproveTeamTimesheetsSuccess(),
          Vaq.vaqApiApproveTeamTimesheetsFailure,
          'Unable to approve the timesheets of the team',
        ),
      ),
    ),
  );

  readonly confirmApproval$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiApproveTeamTimesheetsSuccess),
      map(() => Vaq.successToast('vaq.ta.page.manager.team.approved')),
    ),
  );

  readonly reloadAfterApproval$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiApproveTeamTimesheetsSuccess, Vaq.vaqApiApproveTeamTimesheetsFailure),
      map(() => Vaq.vaqApiLoadTeamTimesheet({})),
    ),
  );
}
