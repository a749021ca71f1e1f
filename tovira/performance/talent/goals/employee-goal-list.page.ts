/*
 * Lists an employee's goals as the store holds them. Coming into view makes the base class resolve
 * the employee and call `load`, which only dispatches; the rows change when the store does.
 * Without an employee in the route, the page is about the user.
 */
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { LoadGoals } from '../store/talent.actions';
import { AWAITED_LIST, selectGoalList } from '../store/talent.slice';
import { GoalComponentsModule } from './goal-components.module';

@Component({
  selector: 'pla-employee-goal-list',
  imports: [PlaSharedModule, CareerDevelopmentHeaderComponent, GoalComponentsModule],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        [defaultUrl]="overviewUrl()"
        [pageTitle]="'pellora.Goals' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.goals.noCurrentGoals"
        emptyIcon="trophy-sharp"
        [state]="list()"
        (refreshData)="reload()">
        @for (goal of list().value; track goal.id) {
          <pla-goal-list-item [goal]="goal" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class EmployeeGoalListPage extends TalentPage {
  /**
   * Follows the current employee: new parameters switch to that employee's list. The initial value
   * covers the time before the first parameters arrive.
   */
  protected readonly list = toSignal(
    this.select(({ employeeId }) => selectGoalList(employeeId)),
    { initialValue: AWAITED_LIST },
  );

  protected load({ employeeId }: TalentParams): void {
    this.store.dispatch(LoadGoals({ employeeId }));
  }
}
