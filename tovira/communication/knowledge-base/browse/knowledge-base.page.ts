/*
 * The landing page of HR help, with the user's requests and drafts above the list of categories.
 * One action on entering covers both lists, which then arrive through their own selectors, each
 * with its own loading and error state. A tap leads on through the navigation services, and the
 * status of an item decides whether it opens as a draft or as a request.
 */
import { Component, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { TitleService } from '@frame/ui';
import { Store } from '@ngrx/store';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { HrsdTextsService } from '../hrsd-texts.service';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import { RequestStatus } from '../knowledge-base-api';
import { ALL_CATEGORIES } from '../store/knowledge-base-load.effects';
import { LandingPageEntered, LoadMoreCategories } from '../store/knowledge-base.actions';
import { getCategories, getLandingItems, type LandingItem } from '../store/knowledge-base.slice';
import { HrsdCategoryDisplayComponent } from './category-display.component';

/** HR help: what the user has begun or waits for, and the topics. */
@Component({
  selector: 'hrsd-knowledge-base-page',
  imports: [HrsdCategoryDisplayComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/home"
        [pageTitle]="'mobile.home.knowledgeBase' | translate"
        [actions]="navigation.searchActions" />
    </ion-header>
    <ion-content>
      <pla-section>
        <pla-section-heading [label]="'pellora.Requests' | translate" [actions]="viewAll" />
        <pla-infinite-list
          messageWrapInCard
          lblEmptyToken="hrsd.landing.noRequests"
          lblErrorToken="hrsd.error.failedToLoadRequests"
          [wrapInCard]="false"
          [items]="landing().items"
          [state]="landing()"
          (reload)="load()">
          <div class="cards" data-no-swipe>
            @for (item of landing().items; track item.status + item.requestId) {
              @let status = helperService.getStatus(item.status);
              <zuv-list-item class="pla-surface" (zuvListItemClicked)="goToRequest(item)">
                <p class="zuv-line-primary">{{ item.name || ('hrsd.draft.noSubject' | translate) }}</p>
                <p>
                  <pla-status [tone]="status.tone">{{ status.label | translate }}</pla-status>
                </p>
              </zuv-list-item>
            }
          </div>
        </pla-infinite-list>
      </pla-section>
      <pla-section>
        <pla-section-heading [label]="'hrsd.categories' | translate" />
        <pla-infinite-list
          messageWrapInCard
          lines="full"
          lblEmptyToken="hrsd.categories.noneFound"
          lblErrorToken="hrsd.error.failedToLoadCategories"
          [state]="categories()"
          [hasMore]="categories().next"
          (loadMore)="loadMoreCategories()"
          (refreshData)="load()"
          (reload)="load()">
          @for (category of categories().value; track category.id) {
            <zuv-list-item (zuvListItemClicked)="navigation.goToCategory(category)">
              <hrsd-category-display showCategoryTitle [category]="category" [categoryIndex]="'' + $index" />
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </pla-infinite-list>
      </pla-section>
    </ion-content>
  `,
  styles: `
    .cards {
      display: grid;
      grid-auto-columns: 14rem;
      grid-auto-flow: column;
      gap: var(--zuv_ref_spacing_08);
      padding: var(--zuv_ref_spacing_04) var(--zuv_ref_spacing_16);
      scroll-padding: var(--zuv_ref_spacing_16);
      overflow-x: auto;
      scroll-snap-type: x proximity;
    }

    .cards > * {
      margin: 0;
      scroll-snap-align: start;
    }

    /* A mouse can't drag the row, so all cards are visible where there is enough space. */
    @media (width >= 40rem) {
      .cards {
        grid-template-columns: repeat(auto-fill, minmax(12rem, 1fr));
        grid-auto-flow: row;
      }
    }
  `,
})
export class HrsdKnowledgeBasePage {
  private readonly store = inject(Store);
  /**
   * Opens pages by their name, while `navigation` below offers the steps particular to HR help.
   */
  private readonly pages = inject(NavigationDataService);
  private readonly title = inject(TitleService);
  private readonly translation = inject(TranslationService);
  protected readonly navigation = inject(HrsdNavigationService);
  protected readonly helperService = inject(HrsdTextsService);

  /**
   * Holds drafts and requests in one list. The template tracks them by status plus id, so a draft
   * and a request that happen to share an id remain two cards.
   */
  protected readonly landing = this.store.selectSignal(getLandingItems);
  /**
   * A `next` in this list is what makes the template offer further categories.
   */
  protected readonly categories = this.store.selectSignal(getCategories);
  /**
   * Built once as a field, so the heading gets the same array at each change detection.
   */
  protected readonly viewAll = [viewAllAction(() => this.pages.forward('HrsdKnowledgeBaseRequestsPage'))];

  /**
   * Ionic calls this on each entry, also when the user comes back to a page kept alive underneath,
   * whereas ngOnInit would run once. A draft saved or a request sent in the meantime can thus show
   * up on return.
   */
  ionViewWillEnter(): void {
    this.load();
  }

  /**
   * Set on each entry too, because pages opened from here, such as a category, put their own title
   * in place. The text already ends in its suffix, so it goes through a different method than the
   * category page's title.
   */
  ionViewDidEnter(): void {
    this.title.setTitleNoBranding(`${this.translation.instant('mobile.home.knowledgeBase')} | Pellora`);
  }

  goToRequest({ requestId, status }: LandingItem): void {
    // Only drafts can be continued, so they open for editing. Whatever other status an item has,
    // its detail page is opened with 'open'.
    if (status === RequestStatus.DRAFT) this.navigation.openDraft(requestId);
    else this.navigation.goToRequestDetail(requestId, 'open');
  }

  /**
   * Serves entering, pulling to refresh and the retry of either list, so a retry for one list
   * requests the other as well.
   */
  protected load(): void {
    this.store.dispatch(LandingPageEntered());
  }

  /**
   * The selection is the constant exported with the load effects; changing it there changes this
   * request too.
   */
  protected loadMoreCategories(): void {
    this.store.dispatch(LoadMoreCategories(ALL_CATEGORIES));
  }
}
