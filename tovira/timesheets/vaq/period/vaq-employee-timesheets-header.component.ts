/*
 * Shows whose timesheet is open, lets the user step through periods and offers the forms for
 * copying and for viewing changes. The arrows dispatch actions; the requested period then changes
 * in the store and the loaded one follows. The period signal joins the two and controls the
 * status, the actions and the page's address. An effect writes the loaded period back to the query
 * parameters, so the address matches what is shown.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { injectPage, injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import {
  vaqApiLoadTimesheetChanges,
  VaqCompanyRowComponent,
  vaqEmployeeTimesheetsNextDates,
  vaqEmployeeTimesheetsPreviousDates,
} from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule, initialsOf, type AppBarAction } from '@tovira/ui';
import { injectEmployeeName } from '../core/employee-name';
import { injectMayEdit } from '../core/may-edit';
import { STATUS_TEXTS } from '../core/status-texts';
import { VaqHelperService } from '../core/vaq-helper.service';
import * as Select from '../core/vaq-timesheet.selectors';

/**
 * The employee, the period and its status. Reads the store and not the page's first address, because Ionic reuses the
 * page for the next employee.
 */
@Component({
  selector: 'vaq-employee-timesheets-header',
  imports: [PlaSharedModule, VaqCompanyRowComponent],
  template: `
    <pla-app-bar
      [defaultHref]="isManagerLoggedIn() ? teamHref() : '/home'"
      [pageTitle]="'mobile.home.timesheets' | translate"
      [subtitle]="employeeName()"
      [actions]="actions()">
      @if (timesheetEmployee(); as employee) {
        <pla-person-avatar aria-hidden="true" size="s" [employee]="employee" />
      }
    </pla-app-bar>
    @if (!isManagerLoggedIn()) {
      <vaq-company-row product="ta" />
    }
    @if (loaded() || !errors()) {
      <pla-date-range-toolbar
        [dateRange]="requested()"
        [disablePreviousArrow]="dateRangeLoading() || !previous()"
        [disableNextArrow]="dateRangeLoading() || !next()"
        (moveBack)="previousDates()"
        (moveForward)="nextDates()" />
    }
    @if (!errors()) {
      <div class="status">
        <p>
          @if (period() && status(); as status) {
            <pla-status [tone]="statusTexts[status]?.tone ?? 'neutral'">{{
              statusTexts[status]?.key ?? status | translate
            }}</pla-status>
          } @else {
            <!-- Keeps the header's height while the status loads. -->
            <pla-status class="waiting" aria-hidden="true">&nbsp;</pla-status>
          }
        </p>
      </div>
    }
  `,
  styles: `
    .status {
      background: var(--zuv_sys_color_surface_light);
    }
    .status p {
      box-sizing: border-box;
      max-width: var(--pla-column);
      margin: 0 auto;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
    }
    .waiting {
      visibility: hidden;
    }
  `,
})
export class VaqEmployeeTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly vaqHelperService = inject(VaqHelperService);
  private readonly forms = inject(FormOpener);
  private readonly mayEdit = injectMayEdit();
  private readonly employeeId = this.store.selectSignal(Select.selectOpenedEmployeeId);
  private readonly personaId = this.store.selectSignal(Select.selectPersonaId);
  private readonly allowed = this.store.selectSignal(Select.selectAllowedActions);
  private readonly durationTimeFormatDisplayOption = this.store.selectSignal(Select.selectDurationOption);

  /**
   * A status without an entry here is still displayed: the template falls back to the neutral tone
   * and uses the status itself as the translation key.
   */
  protected readonly statusTexts = STATUS_TEXTS;
  protected readonly isManagerLoggedIn = this.store.selectSignal(Select.selectIsManager);
  protected readonly employeeName = injectEmployeeName();
  protected readonly timesheetEmployee = computed(() => {
    // The avatar needs both values, so it is left out until the id and a name with initials are
    // known.
    const [id, initials] = [this.employeeId(), initialsOf(this.employeeName())];
    return id && initials ? { id, initials } : null;
  });
  protected readonly status = this.store.selectSignal(Select.selectStatus);
  protected readonly errors = this.store.selectSignal(Select.selectTimesheetLoadingErrors);
  /**
   * Once a period has been loaded, the date toolbar stays even after a failure, so the user can
   * move on to another period. If the first load fails, nothing is loaded and the toolbar is
   * hidden.
   */
  protected readonly loaded = this.store.selectSignal(Select.selectPeriod);
  /**
   * The toolbar shows this one, so its range can change before the new timesheet has arrived.
   */
  protected readonly requested = this.store.selectSignal(Select.selectRequestedPeriod);
  /** Null while another period is loading, or has failed to load. */
  protected readonly period = computed(() => {
    const requested = this.requested();
    // Both dates of the request must be known before the loaded period counts. The status, the
    // actions and the address then wait together and do not mix two periods.
    return requested?.startDate && requested.endDate ? this.loaded() : null;
  });
  /** For a page that was opened by its address. */
  protected readonly teamHref = computed(() => {
    const date = this.loaded()?.startDate;
    return date ? `/team-timesheets?date=${date}` : '/team-timesheets';
  });
  /**
   * Without a neighbouring date the arrow on that side is disabled, as are both arrows while the
   * date ranges load.
   */
  protected readonly previous = this.store.selectSignal(Select.selectVaqEmployeePreviousTimesheetEndDate);
  protected readonly next = this.store.selectSignal(Select.selectVaqEmployeeNextTimesheetStartDate);
  protected readonly dateRangeLoading = this.store.selectSignal(Select.selectDateRangeLoading);
  protected readonly actions = computed((): AppBarAction[] => {
    // Both actions concern a loaded period, so the app bar has none until there is one.
    if (!this.period()) return [];
    const copy = {
      label: { translationKey: 'vaq.ta.domain.timesheet.action.copyFrom' },
      handler: () => this.displayCopyFromModal(),
    };
    const changes = {
      label: { translationKey: 'vaq.ta.domain.timesheet.action.viewChanges' },
      handler: () => this.displayViewChangesModal(),
    };
    // Copying needs the right to edit as well as the store's permission for this timesheet.
    // Viewing the changes needs neither.
    return this.mayEdit() && this.allowed().copy ? [copy, changes] : [changes];
  });

  constructor() {
    // These inject functions need an injection context, so they are called here and not inside the
    // effect's callback.
    const page = injectPage();
    const router = inject(Router);
    const [startDate, endDate] = [injectQuery('startDate'), injectQuery('endDate')];
    effect(() => {
      // Read first, so the effect depends on the period even when it returns early. As || stops at
      // the first condition that holds, a signal that blocked the update has been read and brings
      // the effect back when it changes.
      const period = this.period();
      // Until the navigation ends, this is still the period of an earlier visit.
      if (!period || router.currentNavigation() || !page.isShown() || this.dateRangeLoading() || this.errors()) return;
      // Without untracked, reading the query signals would make the effect depend on them, and a
      // changed address alone would run it again.
      untracked(() => {
        // Each parameter is set only if it differs, so if just the end has changed, just endDate
        // is written.
        if (startDate() !== period.startDate) startDate.set(period.startDate);
        if (endDate() !== period.endDate) endDate.set(period.endDate);
      });
    });
  }

  /**
   * Carries no date: the target period is determined from the store, and the arrow's disabled
   * state guards the call.
   */
  protected previousDates(): void {
    this.store.dispatch(vaqEmployeeTimesheetsPreviousDates());
  }

  protected nextDates(): void {
    this.store.dispatch(vaqEmployeeTimesheetsNextDates());
  }

  private displayCopyFromModal(): void {
    void this.forms.open(() => import('../forms/vaq-period-forms').then(file => file.VaqCopyFromFormComponent));
  }

  private displayViewChangesModal(): void {
    const period = this.period();
    // The action exists only with a period, but this runs at the tap, when the period may have
    // become null again.
    if (!period) return;
    // Both loads start before the form opens and are not awaited. The form reads their results
    // from the store, so it can appear while they are still running.
    this.store.dispatch(vaqApiLoadTimesheetChanges({ ...period, isManager: this.isManagerLoggedIn() }));
    // The changes form needs the metrics to recognise their fields and add the code to each
    // choice's description.
    this.vaqHelperService.VaqApiLoadAllLaborMetrics(this.personaId());
    // The spread period fills the form's required startDate and endDate. These values are taken at
    // opening and do not follow the header afterwards.
    void this.forms.open(
      () => import('./vaq-timesheet-changes.component').then(file => file.VaqTimesheetChangesComponent),
      { ...period, durationTimeFormatDisplayOption: this.durationTimeFormatDisplayOption() },
    );
  }
}
