import { DestroyRef, inject, Injectable, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isLoggedIn$ } from '@frame/contracts/injection-tokens';
import type { LocalizedString } from '@frame/contracts/localized-string';
import { LoggerService } from '@frame/contracts/logger';
import type { PageFlagRule } from '@frame/contracts/page-registry-entry';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  merge,
  of,
  shareReplay,
  startWith,
  switchMap,
  tap,
  toArray,
  type Observable,
} from 'rxjs';
import { enablementByRule } from './page-enablement';
import {
  dynamicPages$,
  searchableServices,
  staticPages,
  type DynamicPage,
  type RemoteKeywords,
  type SearchableService,
} from './page-inputs';
import type { CheckedPageId, PageId } from './page-registry';
import { searchPages, type IndexedPage } from './page-search';

/** The index is rebuilt this long after the last change of the translations, in milliseconds. */
const INDEX_DEBOUNCE = 1000;

const FALLBACK_PAGES: readonly PageId[] = [
  'HomePage',
  'InboxPage',
  'TeamPage',
  'PersonHubPage',
  'PayHubPage',
  'PayStatementsPage',
  'TaxHubPage',
  'BenefitsPage',
  'TimeOffPage',
  'TimeClockPage',
  'EmployeeTimesheetsPage',
  'EmployeeSchedulePage',
  'DirectoryPage',
  'SettingsPage',
];

const isSameText = (a: LocalizedString, b: LocalizedString) =>
  a.value === b.value && a.translationKey === b.translationKey;

/** Finds pages by id or route, and searches them. */
@Injectable({ providedIn: 'root' })
export class PagesService {
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly searchableServices = new Map(inject(searchableServices, { optional: true }));

  private pages: DynamicPage[] = inject(staticPages).map(page => ({ ...page }));
  private readonly pageMetaDataMap = new Map<string, DynamicPage>();

  private readonly remoteKeywords = new Map<DynamicPage, Observable<RemoteKeywords>>();
  private pageIndex: readonly IndexedPage[] = [];
  private fallbackPageIndex: readonly IndexedPage[] = [];
  private fallbackIndexActivated = false;
  /** Emits true after the index was first built, and after each rebuild. */
  private readonly indexFinished$ = new BehaviorSubject(false);

  constructor() {
    this.pages.forEach(page => this.register(page));
    const addedPages$ = merge(...(inject(dynamicPages$, { optional: true }) ?? [])).pipe(
      filter(pages => pages.length > 0),
      tap(pages => this.mergeDynamicPages(pages)),
    );
    this.rebuildIndexOn(addedPages$);
  }

  getPageByPageName(page: string): DynamicPage | null {
    return this.pageMetaDataMap.get(page) ?? null;
  }

  getRoute(page: string): string | null {
    return this.getPageByPageName(page)?.route ?? null;
  }

  /** The flags that decide whether the page is there. @public */
  getFeatureFlags<Id extends string>(page: CheckedPageId<Id>): PageFlagRule | null {
    return this.getPageByPageName(page)?.featureFlags ?? null;
  }

  /** The label's translation key, or its text if it has no key. */
  getLabel(page: string): string | null {
    const label = this.getPageByPageName(page)?.label;
    return label?.translationKey || label?.value || null;
  }

  /** The search words that the page registry has for a page. @public */
  getSearchKeywords(page: string): LocalizedString[] | null {
    return this.getPageByPageName(page)?.searchKeywords ?? null;
  }

  getQuicklinksDefaultParams(page: string): Record<string, string> | null {
    return this.getPageByPageName(page)?.defaultParams ?? null;
  }

  /** Finds the page for a path, with or without a query. Doesn't find routes with parameters. */
  getPageName(path: string): string | null {
    const route = path.split('?')[0].replace(/^\//, '');
    return this.pages.find(page => page.route === route)?.id ?? null;
  }

  getTabPages(): DynamicPage[] {
    return this.pages.filter(({ isTab }) => isTab === true).sort((a, b) => (b.tabPriority ?? 0) - (a.tabPriority ?? 0));
  }

  /** Follows the user's flags. A page that is unknown or has no rule is on, unlike in `PageEnablementService`. */
  isPageEnabled<Id extends string>(pageName: CheckedPageId<Id>): Observable<boolean> {
    const page = this.getPageByPageName(pageName);
    if (!page?.featureFlags) return of(true);
    return enablementByRule(page, page.featureFlags, this.flags, this.injector) ?? of(true);
  }

  /** The enabled pages that match, best first. Emits again when the index or the user's flags change. */
  searchIndex(query: string): Observable<IndexedPage[]> {
    return this.indexFinished$.pipe(
      filter(finished => finished),
      switchMap(() => {
        const index = this.fallbackIndexActivated ? this.fallbackPageIndex : this.pageIndex;
        const hits = searchPages(index, query);
        if (!hits.length) return of([]);
        return combineLatest(hits.map(({ pageId }) => this.isPageEnabled(pageId))).pipe(
          map(enabled => hits.filter((_hit, position) => enabled[position])),
        );
      }),
    );
  }

  /** Builds the index, and rebuilds it when the language or its texts change. */
  initializePagesMetadataIndex(): void {
    // `onTranslationChange` doesn't emit if the language was loaded before, so use `currentLang$` as well.
    const newTexts$ = merge(this.translation.currentLang$, this.translation.onTranslationChange);
    this.rebuildIndexOn(newTexts$.pipe(debounceTime(INDEX_DEBOUNCE)));
  }

  /** Loads a page's own search words and rebuilds the index with them. @public */
  setupSearchKeywords(pageName: string): void {
    const page = this.getPageByPageName(pageName);
    const service = page && this.searchableServiceOf(page);
    if (!service) return;
    this.loadKeywords(service, page.id)
      .pipe(toArray(), takeUntilDestroyed(this.destroyRef))
      .subscribe(answers => this.initializePageDataIndex(answers));
  }

  /** Builds the index of all searchable pages. `answers` are the search words that services have loaded. */
  initializePageDataIndex(answers: readonly RemoteKeywords[] = []): void {
    try {
      this.pageIndex = this.pages
        .filter(isPageSearchable)
        .map(page => this.recordOf(page, findSearchableKeyWordForPage(page.id, answers)));
      this.indexFinished$.next(true);
    } catch (error) {
      this.logger.error('PagesService: Caught Error during page search index ', { error });
      this.fallbackIndexActivated = true;
      this.initializeFallBackPagesMetadataIndex();
    }
  }

  /** Builds an index with only the labels of the most used pages. */
  initializeFallBackPagesMetadataIndex(): void {
    try {
      this.fallbackPageIndex = FALLBACK_PAGES.map(pageId => {
        const page = this.getPageByPageName(pageId);
        if (!page) throw new Error(`The page ${pageId} is not registered.`);
        return { pageId, label: this.textOf(page.label) };
      });
      this.indexFinished$.next(true);
    } catch (error) {
      this.logger.error('PagesService: Caught Error during fallback page search index ', { error });
    }
  }

  private register(page: DynamicPage): void {
    this.pageMetaDataMap.set(page.id, page);
    this.pageMetaDataMap.set(page.route, page);
  }

  /** Builds the index at once, and again when the services' search words have loaded. */
  private rebuildIndexOn(change$: Observable<unknown>): void {
    change$
      .pipe(
        switchMap(() => this.getRemoteSearchableKeyWord().pipe(startWith([]))),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(answers => this.initializePageDataIndex(answers));
  }

  /** A dynamic page replaces the one with the same id, which isn't case-sensitive, and keeps its search words. */
  private mergeDynamicPages(dynamicPages: readonly DynamicPage[]): void {
    const added = dynamicPages.map(page => this.updateDynamicPageKeywords(page));
    const replaced = new Set(added.map(({ id }) => id.toLowerCase()));
    this.pages = [...this.pages.filter(({ id }) => !replaced.has(id.toLowerCase())), ...added];
    added.forEach(page => this.register(page));
  }

  private updateDynamicPageKeywords(page: DynamicPage): DynamicPage {
    const old = this.pages.find(({ id }) => id.toLowerCase() === page.id.toLowerCase());
    if (!old) return page;
    const keywords = [...(page.searchKeywords ?? []), ...(old.searchKeywords ?? [])];
    const searchKeywords = keywords.filter(
      (keyword, position) => keywords.findIndex(other => isSameText(other, keyword)) === position,
    );
    return { ...page, searchKeywords };
  }

  private recordOf(page: DynamicPage, remote: LocalizedString[]): IndexedPage {
    const keywords = (page.searchKeywords ?? []).flatMap(keyword => this.textOf(keyword) ?? []);
    if (remote.length) {
      keywords.push(createSearchableString(remote));
      // The search page shows which of them has matched.
      if (page.remoteKeywords) page.remoteKeywords = { ...page.remoteKeywords, keywords: remote };
    }
    const record: IndexedPage = { pageId: page.id };
    const label = this.textOf(page.label);
    if (label !== undefined) record.label = label;
    if (keywords.length) record.searchKeywords = keywords.join(' ');
    return record;
  }

  private textOf(text: LocalizedString | null): string | undefined {
    return this.translation.fromLocalizedStringInstant(text) ?? undefined;
  }

  private searchableServiceOf(page: DynamicPage): SearchableService | null {
    const name = page.remoteKeywords?.service;
    const token = name && this.searchableServices.get(name);
    return token ? this.injector.get(token) : null;
  }

  private getRemoteSearchableKeyWord(): Observable<RemoteKeywords[]> {
    return combineLatest(this.pages.filter(isPageSearchable).flatMap(page => this.remoteKeywordsOf(page) ?? []));
  }

  /**
   * The search words of a page's service, if it has one. They are loaded if the page is enabled, and again only after
   * another sign-in or in another language, however often the index is rebuilt.
   */
  private remoteKeywordsOf(page: DynamicPage): Observable<RemoteKeywords> | undefined {
    const service = this.searchableServiceOf(page);
    if (!service || this.remoteKeywords.has(page)) return this.remoteKeywords.get(page);
    const keywords$ = combineLatest([
      this.isPageEnabled(page.id),
      this.isLoggedIn$,
      this.translation.currentLang$,
    ]).pipe(
      map(([isEnabled, isLoggedIn, language]) => isEnabled && isLoggedIn && language),
      distinctUntilChanged(),
      switchMap(language => (language ? this.loadKeywords(service, page.id) : of({ [page.id]: [] }))),
      takeUntilDestroyed(this.destroyRef),
      shareReplay(1),
    );
    this.remoteKeywords.set(page, keywords$);
    return keywords$;
  }

  /** Without the service's answer, the page is found by its other texts. */
  private loadKeywords(service: SearchableService, pageId: string): Observable<RemoteKeywords> {
    return service.getSearchableKeywords(pageId).pipe(
      catchError((error: unknown) => {
        this.logger.warn(`PagesService: Could not get the search words of ${pageId}`, { error });
        return of({ [pageId]: [] });
      }),
    );
  }
}

const isPageSearchable = ({ searchable, label, searchKeywords, remoteKeywords }: DynamicPage): boolean =>
  searchable === true && !!(label || searchKeywords || remoteKeywords);

const findSearchableKeyWordForPage = (pageId: string, answers: readonly RemoteKeywords[]): LocalizedString[] =>
  answers.find(answer => answer[pageId])?.[pageId] ?? [];

const createSearchableString = (keywords: readonly LocalizedString[]): string =>
  keywords.map(({ value }) => value).join(' ');
