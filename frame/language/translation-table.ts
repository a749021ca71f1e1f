import { InjectionToken } from '@angular/core';

/** Texts by translation key. Flat, because some keys are the beginning of others. */
export type TranslationTable = Record<string, string>;

/** The English texts that are built into the app, for all keys that another language lacks. */
export const englishTexts = new InjectionToken<TranslationTable>('englishTexts');
