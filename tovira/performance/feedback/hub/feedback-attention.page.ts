import { Component, inject } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { CardComponent } from '../../shared/card.component';
import { PagedList, onPageShown } from '../../shared/loading';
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
        [error]="list.failed()"
        [hasMore]="hasMoreAttention()"
        (loadMore)="loadNextPage()"
        (reload)="refresh()"
        (refreshData)="refresh()">
        @for (card of cards(); track $index) {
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

  protected readonly list = new PagedList(page => this.performanceFeedbackService.getAttentionCards(page));
  readonly cards = this.list.items;
  readonly loading$ = this.list.loading$;
  readonly hasMoreAttention = this.list.hasMore;

  constructor() {
    onPageShown(this, () => this.refresh());
  }

  loadNextPage(): void {
    this.list.loadNextPage();
  }

  refresh(): void {
    this.list.refresh();
  }

  async selectCard(card: AttentionCard): Promise<void> {
    if (await this.dialogs.openCard(card)) this.refresh();
  }
}
