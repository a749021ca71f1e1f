/*
 * Shows one list of requests in full, depending on the product that was chosen. The core list
 * comes with a filter, whose chips appear above it while there are any and whose action sits in
 * the app bar. The team list is the fallback: it needs no chosen product, no vaq list and PTA as
 * the team's product. The conditions are signals, so the page follows when the product changes.
 */
import { Component, computed } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads } from '../../pages/page-loads';
import { injectCoreFilter } from '../core/core-time-off-filter';
import { CoreTimeOffRequestsListComponent } from '../core/core-time-off-lists';
import { PtaTimeOffRequestsListComponent, PtaTimeOffTeamRequestsListComponent } from '../pta/pta-time-off-lists';
import { PtmTimeOffRequestsListComponent } from '../ptm/ptm-time-off-lists';
import { TimeOffPageBase } from './time-off-page-base';
import { VaqTimeOffRequestsListComponent } from '../vaq/vaq-requests';
import { VaqTimeOffContextComponent } from '../vaq/vaq-toa-context';

/** All requests of the product that the user has chosen on the hub. */
@Component({
  selector: 'pla-requests-list-page',
  imports: [
    CoreTimeOffRequestsListComponent,
    PlaSharedModule,
    PtaTimeOffRequestsListComponent,
    PtaTimeOffTeamRequestsListComponent,
    PtmTimeOffRequestsListComponent,
    VaqTimeOffContextComponent,
    VaqTimeOffRequestsListComponent,
  ],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/time-off"
        [pageTitle]="'pellora.Requests' | translate"
        [employeeId]="employeeId()"
        [actions]="actions()" />
      @if (showsVaq()) {
        <vaq-time-off-context />
      }
    </ion-header>
    <ion-content>
      @if (showsCore()) {
        @if (filter.chips().length) {
          <pla-chip-bar
            [chips]="filter.chips()"
            (chipRemoved)="filter.handleChipRemoval($event)"
            (chipSelected)="filter.showFilterDialog()" />
        }
        <core-time-off-requests-list />
      }

      @if (showsVaq()) {
        <vaq-time-off-requests-list />
      }

      @if (product() === 'PTA') {
        <pta-time-off-requests-list />
      }

      @if (product() === 'PTM') {
        <ptm-time-off-requests-list />
      }

      @if (showsTeam()) {
        <pta-time-off-team-requests-list />
      }
    </ion-content>
  `,
})
export class RequestsListPage extends TimeOffPageBase {
  /**
   * Belongs to the full list of requests, named as in the store. The recent requests on the hub
   * have a state of their own and stay unfiltered.
   */
  protected readonly filter = injectCoreFilter('requests');
  /**
   * The filter applies to the core list alone, so the app bar offers no action with the other
   * products.
   */
  protected readonly actions = computed(() => (this.showsCore() ? [this.filter.action] : []));
  /** Managers who have no time off of their own in this product see their team's requests. */
  protected readonly showsTeam = computed(
    () => !this.product() && !this.showsVaq() && this.timeOff.teamProduct() === 'PTA',
  );
}
