import type { FormOpener } from '@tovira/ui/forms';
import type { SupportedLocale } from '../core';
import type { LocalisedField, LocalisedTextAnswer } from './localised-text-modal.component';

/** Asks for a field's text in every locale. Nothing if the user closes the form. */
export const editTranslations = async (
  forms: FormOpener,
  field: LocalisedField,
  listOfSupportedLocales: readonly SupportedLocale[],
): Promise<LocalisedTextAnswer | undefined> => {
  const load = () => import('./localised-text-modal.component').then(file => file.LocalisedTextModalComponent);
  return (await forms.open(load, { field, listOfSupportedLocales })) as LocalisedTextAnswer | undefined;
};
