/*
 * Places the header above the scrolling content and hands the scroll events of `ion-content` to
 * the schedule inside it, which gets none of its own from that container.
 */
import { Component, viewChild } from '@angular/core';
import type { ScrollCustomEvent } from '@ionic/core/components';
import { PlaSharedModule } from '@tovira/ui';
import { VaqTeamScheduleHeaderComponent } from './team-schedule-header.component';
import { VaqTeamScheduleComponent } from './team-schedule.component';

@Component({
  selector: 'vaq-team-schedule-view',
  imports: [PlaSharedModule, VaqTeamScheduleComponent, VaqTeamScheduleHeaderComponent],
  template: `
    <ion-header><vaq-team-schedule-header /></ion-header>
    <ion-content [scrollEvents]="true" (ionScroll)="scrolling($event)"><vaq-team-schedule /></ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class VaqTeamScheduleView {
  /**
   * Reading this throws before the view exists; the scroll handler runs only after that.
   */
  private readonly teamSchedule = viewChild.required(VaqTeamScheduleComponent);

  protected scrolling(event: Event): void {
    this.teamSchedule().scrolling(event as ScrollCustomEvent);
  }
}
