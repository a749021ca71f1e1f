/*
 * Shows a news item as a card with picture, title and actions. Pressing the picture or title opens
 * the item through the news service, while the actions lie over the card's lower corner as a
 * sibling of that button, because buttons can't be nested. The thumbnail's address comes
 * asynchronously through a pipe, with a fixed picture in its place until then.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvCard } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import type { NewsInfoItem } from './news-api';
import { NewsInfoItemActionsComponent } from './news-info-item-actions.component';
import { NewsInformationService } from './news-information.service';
import { NewsInfoActionType } from './news-model';
import { NewsInfoThumbnailSrcPipe } from './news.pipes';

const NO_PICTURE = 'assets/images/playground-images/image-placeholder-1_1.png';

@Component({
  selector: 'news-info-card',
  imports: [NewsInfoItemActionsComponent, NewsInfoThumbnailSrcPipe, PlaSharedModule, ZuvCard],
  template: `
    @let shown = item();
    <zuv-card hasBorder nonActionable>
      <button type="button" (click)="news.showContentItem(shown.contentId)">
        <img alt="" [src]="getThumbnailSrc(shown.thumbnailUrl | newsInfoThumbnailSrc: shown.contentId | async)" />
        <strong>{{ shown.title }}</strong>
      </button>
      <news-info-item-actions [item]="shown" [actionType]="actionType" />
    </zuv-card>
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
    }
    zuv-card {
      overflow: hidden;
    }
    button {
      display: grid;
      width: 100%;
      padding: 0 0 var(--zuv_ref_spacing_16);
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
      outline-offset: -3px;
    }
    img {
      width: 100%;
      aspect-ratio: 16 / 9;
      object-fit: cover;
    }
    strong {
      padding: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_16) 0;
      overflow-wrap: anywhere;
    }
    news-info-item-actions {
      position: absolute;
      inset-inline-end: var(--zuv_ref_spacing_04);
      bottom: var(--zuv_ref_spacing_04);
    }
  `,
})
export class NewsInfoCardComponent {
  protected readonly news = inject(NewsInformationService);
  /**
   * A field because a template can't reach an imported enum by itself. This value leaves the
   * download action without a visible label.
   */
  protected readonly actionType = NewsInfoActionType.LISTITEM;

  readonly item = input.required<NewsInfoItem>();

  /**
   * The async pipe gives null until the address arrives, and an item may have no thumbnail at all.
   * Using `||` also covers an empty address.
   */
  protected getThumbnailSrc(address?: string | null): string {
    return address || NO_PICTURE;
  }
}
