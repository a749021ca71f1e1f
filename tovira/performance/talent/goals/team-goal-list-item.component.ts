/*
 * Shows a team goal as a row with its title, overall progress and number of assignees, and opens
 * the team goal's page on a tap. Unlike the row of an employee's goal, it shows the progress
 * whether or not the user may update it.
 */
import { Component, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import type { TeamGoal } from '../talent-api';

/**
 * Null or undefined progress hides the line, while 0 is shown with a class of its own. The pipe
 * expects a fraction: 62.5 becomes 0.625 and is printed as a percentage with up to two decimals.
 */
@Component({
  selector: 'pla-team-goal-list-item',
  imports: [PlaSharedModule],
  template: `
    @let percent = teamGoal().percentComplete ?? null;
    <zuv-list-item (zuvListItemClicked)="goto()">
      <p class="zuv-line-primary" data-automation="team-goal-title-label">{{ teamGoal().title }}</p>
      @if (percent !== null) {
        <p class="zuv-line-secondary">
          <span
            class="percent"
            data-automation="team-goal-progress-label"
            [class.complete]="percent >= 100"
            [class.red-heading]="percent === 0">
            {{ percent / 100 | plaNumber: '1.0-2' : { style: 'percent' } }}
          </span>
        </p>
      }
      <p class="zuv-line-tertiary">
        {{ 'mobile.goal.team.assigneesMessage' | translate: { assigneesCount: teamGoal().assigneesCount } }}
      </p>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styleUrl: './goal-rows.css',
})
export class TeamGoalListItemComponent {
  private readonly nav = inject(NavigationDataService);

  readonly teamGoal = input.required<TeamGoal>();

  /**
   * A team goal is found by its id alone, so no employee is passed on.
   */
  protected goto(): void {
    this.nav.forward('TeamGoalDetailPage', { params: { goalId: this.teamGoal().id } });
  }
}
