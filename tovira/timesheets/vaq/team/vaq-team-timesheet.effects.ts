/*
 * Runs the loading and approving of team timesheets as a chain of store actions. Opening the page
 * loads the teams, as does a change of company once there are teams in the state. Their arrival
 * chooses a team, which loads its timesheet together with its pay groups. That result may drop
 * filters that no longer fit, which loads once more. Approvals pass through the write queue with
 * the hours the manager saw, and success and failure both end in a reload. The steps share the
 * store's state and read it when they run.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { unlessDone } from '@tovira/core/http/record-writes';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { SeenHoursCheck, successToast, type SeenHours } from '@tovira/time';
import {
  navigatedToVaqTeamTimesheets,
  selectVaqTimesheetsState,
  vaqApiApproveTeamTimesheets,
  vaqApiApproveTeamTimesheetsFailure,
  vaqApiApproveTeamTimesheetsSuccess,
  vaqApiLoadTeams,
  vaqApiLoadTeamsFailure,
  vaqApiLoadTeamsSuccess,
  vaqApiLoadTeamTimesheet,
  vaqApiLoadTeamTimesheetFailure,
  vaqApiLoadTeamTimesheetSuccess,
  VaqCompanySelected,
  vaqTimesheetKey,
} from '@tovira/time/vaq';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { isoDay } from '@tovira/ui/formats/local-days';
import { filter, forkJoin, map, switchMap } from 'rxjs';
import { VaqPayGroupService, VaqTeamsService } from '../core/vaq-ta.services';
import { seenHoursOfTeam } from '../core/totals';
import { convertTeamsToFilterOptions } from '../core/vaq-team-options';
import { VaqTimesheetService } from '../core/vaq-timesheet.services';
import { injectFailureToast } from '../core/vaq-timesheet-write.effects';

@Injectable()
export class VaqTeamTimesheetEffects {
  private readonly actions = inject(Actions);
  private readonly teams = inject(VaqTeamsService);
  private readonly payGroups = inject(VaqPayGroupService);
  private readonly timesheets = inject(VaqTimesheetService);
  private readonly failureToast = injectFailureToast();
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  private readonly state = inject(Store).selectSignal(selectVaqTimesheetsState);
  private readonly ranges = inject(DateRangePipe);
  /**
   * One instance for the life of these effects, shared by all approvals.
   */
  private readonly hours = new SeenHoursCheck();

  readonly open$ = createEffect(() =>
    this.actions.pipe(
      ofType(navigatedToVaqTeamTimesheets),
      map(() => vaqApiLoadTeams()),
    ),
  );

  /**
   * Without teams in the state the page has not loaded them yet, and `open$` will do so. The check
   * keeps a change of company elsewhere from requesting them early.
   */
  readonly followCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(VaqCompanySelected),
      filter(({ payload }) => payload.product === 'ta' && !!this.state().teams),
      map(() => vaqApiLoadTeams()),
    ),
  );

  readonly loadTeams$ = this.loadOn(
    vaqApiLoadTeams,
    () => this.teams.getAllTeams(true),
    teams => vaqApiLoadTeamsSuccess({ teams }),
    error => vaqApiLoadTeamsFailure({ error }),
    'Unable to load the teams',
  );

  /** Keeps the selected team if the user still has it, otherwise selects all teams. */
  readonly chooseTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadTeamsSuccess),
      map(({ payload }) => {
        // With the options 'a' and 'b', a stored 'b' stays, while a stored 'c' falls back to 'a',
        // the first option that has a value. So the order of the options decides the fallback.
        // Without any options `teamUuids` is undefined.
        const values = convertTeamsToFilterOptions(payload.teams).map(({ value }) => value);
        const teamUuids = values.find(value => value === this.state().teamFilters.teamUuids) ?? values.find(Boolean);
        return vaqApiLoadTeamTimesheet({ teamUuids });
      }),
    ),
  );

  readonly loadTeamTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadTeamTimesheet),
      switchMap(() => {
        // NgRx runs reducers before effects, so the filters come from the state and not from the
        // action, which may name only the one that changed. As this sits in a `switchMap`, a newer
        // load discards the answer to an older one.
        const { teams, teamFilters } = this.state();
        // The defaults stand in only for undefined, for instance today where no date has been
        // chosen.
        const { date = isoDay(), teamUuids = '' } = teamFilters;
        const isAdminTeam = !!teams?.find(({ id }) => id === teamUuids)?.adminTeam;
        // `forkJoin` waits for both answers, so rows and filter options arrive together, and if
        // either request fails the whole load fails.
        return this.settle(
          forkJoin({
            teamTimesheet: this.timesheets.getTeamTimesheet({ ...teamFilters, date, teamUuids }),
            groups: this.payGroups.getPayGroupInfoForTeams(date, teamUuids, isAdminTeam),
          }),
          vaqApiLoadTeamTimesheetSuccess,
          error => vaqApiLoadTeamTimesheetFailure({ error }),
          'Unable to load the timesheets of the team',
        );
      }),
    ),
  );

  /** Another team or company may not have the pay group or configuration by which the last one was filtered. */
  readonly dropMissingGroups$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadTeamTimesheetSuccess),
      map(({ payload }) => {
        // A missing list counts as empty, so any group chosen from it is dropped.
        const { payGroups = [], configGroups = [] } = payload.groups;
        const { payGroupId, configGroupId } = this.state().teamFilters;
        const isMissing = (chosen: string | undefined, offered: { id: string }[]) =>
          !!chosen && !offered.some(({ id }) => id === chosen);
        // Spreading `false` adds nothing, while a dropped filter stays as a key with the value
        // undefined. If 'p1' is chosen and only 'p2' offered, this gives `{ payGroupId: undefined
        // }`, which has one key and so loads again. Once the filter is cleared, `isMissing` is
        // false for it, the object is empty and the chain ends.
        return {
          ...(isMissing(payGroupId, payGroups) && { payGroupId: undefined }),
          ...(isMissing(configGroupId, configGroups) && { configGroupId: undefined }),
        };
      }),
      filter(dropped => Object.keys(dropped).length > 0),
      map(dropped => vaqApiLoadTeamTimesheet(dropped)),
    ),
  );

  /**
   * The queue gets the write itself, its keys and its title. The keys are one for each persona and
   * start date, because one approval touches many timesheets.
   */
  readonly approve$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiApproveTeamTimesheets),
      this.queueWrites(
        (write, ifSaved) =>
          this.settle(
            ifSaved(this.approve(write.payload.startDate, write.payload.seen)),
            () => [vaqApiApproveTeamTimesheetsSuccess({ write }), successToast('vaq.ta.page.manager.team.approved')],
            error => [vaqApiApproveTeamTimesheetsFailure({ write, error }), this.failureToast(error)],
            'Unable to approve the timesheets of the team',
          ),
        ({ payload: { startDate, seen } }) =>
          Object.keys(seen).map(personaId => vaqTimesheetKey({ personaId, startDate })),
        () => this.title(),
      ),
    ),
  );

  /**
   * Also after a failure, since the rows on the screen may no longer match the server by then. The
   * empty payload changes no filter.
   */
  readonly reloadAfterApproval$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiApproveTeamTimesheetsSuccess, vaqApiApproveTeamTimesheetsFailure),
      map(() => vaqApiLoadTeamTimesheet({})),
    ),
  );

  /**
   * Names a write by its team and period, as the state has them at the time of the call.
   */
  private title(): string {
    const { teams, teamFilters, teamTimesheet } = this.state();
    const team = teams?.find(({ id }) => id === teamFilters.teamUuids);
    return titleLine(team?.name, this.ranges.transform(teamTimesheet.value));
  }

  /**
   * The server refuses to approve a timesheet twice. So this leaves out those that somebody else has approved, and after a
   * lost response asks for their status.
   */
  private approve(startDate: string, seen: Record<string, SeenHours>) {
    // The date comes after the filters and overrides theirs, because the manager may have moved to
    // another period since. A row that is approved becomes null: with 7 submitted and 8 approved,
    // the result is `{ 7: row, 8: null }`.
    const latest$ = this.timesheets.getTeamTimesheet({ ...this.state().teamFilters, date: startDate }).pipe(
      map(({ bucketSummary }) => Object.entries(seenHoursOfTeam(bucketSummary.employeeTimesheetSummaryRows))),
      map(rows => Object.fromEntries(rows.map(([id, row]) => [id, row['status'] === 'APPROVED' ? null : row]))),
    );
    // `latest$` serves twice: for the comparison with the seen hours, and as proof that the
    // approval is in place. The proof needs null for every persona sent; one that is absent from
    // the answer gives undefined and counts as not approved.
    return this.hours.sendSeen(startDate, seen, latest$, personaIds =>
      unlessDone(
        this.timesheets.approveTeamTimesheets(startDate, personaIds),
        latest$.pipe(map(latest => personaIds.every(id => latest[id] === null))),
      ),
    );
  }
}
