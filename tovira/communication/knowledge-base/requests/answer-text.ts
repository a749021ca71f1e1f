import { isAnswer, isChoice } from '../form/request-form-helper';
import { FieldType, type DatasetValue, type FormField, type UploadResult } from '../knowledge-base-api';

interface AnswerWords {
  date(day: string): string;
  yesOrNo(isYes: boolean): string;
}

/** Such as "Ottawa, Canada". */
export const datasetText = ({ values = [] }: FormField) =>
  (values as Partial<DatasetValue>[])
    .flatMap(({ name }) => name || [])
    .reverse()
    .join(', ');

/** A field's answer in words. A choice that the form no longer offers shows as it was stored. */
export function answerText(field: FormField, words: AnswerWords): string {
  const { type_id, values = [], items = [] } = field;
  if (type_id === FieldType.CHECKBOX) return words.yesOrNo(String(values[0]) === 'true');
  if (!values.length) return '';
  if (type_id === FieldType.DATE) return words.date(String(values[0]));
  if (type_id === FieldType.DATASET_DROPDOWN) return datasetText(field);
  if (type_id === FieldType.FILE) return (values as UploadResult[]).map(({ filename }) => filename).join(', ');
  if (!isChoice(field)) return values.map(textOf).join('\n');
  return values.map(held => items.find(item => isAnswer(held, item))?.label ?? held).join(', ');
}

/** Of a kind of answer that the app doesn't know, it shows the texts. */
const textOf = (answer: unknown): string =>
  typeof answer === 'object'
    ? Object.values(answer ?? {})
        .map(textOf)
        .join(', ')
    : String(answer);
