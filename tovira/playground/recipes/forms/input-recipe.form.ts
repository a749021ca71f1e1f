/*
 * Shows the text input in its common types, from plain text to password, date and telephone, bound
 * to one reactive form. The names in the template must match the keys of the form group, since
 * Angular throws for a formControlName it cannot find. Submission goes through handleSubmit of
 * RecipeForm.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms } from '@tovira/ui';
import { RecipeForm } from './recipe-form';

@Component({
  selector: 'pla-input-recipe-form',
  imports: [PlaForms],
  template: `
    <pla-form title="Text Input Form" subtitle="Recipe Example">
      <form [formGroup]="form" (ngSubmit)="handleSubmit()">
        <pla-form-item>
          <zuv-label>First name</zuv-label>
          <zuv-input formControlName="firstName" required />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Middle initial</zuv-label>
          <zuv-input formControlName="middleInitial" required />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Last name</zuv-label>
          <zuv-input formControlName="lastName" />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Password</zuv-label>
          <zuv-input formControlName="password" type="password" autocomplete="new-password" />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Email</zuv-label>
          <zuv-input formControlName="email" type="email" />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Date</zuv-label>
          <zuv-input formControlName="date" type="date" />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Telephone</zuv-label>
          <zuv-input formControlName="telephone" type="tel" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class InputRecipeForm extends RecipeForm {
  /**
   * The form starts invalid, because firstName and middleInitial are required and empty. A first
   * name of 10 characters passes and one of 11 fails; an empty one fails only as required, since
   * maxLength lets it through. The other controls have no validators here and may stay empty.
   */
  readonly form = new FormGroup({
    firstName: new FormControl('', [Validators.required, Validators.maxLength(10)]),
    middleInitial: new FormControl('', Validators.required),
    lastName: new FormControl('Test'),
    password: new FormControl(''),
    email: new FormControl(''),
    date: new FormControl(''),
    telephone: new FormControl(''),
  });
}
