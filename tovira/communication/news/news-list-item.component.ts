/*
 * Draws one row of a news list with its title, a thumbnail if the item has one, and the item's
 * actions if there are any. A small component of its own resolves the thumbnail's source
 * asynchronously. The row doesn't open anything itself: it emits itemClicked and leaves the rest
 * to its parent.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { ZuvThumbnail } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import type { NewsInfoItem } from './news-api';
import { NewsInfoActionsService } from './news-info-actions.service';
import { NewsInfoItemActionsComponent } from './news-info-item-actions.component';
import { NewsInfoActionType } from './news-model';
import { NewsInfoThumbnailSrcPipe } from './news.pipes';

/**
 * The async pipe gives null until the source is there, which is turned into undefined for the
 * thumbnail element.
 */
@Component({
  selector: 'news-info-item-thumbnail',
  imports: [AsyncPipe, NewsInfoThumbnailSrcPipe, ZuvThumbnail],
  template: `
    @if (newsInfoItem(); as item) {
      <zuv-thumbnail [src]="(item.thumbnailUrl | newsInfoThumbnailSrc: item.contentId | async) ?? undefined" />
    }
  `,
})
export class NewsInfoItemThumbnailComponent {
  /**
   * May be left unset, in which case the template draws nothing.
   */
  readonly newsInfoItem = input<NewsInfoItem>();
}

/**
 * The actions are placed beside zuv-list-item and not inside it, so a click on one of them doesn't
 * pass through the clickable row.
 */
@Component({
  selector: 'news-list-item',
  host: { role: 'listitem' },
  imports: [NewsInfoItemActionsComponent, NewsInfoItemThumbnailComponent, PlaSharedModule],
  template: `
    @let item = newsInfoItem();
    <zuv-list-item (zuvListItemClicked)="itemClicked.emit()">
      @if (item.thumbnailUrl) {
        <news-info-item-thumbnail slot="left" [newsInfoItem]="item" />
      }
      <p class="zuv-line-primary">{{ item.title }}</p>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
    @if (hasActions()) {
      <news-info-item-actions [item]="item" [actionType]="actionType" />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    zuv-list-item {
      flex: 1;
      min-width: 0;
    }
    news-info-item-actions {
      margin-inline-end: var(--zuv_ref_spacing_08);
    }
  `,
})
export class NewsListItemComponent {
  private readonly newsInfoItemActions = inject(NewsInfoActionsService);

  readonly newsInfoItem = input.required<NewsInfoItem>();
  readonly itemClicked = output();

  protected readonly actionType = NewsInfoActionType.LISTITEM;
  /**
   * Keeps the actions element, and the margin that comes with it, out of rows without actions. It
   * asks with the same actionType that the element is given, so the check fits what would be
   * shown.
   */
  protected readonly hasActions = computed(
    () => this.newsInfoItemActions.getActions(this.newsInfoItem(), this.actionType).length > 0,
  );
}
