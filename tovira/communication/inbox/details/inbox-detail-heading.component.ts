import { Component, computed, input } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { InboxStatus, type InboxItemDetails } from '../inbox-api';
import { noticeLabel, outcomeLabel, outcomeTone } from '../inbox-status-labels';

/** An item's subject and status. */
@Component({
  selector: 'pla-inbox-detail-heading',
  imports: [PlaSharedModule],
  template: `
    <h2>{{ heading() ?? item().description }}</h2>
    <p>
      @if (subject()) {
        {{ subject() }} ·
      }
      {{ item().modified | plaDate }}
    </p>
    @if (label(); as label) {
      <pla-status [tone]="tone()">{{ label | translate }}</pla-status>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: var(--pla-gap);
      overflow-wrap: anywhere;
    }
    h2 {
      margin: 0;
      font-size: 1.25rem;
      font-weight: 600;
    }
    p {
      margin: var(--zuv_ref_spacing_04) 0 var(--zuv_ref_spacing_08);
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
  `,
})
export class InboxDetailHeadingComponent {
  readonly item = input.required<InboxItemDetails>();
  /** Shown instead of the item's description. */
  readonly heading = input<string>();
  /** The person whom the item is about, or who has sent it. */
  readonly subject = input<string>();

  /** The list in which the user has chosen the item. A notification has none. */
  private readonly status = injectQuery('status');
  /** An item that waits for the user has actions, until they have decided it. */
  private readonly isOpen = computed(
    () =>
      this.status() === InboxStatus.Waiting || (this.status() !== InboxStatus.Done && !!this.item().actions?.length),
  );

  protected readonly label = computed(() => {
    const { additionalProperties: notice, outcomeCode } = this.item();
    if (notice) return noticeLabel(notice);
    return outcomeCode || this.isOpen() ? outcomeLabel(outcomeCode) : undefined;
  });
  protected readonly tone = computed(() => outcomeTone(this.item().outcomeCode));
}
