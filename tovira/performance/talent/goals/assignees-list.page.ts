/*
 * Lists the people assigned to a team goal with their progress. The class itself is empty: the
 * state, the reload, the rights and the name shown for each person come from `TeamGoalPage`, and
 * the template only arranges them.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { GoalComponentsModule } from './goal-components.module';
import { TeamGoalPage } from './team-goal-page';

/**
 * The async pipe gives null before a stream's first value, and `!!` turns that into false, so both
 * rights count as missing until they are known. The header gets no `employeeId`, so it loads no
 * person.
 */
@Component({
  selector: 'pla-assignees-list',
  imports: [PlaSharedModule, CareerDevelopmentHeaderComponent, GoalComponentsModule],
  template: `
    <ion-header>
      <pla-career-development-header defaultUrl="/team-goals" [pageTitle]="'mobile.goal.team.assignees' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list [wrapInCard]="false" [state]="detail()" (refreshData)="reload()">
        @if (detail().value; as goal) {
          <pla-section-heading [label]="goal.title" />
          <div class="pla-surface pla-divided" role="list">
            @for (assignee of goal.assignees; track assignee.eeid) {
              <pla-list-item-progress-bar
                [canSeeAssigneeDetail]="!!(canSeeAssigneeDetail$ | async)"
                [showProgress]="!!(canUpdateProgress$ | async)"
                [label]="getCreatedByName(assignee)"
                [value]="assignee.percentComplete"
                [assignee]="assignee"
                [goalId]="goal.id" />
            }
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class AssigneesListPage extends TeamGoalPage {}
