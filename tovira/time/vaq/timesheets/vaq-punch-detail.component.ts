/*
 * Shows one punch with its times, labor metrics and place, and offers to edit or delete it as far
 * as the inputs permit. Editing only closes the modal with a result for its opener, while deleting
 * asks for confirmation and then dispatches a save whose request is flagged as deleted. Both go
 * through the one submission object, which the form in the template also uses. Times and the day
 * are formatted in the punch's own time zone.
 */
import { Component, Input, NgModule, computed, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { DialogService } from '@frame/ui/dialog.service';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { Store } from '@ngrx/store';
import { PlaDatePipe, PlaForms, PlaSharedModule, deleteAction, editAction, titleLine } from '@tovira/ui';
import { injectVaqSubmission } from '../vaq-form-submission';
import { VaqTimeHelperService } from '../vaq-time-helper.service';
import { timeOfPunch, type VaqTimesheetPunch } from './vaq-timesheets-api';
import {
  vaqApiSaveTimesheetPunch,
  vaqApiSaveTimesheetPunchFailure,
  vaqApiSaveTimesheetPunchSuccess,
} from './vaq-timesheets.actions';
import { selectVaqShownTimesheet } from './vaq-timesheets.slice';

/** The address that opens a place in the platform's map application. */
export function mapAddressOf(userAgent: string, latitude: number, longitude: number): string {
  // `Number` lets nothing but a number into the address: 52.5 and 13.4 give "52.5,13.4", and other
  // text would become "NaN".
  const place = `${Number(latitude)},${Number(longitude)}`;
  // The place is repeated in `q` because the bare coordinates only center the map, while the query
  // also marks the spot.
  if (/Android/.test(userAgent)) return `geo:${place}?q=${place}`;
  // iPads can report themselves as "Macintosh", so that name has to stay in the test along with
  // "iPad".
  if (/iPhone|iPad|Macintosh/.test(userAgent)) return `maps://?q=${place}`;
  // Other systems get a web page, which needs no map application.
  return `https://www.openstreetmap.org/?mlat=${Number(latitude)}&mlon=${Number(longitude)}`;
}

/** One punch in a modal, which closes with "edit" if the user wants to change it. On the clock page it is read-only. */
@Component({
  selector: 'vaq-punch-detail',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      hideSubmitButton
      [title]="getPunchType() | translate"
      [subtitle]="[employeeName, day]"
      [submission]="submission"
      [actions]="actions()">
      <div class="pla-surface pla-divided">
        <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.clockTime' | translate">
          {{ formatPunchTime(punch.timestamp) }}
          @if (hasWarning || hasError) {
            <p>
              <zuv-icon
                aria-hidden="true"
                [name]="hasError ? 'alert-circle-sharp' : 'warning-sharp'"
                [color]="hasError ? 'important' : 'warning'" />
              {{ getWarningTranslationKey() | translate }}
            </p>
          }
        </pla-detail>
        @if (punch.timestampRounded; as time) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.systemAdjusted' | translate">{{
            formatPunchTime(time)
          }}</pla-detail>
        }
        @if (punch.timestampUser; as time) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.punchDetail.manualEdit' | translate">{{
            formatPunchTime(time)
          }}</pla-detail>
        }
        @if (lmMapKeysCount) {
          <pla-detail [label]="'mobile.punch.laborMetrics' | translate">{{ laborMetrics }}</pla-detail>
        }
        @if (place; as place) {
          <zuv-list-item (zuvListItemClicked)="openMaps(place.latitude, place.longitude)">
            <p class="zuv-line-primary">{{ formatLocationDetails(place.longitude, place.latitude) }}</p>
            <p class="zuv-line-tertiary">
              {{ 'vaq.ta.page.employee.timesheet.punchDetail.locationDetails' | translate }}
            </p>
            <zuv-icon slot="right" name="location-sharp" aria-hidden="true" />
          </zuv-list-item>
        }
      </div>
    </pla-form>
  `,
  styles: `
    .pla-surface {
      margin-inline: 0;
    }
    pla-detail p {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
      margin: var(--zuv_ref_spacing_04) 0 0;
    }
  `,
})
export class VaqPunchDetailComponent {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly dates = inject(PlaDatePipe);
  private readonly links = inject(OpenUrlWindowService);
  private readonly userAgent = inject(pageWindow).navigator.userAgent;
  private readonly dialogs = inject(DialogService);
  /** Null on the clock page, where the punch is read-only. */
  private readonly timesheet = inject(Store).selectSignal(selectVaqShownTimesheet)();

  @Input({ required: true }) punch!: VaqTimesheetPunch;
  /** The day allows adding, changing and deleting punches. */
  @Input() canEditPunch = false;
  /** The day allows changing what time is booked on. */
  @Input() canEdit = false;
  @Input() fromTimeClock = false;
  @Input() laborMetricDisplayType?: string;
  /** Undefined for the user's own punch. */
  @Input() employeeName?: string;

  protected readonly submission = injectVaqSubmission('ta');
  /**
   * The inputs are plain fields and not signals, so this is worked out at the first reading and
   * then kept. They must be set before the form is first rendered.
   */
  protected readonly actions = computed(() => {
    // With `canEdit` alone, only the labor metrics could change, so a punch without any offers no
    // editing. For example, `canEdit` true, `canEditPunch` false and two metrics give edit but not
    // delete; with no metrics the list is empty.
    const mayEdit = !this.fromTimeClock && (this.canEditPunch || (this.canEdit && this.lmMapKeysCount > 0));
    return [
      ...(mayEdit ? [editAction(() => this.editPunch())] : []),
      ...(mayEdit && this.canEditPunch ? [deleteAction(() => this.deletePunch())] : []),
    ];
  });

  /**
   * A missing map counts as 0, which also hides the labor metrics row.
   */
  protected get lmMapKeysCount(): number {
    return Object.keys(this.punch.lmMap ?? {}).length;
  }

  protected get laborMetrics(): string {
    return this.vaqTimeHelperService.laborMetricsText(this.punch.lmMap, this.laborMetricDisplayType);
  }

  protected get hasWarning(): boolean {
    return this.punch.geofenceViolation === 'WARNING';
  }

  protected get hasError(): boolean {
    return this.punch.geofenceViolation === 'ERROR';
  }

  /**
   * Compares with null instead of testing for truth, because 0 is a valid coordinate: latitude 0
   * and longitude 6.6 still give a place.
   */
  protected get place() {
    const { latitude, longitude } = this.punch;
    return latitude == null || longitude == null ? null : { latitude, longitude };
  }

  /**
   * Follows the corrected time if there is one, so a correction past midnight moves the day in the
   * subtitle too. The zone matters as well: 23:30 UTC is already the next day two hours further
   * east.
   */
  protected get day(): string {
    return this.dates.transform(timeOfPunch(this.punch), 'EEEE, MMMM d', this.punch.timeZone);
  }

  /**
   * A type that the helper doesn't know falls back to its raw code, which the template then passes
   * to `translate`.
   */
  protected getPunchType(): string {
    return this.vaqTimeHelperService.getPunchType(this.punch.type) ?? this.punch.type;
  }

  /**
   * Warnings and errors share this text; only the icon and its color tell them apart.
   */
  protected getWarningTranslationKey(): string {
    return 'vaq.ta.page.employee.punchClock.outsideGeofence';
  }

  protected formatPunchTime(time: string): string {
    return this.vaqTimeHelperService.timeOfDay(time, this.punch.timeZone);
  }

  /**
   * Takes the longitude first but prints the latitude first: (13.404954, 52.520008) becomes
   * "52.52001, 13.40495". The rounding is for display only, as the map gets the full values.
   */
  protected formatLocationDetails(longitude: number, latitude: number): string {
    return [latitude, longitude].map(degrees => Number(degrees).toFixed(5)).join(', ');
  }

  /**
   * The latitude comes first here, unlike in `formatLocationDetails`. Both are numbers, so the
   * compiler won't notice a swap.
   */
  protected openMaps(latitude: number, longitude: number): void {
    this.links.openInSystemBrowser(mapAddressOf(this.userAgent, latitude, longitude));
  }

  protected editPunch(): void {
    void this.submission.close('edit');
  }

  /**
   * Without confirmation nothing is sent and the modal stays open.
   */
  protected async deletePunch(): Promise<void> {
    const about = titleLine(this.employeeName, this.day);
    if (!(await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', about, confirm: 'pellora.Delete' }))) return;
    // The request type requires fields that a punch may lack, so missing ones become null or false
    // here.
    const { id, timestamp, type, timeZone = null, manuallyCreated = false, timestampUser = null } = this.punch;
    const lmMap = this.punch.lmMap ?? null;
    // Carries the whole punch and not just its id, since adding, changing and deleting share one
    // request shape. `deleted` is what makes it a deletion.
    const request = { id, timestamp, type, timeZone, manuallyCreated, timestampUser, deleted: true, lmMap };
    // The outer `type` stays "edit" even for a deletion. The timesheet was read once when the
    // component was created, so the request belongs to the one shown at that moment; it is
    // non-null because the clock page offers no delete action.
    await this.submission.send(
      vaqApiSaveTimesheetPunch({ timesheet: this.timesheet!, request, type: 'edit' }),
      vaqApiSaveTimesheetPunchSuccess,
      vaqApiSaveTimesheetPunchFailure,
    );
  }
}

/** Holds the component of a punch's details. @public */
@NgModule({ imports: [VaqPunchDetailComponent], exports: [VaqPunchDetailComponent] })
export class VaqTimesheetsModule {}
