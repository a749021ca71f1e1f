/*
 * Shows the first page of the team's requests for each kind, one section below the other, with the
 * number of pending ones in the headings. Each section has its own list in the store and its own
 * load, so one can fail or be empty without the others. The counts come from a separate action.
 * Pulling to refresh and the retry of a section both go through the shared page loads.
 */
import { Component, computed, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads, loadWithPage } from '../../pages/page-loads';
import { REQUEST_TYPES, type PtmRequestKind, type PtmTeamRequestCounts } from '../ptm/ptm-time-off-api';
import { viewAll } from '../view-all';
import { KIND_TEXTS, PtmTeamTimeOffHeaderComponent, PtmTeamTimeOffListItemComponent } from './ptm-team-time-off-parts';
import {
  LoadPtmPendingRequestCount,
  LoadPtmTeamRequests,
  selectPtmTeamCounts,
  selectPtmTeamList,
} from './ptm-team-time-off.slice';

/** The first requests of each kind. */
@Component({
  selector: 'ptm-team-time-off-overview',
  host: { class: 'ion-page' },
  imports: [PlaSharedModule, PtmTeamTimeOffHeaderComponent, PtmTeamTimeOffListItemComponent],
  template: `
    <ion-header><ptm-team-time-off-header /></ion-header>
    <ion-content>
      <pla-hub (doRefresh)="loads.refresh($event)">
        @for (section of sections; track section.type) {
          @let state = section.state();
          @let count = section.count && counts()?.[section.count];
          <pla-section [attr.data-automation]="section.type">
            <pla-section-heading
              [label]="(section.title | translate) + (count === undefined ? '' : ' (' + count + ')')"
              [actions]="state.value.length ? section.viewAll : []" />
            <pla-infinite-list
              messageWrapInCard
              lines="full"
              lblErrorToken="mobile.core.error"
              [lblEmptyToken]="section.empty"
              [state]="state"
              (reload)="loads.reload()">
              @for (request of state.value; track request.id) {
                <zuv-list-item (zuvListItemClicked)="selectRequest(request.id)">
                  <ptm-team-time-off-list-item [listItemInfo]="request" />
                  <zuv-icon slot="right" name="menu-caret-right" flipRtl />
                </zuv-list-item>
              }
            </pla-infinite-list>
          </pla-section>
        }
      </pla-hub>
    </ion-content>
  `,
})
export class PtmTeamTimeOffOverviewComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  protected readonly loads = inject(PageLoads);
  protected readonly counts = this.store.selectSignal(selectPtmTeamCounts);
  /**
   * These calls run while the fields are initialised, from top to bottom, so the store has to be
   * declared above them. History passes no count, and its heading shows none. A count of 0 does
   * appear, as "(0)", because the template tests for undefined.
   */
  protected readonly sections = [
    this.section(REQUEST_TYPES.NEW, 'new'),
    this.section(REQUEST_TYPES.MODIFIED_PENDING, 'modifiedPending'),
    this.section(REQUEST_TYPES.CANCEL_PENDING, 'cancelPending'),
    this.section(REQUEST_TYPES.HISTORY),
  ];

  constructor() {
    loadWithPage(() => this.store.dispatch(LoadPtmPendingRequestCount()));
  }

  protected selectRequest(id: number): void {
    this.navigation.forward('TeamTimeOffDetailPage', { params: { id: String(id) } });
  }

  /**
   * Besides describing a section, this registers its load, so it should be called once for each
   * kind. The kind also serves as the key of the list, which keeps the sections from overwriting
   * each other's rows.
   */
  private section(type: PtmRequestKind, count?: keyof PtmTeamRequestCounts) {
    const state = this.store.selectSignal(selectPtmTeamList(type));
    // The second argument tells the page loads whether this list is still loading.
    loadWithPage(
      () => this.store.dispatch(LoadPtmTeamRequests({ list: type, type, name: '', page: 1 })),
      computed(() => state().loading),
    );
    return { ...KIND_TEXTS[type], type, count, state, viewAll: viewAll('TeamTimeOffRequestsListPage', { type }) };
  }
}
