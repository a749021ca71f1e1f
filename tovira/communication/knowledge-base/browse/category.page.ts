/*
 * Shows one category with its articles and forms, and offers a general request if nothing fits.
 * Entering the page requests data by the category's id, but forms are stored by its slug, so they
 * follow only once the category has arrived. Until then the slug is empty, and the selections that
 * depend on it change over as soon as it is known. The page title likewise starts out general and
 * takes on the category's name later.
 */
import { Component, computed, effect, inject, signal, untracked, type OnInit } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { TitleService } from '@frame/ui';
import { Store } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { HrsdTextsService } from '../hrsd-texts.service';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import { needsFullForm, type Category, type RequestForm } from '../knowledge-base-api';
import { CategoryPageEntered, LoadMoreArticles } from '../store/knowledge-base.actions';
import {
  getArticles,
  getCategories,
  getCategory,
  getCategoryForms,
  getDefaultForm,
  knowledgeBaseFeature,
} from '../store/knowledge-base.slice';
import { HrsdArticleListComponent } from './article-list.component';
import { HrsdCategoryDisplayComponent } from './category-display.component';

/** A topic's articles and forms. */
@Component({
  selector: 'hrsd-knowledge-base-category-page',
  imports: [HrsdArticleListComponent, HrsdCategoryDisplayComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/knowledge-base" [pageTitle]="name()" [actions]="navigation.searchActions" />
    </ion-header>
    <ion-content>
      @if (category().value; as category) {
        <pla-content-area
          ><div class="pla-surface pla-padded"><hrsd-category-display [category]="category" /></div
        ></pla-content-area>
        <pla-section>
          <pla-section-heading [label]="'hrsd.articles' | translate" />
          <hrsd-article-list [list]="articles()" (loadMore)="loadMoreArticles()" (reload)="load()" />
        </pla-section>
        <pla-section>
          <pla-section-heading [label]="'hrsd.forms' | translate" />
          <pla-infinite-list
            messageWrapInCard
            lines="full"
            lblEmptyToken="hrsd.forms.noneFound"
            lblErrorToken="hrsd.error.failedToLoadForms"
            [state]="forms()"
            (reload)="navigation.loadForms(category.slug)">
            @for (form of forms().value; track form.id) {
              <zuv-list-item (zuvListItemClicked)="navigation.viewForm(form)">
                <p class="zuv-line-primary">{{ helperService.getFormName(form) }}</p>
                <zuv-icon slot="right" name="menu-caret-right" flipRtl />
              </zuv-list-item>
            }
          </pla-infinite-list>
        </pla-section>
        @if (categories().value.length && defaultForm(); as form) {
          <pla-content-area>
            <div class="pla-surface pla-padded">
              <p>{{ 'hrsd.cannotFind.helpText' | translate }}</p>
              <zuv-button (zuvMenuTrigger)="submitRequest(categories().value, category, form)">{{
                'hrsd.submitRequest' | translate
              }}</zuv-button>
            </div>
          </pla-content-area>
        }
      } @else {
        <pla-infinite-list lblErrorToken="hrsd.error.failedToLoadCategories" [state]="category()" (reload)="load()" />
      }
    </ion-content>
  `,
})
export class HrsdKnowledgeBaseCategoryPage implements OnInit {
  private readonly store = inject(Store);
  private readonly title = inject(TitleService);
  private readonly formOpener = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  protected readonly helperService = inject(HrsdTextsService);
  protected readonly navigation = inject(HrsdNavigationService);

  private readonly categoryId = inject(ActivatedRoute).snapshot.paramMap.get('categoryId') ?? '';
  /**
   * Read only to see whether forms for a slug are already there.
   */
  private readonly lists = this.store.selectSignal(knowledgeBaseFeature.selectLists);
  protected readonly category = this.store.selectSignal(getCategory(this.categoryId));
  protected readonly categories = this.store.selectSignal(getCategories);
  protected readonly articles = this.store.selectSignal(getArticles(this.categoryId));

  /**
   * Empty means "not loaded yet"; the effect in the constructor relies on that to hold back its
   * request.
   */
  private readonly slug = computed(() => this.category().value?.slug ?? '');
  /**
   * Passed as a function because the slug is still unknown here. A selector built right away, like
   * those by id above, would stay bound to the empty slug.
   */
  protected readonly forms = injectSelection(() => getCategoryForms(this.slug(), false));
  private readonly loadedDefaultForm = injectSelection(() => getDefaultForm(this.slug()));
  /**
   * Null if the category opts out, even when a default form has been loaded. That hides the block
   * with the request button, which also needs at least one loaded category.
   */
  protected readonly defaultForm = computed(() =>
    this.category().value?.disable_default_form ? null : this.loadedDefaultForm().value,
  );
  /**
   * Uses the general word for a category until the real name is known, so the app bar has a title
   * from the start.
   */
  protected readonly name = computed(() => {
    const category = this.category().value;
    return category ? this.helperService.getCategoryName(category) : this.translation.instant('hrsd.category');
  });

  /**
   * Ionic keeps a page alive while another lies on top of it. Without this flag, a name arriving
   * late could overwrite the title of the page in front.
   */
  private readonly isInView = signal(false);

  constructor() {
    // If the page is opened by its URL, the category's name arrives only after the page has come into view.
    effect(() => {
      // Runs on entering the page and again whenever the name changes while it is in view.
      if (this.isInView()) this.title.setTitle(this.name());
    });
    // Forms are kept by the category's slug, which isn't known before the category has been loaded.
    effect(() => {
      // Read outside `untracked`, which makes the slug the only thing that reruns this effect.
      const slug = this.slug();
      // Requests forms only for a known slug that has no entry yet. The lists are read untracked,
      // since otherwise each change to them, including those caused by loading, would run the
      // effect again.
      untracked(() => slug && !this.lists().otherForms[slug] && this.navigation.loadForms(slug));
    });
  }

  ngOnInit(): void {
    this.load();
  }

  ionViewDidEnter(): void {
    this.isInView.set(true);
  }

  /**
   * Reset before leaving rather than after, so this page stops setting the title before the next
   * one has come into view.
   */
  ionViewWillLeave(): void {
    this.isInView.set(false);
  }

  /**
   * A form that needs the full page is opened there, along with the current category's slug. Any
   * other opens in the short form, where the user can still choose among the categories.
   */
  submitRequest(all: readonly Category[], current: Category, requestFormDetail: RequestForm): void {
    if (needsFullForm(requestFormDetail)) return this.navigation.viewForm(requestFormDetail, current.slug);
    // Cuts a category down to what the short form gets, with its name already resolved for
    // display.
    const choiceOf = (category: Category) => ({
      id: category.id,
      slug: category.slug,
      displayName: this.helperService.getCategoryName(category),
    });
    // Categories that opt out of the default form can't be chosen. The current one isn't among
    // those, because the button is absent when it opts out.
    const categories = all.filter(({ disable_default_form }) => !disable_default_form).map(choiceOf);
    // Imported on demand, so the form's code is fetched only when someone opens it.
    const load = () => import('../form/submit-request.component').then(file => file.HrsdSubmitRequestComponent);
    // The current category is a separate object from its counterpart in the list, so the two match
    // by id, not by identity.
    void this.formOpener.open(load, { categories, currentCategory: choiceOf(current), requestFormDetail });
  }

  /**
   * Also the retry for both the category and its articles; the forms have their own retry by slug.
   */
  protected load(): void {
    this.store.dispatch(CategoryPageEntered({ categoryId: this.categoryId }));
  }

  protected loadMoreArticles(): void {
    this.store.dispatch(LoadMoreArticles({ categoriesIds: [this.categoryId] }));
  }
}
