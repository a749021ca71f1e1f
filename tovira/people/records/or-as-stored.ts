import type { ValidatorFn } from '@angular/forms';

/** Accepts a stored value even if it breaks the rule: users who change another field needn't correct it. */
export const orAsStored =
  (rule: ValidatorFn, stored: string | null | undefined): ValidatorFn =>
  control =>
    (control.value ?? '') === (stored ?? '') ? null : rule(control);
