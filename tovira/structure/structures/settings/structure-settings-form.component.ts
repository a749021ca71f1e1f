import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { AriaDirective } from '@bindings/aria.directive';
import { ZuvButtonGroup, ZuvInputContainer, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { take } from 'rxjs';
import {
  BS_TREE_STRUCTURE,
  DEFAULT_LOCALE,
  IMPORT_IN_PROGRESS,
  STRUCTURE_FIELD_LIMITS,
  StructureNavigation,
  StructureProblem,
  StructureRulesService,
  StructureStatus,
  TenantFeature,
  isStableStatus,
  type DefaultOrgRules,
  type ImportProgress,
  type LocaleEntry,
  type NotificationStatus,
  type OrgLevel,
  type RequestError,
  type Structure,
  type StructureField,
  type StructureTranslation,
  type StructureUpdate,
  type SupportedLocale,
  type TenantLocale,
} from '../../core';
import {
  ConfirmDialogComponent,
  ErrorBannerComponent,
  LocalisedTextModalComponent,
  notificationMessageOf,
  type LocalisedTextAnswer,
} from '../../shared';
import type { StructurePollEvent } from '../home/home-page.component';
import { SortByDualSelectComponent } from './sort-by-dual-select.component';

const ONLY_SPACE_ERROR = 'cxhr.positionStructure.onlySpaceNotAllowedError';
const FIELD_LABELS = {
  name: 'cxhr.positionStructure.nameLabel',
  description: 'cxhr.positionStructure.settingsPage.inputDescription',
};

export interface NewStructureData {
  orgTypeRules: readonly OrgLevel[];
  title: string;
  description: string;
  translations: StructureTranslation[];
}

export const cleanText = (text: string): string => text.trim().replace(/\s+/g, ' ');

export const saveErrorKey = ({ type }: RequestError): string =>
  type === StructureProblem.nameTaken
    ? 'cxhr.positionStructure.settingsPage.nameValidationErrorMessage'
    : 'cxhr.positionStructure.structuresDataError.errorTextMessage';

/** The name, description and org levels of a structure. */
@Component({
  selector: 'bs-pa-structure-settings-form',
  imports: [
    AriaDirective,
    ConfirmDialogComponent,
    ErrorBannerComponent,
    LocalisedTextModalComponent,
    PlaForms,
    PlaSharedModule,
    SortByDualSelectComponent,
    ZuvButtonGroup,
    ZuvInputContainer,
    ZuvProgressCircular,
  ],
  templateUrl: './structure-settings-form.component.html',
  styleUrl: '../../shared/page.css',
  styles: `
    .fields {
      display: grid;
    }

    zuv-button-group {
      margin-block-start: var(--zuv_ref_spacing_24);
    }
  `,
})
export class StructureSettingsFormComponent implements OnChanges {
  private readonly sharedDataService = inject(StructureRulesService);
  private readonly translate = inject(TranslationService);
  private readonly navigation = inject(StructureNavigation);
  private readonly injector = inject(Injector);

  readonly canAddEditTreeData = input<boolean>();
  readonly businessStructureDataDto = input<Structure>();
  readonly structureDetailsDto = input<Structure>();
  readonly structureDetailsPolling = input<Structure>();
  readonly defaultOrgRulesDto = input<DefaultOrgRules>();
  readonly sortFieldsDto = input<readonly OrgLevel[]>([]);
  readonly zuvFieldsDto = input<readonly OrgLevel[]>([]);
  readonly bsRulesDto = input<readonly OrgLevel[]>([]);
  readonly notificationStatusOnRulesDto = input<NotificationStatus>();
  readonly importPositionsUploadProgresStatusOnSettings = input<ImportProgress>();
  readonly featureFlagDataOnSettingsPage = input<string[]>();
  readonly localeDataForTenant = input<TenantLocale>();
  readonly listOfSupportedLocales = input<SupportedLocale[]>();
  readonly isSettingButtonClicked = input<boolean>();
  /** A save or a creation is under way. */
  readonly isSaving = input(false);
  /** The server has taken the structure and generates its tree. */
  readonly isGenerating = input(false);
  readonly inputErrorMessage = input('');
  readonly validateError = input(false);
  readonly createNewError = input<RequestError | null>();
  readonly hasError = input<boolean>();
  readonly rulesHasError = input<boolean>();
  readonly pollingHasError = input<boolean>();
  readonly pollingError = input<boolean>();
  readonly generationHasFailed = input<boolean>();
  readonly notificationError = input<boolean>();
  readonly bsStructureError = input<boolean>();
  readonly defaultOrgRulesHasError = input<boolean>();
  readonly featureFlagError = input<boolean>();
  readonly uploadProgressError = input<boolean>();

  readonly saveStructureDraft = output<StructureUpdate>();
  readonly newStructureCreationEvent = output<NewStructureData>();
  readonly pollBsStructureGetEvent = output<StructurePollEvent>();
  readonly refreshGetEvent = output();
  /** Whether the settings were opened from the tree. */
  readonly cancelStructureDraft = output<boolean>();
  readonly cancelNewStructure = output();
  readonly validateBannerDismiss = output();

  private readonly modal = viewChild.required<ConfirmDialogComponent>('modal');
  private readonly selectedListRef = viewChild(SortByDualSelectComponent);
  private readonly localisedDataModalRef = viewChild.required(LocalisedTextModalComponent);
  private readonly errorBanner = viewChild.required<ElementRef<HTMLElement>>('errorBanner');

  protected readonly fields: StructureField[] = ['name', 'description'];
  protected readonly labels = FIELD_LABELS;
  protected readonly limits = STRUCTURE_FIELD_LIMITS;
  protected readonly form = this.sharedDataService.formValidators(this.fields);
  protected readonly wasSubmitted = signal(false);
  protected readonly bsRulesModified = signal(false);
  private readonly settingsLocaleFormFieldsData = signal<LocaleEntry[]>([]);
  private readonly modalFlag = { name: false, description: false };
  private isSwitchPending = false;

  /** The page's message, until the form has one of its own. */
  protected readonly formMessage = linkedSignal(() => {
    const error = this.createNewError();
    return this.inputErrorMessage() || (error ? this.translate.instant(saveErrorKey(error)) : '');
  });
  protected readonly hasLoadFailure = computed(() =>
    [
      this.hasError,
      this.rulesHasError,
      this.pollingHasError,
      this.pollingError,
      this.generationHasFailed,
      this.notificationError,
      this.bsStructureError,
      this.defaultOrgRulesHasError,
      this.featureFlagError,
      this.uploadProgressError,
    ].some(flag => flag()),
  );
  private readonly status = computed(() => this.businessStructureDataDto()?.status);
  protected readonly isNew = computed(() => !!this.defaultOrgRulesDto());
  protected readonly isLoaded = computed(
    () => this.isNew() || !!(this.structureDetailsDto() && this.businessStructureDataDto()),
  );
  protected readonly isPublished = computed(() => this.status() === StructureStatus.PUBLISHED);
  protected readonly isReadOnly = computed(
    () => this.canAddEditTreeData() === false || this.status() === StructureStatus.DEACTIVATED,
  );
  protected readonly notificationMessage = computed(() =>
    notificationMessageOf(this.status() === StructureStatus.DRAFT),
  );
  protected readonly bsRulesRegenerateNotification = computed(
    () => this.status() === StructureStatus.DRAFT && !!this.notificationStatusOnRulesDto()?.showNotification,
  );
  protected readonly disableGenerateButton = computed(() => this.isSaving() || !this.bsRulesDto().length);
  protected readonly isLocalised = computed(() => this.hasFeature(TenantFeature.localization));
  private readonly effectiveDateFlagEnabled = computed(() => this.hasFeature(TenantFeature.effectiveDating));
  private readonly tenantLocale = computed(() => this.localeDataForTenant()?.localeCode || DEFAULT_LOCALE);
  private readonly structureTranslationObject = computed(() =>
    (this.businessStructureDataDto()?.translations ?? []).map(
      ({ localeCode = DEFAULT_LOCALE, title, description }): LocaleEntry => ({ localeCode, name: title, description }),
    ),
  );

  ngOnChanges(changes: SimpleChanges): void {
    if (changes['businessStructureDataDto'] || changes['localeDataForTenant']) this.updateFormData();
    if (changes['bsRulesDto']) this.bsRulesModified.set(false);
    if (changes['structureDetailsPolling']) this.checkForPaGenerationStatus();
    if (this.validateError() || this.formMessage())
      if (changes['validateError'] || changes['inputErrorMessage'] || changes['createNewError']) this.scrollToMessage();
  }

  protected disableSaveButton(): boolean {
    const isUnchanged =
      !this.bsRuleSettingsModified &&
      !this.settingsLocaleFormFieldsData().length &&
      !this.bsRulesRegenerateNotification();
    return (
      isUnchanged ||
      this.status() === StructureStatus.DEACTIVATED ||
      this.importPositionsUploadProgresStatusOnSettings()?.status === IMPORT_IN_PROGRESS
    );
  }

  protected handleLevelsChanged(levels: readonly OrgLevel[]): void {
    const idsOf = (list: readonly OrgLevel[]) => list.map(({ orgTypeId }) => orgTypeId).join();
    this.bsRulesModified.set(idsOf(levels) !== idsOf(this.bsRulesDto()));
  }

  protected handleSaveAndUpdate(): void {
    if (!this.bsRulesModified() && !this.bsRulesRegenerateNotification()) this.handleCreateStructure();
    else if (this.validateForm(true)) this.modal().present();
  }

  protected handleCreateStructure(): void {
    if (this.isSaving() || !this.checkFormErrorScenarios()) return;
    // The user has confirmed the update of the tree, also where there is a new name besides.
    if (this.bsRulesModified() || this.bsRulesRegenerateNotification()) this.updateBs(StructureStatus.GEN_IN_PROGRESS);
    else if (this.bsRuleSettingsModified || this.settingsLocaleFormFieldsData().length) this.updateBs(this.status()!);
    else this.redirectToBsTree();
  }

  protected handleCreateNewStructure(): void {
    if (this.disableGenerateButton() || !this.checkFormErrorScenarios()) return;
    const { name, description } = this.form.getRawValue();
    const chosen = this.chosenLevels();
    this.newStructureCreationEvent.emit({
      orgTypeRules: chosen.length ? chosen : this.bsRulesDto(),
      title: name,
      description,
      translations: this.isLocalised() ? this.preparingLocalizationData() : [],
    });
  }

  protected handleLanguageIconClickEvent(field: StructureField): void {
    const entries = this.sharedDataService.consructModalData([
      ...this.structureTranslationObject(),
      ...this.settingsLocaleFormFieldsData(),
    ]);
    const values = Object.fromEntries(entries.map(entry => [entry.localeCode, entry[field]]));
    this.localisedDataModalRef().open({
      label: field,
      heading: this.translate.instant(FIELD_LABELS[field]),
      maxLength: STRUCTURE_FIELD_LIMITS[field],
      isRequired: true,
      values: { ...values, [this.tenantLocale()]: this.form.getRawValue()[field] },
    });
  }

  protected handleModalDataAfterSave({ label, translated }: LocalisedTextAnswer): void {
    const field = label as StructureField;
    this.modalFlag[field] = true;
    this.settingsLocaleFormFieldsData.update(entries => [...entries, ...translated]);
    this.form.controls[field].setValue(this.ownText(translated, field));
    this.form.markAsDirty();
  }

  /** Whether the name, the description or the levels differ from the record. */
  private get bsRuleSettingsModified(): boolean {
    return this.bsRulesModified() || !this.hasRecordTexts();
  }

  private hasRecordTexts(): boolean {
    const [now, stored] = [this.form.getRawValue(), this.recordTexts()];
    return this.fields.every(field => now[field] === stored[field]);
  }

  private recordTexts(): Record<StructureField, string> {
    if (this.isLocalised()) return this.setupSettingsFormDataOnLocalization();
    const { title = '', description = '' } = this.businessStructureDataDto() ?? {};
    return { name: title, description };
  }

  private setupSettingsFormDataOnLocalization(): Record<StructureField, string> {
    const stored = this.structureTranslationObject();
    return { name: this.ownText(stored, 'name'), description: this.ownText(stored, 'description') };
  }

  /** The text of the tenant's locale, or else of the default one. */
  private ownText(entries: readonly LocaleEntry[], field: StructureField): string {
    const textOf = (code: string) => entries.find(({ localeCode }) => localeCode === code)?.[field];
    return textOf(this.tenantLocale()) || textOf(DEFAULT_LOCALE) || '';
  }

  /** A record that arrives again must not wipe what the user has typed. */
  private updateFormData(): void {
    if (this.form.pristine) this.form.setValue(this.recordTexts(), { emitEvent: false });
  }

  private validateForm(force: boolean): boolean {
    if (force || !this.hasRecordTexts()) return this.checkFormErrorScenarios();
    this.redirectToBsTree();
    return false;
  }

  private checkFormErrorScenarios(): boolean {
    const texts = Object.values(this.form.getRawValue());
    let error = '';
    if (texts.some(text => !text))
      error = this.effectiveDateFlagEnabled()
        ? 'cxhr.positionStructure.addEditPosition.defaultError'
        : 'cxhr.positionStructure.requiredFieldError';
    else if (texts.some(text => !text.trim())) error = ONLY_SPACE_ERROR;
    this.wasSubmitted.set(true);
    this.formMessage.set(error && this.translate.instant(error));
    if (error) this.scrollToMessage();
    return !error;
  }

  private scrollToMessage(): void {
    afterNextRender(() => this.errorBanner().nativeElement.scrollIntoView({ behavior: 'smooth', block: 'center' }), {
      injector: this.injector,
    });
  }

  private updateBs(status: StructureStatus): void {
    const { name, description } = this.form.getRawValue();
    const orgTypeRules = this.bsRulesModified()
      ? this.chosenLevels().map((level, order) => ({ ...level, order }))
      : structuredClone([...this.bsRulesDto()]);
    if (!orgTypeRules.length) return;
    this.saveStructureDraft.emit({
      status,
      orgTypeRules,
      rulesModified: this.bsRulesModified() || null,
      translations: this.isLocalised()
        ? this.preparingLocalizationData()
        : [{ title: cleanText(name), description: cleanText(description), language: 'En' }],
    });
  }

  private chosenLevels(): readonly OrgLevel[] {
    let levels: readonly OrgLevel[] = [];
    this.selectedListRef()
      ?.getSelectedSortOrgTypes()
      .pipe(take(1))
      .subscribe(chosen => (levels = chosen));
    return levels;
  }

  /** One entry for every locale that has stored or entered texts. */
  private preparingLocalizationData(): StructureTranslation[] {
    const storedLocales = this.structureTranslationObject().map(({ localeCode }) => ({ localeCode }));
    return this.sharedDataService
      .consructModalData([...storedLocales, ...this.settingsLocaleFormFieldsData()])
      .map(entry => {
        const [title, description] = this.fields.map(field =>
          this.setupPayloadValuesForDifferentFields(
            entry.localeCode,
            entry[field],
            this.form.getRawValue()[field],
            field,
          ),
        );
        return { title, description, localeCode: entry.localeCode };
      });
  }

  private setupPayloadValuesForDifferentFields(
    locale: string,
    entered: string | undefined,
    formValue: string,
    field: StructureField,
  ): string {
    if (locale === this.tenantLocale()) return formValue;
    const stored = this.modalFlag[field]
      ? ''
      : this.structureTranslationObject().find(({ localeCode }) => localeCode === locale)?.[field];
    return entered || stored || (locale === DEFAULT_LOCALE ? formValue : '');
  }

  private checkForPaGenerationStatus(): void {
    const polled = this.structureDetailsPolling();
    if (!polled) return;
    const { id, status, isBsStructure } = polled;
    const isCompleted = status === StructureStatus.GENERATIONCOMPLETED;
    if (isBsStructure && (isCompleted || this.checkBsDraftStatus())) this.isSwitchPending = true;
    if ((isCompleted && !isBsStructure) || this.hasPaStructureHaveDraftStatus()) {
      this.pollBsStructureGetEvent.emit({ flag: false, id, isBsApiFlag: false });
      this.redirectToBsTree();
    } else if (status !== StructureStatus.GENERATIONFAILED) {
      this.pollBsStructureGetEvent.emit({ flag: true, id, isBsApiFlag: false, bsToPaTransition: this.isSwitchPending });
      this.isSwitchPending = false;
    }
  }

  private hasPaStructureHaveDraftStatus(): boolean {
    return this.checkBsDraftStatus() && !this.structureDetailsPolling()?.isBsStructure;
  }

  private checkBsDraftStatus(): boolean {
    return isStableStatus(this.structureDetailsPolling()?.status);
  }

  private checkBsDraftWhenPollingDataNotDefined(): boolean {
    return isStableStatus(this.status());
  }

  private checkPaDraftStatus(): boolean {
    const status = this.structureDetailsPolling()?.status;
    return (
      !!status &&
      (status === StructureStatus.DRAFT ||
        status === StructureStatus.PUBLISHED ||
        this.status() === StructureStatus.DEACTIVATED)
    );
  }

  /** Whether the tree is being generated, so that there is nothing to edit. */
  protected isWaitingForTree(): boolean {
    if (this.structureDetailsPolling()) return this.isGenerating() || !this.checkPaDraftStatus();
    return this.isGenerating() || (!!this.status() && !this.checkBsDraftWhenPollingDataNotDefined());
  }

  private redirectToBsTree(): void {
    const structureId = this.businessStructureDataDto()?.id ?? this.structureDetailsPolling()?.id;
    if (structureId) this.navigation.go(BS_TREE_STRUCTURE, { structureId }, { replaceUrl: true });
  }

  private hasFeature(name: string): boolean {
    return this.sharedDataService.checkForFeatureFlagEnabled(this.featureFlagDataOnSettingsPage(), name);
  }
}
