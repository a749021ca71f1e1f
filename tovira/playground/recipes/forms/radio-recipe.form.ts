/*
 * Offers one choice among a few flavors as radio buttons and submits it through handleSubmit of
 * RecipeForm.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms } from '@tovira/ui';
import { RecipeForm } from './recipe-form';

@Component({
  selector: 'pla-radio-recipe-form',
  imports: [PlaForms],
  template: `
    <pla-form title="Radio Button Form" subtitle="Recipe Example">
      <form [formGroup]="form" (ngSubmit)="handleSubmit()">
        <pla-form-item>
          <zuv-radio-group formControlName="flavor" label="Ice cream">
            @for (flavor of flavors; track $index) {
              <zuv-radio-button [value]="flavor">{{ flavor }}</zuv-radio-button>
            }
          </zuv-radio-group>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class RadioRecipeForm extends RecipeForm {
  readonly flavors = ['Vanilla', 'Chocolate', 'Strawberry'];
  /**
   * 'Vanilla' has to equal an entry of flavors to show as selected. With it the form starts valid;
   * the required rule matters once the control is cleared, for example by a reset to null.
   */
  readonly form = new FormGroup({ flavor: new FormControl('Vanilla', Validators.required) });
}
