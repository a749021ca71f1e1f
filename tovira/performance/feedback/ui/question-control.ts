import { Directive, computed, input, signal } from '@angular/core';
import type { ControlValueAccessor } from '@angular/forms';
import type { InterpolationValues } from '../../shared/performance.pipes';

/** What the controls for an answer share. They don't track touch. */
@Directive()
export abstract class QuestionControl<Value> implements ControlValueAccessor {
  private report?: (value: Value) => void;

  readonly questionNumber = input<number>();
  readonly interpolationValues = input<InterpolationValues | null>();
  /** Shows that the answer is missing. */
  readonly invalid = input(false);

  protected readonly value = signal<Value | null>(null);
  protected readonly headingId = computed(() => `question-prompt${this.questionNumber() ?? ''}`);
  protected readonly numbering = computed(() => (this.questionNumber() ? `${this.questionNumber()}. ` : ''));

  writeValue(value: Value | null | undefined): void {
    if (value !== undefined) this.value.set(value);
  }

  registerOnChange(report: (value: Value) => void): void {
    this.report = report;
  }

  registerOnTouched(): void {
    // A missing answer is shown when the user sends the form, not when they leave the field.
  }

  handleOnChange(value: Value): void {
    this.value.set(value);
    this.report?.(value);
  }
}
