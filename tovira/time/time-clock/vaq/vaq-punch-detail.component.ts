/*
 * Shows the times, the booking, the position and any geofence warning of a single punch in a form
 * without a submit button. The opener passes the punch and the finished text for its labor
 * metrics, so nothing is loaded here. The recorded, rounded and manually edited times all go
 * through `inZone` before they are formatted, which keeps them comparable.
 */
import { Component, Input, inject } from '@angular/core';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import moment from 'moment-timezone';
import { VaqTimeHelperService } from '../../vaq/vaq-time-helper.service';
import type { VaqPunch } from './vaq-time-clock-api';
import { VaqTimeClockPipesModule } from './vaq-time-clock.pipes';

/** One punch in a modal, to be read only. */
@Component({
  selector: 'vaq-punch-detail',
  imports: [PlaForms, PlaSharedModule, VaqTimeClockPipesModule],
  template: `
    <pla-form hideSubmitButton [title]="vaqTimeHelperService.getPunchType(punch.type) ?? punch.type | translate">
      @if (punch.geofenceViolation) {
        <pla-warning [label]="'vaq.ta.page.employee.punchClock.outsideGeofence' | translate" />
      }
      <div class="pla-surface pla-divided">
        <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.clockTime' | translate">{{
          inZone(punch.timestamp) | vaqTimeClockDateFormatter
        }}</pla-detail>
        @if (punch.timestampRounded; as time) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.systemAdjusted' | translate">{{
            inZone(time) | vaqTimeClockDateFormatter
          }}</pla-detail>
        }
        @if (punch.timestampUser; as time) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.manualEdit' | translate">{{
            inZone(time) | vaqTimeClockDateFormatter
          }}</pla-detail>
        }
        @if (laborMetrics) {
          <pla-detail [label]="'mobile.punch.laborMetrics' | translate">{{ laborMetrics }}</pla-detail>
        }
        @if (punch.latitude !== null) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.locationDetails' | translate"
            >{{ punch.latitude }}, {{ punch.longitude }}</pla-detail
          >
        }
      </div>
    </pla-form>
  `,
})
export class VaqPunchDetailComponent {
  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  @Input({ required: true }) punch!: VaqPunch;
  /** What the punch is booked on, in words. */
  @Input() laborMetrics = '';

  /**
   * Reads a time in the zone of the punch, or in that of the device if the punch has none. For
   * 2024-02-20T15:00:00Z, a punch in `America/New_York` gives 10:00 even on a phone in Berlin,
   * where the fallback would give 16:00.
   */
  protected inZone(time: string) {
    return this.punch.timeZone ? moment.tz(time, this.punch.timeZone) : moment(time);
  }
}
