import { InjectionToken } from '@angular/core';

/** Texts by translation key. Tables are flat, as some keys are the beginning of others. */
export type TranslationTable = Record<string, string>;

/** The English texts that are built into the app. They answer every key that another table lacks. */
export const englishTexts = new InjectionToken<TranslationTable>('englishTexts');
