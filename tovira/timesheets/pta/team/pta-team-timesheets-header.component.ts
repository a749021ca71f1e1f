/*
 * Draws the bars above the team's list: a title with bulk actions, the week arrows and the
 * filters. Team, week and status come from `injectTeamQuery`, so a move or a saved filter changes
 * the address and the store, and the query follows from those. The bulk actions cover the whole
 * query with one `AuthorizePtaTeam`, sent only after the manager has confirmed it. Its progress is
 * read back from the pending writes in the store.
 */
import { Component, computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  AuthorizePtaTeam,
  minutesByName,
  PtaTimesheetElement,
  selectPtaEmployeeTimesheets,
  selectPtaTeamTimesheets,
} from '@tovira/time/pta';
import { PlaSharedModule, SelectorMode, type AppBarAction, type FilterBarConfig } from '@tovira/ui';
import { menuAction, primaryAction } from '../bar-action';
import { injectTimesheetRights } from '../shown-timesheet';
import { injectTeamQuery } from './team-query';

const labelOf = (authorized: boolean) => (authorized ? 'pta.mob_authorize_all' : 'pta.mob_unauthorize_all');

/** The team and week of the list, and the actions for all of its employees. */
@Component({
  selector: 'pta-team-timesheets-header',
  imports: [PlaSharedModule],
  template: `
    <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimesheets' | translate" [actions]="actions()" />
    <pla-date-range-toolbar [dateRange]="shown.week()" (moveBack)="shown.moveBy(-7)" (moveForward)="shown.moveBy(7)" />
    @if (shown.query()) {
      <pla-filter-bar [filterGroup]="filters()" />
    }
  `,
})
export class PtaTeamTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly rights = injectTimesheetRights();
  private readonly state = this.store.selectSignal(selectPtaTeamTimesheets);
  private readonly teams = computed(() => this.state().teams.value);
  private readonly timesheets = this.store.selectSignal(selectPtaEmployeeTimesheets);
  private readonly dialogs = inject(DialogService);

  protected readonly shown = injectTeamQuery();
  /**
   * Looks at the pending writes as a whole, without comparing the query, so the actions stay busy
   * on another week too until the write has left the list.
   */
  private readonly beingSent = computed(() =>
    this.timesheets().pendingWrites.find(
      (write): write is ReturnType<typeof AuthorizePtaTeam> => write.type === AuthorizePtaTeam.type,
    ),
  );

  /**
   * Without a query or the right to act there is nothing to offer. While a write is pending, one
   * busy action with an empty handler takes the place of the two menu entries: a payload with
   * `authorized: false` shows 'pta.mob_unauthorize_all'.
   */
  protected readonly actions = computed((): AppBarAction[] => {
    if (!this.shown.query() || !this.rights.mayAct(PtaTimesheetElement.authorize)) return [];
    const sent = this.beingSent();
    if (sent) return [{ ...primaryAction(labelOf(sent.payload.authorized), () => undefined), isBusy: true }];
    return [true, false].map(authorized => menuAction(labelOf(authorized), () => this.authorize(authorized)));
  });

  /**
   * `flat` turns a single value into a list of one and the empty list into no selection: a team
   * "A" gives ["A"], null gives [].
   */
  private readonly teamValues$ = toObservable(computed(() => [this.shown.teamName() ?? []].flat()));
  /**
   * `??` replaces only null, so a status of false stays a choice of its own, [false].
   */
  private readonly statusValues$ = toObservable(computed(() => [this.shown.authStatus() ?? []].flat()));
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
      team: { fromObservable: this.teamValues$ },
      status: { fromObservable: this.statusValues$ },
    },
    // The selections arrive as lists. An empty one becomes null, which for the status means no
    // filter, while [false] asks for the days that aren't authorized.
    save: ({ team, status }) => this.shown.filter(team[0] ?? null, status[0] ?? null),
  }));

  private async authorize(authorized: boolean): Promise<void> {
    const query = this.shown.query();
    const question = {
      header: labelOf(authorized),
      ...(authorized
        ? { message: 'pta.timesheets.authorize_team_question', confirm: 'pta.timesheets.authorize' }
        : { message: 'pta.timesheets.unauthorize_team_question', confirm: 'pta.timesheets.unauthorize' }),
    };
    if (!query) return;
    // Built before the question is asked, so that `seen` holds the minutes from the moment of the
    // tap, even if the rows change while the dialog is open.
    const authorization = AuthorizePtaTeam({ query, authorized, seen: minutesByName(this.state().rows.value) });
    if (await this.dialogs.confirm(question)) this.store.dispatch(authorization);
  }
}
