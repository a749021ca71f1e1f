/*
 * Shows one team news entry with its suggested tasks. The id comes from the route;
 * injectShownTeamNews loads the entry and supplies the signals for its content, loading state and
 * error. From here the user can go on to the news of the same employee or to the form for a
 * suggested task. Tasks that are already created show a status and can't be opened.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule, isoDay } from '@tovira/ui';
import { injectShownTeamNews } from './shown-team-news';

@Component({
  selector: 'pell-team-news-details',
  imports: [PlaSharedModule],
  template: `
    @let news = shown.detail();
    <ion-header>
      <pla-app-bar defaultHref="/team-news" [pageTitle]="news?.shortTitle ?? ('mobile.talent.teamNews' | translate)" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        [wrapInCard]="false"
        [items]="news"
        [loading]="shown.loading()"
        [error]="shown.error()"
        (refreshData)="shown.load()">
        @if (news) {
          <div class="pla-surface pla-divided">
            <zuv-list-item (zuvListItemClicked)="openNewsOf(news.employeeId)">
              <pla-person-avatar
                slot="left"
                aria-hidden="true"
                [employeeId]="news.employeeId"
                [initials]="news.employeeInitials" />
              <p class="zuv-line-primary">{{ news.employeeName }}</p>
              <p class="zuv-line-tertiary">{{ 'mobile.team.news.allOfEmployee' | translate }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
            <pla-detail [label]="news.date | plaDate">{{ news.description }}</pla-detail>
            @if (news.dueDate) {
              <pla-detail [label]="'mobile.team.news.dueDate' | translate">{{
                isoDay(news.dueDate) | plaDate
              }}</pla-detail>
            }
          </div>
          @if (news.suggestedTasks?.length) {
            <pla-section-heading [label]="'mobile.team.news.suggestedTasks' | translate" />
            <div class="pla-surface pla-divided">
              @for (task of news.suggestedTasks; track task.id) {
                @if (task.isCreated) {
                  <pla-detail inline [label]="task.title"
                    ><pla-status tone="success">{{ 'mobile.team.news.taskAdded' | translate }}</pla-status></pla-detail
                  >
                } @else {
                  <zuv-list-item (zuvListItemClicked)="createTask(task.id)">
                    <p class="zuv-line-primary">{{ task.title }}</p>
                    <zuv-icon slot="right" name="add" />
                  </zuv-list-item>
                }
              }
            </div>
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class TeamNewsDetailsPage {
  private readonly navigation = inject(NavigationDataService);
  /**
   * Read once from the snapshot, so the page keeps this id for as long as it lives.
   */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('teamNewsId') ?? '';
  /**
   * The function reads no signal, so the effect that loads the entry runs once. After that, the
   * list's refreshData asks for a reload through shown.load.
   */
  protected readonly shown = injectShownTeamNews(() => this.id);
  /**
   * A template reaches only members of its class, so the imported function needs a field.
   */
  protected readonly isoDay = isoDay;

  /**
   * The list page reads this employeeId from its route and uses it as the key of the list to load.
   */
  protected openNewsOf(employeeId: string): void {
    this.navigation.forward('EmployeeNewsListPage', { params: { employeeId } });
  }

  /**
   * Creates nothing yet: it opens the form, which finds the task by these two query values. Once
   * the task is created, the effects reload this entry and the row changes to its status.
   */
  protected createTask(suggestedTaskId: string): void {
    this.navigation.forward('CreateTeamNewsTaskPage', {
      queryParams: { teamNewsId: this.id, suggestedTaskId },
    });
  }
}
