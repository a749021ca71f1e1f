/*
 * Watches the action items shared with the other person and derives the footer's text from the
 * loaded rows. Nothing is requested until `load()` is called, and the query then waits for the
 * user's id.
 */
import { computed, inject } from '@angular/core';
import { switchMap } from 'rxjs';
import { ALL_ITEMS, ActionItemService } from '../../action-items/action-item.service';
import { isOpen } from '../../action-items/action-items-api';
import { PagedQuery } from '../../core';
import type { MeetingPair } from '../meeting-pair';

/** The action items that the user shares with the other person, for the page's footer. Create it in a field. */
export class MeetingActionItems {
  private readonly service = inject(ActionItemService);
  /**
   * `pair` is read inside the callback because constructor properties may not be set yet while
   * fields are initialised.
   */
  private readonly items = new PagedQuery(
    page =>
      this.pair.currentPersonId$.pipe(
        switchMap(() => this.service.watch({ assigneeOrSubject: this.pair.participantId, page, size: ALL_ITEMS })),
      ),
    true,
  );

  readonly isLoaded = this.items.isLoaded;
  readonly hasActionItems = computed(() => this.items.rows().length > 0);
  readonly openActionItemsCount = computed(() => this.items.rows().filter(isOpen).length);
  /**
   * Three items with one open give the singular text, three with none open say so, and an empty
   * list invites to add one.
   */
  readonly footerText = computed(() => {
    if (!this.hasActionItems()) return 'mobile.perf.actionItems.addActionItem';
    if (this.openActionItemsCount() === 0) return 'mobile.perf.actionItems.open.none';
    return this.openActionItemsCount() === 1
      ? 'mobile.perf.actionItems.open.singular'
      : 'mobile.perf.actionItems.open.plural';
  });

  constructor(private readonly pair: MeetingPair) {}

  load(): void {
    this.items.load();
  }
}
