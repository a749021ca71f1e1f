import { Injectable } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { BehaviorSubject, filter, type Observable } from 'rxjs';
import type { OrgUnitGroup } from '../positions-api';
import {
  DEFAULT_LOCALE,
  JOB,
  MAST,
  titleOfLevel,
  type OrgLevel,
  type OrgTypeRule,
  type SupportedLocale,
  type TenantLocale,
} from '../structure-api';

/** The texts of one locale, under the names of their form controls. */
export type LocaleEntry = { localeCode: string } & Partial<Record<string, string>>;

export const STRUCTURE_FIELD_LIMITS = { name: 50, description: 200 };
export type StructureField = keyof typeof STRUCTURE_FIELD_LIMITS;
type StructureForm = FormGroup<Record<StructureField, FormControl<string>>>;

const byOrder = (a: OrgTypeRule, b: OrgTypeRule) => a.order - b.order;

/** The rules for org levels, and the state that the feature's pages share. */
@Injectable({ providedIn: 'root' })
export class StructureRulesService {
  private readonly features = new BehaviorSubject<string[] | null>(null);
  private supportedLocales: SupportedLocale[] = [];

  readonly featureFlagForFunctionality$: Observable<string[]> = this.features.pipe(filter(Boolean));
  /** `localeCode` is empty until the supported locales are known. */
  readonly localeDataForTenant$ = new BehaviorSubject<TenantLocale>({ language: '', localeCode: '' });
  readonly positionName$ = new BehaviorSubject('');
  readonly previousUrl$ = new BehaviorSubject('');
  readonly effectiveDateForMovePosition$ = new BehaviorSubject('');
  readonly disableEffectiveDateForViewPosition$ = new BehaviorSubject(false);
  /** True after a structure was published, until the list of structures has shown a message about it. */
  readonly publishLoaderMessage$ = new BehaviorSubject(false);

  setLocaleDataForTenant({ language, localeCode }: TenantLocale): void {
    this.localeDataForTenant$.next({ language, localeCode: localeCode || this.localeOf(language) });
  }

  setSupportedLocales(locales: SupportedLocale[]): void {
    this.supportedLocales = locales;
    this.setLocaleDataForTenant({ language: this.localeDataForTenant$.value.language, localeCode: '' });
  }

  setFeatureFlagForFunctionality(features: string[]): void {
    if (features.join() !== this.features.value?.join()) this.features.next(features);
  }

  checkForFeatureFlagEnabled(features: readonly string[] | null | undefined, name: string): boolean {
    return !!features?.includes(name);
  }

  setPositionName(title: string): void {
    this.positionName$.next(title);
  }

  setPreviousUrl(path: string): void {
    this.previousUrl$.next(path);
  }

  /** Stores the initial date of the move page. */
  getEffectiveDateForMovePosition(date: string): void {
    this.effectiveDateForMovePosition$.next(date);
  }

  setDisableEffectiveDateForViewPosition(isViewOnly: boolean): void {
    this.disableEffectiveDateForViewPosition$.next(isViewOnly);
  }

  /** Clears everything. Called when the user signs out. */
  forget(): void {
    this.features.next(null);
    this.setSupportedLocales([]);
    for (const text of [this.positionName$, this.previousUrl$, this.effectiveDateForMovePosition$]) text.next('');
    for (const flag of [this.disableEffectiveDateForViewPosition$, this.publishLoaderMessage$]) flag.next(false);
  }

  /** @param savedText returns what is saved: imported texts may be longer than the limit */
  formValidators(fields: readonly StructureField[], savedText: (field: StructureField) => string): StructureForm {
    const controlOf = (field: StructureField) =>
      new FormControl('', {
        nonNullable: true,
        validators: [
          Validators.required,
          Validators.pattern(/\S/),
          control => {
            const fault = Validators.maxLength(STRUCTURE_FIELD_LIMITS[field])(control);
            return fault && control.value !== savedText(field) ? fault : null;
          },
        ],
      });
    return new FormGroup(
      Object.fromEntries(fields.map(field => [field, controlOf(field)])),
    ) as unknown as StructureForm;
  }

  mapToviraRules(rules: readonly OrgTypeRule[]): OrgLevel[] {
    return rules.map(rule => ({ ...rule, orgTypeTitle: titleOfLevel(rule) }));
  }

  mapBusinessRules(rules: readonly OrgTypeRule[]): OrgLevel[] {
    return this.mapToviraRules(rules).sort(byOrder);
  }

  /** The main product's levels that aren't in the structure. */
  filterTovira(levels: readonly OrgLevel[], rules: readonly OrgTypeRule[]): OrgLevel[] {
    return levels.filter(level => !rules.some(({ orgTypeCode }) => orgTypeCode === level.orgTypeCode));
  }

  /** Removes duplicate levels. */
  filterBusinessRules(levels: readonly OrgLevel[]): OrgLevel[] {
    return levels.filter(
      (level, index) => levels.findIndex(({ orgTypeCode }) => orgTypeCode === level.orgTypeCode) === index,
    );
  }

  /** Without the master company, which can't be changed, and the job, which has its own select. */
  filterOrgTypesOnMovePosition<Level extends OrgTypeRule>(levels: readonly Level[]): Level[] {
    return levels.filter(({ orgTypeCode }) => orgTypeCode !== MAST && orgTypeCode !== JOB);
  }

  /** One element for each level that a move can change, in the order of the levels. */
  buildOrgUnitsData(groups: readonly OrgUnitGroup[], rules: readonly OrgTypeRule[]): OrgUnitGroup[] {
    return this.filterOrgTypesOnMovePosition(this.mapBusinessRules(rules)).map(({ orgTypeCode }) => ({
      orgTypeCode,
      orgUnits: groups.find(group => group.orgTypeCode === orgTypeCode)?.orgUnits ?? [],
    }));
  }

  /** One entry per locale; later texts replace earlier ones. Includes the tenant's locale and the default one. */
  consructModalData(entries: readonly LocaleEntry[]): LocaleEntry[] {
    const required = [this.localeDataForTenant$.value.localeCode, DEFAULT_LOCALE].filter(Boolean);
    const byLocale = new Map<string, LocaleEntry>();
    for (const entry of [...entries, ...required.map(localeCode => ({ localeCode }))])
      byLocale.set(entry.localeCode, { ...byLocale.get(entry.localeCode), ...entry });
    return [...byLocale.values()];
  }

  private localeOf(language: string): string {
    const codes = this.supportedLocales.map(({ localeCode }) => localeCode);
    if (!codes.length) return '';
    const isSameLanguage = (code: string) => code.split('-')[0] === language.split('-')[0];
    return codes.find(code => code === language) ?? codes.find(isSameLanguage) ?? DEFAULT_LOCALE;
  }
}
