/*
 * Shows an employee's week as a total with its status, a way into the code summary, and a row for
 * each day that leads to the day's page. The week comes from `ShownTimesheet`, and the days and
 * their confirmation are derived from it, so a newly loaded timesheet updates the rows without
 * further calls. Rights decide whether the code summary is offered, and its modal is fetched only
 * when it is opened.
 */
import { Component, computed, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import {
  absenceOf,
  hasEntries,
  isAttested,
  PtaEmployeeTimesheetsPageEntered,
  PtaTimesheetElement,
  workDayOf,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { FormOpener, PlaSharedModule, STATUS_TONES, type StatusTone } from '@tovira/ui';
import { PtaTimesheetsMinutesPipe } from '../pta-timesheets.pipes';
import { ShownTimesheet, injectTimesheetRights } from '../shown-timesheet';
import { PtaTimesheetStatusLinesComponent } from './pta-timesheet-status-lines.component';

/**
 * Looked up by the timesheet's `statusLabel`, which is a translation key. The type admits
 * undefined because other labels have no entry; the template gives those the tone 'neutral'.
 */
const TONES: Record<string, StatusTone | undefined> = {
  'pta.mob_authorize': STATUS_TONES.approved,
};

/** One employee's week: its total and its days. */
@Component({
  selector: 'pta-employee-timesheet',
  imports: [PlaSharedModule, PtaTimesheetStatusLinesComponent, PtaTimesheetsMinutesPipe],
  template: `
    <pla-infinite-list
      lblEmptyToken="pta.mob_no_records_found"
      lblErrorToken="pta.timesheets.load_failed"
      [wrapInCard]="false"
      [items]="days()"
      [state]="shown.state()"
      (refreshData)="shown.reload()">
      @if (shown.timesheet(); as timesheet) {
        <div class="pla-surface pla-divided">
          <div class="total">
            <pla-figure [label]="'pta.timesheets.hours_worked' | translate">{{
              { minutes: timesheet.totalMinsWorked } | ptaTimesheetsMinutes: true
            }}</pla-figure>
            @if (timesheet.statusLabel; as status) {
              <pla-status [tone]="tones[status] ?? 'neutral'">{{ status | translate }}</pla-status>
            }
          </div>
          @if (maySeeCodes()) {
            <zuv-list-item (zuvListItemClicked)="showCodeSummary()">
              <p class="zuv-line-primary">{{ 'pta.timesheets.code_summary' | translate }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </div>
        <div class="pla-surface pla-divided" role="list">
          @for (day of days(); track day.id) {
            <zuv-list-item data-automation="timesheet-day" (zuvListItemClicked)="gotoDay(day)">
              <p class="zuv-line-primary">{{ workDayOf(day) | plaDate: 'materialDate' }}</p>
              <p class="zuv-line-tertiary">{{ absenceIn(day) }}</p>
              <div>
                @if (hasEntries(day)) {
                  <pta-timesheet-status-lines [workSummaries]="[day]" [showsPending]="isAnyConfirmed()" />
                }
              </div>
              <span slot="right" class="pla-number">{{ { minutes: day.wrkMins } | ptaTimesheetsMinutes: true }}</span>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </div>
      }
    </pla-infinite-list>
  `,
  styles: `
    .total {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      padding-inline: var(--pla-gap);
    }

    /* With large text, the status is below the hours. */
    .total pla-status {
      margin-block: var(--zuv_ref_spacing_08);
    }
  `,
})
export class PtaEmployeeTimesheetComponent {
  private readonly navigation = inject(NavigationDataService);
  private readonly rights = injectTimesheetRights();
  private readonly forms = inject(FormOpener);

  /**
   * This component passes its page action to `keepLoaded`. The header and the decisions create
   * their own `ShownTimesheet` without that call.
   */
  protected readonly shown = new ShownTimesheet().keepLoaded(PtaEmployeeTimesheetsPageEntered());
  /**
   * Empty while there is no timesheet, so that the signals and the list can use it without a null
   * check.
   */
  protected readonly days = computed(() => this.shown.timesheet()?.workSummaries ?? []);
  /** Only then do the other days say that they aren't. */
  protected readonly isAnyConfirmed = computed(() => this.days().some(day => isAttested(day, 'APPROVE', 'RESOLVED')));
  /**
   * The right to see is enough here, because the summary only displays minutes.
   */
  protected readonly maySeeCodes = computed(() => this.rights.maySee(PtaTimesheetElement.codeSummary));
  /**
   * A template reaches only members of its class, so the imported functions and the constant are
   * repeated as fields.
   */
  protected readonly tones = TONES;
  protected readonly workDayOf = workDayOf;
  protected readonly hasEntries = hasEntries;

  /** On a day without work, the details say why, such as a holiday. */
  protected absenceIn(day: PtaWorkSummary): string | undefined {
    // An absence comes first. Without one, a day of 480 minutes gives undefined, while a day of 0
    // minutes gives the name of the first detail's time code, if there is one.
    return (absenceOf(day) ?? (day.wrkMins ? null : day.workDetails?.at(0)?.timecode))?.locName;
  }

  /**
   * The address parameters come from `queryOf`, so the day's page is told which day of the shown
   * timesheet was tapped.
   */
  protected gotoDay(day: PtaWorkSummary): void {
    this.navigation.forward('PtaTimesheetDayPage', { queryParams: this.shown.queryOf(day) });
  }

  protected showCodeSummary(): void {
    const params = this.shown.params();
    // The modal sends its request with these as soon as it starts, so it can't be opened without
    // them.
    if (!params) return;
    // The dynamic import keeps the modal's code from loading with this page. A static import of
    // the same module here would undo that.
    const load = () => import('./pta-code-summary').then(file => file.PtaCodeSummaryModalComponent);
    // The key `params` has to match the name of the modal's input.
    void this.forms.open(load, { params });
  }
}
