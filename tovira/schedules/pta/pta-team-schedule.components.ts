import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import * as Time from '@tovira/time';
import { PlaSharedModule, isoDay, type SelectorOption } from '@tovira/ui';
import { PtaScheduleHeaderComponent } from './pta-schedule-header.component';
import { errorTokenOf } from './schedule-entries';
import { PtaTeamScheduleListComponent } from './week/pta-team-schedule-list.component';

const ALL_TEAMS = 0;

/** A manager of several teams chooses among them below the week. */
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
  private readonly chooseOne = Time.injectChooseOne();
  private readonly teamId = this.store.selectSignal(Time.selectPtaScheduleTeamId);

  protected readonly teams = this.store.selectSignal(Time.selectPtaScheduleTeams);
  protected readonly team = computed(() => this.teams().find(({ id }) => id === this.teamId()));

  protected chooseTeam(): void {
    const options: SelectorOption<number>[] = [
      { value: ALL_TEAMS, label: { translationKey: 'pta.schedule.all_teams' } },
      ...this.teams().map(({ id, locName }) => ({ value: id, label: { value: locName } })),
    ];
    this.chooseOne('pta.schedule.choose_team', options, this.teamId() ?? ALL_TEAMS, id =>
      this.store.dispatch(Time.PtaScheduleTeamChosen({ teamId: id === ALL_TEAMS ? undefined : id })),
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
  private readonly range = this.store.selectSignal(Time.selectPtaScheduleRange('manager'));
  private readonly teamId = this.store.selectSignal(Time.selectPtaScheduleTeamId);
  private readonly loads = signal(0);

  protected readonly list = this.store.selectSignal(Time.selectPtaGroupSchedules('team'));
  protected readonly errorToken = computed(() => errorTokenOf(this.list().error));

  constructor() {
    this.store.dispatch(Time.PtaScheduleWeekChosen({ page: 'manager', day: isoDay() }));
    Time.loadWithPage(() => this.reload());

    effect(() => {
      this.loads();
      const query = { ...this.range(), teamId: this.teamId() };
      untracked(() => this.store.dispatch(Time.LoadPtaGroupSchedules({ group: 'team', query })));
    });
  }

  protected reload(): void {
    this.store.dispatch(Time.PtaTeamSchedulePageEntered());
    this.store.dispatch(Time.LoadPtaScheduleTeams());
    this.loads.update(count => count + 1);
  }

  protected loadMore(): void {
    this.store.dispatch(Time.LoadMorePtaGroupSchedules({ group: 'team' }));
  }
}
