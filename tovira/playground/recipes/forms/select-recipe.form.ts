/*
 * Shows a select for one state beside a select for several, both filled from the same list. What
 * the controls hold are the ids of the options, not their names, and handleSubmit of RecipeForm
 * passes the form on.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvSelect, ZuvSelectOption } from '@bindings/generated/elements';
import { PlaForms } from '@tovira/ui';
import { STATES } from '../../samples';
import { RecipeForm } from './recipe-form';

@Component({
  selector: 'pla-select-recipe-form',
  imports: [PlaForms, ZuvSelect, ZuvSelectOption],
  template: `
    <pla-form title="Select Form" subtitle="Recipe Example">
      <form [formGroup]="form" (ngSubmit)="handleSubmit()">
        <pla-form-item>
          <zuv-label>The state with the best colors</zuv-label>
          <zuv-select formControlName="color" required>
            @for (option of states; track $index) {
              <zuv-select-option [value]="option.id" [label]="option.name" />
            }
          </zuv-select>
        </pla-form-item>
        <pla-form-item>
          <zuv-label>The states with the best flowers</zuv-label>
          <zuv-select formControlName="flowers" required multiple>
            @for (option of states; track $index) {
              <zuv-select-option [value]="option.id" [label]="option.name" />
            }
          </zuv-select>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class SelectRecipeForm extends RecipeForm {
  readonly states = STATES;
  /**
   * Null means no choice yet, so the form starts invalid. An id of 0 would pass the required rule,
   * while an empty list in flowers fails it just as null does. flowers holds an array because its
   * select is marked multiple.
   */
  readonly form = new FormGroup({
    color: new FormControl<number | null>(null, Validators.required),
    flowers: new FormControl<number[] | null>(null, Validators.required),
  });
}
