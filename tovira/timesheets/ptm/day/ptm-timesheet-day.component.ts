/*
 * Shows one day of a timesheet and opens the form in which its entries are added or changed.
 * timesheetDayOf sorts the entries into three lists, and the component takes the result as its
 * only input. The texts, the action for adding and the view model of a new entry are all derived
 * from that input, so they follow when a reloaded timesheet comes in. The form is loaded on
 * demand, through one method for new and existing entries alike.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  getPtmTimesheetBusy,
  PtmHoursPipe,
  PtmTimesheetStatus,
  type PtmDay,
  type PtmDayPart,
  type PtmTimesheet,
  type PtmTimesheetSettings,
} from '@tovira/time/ptm';
import {
  FormOpener,
  PlaSharedModule,
  PlaTimePipe,
  PlaTimeRangePipe,
  TitleCasePipe,
  withoutOffset,
  type AppBarAction,
} from '@tovira/ui';
import { formatCurrencySymbol, injectHoursTranslationKey, sumOf, type TotalBucket } from '../ptm-timesheet-formats';
import { PtmTotalsComponent } from '../ptm-totals.component';
import { hoursOfEntry, isPaidByAmount } from './entry-hours';
import { viewModelOf, type EntryViewModel } from './entry-rules';

/**
 * A day together with what its display needs from the timesheet. Each entry of the day is in
 * exactly one of the three lists.
 */
interface TimesheetDay extends PtmDay {
  timesheet: PtmTimesheet;
  empId: number;
  /** True if a manager looks at the day. */
  showName: boolean;
  currencySymbol?: string;
  settings?: PtmTimesheetSettings;
  times: PtmDayPart[];
  /** The quantity entries. */
  parts: PtmDayPart[];
  amounts: PtmDayPart[];
}

export function timesheetDayOf(timesheet: PtmTimesheet, day: PtmDay, showName: boolean): TimesheetDay {
  const { empId, settings } = timesheet;
  // The order of the three filters decides where an entry goes. A quantity comes first: an entry
  // with 5 pieces and an amount of 20 is listed under parts alone. An entry with neither, or with
  // an amount that isn't how it is paid, ends up in times, so none is lost.
  const parts = day.entries.filter(({ quantityGoods }) => quantityGoods);
  const amounts = day.entries.filter(entry => entry.amount && !entry.quantityGoods && isPaidByAmount(entry, settings));
  const times = day.entries.filter(entry => !parts.includes(entry) && !amounts.includes(entry));
  return {
    ...day,
    timesheet,
    empId,
    showName,
    settings,
    currencySymbol: settings?.currencySymbol,
    times,
    parts,
    amounts,
  };
}

/** One day of a timesheet: its totals and its entries. */
@Component({
  selector: 'ptm-timesheet-day',
  imports: [PlaSharedModule, PtmHoursPipe, PtmTotalsComponent],
  templateUrl: './ptm-timesheet-day.component.html',
})
export class PtmTimesheetDayComponent {
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly times = inject(PlaTimePipe);
  private readonly ranges = inject(PlaTimeRangePipe);
  private readonly hours = inject(PtmHoursPipe);

  readonly day = input.required<TimesheetDay>();

  private readonly isLoading = inject(Store).selectSignal(getPtmTimesheetBusy);
  /**
   * Without an entry as the fourth argument, the view model describes a new one. It may be
   * missing, which timeActions treats like one that can't be edited.
   */
  protected readonly newEntry = computed(() => viewModelOf(this.day().timesheet, this.day().showName, this.day().date));
  /** Why nothing can be added. */
  protected readonly lockedText = computed(() => {
    // An approval locks the timesheet for everyone, so it's tested first. A submission is given as
    // the reason to employees only; a manager gets the general text instead.
    const { timesheet, showName: isManager } = this.day();
    if (timesheet.statusId === PtmTimesheetStatus.APPROVED) return 'mobile.time.timesheetApproved';
    return timesheet.statusId === PtmTimesheetStatus.SUBMITTED && !isManager
      ? 'mobile.time.timesheetSubmitted'
      : 'mobile.ptm.timesheets.readOnly';
  });
  protected readonly timeActions = computed((): AppBarAction[] => {
    const entry = this.newEntry();
    if (!entry?.canEdit) return [];
    return [
      {
        label: { translationKey: 'mobile.time.addTime' },
        isPrimary: true,
        isBusy: this.isLoading(),
        // A new entry is passed as it is, since there is no stored state that could change while
        // the form is open.
        handler: () => this.presentForm({ vm: entry }),
      },
    ];
  });
  protected readonly formatCurrencySymbol = formatCurrencySymbol;
  private readonly getHoursTranslationKey = injectHoursTranslationKey();
  /**
   * These are the names of the three lists in TimesheetDay; as literals they can be used as keys
   * of the day.
   */
  protected readonly entryKinds = ['times', 'parts', 'amounts'] as const;

  protected getBucketTotals(day: PtmDay): TotalBucket[] {
    // The literal levels let the compiler check that totalDayOvertime1 to totalDayOvertime5 exist
    // in PtmDay.
    const overtime = sumOf(...([1, 2, 3, 4, 5] as const).map(level => day[`totalDayOvertime${level}`]));
    return [
      { label: 'mobile.time.regHours', hours: day.totalDayRegHours ?? 0 },
      { label: 'mobile.time.overtime', hours: overtime },
    ];
  }

  protected getTimesToDisplay({ timeIn, timeOut }: PtmDayPart): string | undefined {
    // Each time has its own offset: it shows the local time at the place of work, where daylight saving time may begin
    // or end during a night shift.
    const [start, end] = [timeIn, timeOut].map(time => time && this.times.transform(withoutOffset(time)));
    // With both times this gives a range. With one, as while somebody is still at work, it gives
    // that time and the word for in or out, and without any it gives undefined.
    if (start && end) return this.ranges.join([start, end], ' - ');
    if (start) return `${start} ${this.translation.instant('mobile.time.in')}`;
    return end ? `${end} ${this.translation.instant('mobile.time.out')}` : undefined;
  }

  protected hoursOf(entry: PtmDayPart): string {
    const hours = hoursOfEntry(entry);
    return this.translation.instant(this.getHoursTranslationKey(hours), { hours: this.hours.transform(hours) });
  }

  /** Only for an entry that begins on another day than the one that lists it, such as after midnight in a night shift. */
  protected showDate(entry: PtmDayPart): boolean {
    return this.dateOf(entry) !== this.day().date;
  }

  /**
   * The first ten characters of the start are its local date: 2020-03-03T01:30 gives 2020-03-03.
   * Parsing it to a Date could move it to another day in the time zone of the browser.
   */
  protected dateOf({ timeIn, date }: PtmDayPart): string {
    return timeIn?.slice(0, 10) ?? date;
  }

  /** The pay code, and what the entry is booked on if that differs from the employee's default. */
  protected getDayPartLabel({ timesheet }: TimesheetDay, entry: PtmDayPart): string {
    const usual = timesheet.employeeGroups ?? timesheet.managerGroups ?? [];
    // Object keys are strings, so the number is converted before comparing. A group that the
    // employee doesn't have counts as unusual too. With Bakery as the default of group 2, an entry
    // booked on Shipping reads "Meeting · Shipping".
    const unusual = Object.entries(entry.groups).filter(
      ([number, { id }]) => !usual.some(group => group.groupNumber === Number(number) && group.defaultGroup?.id === id),
    );
    const payCode = new TitleCasePipe().transform(entry.payCodeDescription);
    return [payCode, ...unusual.map(([, { description }]) => description)].join(' · ');
  }

  protected presentTimeEntryModal({ timesheet, showName, date }: TimesheetDay, entry: PtmDayPart): void {
    const vm = viewModelOf(timesheet, showName, date, entry);
    if (!vm) return;
    // A function instead of a value, so that the entry is looked up when the form asks for it and
    // not when it was tapped. If the page has moved to another date or the entry is gone, the
    // first view model is used.
    this.presentForm(() => {
      const latest = this.day();
      // The test for an id keeps two entries without one from being taken for the same.
      const found = latest.date === date && latest.entries.find(({ id }) => id && id === entry.id);
      return { vm: (found && viewModelOf(latest.timesheet, showName, date, found)) || vm };
    });
  }

  private presentForm(inputs: { vm: EntryViewModel } | (() => { vm: EntryViewModel })): void {
    const load = () =>
      import('./ptm-timesheet-detail-form.component').then(file => file.PtmTimesheetDetailFormComponent);
    void this.forms.open(load, inputs);
  }
}
