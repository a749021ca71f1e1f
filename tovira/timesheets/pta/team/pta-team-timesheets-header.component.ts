import { Component, computed, inject } from '@angular/core';
import { DialogService } from '@frame/ui/dialog.service';
import { Store, createSelector } from '@ngrx/store';
import { AuthorizePtaTeam, PtaTimesheetElement, SetPtaTeamTimesheetFilters } from '@tovira/time/pta';
import { PlaSharedModule, SelectorMode, addDays, isoDay, type FilterBarConfig } from '@tovira/ui';
import { menuAction } from '../bar-action';
import { injectTimesheetRights } from '../shown-timesheet';
import { selectAuthStatus, selectManagedTeams, selectTeamName, selectTeamQuery, selectTeamWeek } from './team-query';

const selectTeamValues = createSelector(selectTeamName, name => (name ? [name] : []));
const selectStatusValues = createSelector(selectAuthStatus, status => (status === null ? [] : [status]));

/** The team and week of the list, and the actions for all of its employees. */
@Component({
  selector: 'pta-team-timesheets-header',
  imports: [PlaSharedModule],
  template: `
    <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimesheets' | translate" [actions]="actions()" />
    <pla-date-range-toolbar [dateRange]="week()" (moveBack)="moveBy(-7)" (moveForward)="moveBy(7)" />
    @if (query()) {
      <pla-filter-bar [filterGroup]="filters()" />
    }
  `,
})
export class PtaTeamTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly rights = injectTimesheetRights();
  private readonly teams = this.store.selectSignal(selectManagedTeams);
  private readonly dialogs = inject(DialogService);

  protected readonly week = this.store.selectSignal(selectTeamWeek());
  protected readonly query = this.store.selectSignal(selectTeamQuery());

  protected readonly actions = computed(() =>
    this.query() && this.rights.mayAct(PtaTimesheetElement.authorize)
      ? [
          menuAction('pta.mob_authorize_all', () => this.authorize(true)),
          menuAction('pta.mob_unauthorize_all', () => this.authorize(false)),
        ]
      : [],
  );

  protected readonly filters = computed((): FilterBarConfig => ({
    filters: [
      {
        name: 'team',
        label: { translationKey: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_team' },
        type: SelectorMode.SINGLE_SELECT,
        options: this.teams().map(({ name, locName }) => ({ value: name, label: { value: locName } })),
      },
      {
        name: 'status',
        label: { translationKey: 'pellora.Status' },
        type: SelectorMode.SINGLE_SELECT,
        clearable: true,
        options: [
          { value: true, label: { translationKey: 'pta.mob_authorize' } },
          { value: false, label: { translationKey: 'pta.mob_unauthorized' } },
        ],
      },
    ],
    currentValues: {
      team: { fromObservable: this.store.select(selectTeamValues) },
      status: { fromObservable: this.store.select(selectStatusValues) },
    },
    save: ({ team, status }) =>
      this.store.dispatch(SetPtaTeamTimesheetFilters({ teamName: team[0] ?? null, authStatus: status[0] ?? null })),
  }));

  protected moveBy(days: number): void {
    this.store.dispatch(SetPtaTeamTimesheetFilters({ startDate: isoDay(addDays(this.week().startDate, days)) }));
  }

  private async authorize(authorized: boolean): Promise<void> {
    const query = this.query();
    const question = authorized
      ? {
          header: 'pta.mob_authorize_all',
          message: 'pta.timesheets.authorize_team_question',
          confirm: 'pta.timesheets.authorize',
        }
      : {
          header: 'pta.mob_unauthorize_all',
          message: 'pta.timesheets.unauthorize_team_question',
          confirm: 'pta.timesheets.unauthorize',
        };
    if (query && (await this.dialogs.confirm(question))) this.store.dispatch(AuthorizePtaTeam({ query, authorized }));
  }
}
