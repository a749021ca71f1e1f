/*
 * Lists the team goals, each as a row that leads to its detail page. Loading and showing are
 * separate: load dispatches an action, and whatever the store then holds comes back through the
 * list signal. The list element gets that whole state, and a refresh by the user goes through the
 * reload of the base class.
 */
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { TalentPage } from '../common/talent-page';
import { LoadTeamGoals } from '../store/talent.actions';
import { AWAITED_LIST, selectTeamGoalList } from '../store/talent.slice';
import { GoalComponentsModule } from './goal-components.module';

@Component({
  selector: 'pla-team-goal-list',
  imports: [PlaSharedModule, CareerDevelopmentHeaderComponent, GoalComponentsModule],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        defaultUrl="/home"
        [pageTitle]="'pellora.TeamGoals' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.goal.team.noGoals"
        emptyIcon="trophy-sharp"
        [state]="list()"
        (refreshData)="reload()">
        @for (goal of list().value; track goal.id) {
          <pla-team-goal-list-item [teamGoal]="goal" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class TeamGoalListPage extends TalentPage {
  /**
   * The selector needs no route params, as the list isn't tied to an employee. The initial value
   * lets the template read the list before the store has answered.
   */
  protected readonly list = toSignal(
    this.select(() => selectTeamGoalList),
    { initialValue: AWAITED_LIST },
  );

  protected load(): void {
    this.store.dispatch(LoadTeamGoals());
  }
}
