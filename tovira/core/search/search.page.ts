/*
 * Runs one query through three searches, for pages, employees and articles, and combines their
 * results into signals. The text in the query parameter is the single source: changing it updates
 * a trimmed signal, whose observable starts the searches again. Feature flags replace the query
 * with an empty one for people and articles, and a retry repeats both of these searches with the
 * same text. The total is known only when no search is loading or has failed.
 */
import { Component, DestroyRef, computed, inject, signal, viewChild, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Title } from '@angular/platform-browser';
import { LoggerService, runningInLumeno } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationDataService, PagesService, injectQuery, type IndexedPage } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui/area-kit';
import { BehaviorSubject, combineLatest, of, switchMap, type Observable } from 'rxjs';
import { ResultCountComponent } from '../../ui/search/result-count.component';
import { SearchBarComponent } from '../../ui/search/search-bar.component';
import { PageOpenerService } from '../links/page-opener.service';
import { pageIcon } from '../menu/page-icon';
import { PeopleSearch, type EmployeeRecord } from '../people';
import { EmployeeListItemComponent } from '../people/employee-list-item.component';
import { TenantProductsService, type TenantProducts } from '../settings/tenant-products.service';
import { ContentSearchService } from './content-search.service';
import { EmployeeChatService } from './employee-chat.service';
import { getMatchingKeyWord } from './matching-keyword';
import type { ContentHit } from './search-api';
import { SearchService } from './search.service';

interface Search<Hit> {
  items: Hit[];
  isLoading: boolean;
  hasError: boolean;
}
const noHits = { items: [], isLoading: false, hasError: false };

interface PageHit {
  id: string;
  name: string;
  icon: string | null;
  iconImageURL: string | null;
  /** The keyword that matched, if the page's name doesn't show why it was found. */
  keyWordMatch: string | null;
}

/** Searches the app's pages, the company's employees and its articles. */
@Component({
  selector: 'pla-search-page',
  host: { class: 'no-auth-page' },
  imports: [EmployeeListItemComponent, PlaSharedModule, ResultCountComponent],
  providers: [EmployeeChatService],
  templateUrl: './search.page.html',
})
export class SearchPage implements OnInit {
  private readonly navigation = inject(NavigationDataService);
  private readonly pages = inject(PagesService);
  private readonly opener = inject(PageOpenerService);
  private readonly searchService = inject(SearchService);
  private readonly translation = inject(TranslationService);
  protected readonly chat = inject(EmployeeChatService);
  private readonly tenantProducts = inject(TenantProductsService);
  private readonly logger = inject(LoggerService);
  private readonly title = inject(Title);
  private readonly destroyRef = inject(DestroyRef);
  private readonly flags = inject(FeatureFlagsService);
  protected readonly runningInLumeno = inject(runningInLumeno);
  private readonly field = viewChild.required(SearchBarComponent);

  /**
   * Holds the text as typed, while query trims it. Going from "pay" to "pay " therefore leaves
   * query unchanged and starts no new search.
   */
  private readonly text = injectQuery('q');
  protected readonly query = computed(() => this.text()?.trim() ?? '');
  private readonly searchQuery$ = toObservable(this.query);
  /** Emits initially, and each time the user tries again after a failure. */
  protected readonly retries = new BehaviorSubject<void>(undefined);

  private readonly language = toSignal(this.translation.currentLang$);
  /**
   * A new query drops the pending answer to the previous one, and an empty query gives an empty
   * list without asking the service.
   */
  private readonly foundPages = toSignal(
    this.searchQuery$.pipe(switchMap(query => (query ? this.searchService.searchPages(query) : of([])))),
  );
  /** Undefined until the search for pages is ready. */
  protected readonly pageHits = computed(() => {
    // Read only to make the rows depend on the language: rowOf translates with instant lookups, so
    // without this line names and keywords could stay in the old language.
    this.language();
    return this.foundPages()?.map(hit => this.rowOf(hit));
  });

  protected readonly peopleSearch = new PeopleSearch();
  protected readonly peopleSearchEnabled = toSignal(this.flags.isOn('CORE_DIRECTORY_VIEW'));
  /**
   * People already found take precedence over the loading and error states, which show only while
   * the list is empty.
   */
  protected readonly people = computed((): Search<EmployeeRecord> => {
    const { results, loading, error } = this.peopleSearch;
    // If a further page fails to load, the people found so far stay, and so does the button to try again.
    return results().length
      ? { ...noHits, items: results() }
      : { items: [], isLoading: loading(), hasError: !!error() };
  });
  protected readonly contentSearchEnabled = toSignal(this.flags.isOn('CORE_NEWS_INFORMATION_VIEW'));
  private readonly contentSearch = inject(ContentSearchService).getSearchConfig();
  /**
   * The order of the fields matters: searchContent runs during initialisation and reads
   * contentSearch, flags, searchQuery$ and retries, so these must be declared above.
   */
  protected readonly content = toSignal(this.searchContent(), { initialValue: noHits as Search<ContentHit> });

  /** Undefined until all searches have finished. */
  protected readonly foundCount = computed(() => {
    const pages = this.pageHits();
    const others = [this.people(), this.content()];
    // A failed search also leaves the count undefined, so the section for no results can't claim
    // that nothing exists when one search gave no answer.
    if (!this.query() || !pages || others.some(({ isLoading, hasError }) => isLoading || hasError)) return undefined;
    // Starts from the pages: with 2 pages, 3 people and 1 article, the sum goes from 2 to 5 to 6.
    // People count only as far as their results have loaded.
    return others.reduce((sum, { items }) => sum + items.length, pages.length);
  });
  protected readonly showNoResultsSection = computed(() => this.foundCount() === 0);

  protected readonly canOpenNews = toSignal(this.pages.isPageEnabled('NewsInformationHubPage'));
  /**
   * Remains null outside Lumeno, and also if loading the tenant's products fails.
   */
  private readonly products = signal<TenantProducts | null>(null);
  /**
   * While the products are null, hasTov counts as missing, so inside Lumeno the velquistUser text
   * is chosen first and changes once products with hasTov arrive.
   */
  protected readonly defaultMessage = computed(() =>
    this.runningInLumeno && !this.products()?.hasTov
      ? 'mobile.search.velquistUser.defaultMessage'
      : 'mobile.search.defaultMessage.2',
  );

  constructor() {
    // Runs after the app component, which sets the page's label as the title.
    toObservable(this.language)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.title.setTitle(`${this.translation.instant('pellora.Search')} | Tovira`));
    // Nothing is searched until the flag has emitted. An empty query is passed on as well, so that
    // switching the flag off or emptying the field replaces the last search.
    combineLatest([this.flags.isOn('CORE_DIRECTORY_VIEW'), this.searchQuery$, this.retries])
      .pipe(takeUntilDestroyed())
      .subscribe(([isOn, query]) => this.peopleSearch.search(isOn ? query : ''));
  }

  ngOnInit(): void {
    if (!this.runningInLumeno) return;
    // ngOnInit runs outside an injection context, so takeUntilDestroyed needs the DestroyRef
    // passed in, unlike in the constructor.
    this.tenantProducts
      .get()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: products => {
          this.products.set(products);
          this.chat.offerFor(products);
        },
        error: (error: unknown) => this.logger.error('SearchPage: getCurrentTenant error', { error }),
      });
  }

  ionViewDidEnter(): void {
    // Focuses the field only for a fresh search; on returning to existing results, the focus is
    // left alone. Ionic calls this hook after the page transition, when the required view child
    // exists.
    if (!this.query()) void this.field().setFocus();
  }

  protected changeQuery(text: string): void {
    // Empty text is stored as null, which query turns back into an empty string.
    this.text.set(text || null);
  }

  // Opening what was found

  goTo({ id, keyWordMatch }: PageHit): unknown {
    return this.opener.open(id, keyWordMatch ?? undefined);
  }

  /**
   * A content box opens as a category through a route parameter, while an article opens on the hub
   * page through a query parameter.
   */
  goToContent({ id, type }: ContentHit): void {
    if (type === 'CONTENTBOX') this.navigation.forward('NewsInformationCategoryPage', { params: { categoryId: id } });
    else this.navigation.forward('NewsInformationHubPage', { queryParams: { articleId: id } });
  }

  // Searching

  /**
   * Searches again whenever the query changes, while the feature is enabled. After a failure, the next letter starts a
   * new search.
   */
  private searchContent(): Observable<Search<ContentHit>> {
    const { onSearch, searchResults } = this.contentSearch;
    return combineLatest([this.flags.isOn('CORE_NEWS_INFORMATION_VIEW'), this.searchQuery$, this.retries]).pipe(
      switchMap(([isOn, query]) => {
        // Dispatched before the selectors are subscribed to, so they start from the state reset
        // for this query and not from the previous hits.
        onSearch(isOn ? query : '');
        return combineLatest({
          items: searchResults.items(),
          isLoading: searchResults.loading(),
          hasError: searchResults.error(),
        });
      }),
    );
  }

  private rowOf({ pageId }: IndexedPage): PageHit {
    // Relies on the search index naming only pages that PagesService knows, since the label is
    // read without a check.
    const page = this.pages.getPageByPageName(pageId)!;
    const name = this.translation.fromLocalizedStringInstant(page.label) ?? '';
    // The page's own keywords come before the remote ones, and the first match wins.
    const keywords = [...(page.searchKeywords ?? []), ...(page.remoteKeywords?.keywords ?? [])];
    const keyWord = getMatchingKeyWord(this.query(), keywords, key => this.translation.instant(key));
    // For the query "pre", a page named "Settings" with the keyword "Personal preferences" gets
    // that keyword as its match. A keyword equal to the name gives null, as it would explain
    // nothing.
    return {
      id: pageId,
      name,
      icon: pageIcon(page),
      iconImageURL: page.iconImageURL ?? null,
      keyWordMatch: keyWord && keyWord !== name ? keyWord : null,
    };
  }
}
