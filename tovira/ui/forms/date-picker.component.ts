/*
 * Forwards its inputs to a form item and the date field inside it, and keeps no state of its own.
 * The value and its errors live in the parent's control, so a screen reads both from `parentForm`.
 */
import { Component, booleanAttribute, input } from '@angular/core';
import { ReactiveFormsModule, type FormGroup } from '@angular/forms';
import type { DateValue } from '../formats/local-days';
import { DateInputComponent } from './date-inputs';
import { FormItemComponent } from './form-item.component';

/** A `pla-date-input` in its own form item, bound to the control `controlName` of `parentForm`. */
@Component({
  selector: 'pla-date-picker',
  imports: [DateInputComponent, FormItemComponent, ReactiveFormsModule],
  template: `
    <pla-form-item [formGroup]="parentForm()">
      <pla-date-input
        [formControlName]="controlName()"
        [label]="label()"
        [modalTitle]="modalTitle()"
        [required]="required()"
        [canBackwardsSelected]="canBackwardsSelected()"
        [pickableStartDate]="pickableStartDate()"
        [pickableEndDate]="pickableEndDate()" />
    </pla-form-item>
  `,
  styles: ':host { display: block; }',
})
export class DatePickerComponent {
  readonly parentForm = input.required<FormGroup>();
  /**
   * It's looked up in `parentForm`, so the group must already have a control of this name.
   */
  readonly controlName = input.required<string>();
  readonly label = input<string | null>();
  readonly modalTitle = input<string | null>();
  readonly required = input(false, { transform: booleanAttribute });
  /**
   * The template always binds this input, so the default here applies, not the one in
   * `pla-date-input`.
   */
  readonly canBackwardsSelected = input(true, { transform: booleanAttribute });
  readonly pickableStartDate = input<DateValue | null>();
  readonly pickableEndDate = input<DateValue | null>();
}
