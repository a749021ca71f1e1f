import { Component, computed, inject, viewChild } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { AuthorizePtaTeam, PtaTimesheetElement, SetPtaTeamTimesheetFilters } from '@tovira/time';
import { FilterType, PlaSharedModule, addDays, isoDay, type FilterBarConfig } from '@tovira/ui';
import { menuAction } from '../bar-action';
import { PtaConfirmDialogComponent } from '../pta-confirm-dialog.component';
import { injectTimesheetRights } from '../shown-timesheet';
import { selectAuthStatus, selectManagedTeams, selectTeamName, selectTeamQuery, selectTeamWeek } from './team-query';

const selectTeamValues = createSelector(selectTeamName, name => (name ? [name] : []));
const selectStatusValues = createSelector(selectAuthStatus, status => (status === null ? [] : [status]));

/** Which team and week the list shows, and what acts on all of its employees. */
@Component({
  selector: 'pta-team-timesheets-header',
  imports: [PlaSharedModule, PtaConfirmDialogComponent],
  template: `
    <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimesheets' | translate" [actions]="actions()" />
    <pla-date-range-toolbar [dateRange]="week()" (moveBack)="moveBy(-7)" (moveForward)="moveBy(7)" />
    @if (query()) {
      <pla-filter-bar [filterGroup]="filters()" />
    }
    <pta-confirm-dialog
      #authorizeDialog
      [header]="'pta.mob_authorize_all' | translate"
      [text]="'pta.timesheets.authorize_team_question' | translate"
      [confirmLabel]="'pta.timesheets.authorize' | translate"
      (confirmed)="authorize(true)" />
    <pta-confirm-dialog
      #unauthorizeDialog
      [header]="'pta.mob_unauthorize_all' | translate"
      [text]="'pta.timesheets.unauthorize_team_question' | translate"
      [confirmLabel]="'pta.timesheets.unauthorize' | translate"
      (confirmed)="authorize(false)" />
  `,
})
export class PtaTeamTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly rights = injectTimesheetRights();
  private readonly teams = this.store.selectSignal(selectManagedTeams);
  private readonly authorizeDialog = viewChild.required<PtaConfirmDialogComponent>('authorizeDialog');
  private readonly unauthorizeDialog = viewChild.required<PtaConfirmDialogComponent>('unauthorizeDialog');

  protected readonly week = this.store.selectSignal(selectTeamWeek());
  protected readonly query = this.store.selectSignal(selectTeamQuery());

  protected readonly actions = computed(() =>
    this.query() && this.rights.mayAct(PtaTimesheetElement.authorize)
      ? [
          menuAction('pta.mob_authorize_all', () => this.authorizeDialog().present()),
          menuAction('pta.mob_unauthorize_all', () => this.unauthorizeDialog().present()),
        ]
      : [],
  );

  protected readonly filters = computed((): FilterBarConfig => ({
    filters: [
      {
        name: 'team',
        label: { translationKey: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_team' },
        type: FilterType.SINGLE_SELECT,
        options: this.teams().map(({ name, locName }) => ({ value: name, label: { value: locName } })),
      },
      {
        name: 'status',
        label: { translationKey: 'pellora.Status' },
        type: FilterType.SINGLE_SELECT,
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

  protected authorize(authorized: boolean): void {
    const query = this.query();
    if (query) this.store.dispatch(AuthorizePtaTeam({ query, authorized }));
  }
}
