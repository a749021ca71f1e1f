/*
 * Asks for one required day and shows the last day reported by the input's own event. The form
 * control and dateSelected are separate: the first is what gets validated and submitted, the
 * second only feeds the note below the input.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvAssistiveMessage, ZuvButton, ZuvInputContainer } from '@bindings/generated/elements';
import { PlaForms, isoDay } from '@tovira/ui';
import { RecipeForm } from './recipe-form';

/**
 * The form item's own message is turned off and the error is drawn inside the input container. It
 * waits for touched, since the empty control is invalid from the start and would otherwise greet
 * the user with an error.
 */
@Component({
  selector: 'pla-date-picker-form-modal',
  imports: [PlaForms, ZuvAssistiveMessage, ZuvButton, ZuvInputContainer],
  template: `
    <pla-form title="Date Picker Microform" subtitle="Recipe Example">
      <form [formGroup]="form" (ngSubmit)="handleSubmit()">
        @let day = form.controls.color;
        <pla-form-item [wrapInItem]="false" [showMessage]="false">
          <zuv-input-container>
            <zuv-label>Chosen Day</zuv-label>
            <zuv-input
              type="date"
              formControlName="color"
              required
              [defaultDate]="defaultDate"
              (zuvDateInputted)="setDateSelected($event)" />
            <zuv-button slot="end" iconOnly parentIcon="calendar" aria-label="Choose date" />
            @if (day.invalid && day.touched) {
              <zuv-assistive-message slot="message" type="error">Choose a day.</zuv-assistive-message>
            }
          </zuv-input-container>
        </pla-form-item>
        <p class="pla-note">Last picked: {{ dateSelected }}</p>
      </form>
    </pla-form>
  `,
})
export class DatePickerRecipeForm extends RecipeForm {
  /**
   * Months count from 0, so this is 7 June 2020 in local time. It must be set before defaultDate,
   * which is derived from it.
   */
  readonly sampleDate = new Date(2020, 5, 7);
  readonly form = new FormGroup({ color: new FormControl('', Validators.required) });
  /**
   * Starts as the word 'empty'. A null from the event replaces it and is rendered as blank text.
   */
  dateSelected: string | null = 'empty';

  protected readonly defaultDate = isoDay(this.sampleDate);

  setDateSelected({ detail }: CustomEvent<{ date: string | null }>): void {
    this.dateSelected = detail.date;
  }
}
