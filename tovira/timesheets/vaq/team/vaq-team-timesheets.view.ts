/*
 * Puts the header in the fixed Ionic bar and the timesheets in the scrolling content below it,
 * without passing an input to either of them.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqTeamTimesheetsHeaderComponent } from './vaq-team-timesheets-header.component';
import { VaqTeamTimesheetsComponent } from './vaq-team-timesheets.component';

@Component({
  selector: 'vaq-team-timesheets-view',
  imports: [PlaSharedModule, VaqTeamTimesheetsComponent, VaqTeamTimesheetsHeaderComponent],
  template: `
    <ion-header><vaq-team-timesheets-header /></ion-header>
    <ion-content>
      <pla-section><vaq-team-timesheets /></pla-section>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class VaqTeamTimesheetsView {}
