import type { PositionPayload, PositionTexts, PositionTranslation } from '../positions-api';

/** What a form changes of a position. Its texts are kept by locale; without translations there is only one set. */
export interface PositionValues {
  fte: number;
  statusCode: string;
  texts: Record<string, PositionTexts>;
}

type Texts = { [Field in keyof PositionTexts]?: PositionTexts[Field] | null };

const WITHOUT_TRANSLATIONS = '';
const NO_TEXTS: PositionTexts = {
  title: '',
  description: '',
  alternatePositionNumber: '',
  reason: null,
  reasonDescription: '',
};

/** Forms send empty texts for fields that the server leaves out. */
const textsOf = (texts: Texts): PositionTexts =>
  Object.fromEntries(
    Object.entries(NO_TEXTS).map(([field, empty]) => [field, texts[field as keyof Texts] ?? empty]),
  ) as unknown as PositionTexts;

interface Position extends Texts {
  fte?: number;
  statusCode?: string;
  translations?: (Texts & Pick<PositionTranslation, 'localeCode'>)[];
}

/** @param entered the values of the form, which has texts for all locales, also for those without a translation */
export function valuesOf(position: PositionPayload | Position, entered?: PositionValues): PositionValues {
  const { fte, statusCode, translations, ...texts } = position as Position;
  const isLocalised = entered ? !(WITHOUT_TRANSLATIONS in entered.texts) : !!translations;
  const stored = isLocalised
    ? (translations ?? []).map(({ localeCode, ...translation }) => [localeCode, textsOf(translation)] as const)
    : [[WITHOUT_TRANSLATIONS, textsOf(texts)] as const];
  const missing = Object.entries(entered?.texts ?? {}).map(
    ([locale, { reason }]) => [locale, { ...NO_TEXTS, reason }] as const,
  );
  return { fte: fte!, statusCode: statusCode!, texts: Object.fromEntries([...missing, ...stored]) };
}

export function withValues(payload: PositionPayload, { texts, ...values }: PositionValues): PositionPayload {
  return 'translations' in payload
    ? {
        ...payload,
        ...values,
        translations: Object.entries(texts).map(([localeCode, translation]) => ({ ...translation, localeCode })),
      }
    : { ...payload, ...values, ...texts[WITHOUT_TRANSLATIONS] };
}
