/*
 * Puts the team's header above its list; display: contents leaves the host without a box, so
 * ion-header and ion-content are laid out as if they were direct children of the element around
 * it.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtmTeamTimesheetsHeaderComponent } from './ptm-team-timesheets-header.component';
import { PtmTeamTimesheetsListComponent } from './ptm-team-timesheets-list.component';

@Component({
  selector: 'ptm-team-timesheets-view',
  imports: [PlaSharedModule, PtmTeamTimesheetsHeaderComponent, PtmTeamTimesheetsListComponent],
  template: `
    <ion-header><ptm-team-timesheets-header /></ion-header>
    <ion-content>
      <pla-section><ptm-team-timesheets-list /></pla-section>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class PtmTeamTimesheetsView {}
