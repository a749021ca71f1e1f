import { Component, ViewEncapsulation, computed, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { apiBaseUrl$ } from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { Store } from '@ngrx/store';
import { PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import { HrsdTextsService } from '../hrsd-texts.service';
import { ArticlePageEntered } from '../store/knowledge-base.actions';
import { getArticle } from '../store/knowledge-base.slice';
import { HrsdRelatedArticlesComponent, HrsdRelatedCategoriesComponent } from './related.component';

@Component({
  selector: 'hrsd-knowledge-base-article-page',
  imports: [HrsdRelatedArticlesComponent, HrsdRelatedCategoriesComponent, PlaSharedModule, SanitizeHtmlPipe],
  // The styles are for the article's own markup.
  encapsulation: ViewEncapsulation.None,
  template: `
    <ion-header><pla-app-bar defaultHref="/knowledge-base" [pageTitle]="'hrsd.article' | translate" /></ion-header>
    <ion-content>
      @if (article().value; as article) {
        <pla-section>
          <pla-section-heading [label]="helperService.getArticleName(article)" />
          <pla-content-area>
            <article
              class="hrsd-article pla-surface pla-padded"
              [lang]="version()?.language_code"
              [innerHTML]="body() | plaSanitizeHtml"></article>
            <hrsd-related-categories [categoryIds]="categoryIds()" />
          </pla-content-area>
        </pla-section>
        <pla-section>
          <pla-section-heading [label]="'hrsd.relatedArticles' | translate" />
          <hrsd-related-articles [categoryIds]="categoryIds()" [articleId]="article.id" />
        </pla-section>
      } @else {
        <pla-infinite-list
          lblErrorToken="hrsd.error.failedToLoadArticles"
          [loading]="article().loading"
          [error]="article().error"
          (reload)="load()" />
      }
    </ion-content>
  `,
  styles: `
    .hrsd-article {
      overflow-x: auto;
      line-height: 1.5;
    }

    .hrsd-article + hrsd-related-categories {
      display: block;
      margin-inline: var(--zuv_ref_spacing_16);
    }

    .hrsd-article img {
      max-width: 100%;
    }
  `,
})
export class HrsdKnowledgeBaseArticlePage implements OnInit {
  private readonly store = inject(Store);
  private readonly gatewayUrl = toSignal(inject(apiBaseUrl$));
  private readonly articleId = inject(ActivatedRoute).snapshot.paramMap.get('articleId') ?? '';
  protected readonly helperService = inject(HrsdTextsService);

  protected readonly article = this.store.selectSignal(getArticle(this.articleId));
  protected readonly version = computed(() => {
    const article = this.article().value;
    return article && this.helperService.getArticleDetailVersion(article);
  });
  protected readonly categoryIds = computed(() => this.article().value?.categories_ids ?? []);
  /** Pictures and links that have only a path are on the gateway. */
  protected readonly body = computed(() => {
    const gatewayUrl = this.gatewayUrl();
    if (!gatewayUrl) return '';
    return this.version()?.body?.replace(
      /\b(src|href)="\/(?!\/)/g,
      (_, name: string) => `${name}="${joinUrl(gatewayUrl, '')}`,
    );
  });

  ngOnInit(): void {
    this.load();
  }

  protected load(): void {
    this.store.dispatch(ArticlePageEntered({ articleId: this.articleId }));
  }
}
