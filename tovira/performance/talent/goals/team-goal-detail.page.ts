/*
 * Shows one team goal: its title, a progress ring, a button for the description and the first few
 * assignees with their own progress. The goal comes from the base class as the detail signal, and
 * the assignee signals here are derived from it, so a reload updates the rows and counts together.
 * If there are more assignees than fit, the section heading offers an action that opens the full
 * list. The rights to see a person's details and progress are handed down to the rows, which
 * decide what to show and whether they can be tapped.
 */
import { Component, computed, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaCharts, PlaSharedModule, viewAllAction } from '@tovira/ui';
import { map } from 'rxjs';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { TalentDialogsService } from '../common/talent-dialogs.service';
import type { TeamGoal } from '../talent-api';
import { GoalComponentsModule } from './goal-components.module';
import { TeamGoalPage } from './team-goal-page';

/**
 * Both the cut of the list and the test for the action use this number, and they must agree: 5
 * assignees give five rows and no action, 6 give five rows and the action.
 */
const SHOWN_ASSIGNEES = 5;

@Component({
  selector: 'pla-team-goal-detail',
  imports: [PlaSharedModule, PlaCharts, CareerDevelopmentHeaderComponent, GoalComponentsModule],
  template: `
    <ion-header>
      <pla-career-development-header
        defaultUrl="/home"
        [employeeId]="employeeId()"
        [pageTitle]="'mobile.goal.teamGoal' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list [wrapInCard]="false" [state]="detail()" (refreshData)="reload()">
        @if (detail().value; as goal) {
          <div class="pla-surface pla-padded centered">
            <h2>{{ goal.title }}</h2>
            @if ((goal.percentComplete ?? null) !== null) {
              <pla-charts-progress-ring
                active
                [label]="'pellora.Complete' | translate"
                [value]="goal.percentComplete" />
              @if (withoutProgress(); as count) {
                <p class="quiet">{{ 'mobile.goal.team.employeeProgressCountDirect' | translate: { count } }}</p>
              }
            }
            <zuv-button emphasis="low" (zuvMenuTrigger)="viewDescriptionModal(goal)">{{
              'pellora.more' | translate
            }}</zuv-button>
          </div>
          <pla-section-heading
            [label]="'mobile.goal.team.assigneeCount' | translate: { count: goal.assignees.length }"
            [actions]="(shouldShowMoreAssignees$ | async) ? viewAll : null" />
          <div class="pla-surface pla-divided" role="list">
            @for (assignee of shownAssignees(); track assignee.eeid) {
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
  styleUrl: '../common/talent.css',
})
export class TeamGoalDetailPage extends TeamGoalPage {
  private readonly nav = inject(NavigationDataService);
  private readonly dialogs = inject(TalentDialogsService);
  /**
   * Empty until a goal has loaded, so the signals built on it need no check for a missing goal.
   */
  private readonly assignees = computed(() => this.detail().value?.assignees ?? []);

  protected readonly shownAssignees = computed(() => this.assignees().slice(0, SHOWN_ASSIGNEES));
  /**
   * Counts over the whole list, not just the rows shown. Missing progress and 0 count alike: with
   * 0, null and 40 the result is 2. A result of 0 is falsy, so the template then leaves the
   * sentence out.
   */
  protected readonly withoutProgress = computed(() => this.assignees().filter(one => !one.percentComplete).length);
  /**
   * Built once, so the heading gets the same array on each change detection. The goal id isn't
   * captured here but read when the action is used.
   */
  protected readonly viewAll = [viewAllAction(() => this.goToAssigneesList())];

  /**
   * A goal that hasn't loaded counts as having 0 assignees, which gives false.
   */
  readonly shouldShowMoreAssignees$ = this.detail$.pipe(
    map(({ value }) => (value?.assignees.length ?? 0) > SHOWN_ASSIGNEES),
  );

  viewDescriptionModal(goal: TeamGoal): void {
    void this.dialogs.showDescription(goal);
  }

  goToAssigneesList(): void {
    // The action is drawn inside the block for a loaded goal, so the id is there when a user gets
    // to it.
    this.nav.forward('AssigneesListPage', { params: { goalId: this.detail().value?.id } });
  }
}
