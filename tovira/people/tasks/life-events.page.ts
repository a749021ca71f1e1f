/*
 * Lists the life events of the signed-in user, each as a card with the tasks suggested for it. The
 * page fetches the events once for the whole list and hands each one to the child component, which
 * makes no request of its own. Tapping a task leads to its detail page.
 */
import { Component, inject, input } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { NavigationDataService } from '@frame/navigation';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { PlaSharedModule } from '@tovira/ui';
import { hubHrefOf, injectPersonId } from '../page-route';
import { TaskPath, type LifeEvent } from './tasks-api';

/**
 * An event whose tasks are missing, null or empty shows just its title and description. Loading is
 * fixed to false because the tasks arrive together with the event.
 */
@Component({
  selector: 'pla-suggested-tasks',
  imports: [PlaSharedModule],
  template: `
    @let shown = event();
    @let tasks = shown.suggestedTasks ?? [];
    <div class="pla-surface pla-padded">
      <h2>{{ shown.shortTitle }}</h2>
      <p>{{ shown.description }}</p>
    </div>
    @if (tasks.length) {
      <pla-section-heading [label]="'pellora.SuggestedTasks' | translate" />
      <pla-infinite-list
        messageWrapInCard
        lines="full"
        lblEmptyToken="pellora.NoSuggestedTasksForThisEvent"
        lblErrorToken="mobile.core.error"
        [items]="tasks"
        [loading]="false">
        @for (task of tasks; track task.id) {
          <zuv-list-item (zuvListItemClicked)="gotoTaskDetails(task.id)">
            <p class="zuv-line-primary">{{ task.title }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        }
      </pla-infinite-list>
    }
  `,
  styles: 'h2, p { margin: 0; }',
})
export class SuggestedTasksComponent {
  private readonly navigation = inject(NavigationDataService);

  readonly event = input.required<LifeEvent>();

  /**
   * Hands over just the id; the detail page reads it from the route and fetches the task itself.
   */
  protected gotoTaskDetails(taskId: string): void {
    this.navigation.forward('TaskDetailPage', { params: { taskId } });
  }
}

@Component({
  selector: 'pla-life-events-page',
  imports: [PlaSharedModule, SuggestedTasksComponent],
  template: `
    <ion-header
      ><pla-app-bar [defaultHref]="hubHref()" [pageTitle]="'mobile.people.lifeEvents' | translate"
    /></ion-header>
    <ion-content>
      <pla-infinite-list
        emptyIcon="flag"
        lblEmptyToken="mobile.people.noLifeEvents"
        lblErrorToken="mobile.core.error"
        [wrapInCard]="false"
        [items]="events.value()"
        [loading]="events.loading()"
        [error]="events.error()"
        (refreshData)="events.reload()">
        @for (event of events.value(); track event.id) {
          <pla-suggested-tasks [event]="event" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class LifeEventsPage {
  private readonly gateway = inject(GatewayClient);

  /**
   * The person's id serves the back link alone. The request below goes to a path for "myself" and
   * does not depend on it.
   */
  protected readonly hubHref = hubHrefOf(injectPersonId());
  /**
   * The template reads value, loading and error from this one answer, and pull-to-refresh calls
   * its reload.
   */
  protected readonly events = injectAnswer(() => this.gateway.getList<LifeEvent>(TaskPath.events));
}
