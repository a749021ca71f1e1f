import { Component } from '@angular/core';
import { PageLoads, PtaSharedModule } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { PtaTimesheetsModule } from '../pta/pta-timesheets.module';
import { PtmTimesheetsComponentsModule } from '../ptm/ptm-timesheets-components.module';
import { VaqTeamTimesheetsHeaderComponent } from '../vaq/team/vaq-team-timesheets-header.component';
import { VaqTeamTimesheetsComponent } from '../vaq/team/vaq-team-timesheets.component';
import { TimesheetsPageBase } from './timesheets-page-base';

/** The timesheets of a manager's team. */
@Component({
  selector: 'pla-team-timesheets-page',
  imports: [
    PlaSharedModule,
    PtaSharedModule,
    PtaTimesheetsModule,
    PtmTimesheetsComponentsModule,
    VaqTeamTimesheetsComponent,
    VaqTeamTimesheetsHeaderComponent,
  ],
  providers: [PageLoads],
  template: `
    @if (showsPta()) {
      <pta-error-detection>
        <ion-header><pta-team-timesheets-header /></ion-header>
        <ion-content
          ><pla-section><pta-team-timesheets-list /></pla-section
        ></ion-content>
      </pta-error-detection>
    } @else {
      <ion-header>
        <ptm-team-timesheets-header *plaRequiredFlags="flags.ptm" />

        <vaq-team-timesheets-header *plaRequiredFlags="flags.vaq" />
      </ion-header>
      <ion-content>
        <pla-section>
          <ptm-team-timesheets-list *plaRequiredFlags="flags.ptm" />

          <vaq-team-timesheets *plaRequiredFlags="flags.vaq" />
        </pla-section>
      </ion-content>
    }
  `,
})
export class TeamTimesheetsPage extends TimesheetsPageBase {
  constructor() {
    super({
      pta: ['PTA_TEAM_TIMESHEET_VIEW'],
      ptm: ['PTM_TEAM_TIMESHEET_VIEW'],
      vaq: ['VAQ_TEAM_TIMESHEET_APPROVAL_VIEW'],
    });
  }
}
