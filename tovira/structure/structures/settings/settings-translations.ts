import { computed, signal, type Signal } from '@angular/core';
import {
  DEFAULT_LOCALE,
  type LocaleEntry,
  type StructureField,
  type StructureRulesService,
  type StructureTranslation,
} from '../../core';

type Texts = Record<StructureField, string>;

/** The name and description of a structure in all locales: those that are saved, and those that the user has edited. */
export class SettingsTranslations {
  private readonly saved = computed(() =>
    this.record().map(({ localeCode = DEFAULT_LOCALE, title, description }): LocaleEntry => ({
      localeCode,
      name: title,
      description,
    })),
  );
  private readonly edited = signal<LocaleEntry[]>([]);
  private readonly editedFields = new Set<StructureField>();
  readonly isEdited = computed(() => this.edited().length > 0);

  constructor(
    private readonly rules: StructureRulesService,
    private readonly record: Signal<readonly StructureTranslation[]>,
    private readonly tenantLocale: Signal<string>,
  ) {}

  /** The texts of a field by locale code. */
  valuesOf(field: StructureField): Record<string, string | undefined> {
    const entries = this.rules.consructModalData([...this.saved(), ...this.edited()]);
    return Object.fromEntries(entries.map(entry => [entry.localeCode, entry[field]]));
  }

  /**
   * Adds what the user has entered in the dialog of a field. Returns the text for the form.
   *
   * @param shown the text with which the dialog opened for the tenant's locale; it may be in another language
   */
  edit(field: StructureField, entries: readonly LocaleEntry[], shown: string): string {
    const own = entries.find(({ localeCode }) => localeCode === this.tenantLocale());
    this.editedFields.add(field);
    this.edited.update(edited => [...edited, ...entries.filter(entry => entry !== own || own[field] !== shown)]);
    return own?.[field] ?? shown;
  }

  setupSettingsFormDataOnLocalization(): Texts {
    return { name: this.ownText(this.saved(), 'name'), description: this.ownText(this.saved(), 'description') };
  }

  /** One entry for every locale that has saved or edited texts. Those without any are left out unless they are saved. */
  preparingLocalizationData(form: Texts): StructureTranslation[] {
    const savedLocales = this.saved().map(({ localeCode }) => ({ localeCode }));
    return this.rules
      .consructModalData([...savedLocales, ...this.edited()])
      .map(({ localeCode, ...entry }) => {
        const textOf = (field: StructureField) =>
          this.setupPayloadValuesForDifferentFields(localeCode, entry[field], form[field], field);
        return { title: textOf('name'), description: textOf('description'), localeCode };
      })
      .filter(
        ({ localeCode, title, description }) =>
          title || description || savedLocales.some(saved => saved.localeCode === localeCode),
      );
  }

  private setupPayloadValuesForDifferentFields(
    locale: string,
    entered: string | undefined,
    formValue: string,
    field: StructureField,
  ): string {
    const isNew = !this.saved().length;
    // An unchanged text may be in another language, because it hasn't been translated.
    const isEntered = isNew || formValue !== this.ownText(this.saved(), field);
    const isOwn = locale === this.tenantLocale();
    if (isOwn && isEntered) return formValue;
    const saved =
      this.editedFields.has(field) && !isOwn
        ? ''
        : this.saved().find(({ localeCode }) => localeCode === locale)?.[field];
    return entered || saved || (isNew && locale === DEFAULT_LOCALE ? formValue : '');
  }

  /** The text of the tenant's locale, or else of the default one. */
  private ownText(entries: readonly LocaleEntry[], field: StructureField): string {
    const textOf = (code: string) => entries.find(({ localeCode }) => localeCode === code)?.[field];
    return textOf(this.tenantLocale()) || textOf(DEFAULT_LOCALE) || '';
  }
}
