import { FieldType, type DatasetValue, type FormField, type UploadResult } from '../knowledge-base-api';

interface AnswerWords {
  date(day: string): string;
  yesOrNo(isYes: boolean): string;
}

/** A field's answer in words. A choice that the form no longer offers shows as it was stored. */
export function answerText({ type_id, values = [], items = [] }: FormField, words: AnswerWords): string {
  if (type_id === FieldType.CHECKBOX) return words.yesOrNo(String(values[0]) === 'true');
  if (!values.length) return '';
  switch (type_id) {
    case FieldType.DATE:
      return words.date(String(values[0]));
    case FieldType.FILE:
      return (values[0] as UploadResult).filename;
    case FieldType.DATASET_DROPDOWN:
      return (values as Partial<DatasetValue>[])
        .flatMap(({ name }) => name || [])
        .reverse()
        .join(', ');
    case FieldType.MULTIPLE_ANSWER:
    case FieldType.RADIO:
    case FieldType.RADIO_BUTTONS:
    case FieldType.DROPDOWN:
      return values
        .filter(Boolean)
        .map(held => items.find(({ value }) => value === held)?.label ?? held)
        .join(', ');
    default:
      return String(values[0]);
  }
}
