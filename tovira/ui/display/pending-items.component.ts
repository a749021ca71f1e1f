/*
 * Turns a list or a number into one line of text, worded for one change or for several. The line
 * is a button if the parent listens to the output, and otherwise a plain status. That choice reads
 * the `observed` property of the `EventEmitter`, which the newer `output()` does not offer, so the
 * output cannot simply be converted. Both selectors lead to the same component and look alike.
 */
import { Component, EventEmitter, Output, computed, input } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

/** Shows how many changes to a record are waiting for approval. Hidden if there are none. */
@Component({
  selector: 'pla-pending-items-list-item, pla-smart-pending-items-banner',
  imports: [TranslatePipe, ZuvIcon],
  template: `
    @if (count(); as count) {
      @let text = (count === 1 ? 'mobile.common.pendingChange' : 'mobile.common.pendingChanges') | translate: { count };
      @if (pendingItemsClicked.observed) {
        <button type="button" class="row" (click)="pendingItemsClicked.emit()">
          <zuv-icon name="status-pending" color="currentColor" />
          <span>{{ text }}</span>
          <zuv-icon name="menu-caret-right" color="currentColor" flipRtl />
        </button>
      } @else {
        <div class="row" role="status">
          <zuv-icon name="status-pending" color="currentColor" />
          <span>{{ text }}</span>
        </div>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .row {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
      background: var(--zuv_sys_color_surface_info);
      color: var(--zuv_sys_color_text_info_onLight);
      font: inherit;
      text-align: start;
    }

    span {
      flex: 1;
    }

    button {
      cursor: pointer;
    }

    button:focus-visible {
      outline: var(--pla-focus);
      outline-offset: -3px;
    }
  `,
})
export class PendingItemsComponent {
  /** The pending requests, or their number. */
  readonly pendingItems = input<readonly unknown[] | number | null>();
  /** If this has a listener, the row is a button. */
  @Output() readonly pendingItemsClicked = new EventEmitter<void>();

  /**
   * Zero, null and undefined are all falsy, so the template shows no row for any of them.
   */
  protected readonly count = computed(() => {
    const items = this.pendingItems();
    // A number is used as it is, and a list counts by its length: 3 and a list of three requests
    // give the same text. Just the exact count 1 selects the singular.
    return typeof items === 'number' ? items : items?.length;
  });
}
