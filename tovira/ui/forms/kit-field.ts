import { Directive, booleanAttribute, computed, inject, input, signal } from '@angular/core';
import type { ControlValueAccessor } from '@angular/forms';
import { FormItemComponent } from './form-item.component';

/** Base class of the kit's form controls with a label. */
@Directive()
export abstract class KitField<Value> implements ControlValueAccessor {
  protected readonly formItem = inject(FormItemComponent, { optional: true });

  /** Translated text. */
  readonly label = input<string | null>();
  readonly placeholder = input<string | null>();
  /** Marks the label. On a form control, Angular also makes it the `required` validator. */
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Displays the field as invalid. Inside a `pla-form-item`, this happens automatically. */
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

  /** Emits a complete value, which a control with `updateOn: 'blur'` takes over at once, too. */
  protected commit(value: Value): void {
    this.onChange(value);
    this.onTouched();
  }
}
