import {
  Component,
  Directive,
  booleanAttribute,
  computed,
  effect,
  forwardRef,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { NG_VALIDATORS, type ValidationErrors, type Validator } from '@angular/forms';
import { provideValueAccessor } from '@bindings/forms';
import {
  ZuvButton,
  ZuvDateRangePicker,
  ZuvIcon,
  ZuvInput,
  ZuvInputContainer,
  ZuvLabel,
} from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { isoDay, type DateValue } from '../formats/local-days';
import { LAST_DAY } from './date-limit.directive';
import { KitField } from './kit-field';
import { dayOf } from './validators';

export interface DayRange {
  startDate: string | null;
  endDate: string | null;
}

/** Shared by the date fields: the range of allowed dates, and errors for invalid entries. */
@Directive()
export abstract class DayField<Value> extends KitField<Value> implements Validator {
  /** The format of the control's value, which can't be changed. The field itself shows dates in the user's language. */
  readonly format = input<'YYYY-MM-DD'>('YYYY-MM-DD');
  /** If false, days before today can't be selected. */
  readonly canBackwardsSelected = input(true, { transform: booleanAttribute });
  readonly pickableStartDate = input<DateValue | null>();
  readonly pickableEndDate = input<DateValue | null>();
  /** The accessible name of the button that opens the calendar. */
  readonly modalTitle = input<string | null>();

  /** A past date that the screen has set stays valid, even if the user couldn't select it. */
  protected readonly writtenDay = signal<string | null>(null);
  protected readonly min = computed(() => {
    const [today, written] = [isoDay(), this.writtenDay()];
    const first = dayOf(this.pickableStartDate()) ?? '1900-01-01';
    if (this.canBackwardsSelected()) return first;
    const present = written && written < today ? written : today;
    return first > present ? first : present;
  });
  protected readonly max = computed(() => dayOf(this.pickableEndDate()) ?? LAST_DAY);

  /** The error codes that the elements have reported, by element. */
  protected readonly faults = new Map<unknown, string>();
  private onLimitChange = () => {};

  constructor() {
    super();
    // An error names the limit, which may change while the date stays wrong.
    effect(() => {
      if (this.min() && this.max() && this.faults.size) untracked(this.onLimitChange);
    });
  }

  registerOnValidatorChange(onChange: () => void): void {
    this.onLimitChange = onChange;
  }

  validate(): ValidationErrors | null {
    const [fault] = this.faults.values();
    if (!fault) return null;
    if (fault === 'prior_to_min_date') return { minDate: { min: this.min() } };
    if (fault === 'posterior_to_max_date') return { maxDate: { max: this.max() } };
    return fault === 'end_date_before_start_date' ? { endBeforeStart: true } : { date: true };
  }

  protected takeFault(event: Event): void {
    const { target, detail: code } = event as CustomEvent<string | null>;
    // The control's validators decide whether an empty field is an error, and the form item when to show it.
    if (code === 'missing_value') return void ((target as HTMLZuvInputElement).errorDetail = null);
    const before = this.faults.get(target);
    if (code) this.faults.set(target, code);
    else this.faults.delete(target);
    if (this.faults.get(target) !== before) this.report();
  }

  protected abstract report(): void;
}

/** A date that the user types or picks. The control's value is "YYYY-MM-DD" or null. */
@Component({
  selector: 'pla-date-input',
  imports: [TranslatePipe, ZuvButton, ZuvIcon, ZuvInput, ZuvInputContainer, ZuvLabel],
  providers: [
    provideValueAccessor(() => DateInputComponent),
    { provide: NG_VALIDATORS, multi: true, useExisting: forwardRef(() => DateInputComponent) },
  ],
  host: { '(zuvErrorChange)': 'takeFault($event)' },
  template: `
    <zuv-input-container noBottomMargin>
      <zuv-label>{{ label() }}</zuv-label>
      <zuv-input
        type="date"
        [value]="day() ?? ''"
        [minDate]="min()"
        [maxDate]="max()"
        [required]="isRequired()"
        [disabled]="isDisabled()"
        [error]="isWrong()"
        [attr.aria-describedby]="formItem?.messageId"
        (zuvChange)="$event.stopPropagation(); updateValue($event.detail.value || null)"
        (zuvBlur)="onTouched()" />
      <!-- The input looks for its calendar button only once, so the button must stay in the DOM. -->
      <zuv-button
        slot="end"
        emphasis="low"
        iconOnly
        parentIcon="calendar"
        [style.display]="isClearable() ? 'none' : null"
        [disabled]="isDisabled()"
        [attr.aria-label]="modalTitle() || ('mobile.form.chooseDate' | translate)" />
      @if (isClearable()) {
        <zuv-button
          slot="end"
          emphasis="low"
          iconOnly
          [disabled]="isDisabled()"
          [attr.aria-label]="'pellora.RemoveButton' | translate"
          (zuvMenuTrigger)="updateValue(null)">
          <zuv-icon slot="icon-only" name="close-sharp" />
        </zuv-button>
      }
    </zuv-input-container>
  `,
  styles: ':host { display: block; }',
})
export class DateInputComponent extends DayField<string | null> {
  /** If the field has a date, its button clears it instead of opening the calendar. */
  readonly clearable = input(false, { transform: booleanAttribute });

  private readonly field = viewChild(ZuvInput);
  protected readonly day = signal<string | null>(null);
  readonly isClearable = computed(() => this.clearable() && !!this.day());

  writeValue(value: DateValue | null): void {
    const hadFault = this.faults.size > 0;
    this.faults.clear();
    this.day.set(dayOf(value));
    this.writtenDay.set(this.day());
    // An incomplete date has no value, so the element wouldn't notice the change to an empty one.
    if (hadFault && !this.day()) void this.field()?.clear();
  }

  /** The element also emits a change when the form sets its value. */
  updateValue(day: string | null): void {
    if (day === this.day()) return;
    this.day.set(day);
    this.report();
  }

  protected report(): void {
    this.commit(this.day());
  }
}

/** A start and an end date. The control's value is {`startDate`, `endDate`}, each "YYYY-MM-DD" or null. */
@Component({
  selector: 'pla-date-range-input',
  imports: [ZuvDateRangePicker],
  providers: [
    provideValueAccessor(() => DateRangeInputComponent),
    { provide: NG_VALIDATORS, multi: true, useExisting: forwardRef(() => DateRangeInputComponent) },
  ],
  host: {
    role: 'group',
    '[attr.aria-label]': 'label()',
    '[attr.aria-describedby]': 'formItem?.messageId',
    '[class.in-item]': '!!formItem',
    '(zuvErrorChange)': 'takeFault($event)',
    '(zuvChange)': '$event.stopPropagation()',
    '(focusin)': 'beginEntry()',
    '(focusout)': 'endEntry($event)',
    '(zuvDatePickerWillOpen)': 'isPicking = true; beginEntry()',
    '(zuvDatePickerDidClose)': 'isPicking = false',
  },
  template: `
    <zuv-date-range-picker
      [minDate]="min()"
      [maxDate]="max()"
      [required]="isRequired()"
      [disabled]="isDisabled()"
      [startInputHasError]="isWrong() && (!range().startDate || !!range().endDate)"
      [endInputHasError]="isWrong() && (!range().endDate || !!range().startDate)"
      [calendarButtonAriaLabel]="modalTitle() ?? undefined"
      (zuvRangeChange)="take($event.detail)" />
  `,
  styles: `
    :host {
      display: block;
    }

    /* The form item shows the error message. */
    :host(.in-item) ::ng-deep .zuv-input-container-assistive {
      display: none;
    }
  `,
})
export class DateRangeInputComponent extends DayField<DayRange> {
  private readonly picker = viewChild.required(ZuvDateRangePicker);
  protected readonly range = signal<DayRange>({ startDate: null, endDate: null });
  private readonly written = signal<DayRange | null>(null);
  /** Whether the calendar is open. */
  protected isPicking = false;
  private hasFocus = false;

  constructor() {
    super();
    effect(() => {
      const [range, picker] = [this.written(), this.picker()];
      if (!range) return;
      if (!range.startDate && !range.endDate) void picker.clearDates();
      else
        void Promise.all([
          picker.setEndDate(null),
          picker.setStartDate(range.startDate),
          picker.setEndDate(range.endDate),
        ]);
    });
  }

  writeValue(value: Partial<Record<'startDate' | 'endDate' | 'start' | 'end', DateValue | null>> | null): void {
    const before = this.range();
    const wasEmpty = !before.startDate && !before.endDate && !this.faults.size;
    this.faults.clear();
    const range = { startDate: dayOf(value?.startDate ?? value?.start), endDate: dayOf(value?.endDate ?? value?.end) };
    this.range.set(range);
    this.writtenDay.set(range.startDate);
    if (!wasEmpty || range.startDate || range.endDate) this.written.set(range);
  }

  /** The element also emits a change when the form sets its value. */
  protected take({ start, end }: { start: string | null; end: string | null }): void {
    const { startDate, endDate } = this.range();
    if (start === startDate && end === endDate) return;
    this.range.set({ startDate: start, endDate: end });
    this.report();
  }

  protected report(): void {
    const range = this.range();
    const isComplete = !!range.startDate && !!range.endDate;
    this.formItem?.isBeingFilledIn.set(this.hasFocus && !this.faults.size && !isComplete);
    this.commit({ ...range });
  }

  /** A range without an end isn't wrong while the user is typing it. */
  protected beginEntry(): void {
    this.hasFocus = true;
    if (!this.isWrong()) this.formItem?.isBeingFilledIn.set(true);
  }

  protected endEntry({ currentTarget, relatedTarget }: FocusEvent): void {
    const isInside = this.isPicking || (currentTarget as Element).contains(relatedTarget as Element | null);
    if (isInside) return;
    this.hasFocus = false;
    this.formItem?.isBeingFilledIn.set(false);
  }
}
