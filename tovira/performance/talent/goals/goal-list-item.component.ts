/*
 * Shows one goal as a row that opens the goal's detail page when tapped. The progress line needs
 * both the right to update progress and a recorded percentage, so a goal without a percentage
 * shows just its title, while one at 0 shows 0 %.
 */
import { Component, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import type { Goal } from '../talent-api';

@Component({
  selector: 'pla-goal-list-item',
  imports: [PlaSharedModule],
  template: `
    @let percent = goal().percentComplete ?? null;
    <zuv-list-item (zuvListItemClicked)="goto(goal())">
      <p class="zuv-line-primary">{{ goal().title }}</p>
      @if (goal().canUpdateProgress && percent !== null) {
        <p class="zuv-line-secondary">
          <span class="percent" [class.complete]="percent >= 100" [class.not-started]="percent === 0">{{
            percent / 100 | plaNumber: '1.0-2' : { style: 'percent' }
          }}</span>
        </p>
      }
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styleUrl: './goal-rows.css',
})
export class GoalListItemComponent {
  private readonly nav = inject(NavigationDataService);

  readonly goal = input.required<Goal>();

  /**
   * The goal carries its employee as well, so the row needs no other input to build the params.
   */
  goto({ employeeId, id: goalId }: Goal): void {
    this.nav.forward('EmployeeGoalDetailPage', { params: { employeeId, goalId } });
  }
}
