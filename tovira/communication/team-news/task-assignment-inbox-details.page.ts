/*
 * Shows an inbox item that holds a task made from team news. ShownInboxItem supplies the item with
 * its loading and error state, and the computed values take the task and its due day from the
 * item's payload. Without an item they are undefined, and the template leaves the task's part out.
 */
import { Component, computed } from '@angular/core';
import { PlaSharedModule, isoDay } from '@tovira/ui';
import { InboxComponentsModule } from '../inbox/details/inbox-components.module';
import { ShownInboxItem } from '../inbox/details/shown-item';
import { TaskDescriptionComponent } from './task-description.component';
import type { TaskAssignment } from './team-news-api';

@Component({
  selector: 'pell-task-assignment-inbox-details',
  imports: [InboxComponentsModule, PlaSharedModule, TaskDescriptionComponent],
  template: `
    <pla-inbox-item-frame [shown]="shown">
      <pla-infinite-list
        lines="full"
        [items]="shown.item()"
        [loading]="shown.isLoading()"
        [error]="shown.error()"
        (refreshData)="shown.reload()">
        @if (shown.item(); as item) {
          <pla-inbox-detail-heading [item]="item" [subject]="item.employeeName" />
        }
        @if (task(); as task) {
          <pla-task-description [description]="task.description ?? ''" />
          <pla-detail [label]="'mobile.team.news.dueDate' | translate">{{ dueDay() | plaDate }}</pla-detail>
        }
      </pla-infinite-list>
    </pla-inbox-item-frame>
  `,
})
export class TaskAssignmentInboxDetailsPage {
  protected readonly shown = new ShownInboxItem('details');
  /**
   * The cast checks nothing at run time. Both fields of TaskAssignment are optional, so the
   * template and dueDay each allow for a missing one.
   */
  protected readonly task = computed(() => this.shown.item()?.payload as TaskAssignment | undefined);
  protected readonly dueDay = computed(() => {
    const dueDate = this.task()?.dueDate;
    // Without a date, isoDay isn't called and plaDate receives undefined.
    return dueDate && isoDay(dueDate);
  });
}
