/*
 * Provides the header and the body of the manager's page. A team chosen in the header goes into
 * the address, the body passes it on to the store, and the store's team and range trigger the load
 * of the list. The header relies on the body for the teams as well, because `reload()` there
 * requests them.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectChooseOne, injectToday, loadWithPage } from '@tovira/time';
import {
  LoadMorePtaGroupSchedules,
  LoadPtaGroupSchedules,
  LoadPtaScheduleTeams,
  PtaScheduleTeamChosen,
  PtaScheduleWeekChosen,
  PtaTeamSchedulePageEntered,
  selectPtaGroupSchedules,
  selectPtaScheduleRange,
  selectPtaScheduleTeamId,
  selectPtaScheduleTeams,
} from '@tovira/time/pta';
import { PlaSharedModule, type SelectorOption } from '@tovira/ui';
import { PtaScheduleHeaderComponent } from './pta-schedule-header.component';
import { errorTokenOf } from './schedule-entries';
import { PtaTeamScheduleListComponent } from './week/pta-team-schedule-list.component';

/**
 * Stands for "no particular team" in the selector, whose values are numbers. It is not written to
 * the address.
 */
const ALL_TEAMS = 0;

/** Lets managers of several teams choose one, below the week. */
@Component({
  selector: 'pta-team-schedule-header',
  imports: [PlaSharedModule, PtaScheduleHeaderComponent],
  template: `
    <pta-schedule-header managerView />
    @if (teams().length > 1) {
      <div class="team">
        <zuv-button emphasis="low" childIcon="menu-caret-down" (zuvMenuTrigger)="chooseTeam()">
          <span>{{ team()?.locName ?? ('pta.schedule.all_teams' | translate) }}</span>
        </zuv-button>
      </div>
    }
  `,
  styles: '.team { background: var(--zuv_sys_color_surface_light); text-align: center; }',
})
export class PtaTeamScheduleHeaderComponent {
  private readonly store = inject(Store);
  private readonly chooseOne = injectChooseOne();
  private readonly chosenTeam = injectQuery('teamId');
  private readonly teamId = this.store.selectSignal(selectPtaScheduleTeamId);

  protected readonly teams = this.store.selectSignal(selectPtaScheduleTeams);
  /**
   * Undefined if no team is chosen, or if the chosen one is not among those loaded. The button
   * then reads "all teams".
   */
  protected readonly team = computed(() => this.teams().find(({ id }) => id === this.teamId()));

  protected chooseTeam(): void {
    const options: SelectorOption<number>[] = [
      { value: ALL_TEAMS, label: { translationKey: 'pta.schedule.all_teams' } },
      ...this.teams().map(({ id, locName }) => ({ value: id, label: { value: locName } })),
    ];
    // The chosen team goes only into the address: team 6 becomes "6", and all teams become null.
    // `PtaTeamScheduleComponent` reads the parameter and updates the store.
    this.chooseOne('pta.schedule.choose_team', options, this.teamId() ?? ALL_TEAMS, id =>
      this.chosenTeam.set(id === ALL_TEAMS ? null : String(id)),
    );
  }
}

@Component({
  selector: 'pta-team-schedule',
  imports: [PtaTeamScheduleListComponent],
  template: `
    <pta-team-schedule-list
      [schedules]="list().value"
      [loading]="list().loading"
      [hasMore]="list().next !== null"
      [error]="list().error"
      [errorToken]="errorToken()"
      (loadMore)="loadMore()"
      (reload)="reload()" />
  `,
})
export class PtaTeamScheduleComponent {
  private readonly store = inject(Store);
  private readonly range = this.store.selectSignal(selectPtaScheduleRange('manager'));
  private readonly teamId = this.store.selectSignal(selectPtaScheduleTeamId);
  /**
   * Raised to repeat a load whose range and team have not changed.
   */
  private readonly loads = signal(0);
  private readonly chosenDay = injectQuery('date');
  private readonly today = injectToday();
  private readonly chosenTeam = injectQuery('teamId');

  protected readonly list = this.store.selectSignal(selectPtaGroupSchedules('team'));
  protected readonly errorToken = computed(() => errorTokenOf(this.list().error));

  constructor() {
    effect(() => {
      // Today counts only as long as the address names no day.
      const day = this.chosenDay() ?? this.today();
      untracked(() => this.store.dispatch(PtaScheduleWeekChosen({ page: 'manager', day })));
    });
    effect(() => {
      // "6" becomes 6. A missing parameter, "0" and text that isn't a number give 0 or NaN, and
      // thus undefined, which means all teams.
      const teamId = Number(this.chosenTeam()) || undefined;
      untracked(() => this.store.dispatch(PtaScheduleTeamChosen({ teamId })));
    });
    loadWithPage(() => this.reload());

    effect(() => {
      this.loads();
      // The range and the team are read here, outside `untracked`, so that a change of either
      // starts the list again from its first page.
      const query = { ...this.range(), teamId: this.teamId() };
      untracked(() => this.store.dispatch(LoadPtaGroupSchedules({ group: 'team', query })));
    });
  }

  protected reload(): void {
    // The order matters: the page's entry is announced first, then the teams are requested. The
    // list follows last, because the effect that reads `loads` runs only after this method. If a
    // request for the teams is still running, `loadTeams$` ignores the second one.
    this.store.dispatch(PtaTeamSchedulePageEntered());
    this.store.dispatch(LoadPtaScheduleTeams());
    this.loads.update(count => count + 1);
  }

  protected loadMore(): void {
    // Carries no position: `loadGroup$` continues at the `next` kept in the store, with the query
    // of the current list.
    this.store.dispatch(LoadMorePtaGroupSchedules({ group: 'team' }));
  }
}
