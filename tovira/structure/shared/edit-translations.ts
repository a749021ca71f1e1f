import type { FormOpener } from '@tovira/ui/forms';
import type { SupportedLocale } from '../core';
import type { LocalisedField, LocalisedTextAnswer } from './localised-text-modal.component';

/** Lets the user edit a field's text in every locale. Resolves to nothing if they close the form. */
export const editTranslations = async (
  forms: FormOpener,
  field: LocalisedField,
  listOfSupportedLocales: readonly SupportedLocale[],
): Promise<LocalisedTextAnswer | undefined> => {
  const load = () => import('./localised-text-modal.component').then(file => file.LocalisedTextModalComponent);
  return (await forms.open(load, { field, listOfSupportedLocales })) as LocalisedTextAnswer | undefined;
};
