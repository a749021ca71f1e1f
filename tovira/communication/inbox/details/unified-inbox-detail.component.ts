/*
 * Renders a unified inbox item as a heading followed by one section of labelled facts per change
 * group, showing only each fact's new value. The component keeps no state: the page passes item,
 * loading flag and error in, and a refresh of the list goes back out through `reload`.
 */
import { Component, input, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { InboxItemDetails } from '../inbox-api';
import { InboxDetailHeadingComponent } from './inbox-detail-heading.component';

/** A request from another system: facts, not changes. */
@Component({
  selector: 'pla-unified-inbox-detail',
  imports: [InboxDetailHeadingComponent, PlaSharedModule],
  template: `
    <pla-infinite-list
      [wrapInCard]="false"
      [items]="itemDetails()"
      [loading]="isLoading()"
      [error]="isError()"
      (refreshData)="reload.emit()">
      @if (itemDetails(); as item) {
        <div class="pla-surface"><pla-inbox-detail-heading [item]="item" [subject]="item.employeeName" /></div>
        @for (group of item.changeGroups; track group.name) {
          <pla-section-heading [label]="group.name" />
          <div class="pla-surface pla-divided">
            @for (fact of group.changes; track fact.id) {
              <pla-detail [label]="fact.name">{{ fact.newValue }}</pla-detail>
            }
          </div>
        }
      }
    </pla-infinite-list>
  `,
})
export class UnifiedInboxDetailComponent {
  /**
   * Undefined until the item has loaded, and again once the request's error says that it is gone;
   * then neither heading nor facts are rendered.
   */
  readonly itemDetails = input<InboxItemDetails>();
  readonly isLoading = input(false);
  /** The request's error, which tells whether the item exists. */
  readonly isError = input<unknown>();
  /**
   * The page answers this with ShownInboxItem.reload(), whose result comes back through the
   * inputs.
   */
  readonly reload = output();
}
