import { FormControl, Validators, type ValidatorFn } from '@angular/forms';
import type { HeldOption } from '@tovira/ui';
import {
  FieldType,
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

export const levelKey = ({ slug }: FormField, { level }: DatasetLevel) => `${slug}${level}`;

export const optionsOf = ({ items = [] }: FormField) =>
  items.map(({ label, description, value }) => ({
    label: { value: label },
    subLabel: description ? { value: description } : undefined,
    value,
  }));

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
  // Keep the order of the loaded answers, or an untouched field would count as changed.
  if (takesSeveral(field))
    return values.flatMap(held => optionsOf(field).filter(({ value }) => value === String(held)));
  return type_id === FieldType.NUMBER ? Number(values[0]) : values[0];
}

/** A field's answers in the form that the gateway takes. */
export function answersOf(field: FormField, levels: readonly DatasetLevel[], controls: Values): unknown[] {
  if (field.type_id === FieldType.DATASET_DROPDOWN) {
    return levels.flatMap(level => (controls[levelKey(field, level)] as HeldOption | null)?.value ?? []);
  }
  const held = controls[field.slug];
  if (held === null || held === undefined || held === '' || held === false) return [];
  if (takesSeveral(field)) return (held as HeldOption[]).map(({ value }) => value);
  if (field.type_id === FieldType.FILE) return [{ upload_id: (held as UploadResult).id }];
  return [field.type_id === FieldType.NUMBER ? String(held) : held];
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
