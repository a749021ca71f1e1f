/*
 * Chooses the row component by the item's source and turns a tap into a navigation action. The
 * outcome's colour and label are derived here, so the row components needn't know outcome codes.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Store } from '@ngrx/store';
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import type { InboxItem, InboxStatus } from '../inbox-api';
import { outcomeLabel, outcomeTone } from '../inbox-status-labels';
import { InboxPageNavigateToItemDetail } from '../inbox.actions';
import { CommunityBroadcastInboxListItemComponent, StandardInboxListItemComponent } from './inbox-list-items.component';

/** An item as the row of its kind; a tap opens it. */
@Component({
  selector: 'pla-inbox-row',
  imports: [CommunityBroadcastInboxListItemComponent, StandardInboxListItemComponent],
  template: `
    @let row = item();
    @if (isCommunityBroadcast()) {
      @let broadcast = row.additionalProperties;
      <pla-community-broadcast-inbox-list-item
        [subject]="broadcast?.subject"
        [body]="broadcast?.body"
        [updatedDate]="row.modified"
        [acknowledgementRequested]="broadcast?.acknowledgementRequested"
        [acknowledged]="broadcast?.acknowledged"
        [dismissed]="broadcast?.dismissed"
        [color]="color()"
        (itemClicked)="clickedItem()" />
    } @else {
      <pla-standard-inbox-list-item
        [eeid]="row.eeid"
        [employeeName]="row.employeeName"
        [description]="row.description"
        [modified]="row.modified"
        [color]="color()"
        [statusLabel]="statusLabel()"
        (itemClicked)="clickedItem()" />
    }
  `,
  styles: ':host { display: block; }',
})
export class InboxRowComponent {
  private readonly store = inject(Store);

  readonly item = input.required<InboxItem>();
  /** The status of the list that shows the row. */
  readonly status = input.required<InboxStatus>();

  /**
   * Any source other than the broadcast falls to the standard row, including sources that have a
   * detail page of their own.
   */
  protected readonly isCommunityBroadcast = computed(() => this.item().source === InboxItemSource.CommunityBroadcast);
  /**
   * Goes to both kinds of rows, though the broadcast row finds its label from its own flags and
   * not from the outcome.
   */
  protected readonly color = computed(() => outcomeTone(this.item().outcomeCode));
  /**
   * Without an outcome code the label stays empty and the row shows no status, as for a request
   * that is still undecided.
   */
  protected readonly statusLabel = computed(() => this.item().outcomeCode && outcomeLabel(this.item().outcomeCode));

  protected clickedItem(): void {
    // The status travels with the item because it ends up in the query of the detail page, and the
    // item alone doesn't tell which list it was opened from.
    this.store.dispatch(InboxPageNavigateToItemDetail({ item: this.item(), status: this.status() }));
  }
}
