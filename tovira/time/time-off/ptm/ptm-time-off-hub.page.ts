/*
 * Composes a page from three blocks: the plan summary at the top, a row that leads to the team's
 * time off, and the card of the user's own requests and balances. The first and last are rendered
 * only with `PTM_MYSELF_TIME_OFF_VIEW`, while the team row does not depend on that flag. The page
 * provides `PageLoads` itself, so the components in its template are given the same instance, and
 * a pull to refresh goes through `loads.refresh`. The child components dispatch their own loads;
 * this class adds only the one for the team's pending count.
 */
import { Component, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { LoadingPage, PageLoads, loadWithPage } from '../../pages/page-loads';
import { LoadPtmPendingRequestCount, selectPtmPendingRequestCount } from '../ptm-team/ptm-team-time-off.slice';
import { PtmTimeOffPlanSummaryComponent } from './ptm-time-off-plan-summary.component';
import { PtmTimeOffSummaryCardComponent } from './ptm-time-off-summaries';

/** A manager's hub: their own time off, and a link to their team's. */
@Component({
  selector: 'ptm-time-off-hub-page',
  imports: [PlaSharedModule, PtmTimeOffPlanSummaryComponent, PtmTimeOffSummaryCardComponent],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.timeOff' | translate" />
    </ion-header>
    <ion-content>
      <pla-hub (doRefresh)="loads.refresh($event)">
        <pla-display-header *plaRequiredFlags="['PTM_MYSELF_TIME_OFF_VIEW']"
          ><ptm-time-off-plan-summary
        /></pla-display-header>
        <pla-section>
          <div class="pla-surface">
            <zuv-list-item (zuvListItemClicked)="navigation.forward('TeamTimeOffPage')">
              <p class="zuv-line-primary">{{ 'mobile.time.teamTimeOff.title' | translate }}</p>
              @if (pending(); as count) {
                <pla-status slot="right" tone="warning">{{
                  'mobile.time.teamTimeOff.pendingCount' | translate: { count }
                }}</pla-status>
              }
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          </div>
          <ng-container *plaRequiredFlags="['PTM_MYSELF_TIME_OFF_VIEW']">
            <ptm-time-off-summary-card />
          </ng-container>
        </pla-section>
      </pla-hub>
    </ion-content>
  `,
})
export class PtmTimeOffHubPage extends LoadingPage {
  private readonly store = inject(Store);

  protected readonly navigation = inject(NavigationDataService);
  protected readonly pending = this.store.selectSignal(selectPtmPendingRequestCount);

  constructor() {
    super();
    // Needed here because the row only reads the count from the store.
    loadWithPage(() => this.store.dispatch(LoadPtmPendingRequestCount()));
  }
}
