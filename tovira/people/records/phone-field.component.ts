/*
 * Wraps a telephone input in a form item and binds it to a control that the parent owns. The
 * message keys `tenDigits` and `phoneNumber` must match the error keys of `phoneNumberValidator`,
 * or its errors would have no text here.
 */
import { Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';

/** A form item for a phone number, with the messages of its validators. */
@Component({
  selector: 'pla-phone-field',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form-item
      [required]="required()"
      [messages]="{
        tenDigits: 'mobile.emergencyContact.phone.error' | translate,
        phoneNumber: 'mobile.people.phone.invalid' | translate,
      }">
      <zuv-label>{{ label() }}</zuv-label>
      <zuv-input type="tel" inputmode="tel" [autocomplete]="autocomplete()" [formControl]="control()" />
    </pla-form-item>
  `,
})
export class PhoneFieldComponent {
  readonly control = input.required<FormControl<string>>();
  readonly label = input.required<string>();
  /**
   * Goes to the form item only; it adds no validator to the control.
   */
  readonly required = input(false);
  /** For users' own numbers. */
  readonly autocomplete = input('off');
}
