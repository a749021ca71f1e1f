import {
  ChangeDetectorRef,
  Component,
  DestroyRef,
  ElementRef,
  computed,
  inject,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { ZuvPopover } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import {
  DateHelper,
  LoadShiftSwapSchedule,
  selectPtaUserName,
  selectShiftSwapSchedule,
  selectShiftSwapScheduleError,
  type PtaEmployeeSchedule,
  type PtaScheduleShift,
  type PtaShiftSwap,
  type PtaSubstituteEmployee,
} from '@tovira/time';
import { PlaSharedModule, addDays, daysBetween, isoDay } from '@tovira/ui';
import { filter, first, forkJoin, merge, Subscription } from 'rxjs';
import { injectPresent, injectRendered } from '../present';
import { PtaModalComponent } from '../pta-modal.component';
import { PtaNoSwapDialogComponent } from '../pta-no-swap-dialog.component';
import { PtaScheduleDetailsDialogComponent } from '../pta-schedule-details-dialog.component';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';
import { errorTokenOf, hasBegun, isOffShift, wallClockOf } from '../schedule-entries';

export const PtaShiftSwapMode = { selectShift: 'selectShift', review: 'review' } as const;
export type PtaShiftSwapMode = keyof typeof PtaShiftSwapMode;

export interface PtaDateSchedule {
  date: string;
  schedules: PtaScheduleShift[];
}

const DAYS_IN_WEEK = 7;
const PRIOR_WEEKS = 2;
const AFTER_WEEKS = 2;
const SELECTED_SHIFT_INDEX = PRIOR_WEEKS * DAYS_IN_WEEK;
const TOTAL_WEEKS = PRIOR_WEEKS + 1 + AFTER_WEEKS;
const TOTAL_DAYS = TOTAL_WEEKS * DAYS_IN_WEEK;

const lastsFromTo = (shift: PtaScheduleShift, start: string, end: string) =>
  !isOffShift(shift) && wallClockOf(shift.startTime) === start && wallClockOf(shift.endTime) === end;
const spans = (shift: PtaScheduleShift, start: string, end: string) =>
  !isOffShift(shift) && wallClockOf(shift.startTime) <= start && end <= wallClockOf(shift.endTime);

/** Five weeks of two employees next to each other: to pick the shift to swap with, or to review a swap. */
@Component({
  selector: 'pta-shift-swap-side-by-side',
  imports: [
    PlaSharedModule,
    PtaModalComponent,
    PtaNoSwapDialogComponent,
    PtaScheduleDetailsDialogComponent,
    PtaShiftLinesComponent,
    ZuvPopover,
  ],
  templateUrl: './pta-shift-swap-side-by-side.component.html',
  styleUrl: './pta-shift-swap-side-by-side.component.css',
})
export class PtaShiftSwapSideBySideComponent {
  private readonly store = inject(Store);
  private readonly dates = inject(DateHelper);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly present = injectPresent();
  private readonly rendered = injectRendered();
  private readonly myEmpName = this.store.selectSignal(selectPtaUserName);
  private readonly modal = viewChild.required(PtaModalComponent);
  private readonly noSwapDialog = viewChild.required(PtaNoSwapDialogComponent);
  private readonly detailsDialog = viewChild.required(PtaScheduleDetailsDialogComponent);
  private readonly popover = viewChild<unknown, ElementRef<HTMLZuvPopoverElement>>('popover', { read: ElementRef });
  private readonly dayElements = viewChildren<ElementRef<HTMLElement>>('dayElement');
  private readonly requestingEmpSchedule = signal<PtaDateSchedule[]>([]);
  private readonly receivingEmpSchedule = signal<PtaDateSchedule[]>([]);
  private loading = Subscription.EMPTY;

  // The host sets these before it calls `openModal`.
  mode: PtaShiftSwapMode = PtaShiftSwapMode.selectShift;
  /** Of the requester's part, "YYYY-MM-DD HH:mm". Its day stands in the middle week. */
  start = '';
  end = '';
  requestingEmpName = '';
  receivingEmpName = '';
  coworker?: PtaSubstituteEmployee;
  shiftSwapReview?: PtaShiftSwap;
  approveText?: string;
  rejectText?: string;

  readonly selectedCoworkerShift = output<PtaScheduleShift>();
  /** True approves. */
  readonly approveDeny = output<boolean>();

  protected readonly autoScrollImagePath = 'assets/icons/auto-scroll-down-button.svg';
  protected readonly isOffShift = isOffShift;
  protected readonly errorTokenOf = errorTokenOf;
  protected readonly error = signal<unknown>(null);
  /** Each row holds the requester's shift and the receiver's. */
  protected readonly days = computed(() =>
    this.requestingEmpSchedule().map(({ date, schedules: left }, index) => {
      const right = this.receivingEmpSchedule()[index].schedules;
      const length = Math.max(left.length, right.length, 1);
      return { date, rows: Array.from({ length }, (_, position) => [left.at(position), right.at(position)]) };
    }),
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => this.loading.unsubscribe());
  }

  async openModal(): Promise<void> {
    this.changes.markForCheck();
    this.load();
    await this.modal().present();
    // The schedules may have come before there was anything to scroll.
    this.autoScrollRequester();
  }

  protected load(): void {
    this.loading.unsubscribe();
    this.requestingEmpSchedule.set([]);
    this.error.set(null);

    const startDate = this.dates.toDateParamFormat(this.dayAt(0));
    const endDate = this.dates.toDateParamFormat(this.dayAt(TOTAL_DAYS - 1));
    const queries = [this.requestingEmpName, this.receivingEmpName].map(empName => ({ empName, startDate, endDate }));
    queries.forEach(query => this.store.dispatch(LoadShiftSwapSchedule(query)));

    const scheduleOf = selectShiftSwapSchedule();
    const schedules = queries.map(query => this.store.select(state => scheduleOf(state, query)).pipe(first(Boolean)));
    const errors = queries.map(query => this.store.select(selectShiftSwapScheduleError(query)));
    this.loading = forkJoin(schedules).subscribe(([requester, receiver]) => {
      this.requestingEmpSchedule.set(this.createDateSchedule(requester));
      this.receivingEmpSchedule.set(this.createDateSchedule(receiver));
      void this.rendered().then(() => this.autoScrollRequester());
    });
    this.loading.add(
      merge(...errors)
        .pipe(filter(Boolean))
        .subscribe(error => this.error.set(error)),
    );
  }

  protected review(): PtaShiftSwap | undefined {
    return this.mode === PtaShiftSwapMode.review ? this.shiftSwapReview : undefined;
  }

  /** None when that is the user. */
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

  /** By its times and not by its day: the part of a night shift may begin on the day of the next shift. */
  protected holdsSwappedPart(shift: PtaScheduleShift, isReceiver: boolean): boolean {
    if (!isReceiver) return spans(shift, this.start, this.end);
    const other = this.review()?.otherShift;
    return !!other && spans(shift, wallClockOf(other.startTime), wallClockOf(other.endTime));
  }

  protected getPartialTimeReceiver(time: string): string {
    return wallClockOf(time).slice(11);
  }

  protected selectCoworker(event: Event, shift: PtaScheduleShift): void {
    event.preventDefault();
    event.stopPropagation();
    if (hasBegun(shift)) return void this.noSwapDialog().openDialog();
    this.dismissModal();
    this.selectedCoworkerShift.emit(shift);
  }

  protected selectScheduleDetails(shift: PtaScheduleShift): Promise<void> {
    return this.detailsDialog().openDialog(shift);
  }

  protected openPopover({ target }: Event): Promise<void> {
    return this.present(this.popover, target as HTMLElement);
  }

  protected autoScrollReceiver(): void {
    this.scrollTo(this.getSelectedIndexReceiver());
  }

  /** The view closes first: the page behind it, with the confirmation, cannot be used until then. */
  protected async onApproveReject(approve: boolean): Promise<void> {
    await this.modal().dismiss();
    this.approveDeny.emit(approve);
  }

  protected dismissModal(): void {
    void this.modal().dismiss();
  }

  private autoScrollRequester(): void {
    this.scrollTo(SELECTED_SHIFT_INDEX);
  }

  private scrollTo(index: number): void {
    const days = this.dayElements();
    days.at(Math.max(0, Math.min(index, days.length - 1)))?.nativeElement.scrollIntoView({ block: 'center' });
  }

  private getSelectedIndexReceiver(): number {
    return this.indexOf(Number(this.review()?.otherShift.affectedDate));
  }

  private createDateSchedule([employee]: (PtaEmployeeSchedule | undefined)[]): PtaDateSchedule[] {
    const days = this.createDefaultEmptyDateSchedule();
    for (const shift of employee?.schedules ?? []) days[this.indexOf(shift.workDate)]?.schedules.push(shift);
    return days;
  }

  private createDefaultEmptyDateSchedule(): PtaDateSchedule[] {
    return Array.from({ length: TOTAL_DAYS }, (_, index) => ({ date: this.dayAt(index), schedules: [] }));
  }

  private dayAt(index: number): string {
    return isoDay(addDays(this.start, index - SELECTED_SHIFT_INDEX));
  }

  private indexOf(workDate: string | number): number {
    return SELECTED_SHIFT_INDEX + daysBetween(this.start, this.dates.toIsoDateString(workDate, true));
  }
}
