/*
 * Leads to HR help's pages, forms and search, and starts the loads that a category, an article or
 * a form needs as it opens. Pages receive ids in the route, while forms receive an observable of a
 * record in the store and a `reload` that repeats their loads. The three ways into a form differ
 * in their actions, selector and ids, and meet in `openForm`. A chosen search hit goes through the
 * same methods as direct navigation.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { Store, type Action, type MemoizedSelector } from '@ngrx/store';
import { FormOpener, SearchModalService, type AppBarAction } from '@tovira/ui';
import { map, of } from 'rxjs';
import { HrsdTextsService } from './hrsd-texts.service';
import {
  EMBED,
  type Article,
  type Category,
  type HelpRequest,
  type RequestForm,
  type SearchResult,
} from './knowledge-base-api';
import * as Hrsd from './store/knowledge-base.actions';
import {
  currentRequestForm,
  getDraftFiles,
  getRequestFormDetailsByFormId,
  getSearchResults,
  knowledgeBaseFeature,
  type LoadableRecord,
} from './store/knowledge-base.slice';

/** Leaves out default forms: they are sent with a category, so users open them from its page. */
const isOffered = ({ type, item }: SearchResult) => type !== 'FORM' || !item.is_default;

/** Opens HR help's screens, forms and search. */
@Injectable({ providedIn: 'root' })
export class HrsdNavigationService {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly forms = inject(FormOpener);
  private readonly searchModal = inject(SearchModalService);
  private readonly translation = inject(TranslationService);
  private readonly helperService = inject(HrsdTextsService);

  /** The button in the header of pages that have the search. */
  readonly searchActions: AppBarAction[] = [
    {
      icon: 'search',
      description: { translationKey: 'hrsd.search' },
      isPrimary: true,
      // An arrow function, because a bare reference to the method would lose `this` when the
      // header calls it.
      handler: () => this.showSearch(),
    },
  ];

  /**
   * The two keys aren't interchangeable: forms are loaded by slug, but the page is addressed by
   * id.
   */
  goToCategory({ id, slug }: Category): void {
    this.loadForms(slug);
    this.navigation.forward('HrsdKnowledgeBaseCategoryPage', { params: { categoryId: id } });
  }

  loadForms(slug: string): void {
    // The action's `categoryId` carries the slug here. Default and other forms are separate loads,
    // so both are dispatched.
    for (const isDefault of [false, true]) this.store.dispatch(Hrsd.LoadCategoryForms({ categoryId: slug, isDefault }));
  }

  viewArticle({ id }: Article): void {
    this.store.dispatch(Hrsd.LoadArticle({ id }));
    this.navigation.forward('HrsdKnowledgeBaseArticlePage', { params: { articleId: id } });
  }

  goToRequestDetail(requestId: string, status: 'open' | 'closed'): void {
    this.navigation.forward('HrsdKnowledgeBaseRequestDetailPage', { params: { requestId }, queryParams: { status } });
  }

  /** @param categorySlug for a default form */
  viewForm({ id }: RequestForm, categorySlug?: string): void {
    this.openForm([Hrsd.LoadFormDetails({ formId: id })], getRequestFormDetailsByFormId(id), { categorySlug });
  }

  openDraft(draftId: string): void {
    const draft = { draftId, embed: EMBED };
    const loads = [Hrsd.LoadDraftForm(draft), Hrsd.LoadDraftDetails(draft)];
    // `currentRequestForm` takes no id and also serves `editRequest`, so what it selects depends
    // on the loads dispatched for this opening.
    this.openForm(loads, currentRequestForm, { draftId, files$: this.store.select(getDraftFiles(draftId)) });
  }

  editRequest(request: HelpRequest): void {
    // The request already holds its attachments, so they are passed as they are now and don't
    // follow the store.
    this.openForm([Hrsd.LoadRequestForEditing({ request })], currentRequestForm, {
      requestId: request.id,
      files$: of(request.attachments),
    });
  }

  showSearch(): void {
    // Remembers the last text searched for, which both a refresh and the list of recent searches
    // need.
    let query = '';
    const results$ = this.store.select(getSearchResults);
    const onSearch = (searchText: string) => {
      // Must be set before a hit can be chosen, or `onSelect` would store the text of an earlier
      // search.
      query = searchText;
      this.store.dispatch(Hrsd.SearchTextChanged({ searchText }));
      this.store.dispatch(Hrsd.Search({ languageCode: this.helperService.preferredLanguage, searchText }));
    };
    void this.searchModal.show({
      onSearch,
      searchResults: {
        // Each hit carries its `result` along, because `onSelect` needs the type and the item to
        // know where to go.
        items: () =>
          results$.pipe(map(({ value }) => value.filter(isOffered).map(result => ({ ...this.hitOf(result), result })))),
        loading: () => results$.pipe(map(({ loading }) => loading)),
        error: () => results$.pipe(map(({ error }) => error)),
        // The search action has no cursor, so the results are one list with nothing more to load.
        hasMore: () => of(false),
        loadMore: () => null,
        refreshData: () => onSearch(query),
      },
      onSelect: ({ result }) => {
        // Stored only once a hit is chosen, so texts that led nowhere don't become recent
        // searches.
        this.store.dispatch(Hrsd.AddRecentSearch({ query }));
        // What remains after categories and articles is a form. `isOffered` has left out the
        // default ones, so no category slug is needed.
        if (result.type === 'CATEGORY') this.goToCategory(result.item);
        else if (result.type === 'ARTICLE') this.viewArticle(result.item);
        else this.viewForm(result.item);
      },
      recentSearches: this.store.select(knowledgeBaseFeature.selectRecentSearches),
      placeHolder: { translationKey: 'hrsd.search' },
    });
  }

  private openForm(loads: Action[], selector: MemoizedSelector<object, LoadableRecord<RequestForm>>, ids = {}): void {
    const reload = () => loads.forEach(load => this.store.dispatch(load));
    // Dispatched before the form opens, so that the data is requested without waiting for the
    // component's code to be imported. The form gets the same function for trying again.
    reload();
    const load = () => import('./form/request-form.component').then(file => file.HrsdRequestFormComponent);
    void this.forms.open(load, { formDetails$: this.store.select(selector), reload, ...ids });
  }

  private hitOf({ type, item }: SearchResult) {
    // Destructured together, `type` and `item` stay linked for the compiler, so each branch passes
    // the right kind of item. The second entry is a translation key: an article gets
    // 'hrsd.article' as its subtitle, translated below.
    const [title, kind] =
      type === 'CATEGORY'
        ? [this.helperService.getCategoryName(item), 'hrsd.category']
        : type === 'ARTICLE'
          ? [this.helperService.getArticleName(item), 'hrsd.article']
          : [this.helperService.getFormName(item), 'hrsd.form'];
    return { title, subtitle: this.translation.instant(kind) };
  }
}
