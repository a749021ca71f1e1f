/*
 * Lists the employees of the chosen team and week, and opens an employee's week on a tap. Loading
 * goes through `reload`, which asks for the managed teams as long as there is no query and for the
 * rows once there is one. When the teams arrive, a team name turns the query from null into an
 * object, and the effect in the constructor then loads the rows. Rows, paging and errors live in
 * the store; the component itself remembers only the query it last asked for.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { isAwaited } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { loadWithPage } from '@tovira/time';
import {
  countStatuses,
  LoadMorePtaTeamTimesheets,
  LoadPtaManagedTeams,
  LoadPtaTeamTimesheets,
  PtaSharedModule,
  PtaTeamTimesheetsPageEntered,
  selectPtaTeamTimesheets,
  type PtaEmployeeTimesheet,
} from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { PtaStatusLineComponent } from '../pta-status-line.component';
import { PtaTimesheetsMinutesPipe } from '../pta-timesheets.pipes';
import { injectTeamQuery } from './team-query';

/** Most urgent first: the count, its icon, and its singular and plural text. */
const LINES = [
  ['errorCount', 'error', 'pta.timesheets.status_error', 'pta.timesheets.status_error_plural'],
  [
    'rejectedCount',
    'rejected',
    'pta.timesheets.team_status_rejected_single_day',
    'pta.timesheets.team_status_rejected_multi_day',
  ],
  [
    'pendingCount',
    'pending',
    'pta.timesheets.team_status_pending_single_day',
    'pta.timesheets.team_status_pending_multi_day',
  ],
  [
    'unauthorizedCount',
    'pending',
    'pta.timesheets.team_status_unauthorized_single_day',
    'pta.timesheets.team_status_unauthorized_multi_day',
  ],
] as const;

/**
 * Keeps the entries of `LINES` whose count isn't zero, in their order, and takes the singular text
 * for exactly 1. With 1 rejected, 2 pending, 1 shown and no other counts, `pendingCount` becomes
 * 3, and the result is the singular text for rejected followed by the plural one for pending. All
 * counts go along as parameters for the translation.
 */
function statusLinesOf({ workSummaries }: PtaEmployeeTimesheet) {
  const counted = countStatuses(workSummaries);
  // A day that the employee has seen still counts as pending.
  const counts = { ...counted, pendingCount: counted.pendingCount + counted.shownCount };
  return LINES.filter(([count]) => counts[count]).map(([count, kind, one, several]) => ({
    kind,
    key: counts[count] === 1 ? one : several,
    counts,
  }));
}

/** A row for each employee who has time in the week, with the days that need attention. */
@Component({
  selector: 'pta-team-timesheets-list',
  imports: [PlaSharedModule, PtaSharedModule, PtaStatusLineComponent, PtaTimesheetsMinutesPipe],
  template: `
    <pla-infinite-list
      lines="full"
      lblEmptyToken="pta.mob_no_records_found"
      lblErrorToken="pta.timesheets.team_load_failed"
      emptyIcon="time-outline"
      [items]="rows()"
      [loading]="loading()"
      [hasMore]="state().rows.next !== null"
      [error]="state().teams.error || state().rows.error"
      (loadMore)="loadMore()"
      (reload)="reload()"
      (refreshData)="reload()">
      @for (row of rows(); track row.id) {
        <zuv-list-item *plaInSteps="row.empName" (zuvListItemClicked)="gotoTimesheet(row)">
          <pta-employee-avatar slot="left" size="s" aria-hidden="true" [empName]="row.empName" />
          <p class="zuv-line-primary"><pta-employee-full-name [empName]="row.empName" /></p>
          <p class="zuv-line-tertiary">{{ hasAuthorizedFilter() ? row.empName : '' }}</p>
          <div>
            @if (!hasAuthorizedFilter()) {
              @for (line of row.lines; track line.key) {
                <pta-status-line [kind]="line.kind">{{ line.key | translate: line.counts }}</pta-status-line>
              } @empty {
                @if (row.statusLabel) {
                  <pta-status-line kind="done">{{ row.statusLabel | translate }}</pta-status-line>
                }
              }
            }
          </div>
          <span slot="right" class="pla-number">{{
            { minutes: row.totalMinsWorked } | ptaTimesheetsMinutes: true
          }}</span>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
})
export class PtaTeamTimesheetsListComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  /**
   * Keeps its old object while team, week and status stay the same, because its equality compares
   * the JSON. The identity check in the effect relies on this.
   */
  private readonly query = injectTeamQuery().query;
  /** The query of the latest load. */
  private askedFor?: ReturnType<typeof this.query>;

  protected readonly state = this.store.selectSignal(selectPtaTeamTimesheets);
  private readonly timesheets = computed(() => this.state().rows.value);
  /**
   * The status lines are worked out here and not in the template, so they are redone when the rows
   * change and not each time the view is checked.
   */
  protected readonly rows = computed(() =>
    this.timesheets().map(timesheet => ({ ...timesheet, lines: statusLinesOf(timesheet) })),
  );
  /**
   * Comes from the query in the store, not from the address. Only true replaces the status lines
   * with the employee's name; false and null both leave them in place.
   */
  protected readonly hasAuthorizedFilter = computed(() => this.state().query?.authStatus === true);
  /**
   * Awaited rows count only together with a query. Without one, `reload` asks for teams and not
   * for rows, so a manager without any team would otherwise wait for ever.
   */
  protected readonly loading = computed(() => {
    const { teams, rows } = this.state();
    return teams.loading || rows.loading || (!!this.query() && isAwaited(rows));
  });

  constructor() {
    // Handles changes of the query while the page is open. `untracked` keeps the signals that are
    // read during the dispatch from triggering the effect as well, and a query that `reload` has
    // already asked for is skipped.
    effect(() => this.query() && this.query() !== this.askedFor && untracked(() => this.reload()));
    loadWithPage(() => {
      this.store.dispatch(PtaTeamTimesheetsPageEntered());
      // Loads as many rows as before, so that the manager keeps their place in the list.
      this.reload(this.state().serverRows);
    });
  }

  /**
   * Notes the query before dispatching, so that the effect doesn't load the same one again. The
   * list's own reload passes no `max`; only the callback of `loadWithPage` does.
   */
  protected reload(max?: number): void {
    const query = (this.askedFor = this.query());
    this.store.dispatch(query ? LoadPtaTeamTimesheets({ query, max }) : LoadPtaManagedTeams());
  }

  /**
   * A request that comes while teams or rows are loading is dropped and not remembered, so no
   * further page is asked for on top of a running load.
   */
  protected loadMore(): void {
    if (!this.loading()) this.store.dispatch(LoadMorePtaTeamTimesheets());
  }

  /**
   * The dates are those of the row and not of the toolbar, so the page opens on the period that
   * the tapped row belongs to.
   */
  protected gotoTimesheet({ empName, startDate, endDate }: PtaEmployeeTimesheet): void {
    this.navigation.forward('EmployeeTimesheetsPage', { queryParams: { empName, startDate, endDate } });
  }
}
