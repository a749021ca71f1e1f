/*
 * Switches between two layouts of the same items as the window's width changes. Rows report a
 * click to this component, which opens the item through the news service, whereas cards open it
 * themselves. Both loops track `contentId`, so elements are reused when the list is replaced, and
 * ids must be unique within it.
 */
import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Breakpoints, PlaSharedModule, ResponsiveService } from '@tovira/ui';
import type { NewsInfoItem } from './news-api';
import { NewsInfoCardComponent } from './news-info-cards.component';
import { NewsInformationService } from './news-information.service';
import { NewsListItemComponent } from './news-list-item.component';

/** Items as rows in a narrow window, and as cards in a wide one. */
@Component({
  selector: 'news-info-items',
  imports: [NewsInfoCardComponent, NewsListItemComponent, PlaSharedModule],
  template: `
    @if (items(); as items) {
      @if (listView()) {
        <div class="pla-surface pla-divided" role="list">
          @for (item of items; track item.contentId) {
            <news-list-item [newsInfoItem]="item" (itemClicked)="news.showContentItem(item.contentId)" />
          }
        </div>
      } @else {
        <div class="cards">
          @for (item of items; track item.contentId) {
            <news-info-card [item]="item" />
          }
        </div>
      }
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(12rem, 1fr));
      gap: var(--pla-gap);
      margin: var(--zuv_ref_spacing_08) var(--pla-gap) var(--pla-gap);
    }
  `,
})
export class NewsInfoItemsComponent {
  protected readonly news = inject(NewsInformationService);
  /**
   * Undefined until the service first emits, which the template treats as wide. `toSignal` ends
   * the subscription with the component.
   */
  protected readonly listView = toSignal(inject(ResponsiveService).isWidthLessThanOrEqualTo(Breakpoints.S));

  /**
   * Null or undefined shows nothing at all, while an empty array still draws the empty container.
   */
  readonly items = input<readonly NewsInfoItem[] | null>();
}
