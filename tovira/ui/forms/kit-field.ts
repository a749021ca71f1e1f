import { Directive, booleanAttribute, computed, inject, input, signal } from '@angular/core';
import type { ControlValueAccessor } from '@angular/forms';
import { FormItemComponent } from './form-item.component';

/** What the kit's labelled form controls share. */
@Directive()
export abstract class KitField<Value> implements ControlValueAccessor {
  protected readonly formItem = inject(FormItemComponent, { optional: true });

  /** Ready text. */
  readonly label = input<string | null>();
  readonly placeholder = input<string | null>();
  /** Marks the label. On a form control, Angular also makes it the `required` validator. */
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Draws the field as wrong; a `pla-form-item` around it does so by itself. */
  readonly error = input(false, { transform: booleanAttribute });

  private readonly isControlDisabled = signal(false);
  protected readonly isDisabled = computed(() => this.disabled() || this.isControlDisabled());
  protected readonly isRequired = computed(() => this.required() || !!this.formItem?.required());
  protected readonly isWrong = computed(() => this.error() || !!this.formItem?.isWrong());
  protected onChange: (value: Value) => void = () => {};
  protected onTouched = () => {};

  abstract writeValue(value: unknown): void;

  registerOnChange(onChange: (value: Value) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isControlDisabled.set(isDisabled);
  }

  /** Reports a choice that is complete, so that a control that updates on blur takes it at once too. */
  protected commit(value: Value): void {
    this.onChange(value);
    this.onTouched();
  }
}
