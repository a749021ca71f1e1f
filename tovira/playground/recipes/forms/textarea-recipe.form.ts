/*
 * Shows a text area with a required comment of limited length, submitted through handleSubmit of
 * RecipeForm.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms } from '@tovira/ui';
import { RecipeForm } from './recipe-form';

@Component({
  selector: 'pla-textarea-recipe-form',
  imports: [PlaForms],
  template: `
    <pla-form title="Text Area Form" subtitle="Recipe Example">
      <form [formGroup]="form" (ngSubmit)="handleSubmit()">
        <pla-form-item>
          <zuv-label>Comments</zuv-label>
          <zuv-textarea formControlName="comments" required />
          <p>At most 140 characters.</p>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class TextareaRecipeForm extends RecipeForm {
  /**
   * A text of 140 characters passes and one of 141 fails. The limit is also written out in the
   * template, so change both together.
   */
  readonly form = new FormGroup({ comments: new FormControl('', [Validators.required, Validators.maxLength(140)]) });
}
