import { Directive, ElementRef, HostListener, Provider, Type, forwardRef, inject } from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';

/** The element as a form control. */
export type ControlElement = HTMLElement & { value?: unknown; checked?: unknown; disabled?: boolean };

/** Connects an element of the design system, which knows nothing of forms, to the form control on it. */
@Directive()
export class ZuvValueAccessor<E extends HTMLElement = ControlElement> implements ControlValueAccessor {
  protected readonly host = inject<ElementRef<E>>(ElementRef).nativeElement;
  /** What was last written into the element or reported to the form. */
  protected lastValue: unknown;
  /** True while the form writes a value: the change event that the element then sends is not an edit by the user. */
  private isWriting = false;
  protected onChange: (value: unknown) => void = () => {};
  private onTouched = () => {};

  writeValue(value: unknown): void {
    this.write('value', value ?? '');
  }

  protected write(property: 'value' | 'checked', value: unknown): void {
    this.lastValue = value;
    this.isWriting = true;
    (this.host as ControlElement)[property] = value;
    this.isWriting = false;
    syncControlClasses(this.host);
  }

  handleChangeEvent(value: unknown): void {
    this.report(value, value);
  }

  /** Sends `formValue` to the form if the element's value has changed. */
  protected report(elementValue: unknown, formValue: unknown): void {
    if (this.isWriting) return;
    if (elementValue !== this.lastValue) {
      this.lastValue = elementValue;
      this.onChange(formValue);
    }
    syncControlClasses(this.host);
  }

  @HostListener('zuvBlur')
  protected handleBlurEvent(): void {
    this.onTouched();
    syncControlClasses(this.host);
  }

  registerOnChange(onChange: (value: unknown) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    (this.host as ControlElement).disabled = isDisabled;
  }
}

/** The detail of one of the library's events. */
export const detailOf = <T>(event: Event): T => (event as CustomEvent<T>).detail;

export function provideValueAccessor(accessor: () => Type<ControlValueAccessor>): Provider {
  return { provide: NG_VALUE_ACCESSOR, multi: true, useExisting: forwardRef(accessor) };
}

const STATES = ['valid', 'invalid', 'pending', 'pristine', 'dirty', 'touched', 'untouched'];

/** Repeats the state of the form control, which Angular keeps in "ng-" classes, under names for our style sheets. */
export function syncControlClasses(host: HTMLElement): void {
  // Angular writes its classes when it renders, after the event that changed the state.
  requestAnimationFrame(() => {
    for (const state of STATES) {
      host.classList.toggle(`zuv-control-${state}`, host.classList.contains(`ng-${state}`));
    }
  });
}
