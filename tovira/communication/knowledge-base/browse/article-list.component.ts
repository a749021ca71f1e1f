/*
 * Lists articles for a parent that owns the data. The parent passes in the paged list, and
 * requests for more or for a retry go back to it as events, so this component never touches the
 * store. Only opening an article is handled here, through the navigation service.
 */
import { Component, EventEmitter, Output, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { HrsdTextsService } from '../hrsd-texts.service';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import type { Article } from '../knowledge-base-api';
import type { PagedList } from '../store/knowledge-base.slice';

@Component({
  selector: 'hrsd-article-list',
  imports: [PlaSharedModule],
  template: `
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="hrsd.articles.noneFound"
      lblErrorToken="hrsd.error.failedToLoadArticles"
      [state]="list()"
      [hasMore]="list().next"
      (loadMore)="loadMore.emit()"
      (reload)="reload.emit()">
      @for (article of list().value; track article.id) {
        <zuv-list-item (zuvListItemClicked)="navigation.viewArticle(article)">
          <p class="zuv-line-primary">{{ helperService.getArticleName(article) }}</p>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
})
export class HrsdArticleListComponent {
  protected readonly navigation = inject(HrsdNavigationService);
  protected readonly helperService = inject(HrsdTextsService);

  /**
   * Carries the loading state as well as the articles. Its `next` decides whether more can be
   * requested, so a parent has to pass the whole list object, not just its value.
   */
  readonly list = input.required<PagedList<Article>>();
  @Output() readonly loadMore = new EventEmitter<void>();
  @Output() readonly reload = new EventEmitter<void>();
}
