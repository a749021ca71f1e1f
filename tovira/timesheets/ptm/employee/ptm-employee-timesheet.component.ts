/*
 * Prepares one employee's pay period for display. The store's load state is the single source: the
 * days are computed from it, with the entries of each day merged by pay code, and the banner and
 * status tables are looked up by numbers from the same timesheet state. The class changes no
 * timesheet itself. From here the user goes on to a single day, or to the attestation form in its
 * read-only mode.
 */
import { Component, computed, inject } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { Store, createSelector } from '@ngrx/store';
import { injectToday } from '@tovira/time';
import {
  getPtmEmployeeTimesheet,
  getPtmTeamTimesheetCurrentEmpId,
  getPtmTimesheetLoad,
  PtmAttestationState,
  PtmHoursPipe,
  type PtmDay,
  type PtmDayPart,
} from '@tovira/time/ptm';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { isPaidByAmount } from '../day/entry-hours';
import { STATUS_LOOKS, formatCurrencySymbol, injectHoursTranslationKey } from '../ptm-timesheet-formats';
import { PtmTotalsComponent } from '../ptm-totals.component';
import { showWantedTimesheet } from '../wanted-timesheet';
import { getTotalBuckets } from './timesheet-totals';

const { REQUIRED, AGREED, DISAGREED, CHANGED_SINCE } = PtmAttestationState;
/**
 * Each number completes a field name, dayOvertime0 to dayOvertime4, and is also the position of
 * that sum in a DayEntry's overtime list.
 */
const OVERTIME_INDICES = [0, 1, 2, 3, 4] as const;

/**
 * A state without an entry here gives undefined, which the type makes readers allow for.
 */
const ATTESTATION_BANNERS: Record<number, { type: string; text: string } | undefined> = {
  [REQUIRED]: { type: 'info', text: 'mobile.time.attestation.required' },
  [AGREED]: { type: 'success', text: 'mobile.time.attestation.agreed' },
  [DISAGREED]: { type: 'warning', text: 'mobile.time.attestation.disagreed' },
  [CHANGED_SINCE]: { type: 'warning', text: 'mobile.time.attestation.changedSince' },
};

/**
 * False both while no timesheet is loaded and while the attestation has no answer yet.
 */
const selectHasAnswer = createSelector(getPtmEmployeeTimesheet, sheet => !!sheet?.attestationDetail?.answer);

/** The entries of a day with the same pay code. */
type DayEntry = Pick<PtmDayPart, 'payCodeId' | 'payCodeDescription' | 'dayRegHours' | 'isMissingPunch'> & {
  amount: number;
  overtime: number[];
};

/**
 * Merges the entries per pay code. Entries with codes 1, 2, 1 and 4, 2, 3 regular hours become
 * two: code 1 with 7 hours and code 2 with 2.
 */
function dayEntriesOf({ entries }: PtmDay): DayEntry[] {
  // The Set keeps the codes in the order in which they first appear, so the merged entries follow
  // the order of the day.
  return [...new Set(entries.map(({ payCodeId }) => payCodeId))].map(payCodeId => {
    const parts = entries.filter(part => part.payCodeId === payCodeId);
    // A missing value counts as 0, so the sums are numbers even if no part has the field.
    const sum = (valueOf: (part: PtmDayPart) => number | undefined) =>
      parts.reduce((total, part) => total + (valueOf(part) ?? 0), 0);
    // Each code was taken from the entries, so parts has at least one element and parts[0] exists.
    return {
      payCodeId,
      payCodeDescription: parts[0].payCodeDescription,
      dayRegHours: sum(part => part.dayRegHours),
      amount: sum(part => part.amount),
      overtime: OVERTIME_INDICES.map(index => sum(part => part[`dayOvertime${index}`])),
      isMissingPunch: parts.some(part => part.isMissingPunch),
    };
  });
}

/** One employee's period: attestation, totals and days. */
@Component({
  selector: 'ptm-employee-timesheet',
  imports: [PlaSharedModule, PtmTotalsComponent, ZuvBanner],
  templateUrl: './ptm-employee-timesheet.component.html',
  styleUrl: './ptm-employee-timesheet.component.css',
})
export class PtmEmployeeTimesheetComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly navigation = inject(NavigationDataService);
  private readonly hours = inject(PtmHoursPipe);
  private readonly empId = this.store.selectSignal(getPtmTeamTimesheetCurrentEmpId);

  protected readonly wanted = showWantedTimesheet();
  protected readonly load = this.store.selectSignal(getPtmTimesheetLoad);
  protected readonly displayAttestationDetailsLink$ = this.store.select(selectHasAnswer);
  /**
   * Empty while the load has no value, so that the readers need no check for null.
   */
  protected readonly days = computed(
    () => this.load().value?.days.map(day => ({ date: day.date, entries: dayEntriesOf(day) })) ?? [],
  );
  /**
   * Looks into the days, because a timesheet also lists days without entries and the length of the
   * list would tell nothing.
   */
  protected readonly hasEntries = computed(() => this.days().some(({ entries }) => entries.length));
  protected readonly today = injectToday();
  protected readonly banners = ATTESTATION_BANNERS;
  protected readonly statusLooks = STATUS_LOOKS;
  protected readonly getTotalBuckets = getTotalBuckets;
  protected readonly getHoursTranslationKey = injectHoursTranslationKey();
  protected readonly formatCurrencySymbol = formatCurrencySymbol;
  protected readonly isPaidByAmount = isPaidByAmount;

  protected viewAttestation(): void {
    // The import runs when the form is opened, which keeps the form's code out of this component's
    // bundle.
    const load = () =>
      import('./ptm-verify-timesheet-form.component').then(file => file.PtmVerifyTimesheetFormComponent);
    void this.forms.open(load, { viewOnly: true });
  }

  protected showMissingPunchIcon({ isMissingPunch }: DayEntry): boolean {
    return !!isMissingPunch;
  }

  protected formatHours(hours: number): string {
    return this.hours.transform(hours);
  }

  /**
   * Passes the employee along with the day. The store's null becomes undefined, since the
   * parameter is optional rather than nullable.
   */
  protected openDay(currentDate: string): void {
    this.navigation.forward('PtmTimesheetDayPage', { queryParams: { empId: this.empId() ?? undefined, currentDate } });
  }
}
