/*
 * Renders the opportunities from a single state signal and turns what the user does into store
 * actions; it keeps neither rows nor criteria itself. Tabs, search bar and filter dialog dispatch
 * `NarrowOpportunities`, which empties the list and leads to a request for the first page.
 * Scrolling and refreshing leave the criteria alone. The first load isn't started here but by an
 * effect that listens for the navigation to this page.
 */
import { Component, inject } from '@angular/core';
import { ZuvTab, ZuvTabBar } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import { OptionSelectorService, PlaSharedModule, SelectorActionRole, SelectorMode } from '@tovira/ui';
import { OpportunityStatus, WITH_NEW_APPLICANTS } from './opportunities-api';
import {
  LoadOpportunities,
  NarrowOpportunities,
  ReloadOpportunities,
  opportunitiesFeature,
} from './opportunities.slice';

/**
 * Rows are tracked by object, since `id` is optional and can't be relied on as a key. `hasMore`
 * receives the offset of the next page, which is null when there is none.
 */
@Component({
  selector: 'pla-opportunities-list-page',
  imports: [PlaSharedModule, ZuvTab, ZuvTabBar],
  template: `
    @let shown = state();
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.recruiting.opportunities' | translate" />
      <pla-search-bar
        [query]="shown.criteria.query"
        (inputChanged)="onSearchInput($event.detail.value)"
        (showFilter)="showOpportunityFilter()" />
      <zuv-tab-bar isStretched hasDivider (zuvTabSelected)="segmentChanged(segments[$event.detail.index].status)">
        @for (segment of segments; track segment.status) {
          <zuv-tab
            [attr.data-automation]="segment.label"
            [label]="segment.label | translate"
            [isActive]="segment.status === shown.criteria.status" />
        }
      </zuv-tab-bar>
    </ion-header>
    <ion-content>
      @if (shown.criteria.filters.length) {
        <pla-section>
          <p class="pla-note">{{ 'mobile.recruiting.withNewApplicants' | translate }}</p>
        </pla-section>
      }
      <pla-infinite-list
        lines="full"
        [searched]="shown.criteria.query"
        emptyIcon="briefcase"
        lblEmptyToken="mobile.recruiting.none"
        [items]="shown.list.value"
        [loading]="shown.list.loading"
        [error]="shown.list.error"
        [hasMore]="shown.list.next"
        (loadMore)="loadMore()"
        (refreshData)="refresh()">
        @for (opportunity of shown.list.value; track opportunity) {
          <zuv-list-item tabindex="-1">
            <p class="zuv-line-primary">{{ opportunity.title }}</p>
            <p class="zuv-line-secondary">
              {{
                (opportunity.newApplicantCount
                  ? 'mobile.recruiting.applicantsCountAndNew'
                  : 'mobile.recruiting.applicantsCount'
                )
                  | translate
                    : { applicantCount: opportunity.applicantCount, newApplicantCount: opportunity.newApplicantCount }
              }}
            </p>
            <p class="zuv-line-tertiary">{{ opportunity | plaOpportunityLocation }}</p>
          </zuv-list-item>
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class OpportunitiesListPage {
  private readonly store = inject(Store);
  private readonly selector = inject(OptionSelectorService);

  protected readonly state = this.store.selectSignal(opportunitiesFeature.selectOpportunitiesState);
  /**
   * The tab bar reports the index of a tab, and the template looks up the status at that index.
   * Tabs are rendered from this same array, so both orders agree.
   */
  protected readonly segments = [
    { status: OpportunityStatus.All, label: 'pellora.All' },
    { status: OpportunityStatus.Shared, label: 'mobile.recruiting.shared' },
    { status: OpportunityStatus.Mine, label: 'mobile.recruiting.mine' },
  ];

  /**
   * Names no offset: the effect takes it from `list.next` and sends nothing if that is null.
   */
  protected loadMore(): void {
    this.store.dispatch(LoadOpportunities());
  }

  /**
   * Starts again at offset 0 with the present tab, query and filter.
   */
  protected refresh(): void {
    this.store.dispatch(ReloadOpportunities());
  }

  /**
   * Narrowing empties the list even if nothing changes, so an event for the tab that is already
   * active must not get through.
   */
  protected segmentChanged(status: OpportunityStatus): void {
    if (status !== this.state().criteria.status) this.store.dispatch(NarrowOpportunities({ status }));
  }

  /**
   * The query is bound back to the search bar. An event that merely repeats it would empty the
   * list and request it again.
   */
  protected onSearchInput(query: string): void {
    if (query !== this.state().criteria.query) this.store.dispatch(NarrowOpportunities({ query }));
  }

  /**
   * Lets the user choose between all opportunities and those with new applicants. Nothing changes
   * until Apply, as the cancel action has no handler.
   */
  protected showOpportunityFilter(): void {
    // The empty value of the option "All" stands for no filter and becomes `[]`; the other option
    // becomes `['new-applicants']`. An empty string within the array would count as a filter, and
    // the page would show its note.
    const apply = ([{ value }]: { value: string }[]) =>
      this.store.dispatch(NarrowOpportunities({ filters: value ? [value] : [] }));
    // `selectedValues` reverses that mapping: without a filter, the option with the empty value is
    // preselected.
    this.selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'mobile.recruiting.opportunities' },
      options: [
        { value: '', label: { translationKey: 'pellora.All' } },
        { value: WITH_NEW_APPLICANTS, label: { translationKey: 'mobile.recruiting.withNewApplicants' } },
      ],
      selectedValues: [this.state().criteria.filters[0] ?? ''],
      actions: [
        { label: { translationKey: 'mobile.common.cancel' }, role: SelectorActionRole.Cancel },
        { label: { translationKey: 'pellora.Apply' }, isPrimary: true, handler: apply },
      ],
    });
  }
}
