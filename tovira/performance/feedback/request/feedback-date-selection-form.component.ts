/*
 * Asks for a start day and a due day, each as a radio group with a date field that appears for the
 * pick-a-date option. Two DateChoice objects hold the state, and one template loop draws both. A
 * radio button or an edit in the date field leads to choose(), which stores the record and emits
 * it through the output given to the constructor. The host's initial options come in once, through
 * begin(), and are not emitted back.
 */
import { Component, computed, input, output, signal, type OnInit, type OutputEmitterRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { PlaForms, PlaSharedModule, isoDay } from '@tovira/ui';
import { FeedbackDateOption } from '../feedback-enums';
import { DUE_OPTIONS, START_OPTIONS, dayOfOption, type DateOptionRecord } from './date-options';

/** One of the two questions: its options, and the field for a day of the user's own. */
class DateChoice {
  readonly day = new FormControl<string | null>(null);
  readonly chosen = signal<DateOptionRecord | undefined>(undefined);
  readonly isPicking = computed(() => this.chosen()?.option === FeedbackDateOption.PICK_A_DATE);
  /** The same object as in `options`, because that is the radio button's value. */
  readonly checked = computed(() => this.options.find(({ option }) => option === this.chosen()?.option));

  /**
   * Has to run in an injection context, because takeUntilDestroyed() gets its DestroyRef there.
   * The field initializers of the component below provide one.
   */
  constructor(
    readonly options: readonly DateOptionRecord[],
    readonly question: string,
    readonly dayLabel: string,
    private readonly changed: OutputEmitterRef<DateOptionRecord>,
  ) {
    // A new day chooses the current option again, so that the emitted record carries that day.
    // While nothing is checked, choose() gets undefined and does nothing.
    this.day.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.choose(this.checked()));
  }

  begin(initial: DateOptionRecord | undefined): void {
    // Set silently, as valueChanges would otherwise call choose() with the previous option before
    // `chosen` is replaced.
    this.day.setValue(initial?.day ?? null, { emitEvent: false });
    this.chosen.set(initial);
  }

  choose(record: DateOptionRecord | undefined): void {
    if (!record) return;
    // Copies the record instead of writing the day into it, since the objects in `options` are
    // shared constants. The copy is not identical to the radio button's value, which is why
    // checked() searches by option. The day is null until one has been entered.
    const chosen = record.option === FeedbackDateOption.PICK_A_DATE ? { ...record, day: this.day.value } : record;
    this.chosen.set(chosen);
    this.changed.emit(chosen);
  }
}

@Component({
  selector: 'pla-feedback-date-selection-form',
  imports: [PlaSharedModule, PlaForms],
  template: `
    @for (choice of [start, due]; track $index) {
      <zuv-radio-group
        [label]="choice.question | translate"
        [value]="choice.checked()"
        (zuvChange)="choice.choose($event.detail.value)">
        @for (record of choice.options; track record.option) {
          <pla-form-row>
            <pla-form-item [wrapInItem]="false" [showMessage]="false">
              <zuv-radio-button [value]="record">{{ record.label | translate }}</zuv-radio-button>
            </pla-form-item>
          </pla-form-row>
        }
      </zuv-radio-group>
      @if (choice.isPicking()) {
        <pla-form-item>
          <pla-date-input
            required
            [formControl]="choice.day"
            [label]="choice.dayLabel | translate"
            [pickableStartDate]="choice === due ? firstDueDay() : today" />
        </pla-form-item>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--zuv_ref_spacing_16);
    }

    zuv-radio-group pla-form-item {
      margin: 0;
    }
  `,
})
export class FeedbackDateSelectionFormComponent implements OnInit {
  readonly initialStartDateOption = input<DateOptionRecord>();
  readonly initialDueDateOption = input<DateOptionRecord>();
  readonly startDateChange = output<DateOptionRecord>();
  readonly dueDateChange = output<DateOptionRecord>();

  protected readonly today = isoDay();
  /**
   * Field initializers run in order, so startDateChange has to stay declared above this.
   */
  protected readonly start = new DateChoice(
    START_OPTIONS,
    'mobile.perf.feedback.dates.startQuestion',
    'mobile.perf.feedback.dates.startDay',
    this.startDateChange,
  );
  protected readonly due = new DateChoice(
    DUE_OPTIONS,
    'mobile.perf.feedback.dates.dueQuestion',
    'mobile.perf.feedback.dates.dueDay',
    this.dueDateChange,
  );
  /**
   * Uses the first start option while nothing is chosen, and today while the chosen option yields
   * no day.
   */
  protected readonly firstDueDay = computed(() => dayOfOption(this.start.chosen() ?? START_OPTIONS[0]) ?? this.today);

  /**
   * Input values are not there yet during construction. Later changes to the two inputs are not
   * picked up.
   */
  ngOnInit(): void {
    this.start.begin(this.initialStartDateOption());
    this.due.begin(this.initialDueDateOption());
  }
}
