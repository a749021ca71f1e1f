/*
 * Shows the shortened history under a heading, but only once canView has answered true. It takes
 * items and load state from the same service as the full page and sets isSummaryView, so the
 * timeline can leave out entries. The heading's action and the timeline's row for omitted entries
 * both end in viewAll, which opens the full page.
 */
import { Component, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import type { EmployeeId } from '@tovira/core/people';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { follow } from '../follow';
import { EmploymentHistoryService } from './employment-history.service';
import { EmploymentTimelineComponent } from './employment-timeline.component';

@Component({
  selector: 'pla-employment-timeline-preview',
  imports: [EmploymentTimelineComponent, PlaSharedModule],
  template: `
    @if (showEmploymentHistory()) {
      <pla-section-heading
        data-automation="employment-list-header"
        [label]="'mobile.people.employmentHistory' | translate"
        [actions]="actions" />
      <pla-infinite-list
        data-automation="employment-tab-info-card"
        messageWrapInCard
        lblEmptyToken="mobile.people.noHistory"
        [items]="items()"
        [loading]="state()?.loading ?? true"
        [error]="state()?.error"
        (reload)="history.load(id())">
        <pla-employment-timeline
          [employmentHistory]="items()"
          [isSummaryView]="true"
          (viewAllClicked)="viewAll()"
          (empHistoryItemClicked)="history.openRecord(id(), $event)" />
      </pla-infinite-list>
    }
  `,
})
export class EmploymentTimelinePreviewComponent {
  private readonly navigation = inject(NavigationDataService);
  protected readonly history = inject(EmploymentHistoryService);

  readonly id = input.required<EmployeeId>();

  /**
   * Undefined while the right is unknown, so neither heading nor list appears before the answer.
   */
  protected readonly showEmploymentHistory = follow(this.id, id => this.history.canView(id));
  protected readonly items = follow(this.id, id => this.history.getEmploymentHistoryByEmployeeId(id));
  protected readonly state = follow(this.id, id => this.history.getLoad(id));
  /**
   * The arrow function puts off reading id until the click, as a required input has no value while
   * the fields are initialised. daKey comes after the spread so that it wins over one from
   * viewAllAction.
   */
  protected readonly actions = [{ ...viewAllAction(() => this.viewAll()), daKey: 'view-all-history-button' }];

  protected viewAll(): void {
    this.navigation.forward('EmploymentHistoryPage', { params: { id: this.id() } });
  }
}
