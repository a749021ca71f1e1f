import type { FormControl } from '@angular/forms';

/**
 * Fills an empty field with what follows from the other fields of its group, and again when they change, until the user
 * changes it. A stored value counts as the user's. A required field that the user has emptied follows again.
 */
export function following<Value extends string | number | null>(
  control: FormControl<Value>,
  valueOf: () => Value,
): void {
  let written = control.value;
  if (written) return;
  let derived = written;
  const follow = (): void => {
    const value = valueOf();
    const hasChanged = value !== derived;
    derived = value;
    // The user may have chosen the same value, and code may have set another one.
    const isUsers = control.dirty || control.value !== written;
    if (value === control.value || (isUsers && !(hasChanged && control.hasError('required')))) return;
    written = value;
    control.setValue(value);
    // `pla-select` counts what the form writes as the user's choice.
    control.markAsPristine();
    follow();
  };
  control.parent!.valueChanges.subscribe(follow);
  follow();
}
