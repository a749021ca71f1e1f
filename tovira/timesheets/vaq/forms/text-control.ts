/*
 * Builds a text control whose blank value fails under Angular's own required key, alongside a
 * length limit.
 */
import { FormControl, Validators, type AbstractControl } from '@angular/forms';

const notBlank = ({ value }: AbstractControl<string | null>) => (value?.trim() ? null : { required: true });

/** A required text, not only spaces. */
export const textControl = (maxLength: number) =>
  new FormControl('', { nonNullable: true, validators: [notBlank, Validators.maxLength(maxLength)] });
