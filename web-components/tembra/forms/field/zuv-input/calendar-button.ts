import type { DatePickerResult } from '../../../dates/present-date-picker';
import { isValidIsoDate, tembraConfig, translateComponentText } from '../../../utils';

/** Called by the date picker as it opens, changes and closes. */
interface PickerSteps {
  willOpen(): void;
  didOpen(): void;
  /** The picker's Clear was used. */
  clear(): void;
  /** The picker leaves the field with this date. */
  confirm(date: string): void;
  willClose(): void;
  didClose(): void;
}

/** Lets the calendar button beside a date field open the date picker, and writes the choice into the field. */
export class CalendarButton {
  private listening?: AbortController;
  private isOpen = false;

  constructor(
    private readonly input: HTMLZuvInputElement,
    private readonly steps: PickerSteps,
  ) {}

  private get range() {
    return this.input.closest('zuv-date-range-picker');
  }

  private get scope(): HTMLElement | null {
    return this.range ?? this.input.closest('zuv-input-container');
  }

  private get fields() {
    return Array.from(this.scope?.querySelectorAll('zuv-input') ?? []).filter(({ type }) => type === 'date');
  }

  private get button() {
    const { scope } = this;
    const icon = scope?.querySelector<HTMLZuvIconElement>('zuv-icon[slot="icon-only"]');
    const named = scope?.querySelector<HTMLZuvButtonElement>('zuv-button[parent-icon="calendar"]');
    return named ?? (icon?.name === 'calendar' ? icon.closest('zuv-button') : null);
  }

  /** Listens on the frame, as the button may be added later. If the frame has several fields, the last one responds. */
  attach(): void {
    this.detach();
    this.listening = new AbortController();
    const answer = ({ target }: Event) => {
      const { button, input } = this;
      if (!button?.contains(target as Node) || this.fields.at(-1) !== input) return;
      if (this.isOpen || input.disabled || input.readonly) return;
      // Not caught: if the picker's file can't be loaded, the app tells the user why.
      void this.open(button);
    };
    this.scope?.addEventListener('click', answer, { signal: this.listening.signal });
  }

  detach(): void {
    this.listening?.abort();
  }

  private async open(button: HTMLElement) {
    // Most text fields never open an overlay: they load without the code for it.
    const { presentDatePicker } = await import('../../../dates/present-date-picker');
    const { input, steps } = this;
    const { minDate, maxDate, displayWeeks, startDate, endDate, label, showInput, disableDates } = input;
    const isRange = !!this.range;
    const translate = tembraConfig.get('_t');
    await presentDatePicker(
      {
        ...{ minDate, maxDate, displayWeeks, startDate, endDate, label, showInput, disableDates, isRange },
        todayButtonLabel: translateComponentText(translate, 'INPUT.TODAY_BUTTON_LABEL.message', 'Today'),
        doneButtonLabel: translateComponentText(translate, 'INPUT.DONE_BUTTON_LABEL.message', 'Done'),
        defaultDate: input.value || input.defaultDate,
        isEndPicker: !!input.isEndPicker && !isRange,
      },
      () => {
        this.isOpen = true;
        steps.willOpen();
      },
      steps.didOpen,
      ({ data }) => {
        this.take(data);
        button.focus();
        steps.willClose();
      },
      () => {
        this.isOpen = false;
        steps.didClose();
      },
      { target: button },
      isRange ? null : date => (input.value = date),
    );
  }

  private take(result?: DatePickerResult) {
    const { input } = this;
    const choice = result?.data;
    if (Array.isArray(choice)) this.takeRange(choice);
    else if (choice && isValidIsoDate(choice)) input.value = choice;
    else if (!choice && result?.done) this.steps.clear();
    input.doneHandler?.(result);
    if (input.value && isValidIsoDate(input.value)) this.steps.confirm(input.value);
  }

  private takeRange(dates: string[]) {
    if (!dates.length) return void this.range?.clearDates();
    if (dates.length > 2 || !dates.every(isValidIsoDate)) return;
    const [start, end] = this.fields;
    // The picker was left as it opened, with only an end date: a single date would otherwise be taken for the start.
    if (dates.length === 1 && !start.value && dates[0] === end.value) return;
    // A start after the old end would show as an error for a moment.
    if (end.value && dates[0] > end.value) end.value = '';
    start.value = dates[0];
    end.value = dates[1] ?? '';
  }
}
