/*
 * Derives from a select's properties whether it is invalid and which flags it reports to its
 * surroundings.
 */
import type { FieldState } from '../field/field-state';
import { isEmptyValue } from './zuv-select/select-option';

interface Select {
  value?: unknown;
  placeholder?: string | null;
  disabled: boolean;
  error: boolean;
  isValid: boolean;
  selectState?: string | null;
}

/**
 * Ignores `disabled`: a disabled select with an error is invalid here, though `fieldStateOf`
 * doesn't report it as such.
 */
export const isInvalid = ({ selectState, isValid, error }: Select): boolean =>
  selectState === 'error' || !isValid || error;

/** The state that a select reports to the row around it. */
export const fieldStateOf = (select: Select): FieldState => ({
  select: true,
  'has-placeholder': select.placeholder !== null,
  'has-value': !isEmptyValue(select.value),
  'zuv-invalid': isInvalid(select) && !select.disabled,
  'is-disabled': select.disabled,
});
