/*
 * Shows the schedules of a requester and a co-worker day by day, around the day of the requester's
 * shift. `load` asks the store for both, waits until both are there and sorts their shifts into
 * two arrays of 35 days, which `days` joins by index into rows. Indexes are counted from the day
 * of `start`, so `dayAt` and `indexOf` must stay each other's inverse. With `shiftSwapReview` set,
 * the receiver's swapped shift is marked as well and the result is a decision; without it, the
 * result is the shift picked.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  Input,
  afterNextRender,
  afterRenderEffect,
  computed,
  inject,
  signal,
  viewChildren,
  type OnInit,
} from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  DateHelper,
  LoadShiftSwapSchedule,
  PtaTimeRangePipe,
  selectPtaUserName,
  selectShiftSwapSchedule,
  selectShiftSwapScheduleError,
  type PtaEmployeeSchedule,
  type PtaScheduleShift,
  type PtaShiftSwap,
  type PtaSubstituteEmployee,
} from '@tovira/time/pta';
import { FormSubmission, PlaForms, PlaSharedModule, dayAfter, daysBetween, type AppBarAction } from '@tovira/ui';
import { filter, first, forkJoin, merge, Subscription } from 'rxjs';
import { injectNoSwapNotice } from '../no-swap-notice';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';
import { errorTokenOf, hasBegun, isOffShift, wallClockOf } from '../schedule-entries';
import { injectShowDetails } from '../show-details';

export interface PtaDateSchedule {
  date: string;
  schedules: PtaScheduleShift[];
}

const DAYS_IN_WEEK = 7;
const PRIOR_WEEKS = 2;
const AFTER_WEEKS = 2;
/**
 * 2 * 7 = 14, counted from 0: the day of `start` opens the middle week, with 14 days before it and
 * 20 after it.
 */
const SELECTED_SHIFT_INDEX = PRIOR_WEEKS * DAYS_IN_WEEK;
const TOTAL_WEEKS = PRIOR_WEEKS + 1 + AFTER_WEEKS;
const TOTAL_DAYS = TOTAL_WEEKS * DAYS_IN_WEEK;

/**
 * `isOffShift` goes first, because it rules out entries without a start or end; moment would read
 * undefined as the current time. The match has to be exact to the minute.
 */
const lastsFromTo = (shift: PtaScheduleShift, start: string, end: string) =>
  !isOffShift(shift) && wallClockOf(shift.startTime) === start && wallClockOf(shift.endTime) === end;
/**
 * Comparing texts is enough, since "YYYY-MM-DD HH:mm" sorts by time. A shift from 22:00 to 06:00
 * the next day spans a part from 01:00 to 03:00 of that day; one that ends at 02:00 doesn't.
 */
const spans = (shift: PtaScheduleShift, start: string, end: string) =>
  !isOffShift(shift) && wallClockOf(shift.startTime) <= start && end <= wallClockOf(shift.endTime);

/**
 * Five weeks of two employees side by side. Closes with the shift that the user picked to swap with or, if there is a
 * swap to review, with true for approved and false for denied.
 */
@Component({
  selector: 'pta-shift-swap-side-by-side',
  imports: [PlaForms, PlaSharedModule, PtaShiftLinesComponent, PtaTimeRangePipe],
  templateUrl: './pta-shift-swap-side-by-side.component.html',
  styleUrl: './pta-shift-swap-side-by-side.component.css',
})
export class PtaShiftSwapSideBySideComponent implements OnInit {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly store = inject(Store);
  private readonly dates = inject(DateHelper);
  private readonly dialogs = inject(DialogService);
  private readonly tellNoSwap = injectNoSwapNotice();
  private readonly translation = inject(TranslationService);
  private readonly submission = new FormSubmission();
  private readonly myEmpName = this.store.selectSignal(selectPtaUserName);
  private readonly dayElements = viewChildren<ElementRef<HTMLElement>>('dayElement');
  private readonly requestingEmpSchedule = signal<PtaDateSchedule[]>([]);
  private readonly receivingEmpSchedule = signal<PtaDateSchedule[]>([]);
  /**
   * Holds the subscriptions of the current load, so that a new load or closing can stop them.
   * Before the first load it is the empty one, whose `unsubscribe` does nothing.
   */
  private loading = Subscription.EMPTY;

  /** The start of the requester's part, "YYYY-MM-DD HH:mm". Its day is in the middle week. */
  @Input({ required: true }) start!: string;
  @Input({ required: true }) end!: string;
  @Input({ required: true }) requestingEmpName!: string;
  @Input({ required: true }) coworker!: PtaSubstituteEmployee;
  @Input() shiftSwapReview?: PtaShiftSwap;
  @Input() approveText?: string;
  @Input() rejectText?: string;

  /** As the server writes the times of a shift. */
  protected get ownPart() {
    // The hour isn't converted: a time that ends in " 22:00" becomes one that ends in "T22:00Z".
    const [startTime, endTime] = [this.start, this.end].map(time => `${time.replace(' ', 'T')}Z`);
    return { startTime, endTime };
  }

  protected readonly showDetails = injectShowDetails();
  protected readonly isOffShift = isOffShift;
  protected readonly errorTokenOf = errorTokenOf;
  protected readonly error = signal<unknown>(null);
  /** Each row has the requester's and the receiver's shift. */
  protected readonly days = computed(() =>
    this.requestingEmpSchedule().map(({ date, schedules: left }, index) => {
      // Both arrays come from `createDateSchedule` and cover the same days, so an index means the
      // same day in each.
      const right = this.receivingEmpSchedule()[index].schedules;
      // At least one row, so that a day without entries on either side still has one. Two shifts
      // on the left and one on the right give two rows, the second with undefined on the right.
      const length = Math.max(left.length, right.length, 1);
      return { date, rows: Array.from({ length }, (_, position) => [left.at(position), right.at(position)]) };
    }),
  );

  protected readonly actions = computed((): AppBarAction[] => {
    const help = {
      icon: 'help',
      description: { translationKey: 'pta.schedule.help' },
      isPrimary: true,
      handler: () => this.showHelp(),
    };
    const goToReceiver = {
      icon: 'arrow-down',
      description: {
        translationKey: 'pta.schedule.go_to_shift_of',
        interpolateParams: { name: this.coworker.fullName },
      },
      isPrimary: true,
      handler: () => this.autoScrollReceiver(),
    };
    return [...(this.review() && this.days().length ? [goToReceiver] : []), help];
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.loading.unsubscribe());
    // Runs again when the rendered days change, for example after a new load.
    afterRenderEffect(() => this.dayElements().length && this.autoScrollRequester());
    // The schedules may have loaded before the list was rendered.
    afterNextRender(() =>
      this.host
        .closest('ion-modal')
        ?.addEventListener('ionModalDidPresent', () => this.autoScrollRequester(), { once: true }),
    );
  }

  ngOnInit(): void {
    this.load();
  }

  protected load(): void {
    this.loading.unsubscribe();
    // Empties `days` as well, because its rows are built from the requester's array.
    this.requestingEmpSchedule.set([]);
    this.error.set(null);

    const startDate = this.dates.toDateParamFormat(this.dayAt(0));
    const endDate = this.dates.toDateParamFormat(this.dayAt(TOTAL_DAYS - 1));
    const queries = [this.requestingEmpName, this.coworker.empName].map(empName => ({ empName, startDate, endDate }));
    queries.forEach(query => this.store.dispatch(LoadShiftSwapSchedule(query)));

    const scheduleOf = selectShiftSwapSchedule();
    // `first` completes each stream at its first schedule, which `forkJoin` needs: it emits only
    // when all of them have completed.
    const schedules = queries.map(query => this.store.select(state => scheduleOf(state, query)).pipe(first(Boolean)));
    const errors = queries.map(query => this.store.select(selectShiftSwapScheduleError(query)));
    this.loading = forkJoin(schedules).subscribe(([requester, receiver]) => {
      // `days` is computed lazily, so it isn't read between these two calls, when the arrays can
      // differ in length.
      this.requestingEmpSchedule.set(this.createDateSchedule(requester));
      this.receivingEmpSchedule.set(this.createDateSchedule(receiver));
    });
    // Added to the same subscription, so it ends with a new load, on closing, or as soon as both
    // schedules have arrived. The filter skips the empty value of a query without an error.
    this.loading.add(
      merge(...errors)
        .pipe(filter(Boolean))
        .subscribe(error => this.error.set(error)),
    );
  }

  protected review(): PtaShiftSwap | undefined {
    return this.shiftSwapReview;
  }

  /** Undefined if the user is the requester. */
  protected requesterName(): string | undefined {
    return this.requestingEmpName === this.myEmpName() ? undefined : this.review()?.requester.fullname;
  }

  protected isSelectedShift(index: number): boolean {
    return index === SELECTED_SHIFT_INDEX;
  }

  protected isSelectedShiftReceiver(index: number): boolean {
    return !!this.review() && index === this.getSelectedIndexReceiver();
  }

  protected isSelectedTimeMatchIndexShift(index: number, shift: PtaScheduleShift): boolean {
    return this.isSelectedShift(index) && lastsFromTo(shift, this.start, this.end);
  }

  protected isSelectedTimeMatchIndexShiftReceiver(index: number, shift: PtaScheduleShift): boolean {
    const other = this.review()?.otherShift;
    if (!other || !this.isSelectedShiftReceiver(index)) return false;
    return lastsFromTo(shift, wallClockOf(other.startTime), wallClockOf(other.endTime));
  }

  /** Compares times and not days: the swapped part of a night shift may begin on the next shift's day. */
  protected holdsSwappedPart(shift: PtaScheduleShift, isReceiver: boolean): boolean {
    if (!isReceiver) return spans(shift, this.start, this.end);
    const other = this.review()?.otherShift;
    return !!other && spans(shift, wallClockOf(other.startTime), wallClockOf(other.endTime));
  }

  protected selectCoworker(event: Event, shift: PtaScheduleShift): void {
    event.preventDefault();
    event.stopPropagation();
    // A shift that has begun only brings up a notice; the dialog stays open for another pick.
    if (hasBegun(shift)) return this.tellNoSwap();
    this.close(shift);
  }

  private showHelp(): void {
    const message = [
      'pta.schedule.shift_swap_side_by_side_context_help_one',
      'pta.schedule.shift_swap_side_by_side_context_help_two',
      'pta.schedule.shift_swap_side_by_side_context_help_three',
    ].map(key => this.translation.instant(key));
    this.dialogs.show(message.join(' '), this.translation.instant('pta.schedule.help'));
  }

  protected autoScrollReceiver(): void {
    this.scrollTo(this.getSelectedIndexReceiver());
  }

  protected close(outcome: PtaScheduleShift | boolean): void {
    void this.submission.close(outcome);
  }

  private autoScrollRequester(): void {
    this.scrollTo(SELECTED_SHIFT_INDEX);
  }

  private scrollTo(index: number): void {
    const days = this.dayElements();
    // Clamps the index to the rendered days: of 35, 40 becomes 34 and -3 becomes 0. With no days
    // it ends up at 0, finds nothing and doesn't scroll.
    days.at(Math.max(0, Math.min(index, days.length - 1)))?.nativeElement.scrollIntoView({ block: 'center' });
  }

  /**
   * The receiver's shift can lie outside the five weeks, and then the result is below 0 or above
   * 34. No day counts as selected in that case, and `scrollTo` goes to the nearest end.
   */
  private getSelectedIndexReceiver(): number {
    return this.indexOf(Number(this.review()?.otherShift.affectedDate));
  }

  private createDateSchedule([employee]: (PtaEmployeeSchedule | undefined)[]): PtaDateSchedule[] {
    const days = this.createDefaultEmptyDateSchedule();
    // A shift outside the range finds no day at its index and is left out. Without an employee,
    // all 35 days stay empty.
    for (const shift of employee?.schedules ?? []) days[this.indexOf(shift.workDate)]?.schedules.push(shift);
    return days;
  }

  private createDefaultEmptyDateSchedule(): PtaDateSchedule[] {
    // Every day needs its own array, because `createDateSchedule` pushes into it.
    return Array.from({ length: TOTAL_DAYS }, (_, index) => ({ date: this.dayAt(index), schedules: [] }));
  }

  private dayAt(index: number): string {
    return dayAfter(this.start, index - SELECTED_SHIFT_INDEX);
  }

  private indexOf(workDate: string | number): number {
    // A work date three days before `start` gives 14 - 3 = 11, and `dayAt(11)` leads back to that
    // day.
    return SELECTED_SHIFT_INDEX + daysBetween(this.start, this.dates.toIsoDateString(workDate, true));
  }
}
