/*
 * Shows one task of the signed-in user, fetched by the id in the route. The long texts appear in
 * rows that open a dialog when tapped, one way for plain text and another for markup. Dates pass
 * through a check that formats ISO days and leaves other texts alone.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { GatewayClient } from '@frame/http';
import { TranslationService } from '@frame/language';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { MarkupAlertService, PlaDatePipe, PlaSharedModule, SanitizeHtmlPipe, SimpleDialogService } from '@tovira/ui';
import { localDay } from '@tovira/ui/formats/local-days';
import { TaskPath, type TaskDetail } from './tasks-api';

/**
 * The task details may hold markup, so the row shows them with the tags removed while the tap
 * passes on the unchanged text for the dialog to render. Comments get a tappable row only if there
 * are some; otherwise a plain label without a value stands in their place.
 */
@Component({
  selector: 'pla-task-detail-page',
  imports: [PlaSharedModule, SanitizeHtmlPipe],
  template: `
    <ion-header
      ><pla-app-bar defaultHref="/life-events" [pageTitle]="'mobile.people.taskDetails' | translate"
    /></ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblErrorToken="mobile.core.error"
        [items]="detail.value()"
        [loading]="detail.loading()"
        [error]="detail.error()"
        (refreshData)="detail.reload()">
        @if (detail.value(); as shown) {
          <zuv-list-item (zuvListItemClicked)="showDetails('pellora.Task', shown.task)">
            <p class="zuv-line-tertiary">{{ 'pellora.Task' | translate }}</p>
            <p class="zuv-line-primary">{{ shown.task }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
          <zuv-list-item (zuvListItemClicked)="showMarkup('pellora.Details', shown.taskDetails)">
            <p class="zuv-line-tertiary">{{ 'pellora.Details' | translate }}</p>
            <p class="zuv-line-primary">{{ shown.taskDetails | plaSanitizeHtml: 'NO_HTML' }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
          <pla-detail [label]="'pellora.Assigned' | translate">{{ inWords(shown.assignedDate) }}</pla-detail>
          <pla-detail [label]="'pellora.Completed' | translate">{{ inWords(shown.completedDate) }}</pla-detail>
          @if (shown.comments) {
            <zuv-list-item (zuvListItemClicked)="showDetails('pellora.Comments', shown.comments)">
              <p class="zuv-line-tertiary">{{ 'pellora.Comments' | translate }}</p>
              <p class="zuv-line-primary">{{ shown.comments }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          } @else {
            <pla-detail [label]="'pellora.Comments' | translate" />
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class TaskDetailPage {
  private readonly gateway = inject(GatewayClient);
  private readonly dialogs = inject(SimpleDialogService);
  private readonly markupAlerts = inject(MarkupAlertService);
  private readonly translation = inject(TranslationService);
  /**
   * The pipe is called from code instead of the template because only some of the values may go
   * through it.
   */
  private readonly dates = inject(PlaDatePipe);
  /**
   * Read once, when the page is created; a later change of the route parameter on the same
   * instance would not be noticed.
   */
  private readonly taskId = inject(ActivatedRoute).snapshot.paramMap.get('taskId') ?? '';

  /**
   * The function runs again on pull-to-refresh through reload, with the same task id each time.
   */
  protected readonly detail = injectAnswer(() =>
    this.gateway.get<TaskDetail>(TaskPath.task, { params: { taskId: this.taskId } }),
  );

  /** The day as written: it may come as midnight UTC, which is the day before in America. Other texts stay as they are. */
  protected inWords(date: string | null | undefined): string | null | undefined {
    // Only the start of the text is tested, so a day with or without a time matches.
    // "2026-03-03T00:00:00Z" becomes "March 3, 2026" in English, while "03/04/2026" does not match
    // and is returned unchanged, as its order of day and month cannot be known. Null, as for a
    // task not yet completed, is returned as it is.
    return date && /^\d{4}-\d\d-\d\d/.test(date) ? this.dates.transform(localDay(date), 'longDate') : date;
  }

  /**
   * For plain text such as the task's name and the comments; details with markup go through
   * showMarkup.
   */
  protected showDetails(labelKey: string, text: string): void {
    this.dialogs.show(text, this.translation.instant(labelKey));
  }

  protected showMarkup(labelKey: string, message: string): void {
    // The result is not waited for, as nothing here depends on the alert being closed.
    void this.markupAlerts.show({ header: this.translation.instant(labelKey), message });
  }
}
