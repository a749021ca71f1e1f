/*
 * Shows an article's categories as chips, and the articles found through those categories as a
 * list. Both components take ids as inputs and read the matching data from the store with
 * selections built from those ids. The chips component dispatches nothing itself and leads to a
 * category by click, Enter or Space. The list component also fetches: it dispatches a load when it
 * starts, and further ones when the list asks to reload or for more.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { ZuvChip, ZuvChipGroup } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { Store } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import { HrsdTextsService } from '../hrsd-texts.service';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import { PAGE_SIZE } from '../knowledge-base-api';
import { LoadArticles, LoadMoreArticles } from '../store/knowledge-base.actions';
import { getCategoryByIds, getRelatedArticlesForArticleByAssociatedCategoryIds } from '../store/knowledge-base.slice';
import { HrsdArticleListComponent } from './article-list.component';

@Component({
  selector: 'hrsd-related-categories',
  imports: [TranslatePipe, ZuvChip, ZuvChipGroup],
  template: `
    @if (categories().length) {
      <zuv-chip-group [attr.aria-label]="'hrsd.article.relatedCategory' | translate">
        @for (category of categories(); track category.id) {
          @let categoryName = helperService.getCategoryName(category);
          <zuv-chip
            role="listitem"
            (click)="navigation.goToCategory(category)"
            (keydown.enter)="navigation.goToCategory(category)"
            (keydown.space)="$event.preventDefault(); navigation.goToCategory(category)">
            <span aria-hidden="true">{{ categoryName }}</span>
            <span class="pla-sr-only">{{ 'hrsd.article.inCategory' | translate: { categoryName } }}</span>
          </zuv-chip>
        }
      </zuv-chip-group>
    }
  `,
})
export class HrsdRelatedCategoriesComponent {
  protected readonly navigation = inject(HrsdNavigationService);
  protected readonly helperService = inject(HrsdTextsService);

  readonly categoryIds = input.required<string[]>();

  /**
   * A function rather than a finished selector, because the required input has no value yet while
   * the fields are initialised.
   */
  protected readonly categories = injectSelection(() => getCategoryByIds(this.categoryIds()));
}

@Component({
  selector: 'hrsd-related-articles',
  imports: [HrsdArticleListComponent],
  template: '<hrsd-article-list [list]="articles()" (loadMore)="loadMore()" (reload)="load()" />',
})
export class HrsdRelatedArticlesComponent implements OnInit {
  private readonly store = inject(Store);

  readonly categoryIds = input.required<string[]>();
  readonly articleId = input.required<string>();

  /**
   * Both requests spread this object, so that further articles are asked for with the same
   * categories and flag as the first ones. The article's own id isn't in it; only the selection
   * below uses that.
   */
  private readonly query = computed(() => ({ categoriesIds: this.categoryIds(), isRelatedArticles: true }));
  protected readonly articles = injectSelection(() =>
    getRelatedArticlesForArticleByAssociatedCategoryIds({
      categoryIds: this.categoryIds(),
      articleId: this.articleId(),
    }),
  );

  /**
   * Not in the constructor, where reading a required input throws an error.
   */
  ngOnInit(): void {
    this.load();
  }

  protected load(): void {
    this.store.dispatch(LoadArticles({ perPage: PAGE_SIZE, ...this.query() }));
  }

  protected loadMore(): void {
    this.store.dispatch(LoadMoreArticles(this.query()));
  }
}
