/** The form engine's forms and their rules, shared by its client and the gateway. */

export interface EngineField {
  /**
   * Key of the value in `FormData` and id of the control on the page, so it must be unique within
   * a form.
   */
  name: string;
  label: string;
  /**
   * `amount` and `count` select a number format, and `check` holds a boolean. A list is recognized
   * by `choices`, not by the kind `choice`.
   */
  kind: 'text' | 'amount' | 'count' | 'choice' | 'check';
  required?: boolean;
  choices?: string[];
}

export interface EngineForm {
  /**
   * Without the French suffix, which the client removes before it looks for the form.
   */
  path: string;
  name: string;
  fields: EngineField[];
}

/** Added to a form's path, this asks for its French version. */
export const FRENCH_FORM = '/fr';

/**
 * Hides the browser's own `FormData` in modules that import it. Amounts and counts stay text, just
 * as they were typed.
 */
export type FormData = Record<string, string | boolean | undefined>;

/**
 * The forms share this object and the field constants below, so a change to one reaches each form
 * that lists it.
 */
const NAME: EngineField = { name: 'fullName', label: 'Full name', kind: 'text', required: true };
const ADDITIONAL: EngineField = {
  name: 'additionalAmount',
  label: 'Extra tax to withhold from each pay',
  kind: 'amount',
};
const EXEMPT: EngineField = { name: 'isExempt', label: 'I claim exemption from withholding', kind: 'check' };
const CLAIM: EngineField = { name: 'totalClaimAmount', label: 'Total claim amount', kind: 'amount', required: true };
/**
 * The field keeps one name across forms while its choices differ, so a status valid in one form
 * can be refused in another: `Head of household` passes only in the W-4.
 */
const status = (...choices: string[]): EngineField => ({
  name: 'filingStatus',
  label: 'Filing status',
  kind: 'choice',
  required: true,
  choices,
});
const stateForm = (path: string, name: string): EngineForm => ({
  path,
  name,
  fields: [
    NAME,
    status('Single', 'Married'),
    { name: 'allowancesCount', label: 'Number of exemptions', kind: 'count', required: true },
    ADDITIONAL,
    EXEMPT,
  ],
});

/**
 * Paths must be unique, since the client takes the first match.
 */
export const ENGINE_FORMS: EngineForm[] = [
  {
    path: 'usa/federal/w4',
    name: 'Federal W-4',
    fields: [
      NAME,
      status('Single', 'Married filing jointly', 'Head of household'),
      { name: 'dependentAmount', label: 'Amount claimed for dependents', kind: 'amount' },
      { name: 'otherIncome', label: 'Other income in a year', kind: 'amount' },
      { name: 'deductionAmount', label: 'Deductions in a year', kind: 'amount' },
      ADDITIONAL,
      EXEMPT,
    ],
  },
  stateForm('usa/md/mw507', 'Maryland MW507'),
  stateForm('usa/va/va4', 'Virginia VA-4'),
  { path: 'can/federal/td1', name: 'Federal TD1', fields: [NAME, CLAIM, ADDITIONAL, EXEMPT] },
  { path: 'can/qc/tp1015', name: 'Quebec TP-1015.3', fields: [NAME, CLAIM, ADDITIONAL, EXEMPT] },
];

/**
 * Returns the end of a sentence that `validate` puts behind the label, as in "Full name is
 * required." Blank text is settled first, so an optional field left empty never reaches the format
 * checks.
 */
function faultOf({ kind, required, choices }: EngineField, value: FormData[string]): string | undefined {
  const text = String(value ?? '').trim();
  if (!text) return required ? 'is required' : undefined;
  // Up to seven digits, then optionally a point or comma with one or two decimals: `1500` and
  // `12,5` pass, `1,234.50` and `-5` don't.
  if (kind === 'amount' && !/^\d{1,7}([.,]\d{1,2})?$/.test(text)) return 'must be an amount of 0 or more';
  if (kind === 'count' && !/^\d{1,2}$/.test(text)) return 'must be a whole number from 0 to 99';
  return choices && !choices.includes(text) ? 'must be one of the choices' : undefined;
}

/** Error texts by field name; none for a valid form. */
export function validate(
  { fields }: EngineForm,
  data: FormData,
  say = (text: string) => text,
): Record<string, string> | undefined {
  // Label and fault are translated separately, so each needs its own entry in the translations.
  // Valid fields give an empty list, which `flatMap` drops.
  const errors = fields.flatMap(field => {
    const fault = faultOf(field, data[field.name]);
    return fault ? [[field.name, `${say(field.label)} ${say(fault)}.`] as const] : [];
  });
  // Undefined instead of an empty object, because the client takes any object as a failed check.
  return errors.length ? Object.fromEntries(errors) : undefined;
}

/** The label and value of each field, as in the printed form. */
export const rowsOf = ({ fields }: EngineForm, data: FormData): [string, string][] =>
  fields.map(({ name, label, kind }) => [
    label,
    kind === 'check' ? (data[name] ? 'Yes' : 'No') : String(data[name] || '-'),
  ]);
