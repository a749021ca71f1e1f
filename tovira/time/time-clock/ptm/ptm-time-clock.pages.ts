/*
 * Provides two pages on the recent activity: the whole list, and the details of one entry whose id
 * comes from the route. Both read the same part of the store as the time clock page, and both load
 * the setup summary along with the list. The detail page has no request for a single entry: it
 * looks the entry up in the loaded list, and loads the list first if necessary.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { LoadingPage, PageLoads, loadWithPage } from '../../pages/page-loads';
import {
  PtmTimeClockRecentActivityComponent,
  PtmTimeClockRecentActivityListItemComponent,
} from './ptm-time-clock-recent-activity';
import { LoadPtmRecentActivity, LoadPtmSetupSummary, selectPtmRecentActivityState } from './ptm-time-clock.slice';

/**
 * PageLoads is provided here, so each instance of the page has its own. The template's `loads` is
 * inherited from LoadingPage.
 */
@Component({
  selector: 'ptm-time-clock-recent-activity-page',
  imports: [PlaSharedModule, PtmTimeClockRecentActivityComponent],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/time-clock" [pageTitle]="'mobile.time.recentActivity' | translate" />
    </ion-header>
    <ion-content>
      <pla-hub (doRefresh)="loads.refresh($event)"><ptm-time-clock-recent-activity /></pla-hub>
    </ion-content>
  `,
})
export class TimeClockRecentActivityPage extends LoadingPage {
  private readonly store = inject(Store);
  private readonly state = this.store.selectSignal(selectPtmRecentActivityState);

  constructor() {
    super();
    // Dispatched apart from loadWithPage, whose loading signal follows the recent activity alone.
    this.store.dispatch(LoadPtmSetupSummary());
    loadWithPage(
      () => this.store.dispatch(LoadPtmRecentActivity()),
      computed(() => this.state().loading),
    );
  }
}

/** One entry of the recent activity, with where it was booked and made. */
@Component({
  selector: 'ptm-time-clock-punch-detail-page',
  imports: [PlaSharedModule, PtmTimeClockRecentActivityListItemComponent],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/time-clock" [pageTitle]="'mobile.time.recentActivity' | translate" />
    </ion-header>
    <ion-content>
      @let punch = punchById();
      <pla-infinite-list
        lblEmptyToken="mobile.time.noPunchFound"
        lblErrorToken="mobile.punches.error.message"
        [wrapInCard]="false"
        [items]="punch"
        [state]="state()"
        (reload)="load()">
        @if (punch) {
          <div class="pla-surface">
            <zuv-list-item tabindex="-1"><ptm-time-clock-recent-activity-list-item [punch]="punch" /></zuv-list-item>
          </div>
          <pla-section-heading [label]="'mobile.punch.laborMetrics' | translate" />
          <div class="pla-surface pla-divided">
            @for (metric of punch.laborMetrics; track $index) {
              <pla-detail [label]="metric.type">{{ metric.value }}</pla-detail>
            }
          </div>
          @if (punch.gpsCoordinates) {
            <pla-section-heading [label]="'mobile.time.location' | translate" />
            <div class="pla-surface">
              <pla-detail [label]="'mobile.punch.gpsCoordinates' | translate">{{ punch.gpsCoordinates }}</pla-detail>
            </div>
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class TimeClockPunchDetailPage {
  private readonly store = inject(Store);
  /**
   * Read once from the snapshot, so it stays the same for the life of the page. If the route has
   * no id, it is null and matches no entry.
   */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('id');

  protected readonly state = this.store.selectSignal(selectPtmRecentActivityState);
  /**
   * Compares text, because route parameters are strings: the id 9 matches "9". If entries share an
   * id, the last one in the list wins. Without a match this is undefined, and the template leaves
   * out the details.
   */
  protected readonly punchById = computed(() =>
    this.state()
      .value.filter(({ id }) => String(id) === this.id)
      .at(-1),
  );

  constructor() {
    // Coming from a loaded list, the entry shows without a request. If the page is opened
    // directly, the list has to be fetched first.
    if (!this.state().loaded) this.load();
  }

  protected load(): void {
    this.store.dispatch(LoadPtmSetupSummary());
    this.store.dispatch(LoadPtmRecentActivity());
  }
}
