import { Directive, Input } from '@angular/core';
import type { FormGroup } from '@angular/forms';

/** A sample form. Whoever shows it decides what its submission does. */
@Directive()
export abstract class RecipeForm {
  @Input() onSubmit?: (form: FormGroup) => void;

  abstract readonly form: FormGroup;

  handleSubmit(): void {
    this.onSubmit?.(this.form);
  }
}
