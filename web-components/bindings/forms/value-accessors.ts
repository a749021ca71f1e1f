/*
 * Adapts the base accessor to the groups of elements, which differ in the event they send, in
 * where the new value is found and in what null means to them. The selectors decide which accessor
 * an element gets. A change event reaches a listener here, which picks out the value and passes it
 * to handleChangeEvent, and the base class drops it if it is not new.
 */
import { Directive, HostListener } from '@angular/core';
import { ZuvValueAccessor, detailOf, provideValueAccessor } from './value-accessor';

const targetOf = (event: Event) => event.target as HTMLInputElement;

/**
 * Angular allows one custom accessor for each control, so number fields are excluded here and
 * matched by the numeric accessor. The selector sees a type written as plain text in the template;
 * a bound [type] would lead to this accessor.
 */
@Directive({
  selector: 'zuv-input:not([type=number]), zuv-textarea, zuv-searchbar, zuv-time-picker',
  providers: [provideValueAccessor(() => ZuvTextValueAccessor)],
})
export class ZuvTextValueAccessor extends ZuvValueAccessor {
  override writeValue(value: unknown): void {
    super.writeValue(value);
    // With an invalid date, such as "02/30/2024", the element's value is already empty, so it misses the reset.
    const field = this.host as { errorDetail?: string | null; clear?(): Promise<void> };
    // The base class has stored the empty value by now, so a change event with that same value
    // would not be reported as an edit. The promise is not awaited.
    if (value == null && field.errorDetail) void field.clear?.();
  }

  @HostListener('zuvChange', ['$event'])
  protected handleChange(event: Event): void {
    this.handleChangeEvent(targetOf(event).value);
  }
}

interface NumberField extends HTMLElement {
  /** Missing until the element has loaded. */
  getInputElement?(): Promise<HTMLInputElement>;
}

/** The form holds a number, or null for an empty field. */
@Directive({
  selector: 'zuv-input[type=number]',
  providers: [provideValueAccessor(() => ZuvNumericValueAccessor)],
})
export class ZuvNumericValueAccessor extends ZuvValueAccessor<NumberField> {
  override writeValue(value: unknown): void {
    super.writeValue(value);
    if (value == null) void this.eraseInvalidText();
  }

  /** With an invalid number, such as "12e", the element's value is already empty, so it misses the reset. */
  private async eraseInvalidText(): Promise<void> {
    // Before the element has loaded, the method is missing and the result is undefined, so nothing
    // is erased.
    const input = await this.host.getInputElement?.();
    // The form may have written a number during the wait. A valid text has no badInput and is left
    // alone.
    if (input?.validity.badInput) input.value = '';
  }

  /**
   * The comparison uses the text, while the form gets the number: "2.50" is remembered as text and
   * reported as 2.5. An empty text becomes null because parseFloat would give NaN.
   */
  override handleChangeEvent(text: string): void {
    this.report(text, text === '' ? null : parseFloat(text));
  }

  @HostListener('zuvChange', ['$event'])
  protected handleChange(event: Event): void {
    this.handleChangeEvent(targetOf(event).value);
  }
}

@Directive({
  selector: 'zuv-checkbox',
  providers: [provideValueAccessor(() => ZuvBooleanValueAccessor)],
})
export class ZuvBooleanValueAccessor extends ZuvValueAccessor {
  override writeValue(value: unknown): void {
    // The state lives in "checked", not in "value", and null counts as unchecked.
    this.write('checked', value ?? false);
  }

  @HostListener('zuvCheckboxChanged', ['$event'])
  protected handleCheck(event: Event): void {
    this.handleChangeEvent(detailOf<{ checked: unknown }>(event).checked);
  }

  /**
   * Reads the state from the element instead of the event's detail. If both events come for one
   * change, the second brings the same state and is dropped.
   */
  @HostListener('zuvChanged', ['$event'])
  protected handleChange(event: Event): void {
    this.handleChangeEvent(targetOf(event).checked);
  }
}

/** A switch sends no event when it loses the focus. */
@Directive({
  selector: 'zuv-switch',
  providers: [provideValueAccessor(() => ZuvSwitchValueAccessor)],
})
export class ZuvSwitchValueAccessor extends ZuvBooleanValueAccessor {
  /**
   * The detail has a value of its own beside checked; the form gets checked.
   */
  @HostListener('zuvChange', ['$event'])
  protected handleToggle(event: Event): void {
    this.handleChangeEvent(detailOf<{ checked: boolean }>(event).checked);
  }

  /**
   * Focusout bubbles, unlike blur, so the host hears it from a field inside.
   */
  @HostListener('focusout')
  protected handleFocusOut(): void {
    this.handleBlurEvent();
  }
}

@Directive({
  selector: 'zuv-checkbox-group',
  providers: [provideValueAccessor(() => ZuvCheckboxGroupValueAccessor)],
})
export class ZuvCheckboxGroupValueAccessor extends ZuvValueAccessor {
  /**
   * The detail is the whole list. Lists are compared by identity, so a new array counts as a
   * change even with equal entries, while the same array changed in place does not.
   */
  @HostListener('zuvOnChecked', ['$event'])
  protected handleChange(event: Event): void {
    this.handleChangeEvent(detailOf(event));
  }
}

@Directive({
  selector: 'zuv-select, zuv-radio-group, zuv-date-range-selector',
  providers: [provideValueAccessor(() => ZuvSelectValueAccessor)],
})
export class ZuvSelectValueAccessor extends ZuvValueAccessor {
  /**
   * The value can be of any type, an object or an array included, and is passed on as it is.
   */
  @HostListener('zuvChange', ['$event'])
  protected handleChange(event: Event): void {
    this.handleChangeEvent(detailOf<{ value: unknown }>(event).value);
  }
}
