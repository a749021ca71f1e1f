import { FormControl, Validators, type ValidatorFn } from '@angular/forms';
import type { HeldOption } from '@tovira/ui';
import { parseNumber } from '@tovira/ui/forms/number-text';
import {
  FieldType,
  type Attachment,
  type DatasetLevel,
  type DatasetValue,
  type FormField,
  type RequestBody,
  type UploadResult,
} from '../knowledge-base-api';

/** Turns the fields of a request form into form controls, and the controls' values into answers. */

type Values = Record<string, unknown>;

export const isChoice = ({ type_id }: FormField) =>
  [FieldType.MULTIPLE_ANSWER, FieldType.RADIO, FieldType.RADIO_BUTTONS, FieldType.DROPDOWN].includes(type_id);
export const takesSeveral = (field: FormField) =>
  isChoice(field) && (field.multiple ?? field.type_id === FieldType.MULTIPLE_ANSWER);

/** With a blank, because "site1" could be another question's slug. */
export const levelKey = ({ slug }: FormField, { level }: DatasetLevel) => `${slug} ${level}`;

/** Whether an answer is this choice. The server may send 2 for "2". */
export const isAnswer = (held: unknown, { value }: { value: unknown }) => String(value) === String(held);

/** The choices, and the field's answers that HR no longer offers. */
export function optionsOf({ items = [], values = [] }: FormField) {
  const gone = values.filter(held => !items.some(item => isAnswer(held, item)));
  return [
    ...items.map(({ label, description, value }) => ({
      label: { value: label },
      subLabel: description ? { value: description } : undefined,
      value: value as unknown,
    })),
    ...gone.map(held => ({ label: { value: String(held) }, subLabel: undefined, value: held })),
  ];
}

/** Recognises the chosen value in the list. */
export const datasetKey = ({ id, name }: DatasetValue) => id ?? name;

export const datasetOption = (value: DatasetValue) => ({ label: { value: value.name }, value });

export const hasText: ValidatorFn = ({ value }) =>
  typeof value === 'string' && !value.trim() ? { required: true } : null;

/** The controls of a field by their keys, with the answers that it holds. */
export function controlsOf(field: FormField, levels: readonly DatasetLevel[]): [string, FormControl][] {
  const { slug, type_id, required, values = [] } = field;
  const validators = [
    ...(required ? [type_id === FieldType.CHECKBOX ? Validators.requiredTrue : Validators.required, hasText] : []),
    ...(type_id === FieldType.EMAIL ? [Validators.email] : []),
  ];
  if (type_id !== FieldType.DATASET_DROPDOWN) return [[slug, new FormControl(firstValueOf(field), validators)]];
  return levels.map((level, index) => {
    const held = values[index] as DatasetValue | undefined;
    return [levelKey(field, level), new FormControl(held ? datasetOption(held) : null, validators)];
  });
}

function firstValueOf(field: FormField): unknown {
  const { type_id, values = [] } = field;
  if (type_id === FieldType.CHECKBOX) return String(values[0]) === 'true';
  if (!values.length) return null;
  if (type_id === FieldType.FILE) return (values as UploadResult[]).map(({ id, filename }) => ({ id, name: filename }));
  if (isChoice(field)) {
    const held = values.flatMap(value => optionsOf(field).find(option => isAnswer(value, option)) ?? []);
    return takesSeveral(field) ? held : held[0].value;
  }
  if (type_id !== FieldType.NUMBER) return values[0];
  const number = parseNumber(String(values[0]), 'en');
  // What isn't a number stays as it is, so that it counts as an answer.
  return Number.isNaN(number) ? values[0] : number;
}

/** A field's answers in the form that the gateway takes. */
export function answersOf(field: FormField, levels: readonly DatasetLevel[], controls: Values): unknown[] {
  if (field.type_id === FieldType.DATASET_DROPDOWN) {
    return levels.flatMap(level => (controls[levelKey(field, level)] as HeldOption | null)?.value ?? []);
  }
  const held = controls[field.slug];
  const isEmpty = held === null || held === undefined || held === '' || held === false;
  if (isEmpty) return unseenAnswersOf(field);
  if (takesSeveral(field)) return (held as HeldOption[]).map(({ value }) => value);
  if (field.type_id === FieldType.FILE) return (held as Attachment[]).map(({ id }) => ({ upload_id: id }));
  return [field.type_id === FieldType.NUMBER ? String(held) : held, ...unseenAnswersOf(field)];
}

/** A field for a text shows only the first of several answers, so the user can't have meant to change the others. */
function unseenAnswersOf(field: FormField): unknown[] {
  const showsAll = isChoice(field) || [FieldType.FILE, FieldType.CHECKBOX].includes(field.type_id);
  return showsAll ? [] : (field.values ?? []).slice(1);
}

/** All fields with their answers in the form that the gateway takes. */
export function saveInitialFormData(fields: readonly FormField[] = []): FormField[] {
  return fields.map(field => {
    if (field.type_id === FieldType.NUMBER) return { ...field, values: field.values?.map(String) };
    if (field.type_id !== FieldType.FILE) return { ...field };
    return { ...field, values: field.values?.map(file => ({ upload_id: (file as UploadResult).id })) };
  });
}

/** The request with only those answers that differ from the loaded ones. (The name lacks an "e".) */
export function prepareRquestForPatch(request: RequestBody, initialFieldValues: readonly FormField[]): RequestBody {
  const before = (slug: string) => initialFieldValues.find(field => field.slug === slug)?.values ?? [];
  const form_data = request.form_data.filter(
    ({ field_id, values }) => JSON.stringify(values ?? []) !== JSON.stringify(before(field_id)),
  );
  return { ...request, form_data };
}
