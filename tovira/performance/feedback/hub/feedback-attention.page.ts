/*
 * Lists the attention cards page by page and opens the one that is clicked. The PagedQuery holds
 * the rows, the loading state and the error, and the template reads them from it. Entering the
 * page, the reload events of the list and a handled card all go through refresh(), while loadMore
 * asks for the next page.
 */
import { Component, inject } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { map } from 'rxjs';
import { PagedQuery } from '../../core';
import { CardComponent } from '../../shared/card.component';
import { FeedbackDialogsService } from '../feedback-dialogs.service';
import { PerformanceFeedbackService, type AttentionCard } from '../performance-feedback.service';

@Component({
  selector: 'pla-feedback-attention',
  imports: [PlaSharedModule, CardComponent],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/feedback-about-me" [pageTitle]="'mobile.perf.feedback.allFeedback' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.perf.feedback.nothingNeedsAttention"
        emptyIcon="chat"
        [wrapInCard]="false"
        [items]="cards()"
        [loading]="loading$ | async"
        [error]="list.error()"
        [hasMore]="hasMoreAttention()"
        (loadMore)="loadNextPage()"
        (reload)="refresh()"
        (refreshData)="refresh()">
        @for (card of cards(); track card.id) {
          <div class="card" [attr.data-automation]="'feedback-attention-card-' + $index">
            <pla-card [contents]="card" (click)="selectCard(card)" />
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styles: '.card { margin: var(--pla-gap); }',
})
export class FeedbackAttentionPage {
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly dialogs = inject(FeedbackDialogsService);

  /**
   * The query takes rows, while the service gives items. The inner "page" is the page information
   * of the response and hides the page number outside.
   */
  protected readonly list = new PagedQuery(page =>
    this.performanceFeedbackService.getAttentionCards(page).pipe(map(({ items, page }) => ({ rows: items, page }))),
  );
  readonly cards = this.list.rows;
  readonly loading$ = this.list.loading$;
  readonly hasMoreAttention = this.list.hasMore;

  ionViewWillEnter(): void {
    this.refresh();
  }

  loadNextPage(): void {
    this.list.loadMore();
  }

  refresh(): void {
    this.list.load();
  }

  /**
   * Reloads only if openCard gives a truthy result; otherwise the list stays as it is.
   */
  async selectCard(card: AttentionCard): Promise<void> {
    if (await this.dialogs.openCard(card)) this.refresh();
  }
}
