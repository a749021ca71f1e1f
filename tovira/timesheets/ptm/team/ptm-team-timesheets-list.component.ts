/*
 * Shows the team's summaries from the store and turns what the manager does into actions for it.
 * Once there is a pay cycle, each change of the filters loads page 1, a return to the page reloads
 * the pages already there, and a request for more asks for the next page. These all go through one
 * method, which builds the request from the current filters. Which rows are open is local state,
 * kept by employee id.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { dangerToast, loadWithPage } from '@tovira/time';
import {
  ALL_STATUS_ID,
  ClearStatusFilter,
  getPtmManagerFilterGroups,
  getPtmTeamEmployeeCount,
  getPtmTeamFilters,
  getPtmTeamSummaries,
  getPtmTeamSummariesError,
  getPtmTeamSummariesHasMore,
  getPtmTeamSummariesLoading,
  getPtmTeamSummariesPage,
  LoadMoreTeamSummaries,
  LoadPayCycleSummary,
  LoadTeamSummaries,
  LoadTimesheetManagerSettings,
  PtmHoursPipe,
  ReloadTeamSummaries,
  selectMyEmpId,
  SetManagerFilterGroupOptions,
  type PtmTeamSummariesRequest,
  type PtmTeamSummary,
} from '@tovira/time/ptm';
import { PlaSharedModule, type Chip } from '@tovira/ui';
import { combineLatest, take } from 'rxjs';
import { STATUS_LOOKS, injectHoursTranslationKey } from '../ptm-timesheet-formats';
import { injectFilterDialog } from './filter-dialog';
import { TeamTimesheetService } from './team-timesheet.service';

const CHIP_STATUS_ID = 'status';
const CHIP_GROUP_ID = 'group';

const TYPE_LABELS: Record<string, string | undefined> = { reg: 'mobile.time.payType.reg', ot: 'mobile.time.overtime' };

type Row = PtmTeamSummary;

/** The manager's employees with their hours by pay code, page by page. */
@Component({
  selector: 'ptm-team-timesheets-list',
  imports: [PlaSharedModule, PtmHoursPipe],
  templateUrl: './ptm-team-timesheets-list.component.html',
  styleUrl: './ptm-team-timesheets-list.component.css',
})
export class PtmTeamTimesheetsListComponent {
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly navigation = inject(NavigationDataService);
  private readonly service = inject(TeamTimesheetService);
  private readonly filters = this.store.selectSignal(getPtmTeamFilters);
  private readonly page = this.store.selectSignal(getPtmTeamSummariesPage);
  private readonly filterGroups = this.store.selectSignal(getPtmManagerFilterGroups);
  private readonly canViewMyTimesheet$ = this.flags.isOn('PTM_MYSELF_TIMESHEET_VIEW');
  private readonly canViewTeamTimesheet$ = this.flags.isOn('PTM_TEAM_TIMESHEET_VIEW');
  /** `all` also applies to rows that load later. `toggled` has the rows that differ from it. */
  private readonly expansion = signal({ all: true, toggled: new Set<number>() });

  protected readonly timesheets$ = this.store.select(getPtmTeamSummaries);
  protected readonly loading$ = this.store.select(getPtmTeamSummariesLoading);
  protected readonly hasMore$ = this.store.select(getPtmTeamSummariesHasMore);
  protected readonly error$ = this.store.select(getPtmTeamSummariesError);
  protected readonly teamTimesheetEmployeeCount$ = this.store.select(getPtmTeamEmployeeCount);
  protected readonly chips = computed((): Chip<string>[] => {
    const { status, groupOptions } = this.filters();
    const statusChip = { label: { translationKey: 'mobile.time.status' }, removable: true, value: CHIP_STATUS_ID };
    // Removal gets only the chip back, so its value has the group's number: group 3 with two
    // chosen options has the value group3 and a label that ends in (2). A group without chosen
    // options has no chip.
    const groupChips = groupOptions.flatMap(({ groupNumber, options }) => {
      const group = this.filterGroups().find(group => group.groupNumber === groupNumber);
      const label = { value: `${group?.groupName ?? ''}(${options.length})` };
      return options.length ? [{ label, removable: true, value: CHIP_GROUP_ID + groupNumber }] : [];
    });
    return status === null ? groupChips : [...groupChips, statusChip];
  });

  protected readonly showFilterDialog = injectFilterDialog();
  protected readonly statusLooks = STATUS_LOOKS;
  protected readonly typeLabels = TYPE_LABELS;
  protected readonly getHoursTranslationKey = injectHoursTranslationKey();

  constructor() {
    // Untracked, because the load also reads the page signal: if that were tracked, a change of
    // the page state would run this effect again and go back to page 1.
    effect(() => {
      if (this.filters().payCycle) untracked(() => this.refreshData());
    });
    // The first call only sets the flag, since the effect above does the first load. Later calls
    // reload.
    let wasShown = false;
    loadWithPage(() => {
      if (wasShown) this.load(ReloadTeamSummaries, this.page().page);
      wasShown = true;
    });
  }

  /**
   * Without a pay cycle there is no list to ask for, so this loads the settings. When the filters
   * get a pay cycle, the effect in the constructor calls this again for page 1.
   */
  protected refreshData(): void {
    if (this.filters().payCycle) this.load(LoadTeamSummaries, 1);
    else this.store.dispatch(LoadTimesheetManagerSettings());
  }

  protected loadMore(): void {
    this.load(LoadMoreTeamSummaries, this.page().page + 1);
  }

  protected viewEmployeeTimesheet({ empId, currentDate }: Row): void {
    // Decides once, on the first values of all three. Without take(1), a later change of a flag
    // would navigate again.
    combineLatest([this.store.select(selectMyEmpId), this.canViewMyTimesheet$, this.canViewTeamTimesheet$])
      .pipe(take(1))
      .subscribe(([myEmpId, canViewMine, canViewTeam]) => {
        if (canViewTeam || (canViewMine && empId === myEmpId)) {
          this.navigation.forward('EmployeeTimesheetsPage', {
            queryParams: { empId, currentDate },
            queryParamsHandling: 'merge',
          });
        } else {
          this.store.dispatch(dangerToast(null, 'mobile.http.noPermission'));
        }
      });
  }

  protected handleChipRemoval({ value }: Chip<string>): void {
    // Empties the one group whose chip has this value and keeps the others, because the action
    // takes the whole list and not just the change.
    const kept = this.filters().groupOptions.map(group =>
      CHIP_GROUP_ID + group.groupNumber === value ? { ...group, options: [] } : group,
    );
    this.store.dispatch(value === CHIP_STATUS_ID ? ClearStatusFilter() : SetManagerFilterGroupOptions(kept));
  }

  protected isTimesheetExpanded({ empId }: Row): boolean {
    // With all true and employee 7 in the set, 7 is closed and the others are open; with all false
    // it is the other way round.
    return this.expansion().all !== this.expansion().toggled.has(empId);
  }

  protected isAllExpanded(rows: Row[]): boolean {
    return rows.every(row => this.isTimesheetExpanded(row));
  }

  protected showAllExpandCollapseButton(rows: Row[]): boolean {
    return rows.filter(({ lines }) => lines.length).length > 1;
  }

  /**
   * One closed row is enough to make this open all; it closes them only if all are open. The
   * emptied set makes every row follow the new value, even rows that were toggled before.
   */
  protected toggleAllExpandCollapse(rows: Row[]): void {
    this.expansion.set({ all: !this.isAllExpanded(rows), toggled: new Set() });
  }

  protected toggleExpandCollapse({ empId }: Row): void {
    // Changes a copy, so that the set in the signal's present value stays as it is. If delete
    // finds no such id it returns false, and the id is added.
    const toggled = new Set(this.expansion().toggled);
    if (!toggled.delete(empId)) toggled.add(empId);
    this.expansion.update(({ all }) => ({ all, toggled }));
  }

  /**
   * Sends nothing while the date or the pay cycle is missing.
   */
  private load(action: (request: PtmTeamSummariesRequest) => { type: string }, page: number): void {
    const { currentDate: date, payCycle, status, groupOptions } = this.filters();
    if (!date || !payCycle) return;
    const { policies } = payCycle;
    const request = { date, policies, status: status ?? ALL_STATUS_ID, page, pageSize: this.page().pageSize };
    this.store.dispatch(action(this.service.addSelectedGroupOptionsToRequest(request, groupOptions)));
    // This request has only the date and the policies, which are the same for a further page, so
    // loading more doesn't repeat it.
    if (action !== LoadMoreTeamSummaries) this.store.dispatch(LoadPayCycleSummary({ date, policies }));
  }
}
