/*
 * Shows the settings of a structure and decides what a submit means: create, save the texts, save
 * and generate a new tree, or just go to the tree. The parent supplies the data as inputs and
 * carries out the requests that the outputs ask for. Each polled record passes through
 * ngOnChanges, which either asks for more polling or stops it and opens the tree. Texts come from
 * the form or, for a localised tenant, also from the translations, and levels are read from the
 * dual select when they are needed.
 */
import {
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { ZuvInputContainer, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { FormComponent, FormOpener, type FormSubmission } from '@tovira/ui/forms';
import { take } from 'rxjs';
import {
  BS_TREE_STRUCTURE,
  DEFAULT_LOCALE,
  IMPORT_IN_PROGRESS,
  STRUCTURE_FIELD_LIMITS,
  StructureRulesService,
  StructureStatus,
  TenantFeature,
  bsUrl,
  isStableStatus,
  type DefaultOrgRules,
  type ImportProgress,
  type NotificationStatus,
  type OrgLevel,
  type Structure,
  type StructureField,
  type StructureTranslation,
  type StructureUpdate,
  type SupportedLocale,
  type TenantLocale,
} from '../../core';
import { ErrorBannerComponent, editTranslations, notificationMessageOf, type LocalisedTextAnswer } from '../../shared';
import type { StructurePollEvent } from '../home/home-page.component';
import { SettingsTranslations } from './settings-translations';
import { SortByDualSelectComponent } from './sort-by-dual-select.component';

const FIELD_LABELS = {
  name: 'cxhr.positionStructure.nameLabel',
  description: 'cxhr.positionStructure.settingsPage.inputDescription',
};

/**
 * The title and the description are as typed; the receiver tidies them. The translations are empty
 * unless the tenant is localised.
 */
export interface NewStructureData {
  orgTypeRules: readonly OrgLevel[];
  title: string;
  description: string;
  translations: StructureTranslation[];
}

/**
 * Trims the ends and turns each run of white space, line breaks included, into one space: "  Sales
 * East " becomes "Sales East".
 */
export const cleanText = (text: string): string => text.trim().replace(/\s+/g, ' ');

/** The name, description and org levels of a structure. */
@Component({
  selector: 'bs-pa-structure-settings-form',
  imports: [
    ErrorBannerComponent,
    PlaForms,
    PlaSharedModule,
    SortByDualSelectComponent,
    ZuvInputContainer,
    ZuvProgressCircular,
  ],
  templateUrl: './structure-settings-form.component.html',
  styleUrl: '../../shared/page.css',
})
export class StructureSettingsFormComponent implements OnChanges {
  private readonly sharedDataService = inject(StructureRulesService);
  private readonly translate = inject(TranslationService);
  private readonly page = injectPage();
  private readonly dialogs = inject(DialogService);
  private readonly forms = inject(FormOpener);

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
  readonly submission = input.required<FormSubmission>();
  /** The server has saved the structure and is generating its tree. */
  readonly isGenerating = input(false);
  /** Something could not be loaded, or the generation has failed. */
  readonly hasError = input(false);
  readonly generationHasFailed = input(false);

  readonly saveStructureDraft = output<StructureUpdate>();
  readonly newStructureCreationEvent = output<NewStructureData>();
  readonly pollBsStructureGetEvent = output<StructurePollEvent>();
  readonly refreshGetEvent = output();
  readonly cancelStructureDraft = output();

  private readonly plaForm = viewChild.required(FormComponent);
  private readonly selectedListRef = viewChild(SortByDualSelectComponent);

  protected readonly fields: StructureField[] = ['name', 'description'];
  protected readonly labels = FIELD_LABELS;
  /**
   * The callback uses isLocalised, which is initialised further down. It can therefore only be
   * called once the component has been constructed.
   */
  protected readonly form = this.sharedDataService.formValidators(this.fields, field => this.recordTexts()[field]);
  /**
   * Compares with the levels from the parent, not with the last change. It decides whether saving
   * needs a new tree.
   */
  protected readonly bsRulesModified = signal(false);
  /**
   * Marks that the next poll request has to replace the running one. It is set and used up within
   * checkForPaGenerationStatus.
   */
  private isSwitchPending = false;

  private readonly status = computed(() => this.businessStructureDataDto()?.status);
  /**
   * Default rules are only there for a structure that doesn't exist yet, so their presence is the
   * sign.
   */
  protected readonly isNew = computed(() => !!this.defaultOrgRulesDto());
  protected readonly isLoaded = computed(
    () => this.isNew() || !!(this.structureDetailsDto() && this.businessStructureDataDto()),
  );
  protected readonly isPublished = computed(() => this.status() === StructureStatus.PUBLISHED);
  /**
   * Only a definite false locks the form. While the rights are undefined, they don't count as
   * missing.
   */
  protected readonly isReadOnly = computed(
    () => this.canAddEditTreeData() === false || this.status() === StructureStatus.DEACTIVATED,
  );
  protected readonly notificationMessage = computed(() =>
    notificationMessageOf(this.status() === StructureStatus.DRAFT),
  );
  protected readonly bsRulesRegenerateNotification = computed(
    () => this.status() === StructureStatus.DRAFT && !!this.notificationStatusOnRulesDto()?.showNotification,
  );
  protected readonly isImporting = computed(
    () => this.importPositionsUploadProgresStatusOnSettings()?.status === IMPORT_IN_PROGRESS,
  );
  protected readonly submitLabel = computed(() => {
    if (this.isNew()) return 'cxhr.positionStructure.settingsPage.generateButton';
    return this.isPublished() ? 'pellora.Save' : 'cxhr.positionStructure.settingsPage.createButton';
  });
  protected readonly isLocalised = computed(() => this.hasFeature(TenantFeature.localization));
  private readonly tenantLocale = computed(() => this.localeDataForTenant()?.localeCode || DEFAULT_LOCALE);
  /**
   * Gets signals instead of values, so a record or a locale that arrives later is taken into
   * account.
   */
  private readonly translations = new SettingsTranslations(
    this.sharedDataService,
    computed(() => this.businessStructureDataDto()?.translations ?? []),
    this.tenantLocale,
  );

  ngOnChanges(changes: SimpleChanges): void {
    // The locale matters as well as the record, because it decides which translation the form
    // shows.
    if (changes['businessStructureDataDto'] || changes['localeDataForTenant']) this.updateFormData();
    // New levels from the parent are the new basis for comparison, so the earlier difference no
    // longer applies.
    if (changes['bsRulesDto']) this.bsRulesModified.set(false);
    if (changes['structureDetailsPolling']) this.checkForPaGenerationStatus();
  }

  protected async leave(): Promise<void> {
    // The parent is told only if the form agrees to close.
    if (await this.plaForm().mayClose()) this.cancelStructureDraft.emit();
  }

  protected handleLevelsChanged(levels: readonly OrgLevel[]): void {
    const codesOf = (list: readonly OrgLevel[]) => list.map(({ orgTypeCode }) => orgTypeCode).join();
    // Joins the codes in order, so moving a level counts as a change just like adding one:
    // "MAST,COMP,LOC,DEPT" differs from "MAST,COMP,DEPT,LOC". If the user restores the old order,
    // this is false again, though the form stays dirty.
    this.bsRulesModified.set(codesOf(levels) !== codesOf(this.bsRulesDto()));
    this.form.markAsDirty();
  }

  protected onSubmit(): void {
    if (this.form.invalid) return;
    if (this.isNew()) this.handleCreateNewStructure();
    else void this.handleSaveAndUpdate();
  }

  /** The user is warned before a new tree is generated. */
  private async handleSaveAndUpdate(): Promise<void> {
    // A new tree is needed for changed levels, but also if a draft has a notification that its
    // rules are to be applied again.
    const changesTree = this.bsRulesModified() || this.bsRulesRegenerateNotification();
    // Without any change there is nothing to save, and the button simply leads to the tree.
    if (!changesTree && this.hasRecordTexts() && !this.translations.isEdited()) return this.redirectToBsTree();
    // If only texts have changed, the status is sent as it is, so that saving them doesn't start a
    // generation.
    if (!changesTree) return this.updateBs(this.status()!);
    const isConfirmed = await this.dialogs.confirm({
      header: 'cxhr.positionStructure.settingsPage.saveRulesHeading',
      message: this.bsRulesModified()
        ? 'cxhr.positionStructure.settingsPage.disclaimer'
        : 'cxhr.positionStructure.settingsPage.updateDisclaimer',
      confirm: 'cxhr.positionStructure.movePosition.confirmButton',
    });
    // This status is neither draft nor published, so the parent stays on the page and waits for
    // the tree instead of leaving.
    if (isConfirmed) this.updateBs(StructureStatus.GEN_IN_PROGRESS);
  }

  private handleCreateNewStructure(): void {
    const { name, description } = this.form.getRawValue();
    const chosen = this.chosenLevels();
    this.newStructureCreationEvent.emit({
      orgTypeRules: chosen.length ? chosen : this.bsRulesDto(),
      title: name,
      description,
      translations: this.isLocalised() ? this.translations.preparingLocalizationData(this.form.getRawValue()) : [],
    });
  }

  protected async handleLanguageIconClickEvent(field: StructureField): Promise<void> {
    const localisedField = {
      label: field,
      heading: this.translate.instant(FIELD_LABELS[field]),
      maxLength: STRUCTURE_FIELD_LIMITS[field],
      requiredLocale: this.tenantLocale(),
      values: { ...this.translations.valuesOf(field), [this.tenantLocale()]: this.form.getRawValue()[field] },
    };
    const answer = await editTranslations(this.forms, localisedField, this.listOfSupportedLocales()!);
    // Without an answer, the form and the translations stay as they were.
    if (answer) this.handleModalDataAfterSave(answer);
  }

  private handleModalDataAfterSave({ label, translated }: LocalisedTextAnswer): void {
    const field = label as StructureField;
    const control = this.form.controls[field];
    // The old value is read before the new one is set. edit() needs it to tell whether the user
    // has changed the text with which the dialog opened.
    control.setValue(this.translations.edit(field, translated, control.value));
    // Setting a value in code doesn't make the form dirty. Without this, updateFormData could
    // overwrite the edited text when the record is loaded again.
    this.form.markAsDirty();
  }

  protected maxLengthOf(field: StructureField): number | undefined {
    const limit = STRUCTURE_FIELD_LIMITS[field];
    // A stored text that is already longer than the limit gets none. With a limit of 40, a stored
    // name of 45 characters would lift it for that field.
    return this.recordTexts()[field].length > limit ? undefined : limit;
  }

  private hasRecordTexts(): boolean {
    const [now, stored] = [this.form.getRawValue(), this.recordTexts()];
    // Compares the exact texts, so an added space counts as a change.
    return this.fields.every(field => now[field] === stored[field]);
  }

  private recordTexts(): Record<StructureField, string> {
    if (this.isLocalised()) return this.translations.setupSettingsFormDataOnLocalization();
    const { title = '', description = '' } = this.businessStructureDataDto() ?? {};
    return { name: title, description };
  }

  /** When the record is loaded again, it must not overwrite what the user has typed. */
  private updateFormData(): void {
    // The event is suppressed because this isn't an input by the user.
    if (this.form.pristine) this.form.setValue(this.recordTexts(), { emitEvent: false });
  }

  private updateBs(status: StructureStatus): void {
    const { name, description } = this.form.getRawValue();
    // Changed levels are numbered by their place, starting at 0. Unchanged ones are sent as a deep
    // copy, so the receiver can't alter the input through it.
    const orgTypeRules = this.bsRulesModified()
      ? this.chosenLevels().map((level, order) => ({ ...level, order }))
      : structuredClone([...this.bsRulesDto()]);
    // Without levels nothing is sent, so a structure can't be saved with an empty list.
    if (!orgTypeRules.length) return;
    this.saveStructureDraft.emit({
      status,
      orgTypeRules,
      rulesModified: this.bsRulesModified() || null,
      translations: this.isLocalised()
        ? this.translations.preparingLocalizationData(this.form.getRawValue())
        : [{ title: cleanText(name), description: cleanText(description), language: 'En' }],
    });
  }

  private chosenLevels(): readonly OrgLevel[] {
    // The subject emits at once on subscribing, so the variable is filled before the method
    // returns. It stays empty if the list isn't on the page.
    let levels: readonly OrgLevel[] = [];
    this.selectedListRef()
      ?.getSelectedSortOrgTypes()
      .pipe(take(1))
      .subscribe(chosen => (levels = chosen));
    return levels;
  }

  private checkForPaGenerationStatus(): void {
    const polled = this.structureDetailsPolling();
    if (!polled) return;
    const { id, status, isBsStructure } = polled;
    const isCompleted = status === StructureStatus.GENERATIONCOMPLETED;
    // The first kind of record is finished, but the tree isn't yet. The request below then carries
    // the transition mark, which lets it through although polling is active.
    if (isBsStructure && (isCompleted || this.checkBsDraftStatus())) this.isSwitchPending = true;
    // The tree is ready only when a finished or stable record is not of the first kind. If
    // isBsStructure is true and the status is completed, the second branch runs and polling goes
    // on.
    if ((isCompleted && !isBsStructure) || this.hasPaStructureHaveDraftStatus()) {
      // Polling is stopped before the page is left.
      this.pollBsStructureGetEvent.emit({ flag: false, id, isBsApiFlag: false });
      this.redirectToBsTree();
    } else if (status !== StructureStatus.GENERATIONFAILED) {
      // After a failure neither branch runs, so no further polling is requested here until the
      // user starts the generation again.
      this.pollBsStructureGetEvent.emit({ flag: true, id, isBsApiFlag: false, bsToPaTransition: this.isSwitchPending });
      // The mark counts for one request only. Later ones are ordinary again, and the parent
      // ignores them while polling is active.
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
    // Looks at the loaded record, whereas checkBsDraftStatus looks at the polled one.
    return isStableStatus(this.status());
  }

  private checkPaDraftStatus(): boolean {
    const status = this.structureDetailsPolling()?.status;
    // Draft and published refer to the polled record, but deactivated to the loaded one.
    return (
      !!status &&
      (status === StructureStatus.DRAFT ||
        status === StructureStatus.PUBLISHED ||
        this.status() === StructureStatus.DEACTIVATED)
    );
  }

  /** Whether the tree is being generated, so that there is nothing to edit. */
  protected isWaitingForTree(): boolean {
    // A polled record is newer than the loaded one and takes precedence. Without either, only
    // isGenerating can make the page wait, so a structure that is still loading doesn't count as
    // being generated.
    if (this.structureDetailsPolling()) return this.isGenerating() || !this.checkPaDraftStatus();
    return this.isGenerating() || (!!this.status() && !this.checkBsDraftWhenPollingDataNotDefined());
  }

  private redirectToBsTree(): void {
    // A structure that has just been created has no loaded record yet, so its id comes from
    // polling.
    const structureId = this.businessStructureDataDto()?.id ?? this.structureDetailsPolling()?.id;
    if (structureId) this.page.leave(bsUrl(BS_TREE_STRUCTURE, { structureId }));
  }

  private hasFeature(name: string): boolean {
    return this.sharedDataService.checkForFeatureFlagEnabled(this.featureFlagDataOnSettingsPage(), name);
  }
}
