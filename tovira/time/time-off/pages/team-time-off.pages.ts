import { Component, Directive, inject } from '@angular/core';
import { LoadingPage, PageLoads } from '../../pages/page-loads';
import { PtaTeamTimeOffComponent } from '../pta/pta-time-off-lists';
import { PtmTeamTimeOffDetailComponent } from '../ptm-team/ptm-team-time-off-detail.component';
import { PtmTeamTimeOffListComponent } from '../ptm-team/ptm-team-time-off-list.component';
import { PtmTeamTimeOffOverviewComponent } from '../ptm-team/ptm-team-time-off-overview.component';
import { TimeOffService } from '../time-off.service';
import { VaqTeamTimeOffApprovalsComponent } from '../vaq/vaq-approvals';

/** A manager's pages. The component of each product brings its own `ion-header` and `ion-content`. */
@Directive()
abstract class TeamPageBase extends LoadingPage {
  protected readonly product = inject(TimeOffService).teamProduct;
}

@Component({
  selector: 'pla-team-time-off-page',
  imports: [PtaTeamTimeOffComponent, PtmTeamTimeOffOverviewComponent, VaqTeamTimeOffApprovalsComponent],
  providers: [PageLoads],
  template: `
    @switch (product()) {
      @case ('VAQ') {
        <vaq-team-time-off-approvals class="ion-page" />
      }
      @case ('PTA') {
        <pta-team-time-off class="ion-page" />
      }
      @case ('PTM') {
        <ptm-team-time-off-overview class="ion-page" />
      }
    }
  `,
})
export class TeamTimeOffPage extends TeamPageBase {}

@Component({
  selector: 'pla-team-time-off-requests-list-page',
  imports: [PtaTeamTimeOffComponent, PtmTeamTimeOffListComponent, VaqTeamTimeOffApprovalsComponent],
  providers: [PageLoads],
  template: `
    @switch (product()) {
      @case ('VAQ') {
        <vaq-team-time-off-approvals class="ion-page" />
      }
      @case ('PTA') {
        <pta-team-time-off class="ion-page" />
      }
      @case ('PTM') {
        <ptm-team-time-off-list class="ion-page" />
      }
    }
  `,
})
export class TeamTimeOffRequestsListPage extends TeamPageBase {}

@Component({
  selector: 'pla-team-time-off-detail-page',
  imports: [PtmTeamTimeOffDetailComponent, VaqTeamTimeOffApprovalsComponent],
  providers: [PageLoads],
  template: `
    @switch (product()) {
      @case ('VAQ') {
        <vaq-team-time-off-approvals class="ion-page" />
      }
      @case ('PTM') {
        <ptm-team-time-off-detail class="ion-page" />
      }
    }
  `,
})
export class TeamTimeOffDetailPage extends TeamPageBase {}
