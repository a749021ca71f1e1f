/*
 * Shows one knowledge base article with its related categories and articles. The page requests the
 * article by the id in its URL and reads it back from the store, and a pipe turns the body of the
 * chosen language version into markup. Pictures kept at the gateway are fetched separately and put
 * in while the article's element is on display, which is why the template hands that element to
 * the pipe.
 */
import { Component, Pipe, ViewEncapsulation, computed, inject, type OnInit, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import { ActivatedRoute } from '@angular/router';
import { apiBaseUrl$ } from '@frame/contracts';
import { isAtGateway } from '@frame/http';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { catchError, filter, map, of, switchMap, take, type Observable } from 'rxjs';
import { GatewayLinksService } from '../../gateway-links.service';
import { markupWithPictures, withCompleteAddresses } from '../../markup-pictures';
import { HrsdTextsService } from '../hrsd-texts.service';
import { ArticlePageEntered } from '../store/knowledge-base.actions';
import { getArticle } from '../store/knowledge-base.slice';
import { HrsdRelatedArticlesComponent, HrsdRelatedCategoriesComponent } from './related.component';

/** Sanitises an article. While `element` shows it, its pictures load from the gateway. */
@Pipe({ name: 'hrsdArticleHtml' })
export class HrsdArticleHtmlPipe implements PipeTransform {
  private readonly links = inject(GatewayLinksService);
  private readonly sanitizer = inject(DomSanitizer);
  /**
   * Waits for a base URL that isn't empty and then completes, so a later change of the URL doesn't
   * rebuild an article already on display.
   */
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean), take(1));

  /**
   * The pipe is pure, so a new observable arises only when the text or the element changes. That
   * matters with the async pipe, which would subscribe anew to each different observable. A
   * missing text is treated as an empty one.
   */
  transform(text: string | undefined, element: HTMLElement): Observable<SafeHtml> {
    // Addresses are completed before the pictures are looked up, because the gateway test needs
    // full addresses. An address elsewhere yields null instead of a request. A picture that fails
    // to load also becomes null, so one failure doesn't end the stream and take the text with it.
    // Angular's own sanitising is skipped for the result, so any cleaning has to happen before the
    // last step.
    return this.gatewayUrl$.pipe(
      switchMap(gatewayUrl =>
        markupWithPictures(withCompleteAddresses(text ?? '', gatewayUrl), element, address =>
          isAtGateway(address, gatewayUrl) ? this.links.getBlob(address).pipe(catchError(() => of(null))) : null,
        ),
      ),
      map(html => this.sanitizer.bypassSecurityTrustHtml(html)),
    );
  }
}

@Component({
  selector: 'hrsd-knowledge-base-article-page',
  imports: [HrsdArticleHtmlPipe, HrsdRelatedArticlesComponent, HrsdRelatedCategoriesComponent, PlaSharedModule],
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
              #text
              [innerHTML]="version()?.body | hrsdArticleHtml: text | async"></article>
            <hrsd-related-categories [categoryIds]="categoryIds()" />
          </pla-content-area>
        </pla-section>
        <pla-section>
          <pla-section-heading [label]="'hrsd.relatedArticles' | translate" />
          <hrsd-related-articles [categoryIds]="categoryIds()" [articleId]="article.id" />
        </pla-section>
      } @else {
        <pla-infinite-list lblErrorToken="hrsd.error.failedToLoadArticles" [state]="article()" (reload)="load()" />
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
  /**
   * Read once, so each article needs its own page instance; a related article opens as a new page
   * rather than changing this one.
   */
  private readonly articleId = inject(ActivatedRoute).snapshot.paramMap.get('articleId') ?? '';
  protected readonly helperService = inject(HrsdTextsService);

  /**
   * Without a value the template shows the list component instead, which displays the state and
   * offers the retry.
   */
  protected readonly article = this.store.selectSignal(getArticle(this.articleId));
  /**
   * Language and body are both taken from this one version, so the `lang` attribute matches the
   * text shown. Undefined until the article is there.
   */
  protected readonly version = computed(() => {
    const article = this.article().value;
    return article && this.helperService.getArticleDetailVersion(article);
  });
  /**
   * Falls back to an empty list, so the related components get an array even for an article
   * without categories.
   */
  protected readonly categoryIds = computed(() => this.article().value?.categories_ids ?? []);
  ngOnInit(): void {
    this.load();
  }

  /**
   * Runs when the page is created and again when the user retries after an error.
   */
  protected load(): void {
    this.store.dispatch(ArticlePageEntered({ articleId: this.articleId }));
  }
}
