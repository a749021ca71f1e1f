/*
 * Loads what the settings page needs through services, keeps it in signals, and turns the user's
 * actions into requests. The id in the route decides the path: a new structure starts from default
 * rules, an existing one from its record, levels, notification and import status. Saving and
 * creating both run through one submission and end either on another page or in polling for the
 * generated tree. Polled records arrive by a separate subscription, which also tells whether the
 * generation has failed. The error signals are joined into one flag, while a refresh looks at them
 * one by one to choose what to request again.
 */
import { Component, computed, inject, signal, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { injectPage } from '@frame/navigation';
import { filter, firstValueFrom, take } from 'rxjs';
import {
  AddStructureApiService,
  AddStructureService,
  BS_HOME,
  BS_STRUCTURES_LIST,
  BS_TREE_STRUCTURE,
  BsListApiService,
  BsPaFeatureFlagsService,
  BsPaTenantService,
  BusinessStructureListService,
  EDIT_STRUCTURE_RIGHTS,
  NEW_STRUCTURE_ID,
  StructureNavigation,
  StructureProblem,
  StructureRulesService,
  StructureStatus,
  TenantFeature,
  TreeGenerationService,
  VIEW_RIGHTS,
  bsUrl,
  isStableStatus,
  type DefaultOrgRules,
  type ImportProgress,
  type NotificationStatus,
  type OrgLevel,
  type Structure,
  type StructureCreationRequest,
  type StructureUpdate,
  type SupportedLocale,
} from '../../core';
import { Refusal, injectFollow, makeSubmission, reloadWhenOutdated } from '../../shared';
import type { StructurePollEvent } from '../home/home-page.component';
import { StructureSettingsFormComponent, cleanText, type NewStructureData } from './structure-settings-form.component';

/** Creates a structure or changes one, and follows the generation of its tree. */
@Component({
  selector: 'bs-pa-add-tree-container',
  imports: [StructureSettingsFormComponent],
  templateUrl: './add-tree-container.component.html',
})
export class AddTreeContainerComponent implements OnDestroy {
  private readonly addStructureService = inject(AddStructureService);
  private readonly addStructureApiService = inject(AddStructureApiService);
  private readonly businessStructureListService = inject(BusinessStructureListService);
  private readonly structureRulesService = inject(StructureRulesService);
  private readonly bsListApiService = inject(BsListApiService);
  private readonly tenantService = inject(BsPaTenantService);
  private readonly treeGenerationService = inject(TreeGenerationService);
  private readonly featureFlags = inject(BsPaFeatureFlagsService);
  private readonly navigation = inject(StructureNavigation);
  /** Saving continues after the user has left the page. */
  private readonly page = injectPage();
  private readonly follow = injectFollow();

  /**
   * Holds the placeholder id while a structure is new. create() replaces it with the id from the
   * server, so anything that needs the real id must read this field after that.
   */
  private structureId: string = inject(ActivatedRoute).snapshot.params['id'];
  /**
   * Fixed when the component is built. It stays true after create() has stored a real id, so
   * leave() still goes back to the home page then.
   */
  protected readonly isNew = this.structureId === NEW_STRUCTURE_ID;
  /**
   * Known only once the feature flags have arrived. It decides how the record is requested and
   * whether a new structure is sent with translations or with one title and description.
   */
  private isLocalised = false;
  /**
   * Set as soon as the user asks for creation. From then on buildDualSelectData leaves the lists
   * alone, so rules that arrive late can't replace the levels the user has chosen.
   */
  private newStructureClickFlag = false;

  /** Whether the user may see structures. @public */
  readonly canView$ = this.featureFlags.areOn(...VIEW_RIGHTS);
  readonly canAddEditBSTree$ = this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS);
  /**
   * Undefined until the rights have arrived, which is not the same as false.
   */
  protected readonly canAddEdit = toSignal(this.canAddEditBSTree$);
  protected readonly features = toSignal(this.structureRulesService.featureFlagForFunctionality$);
  protected readonly localeDataForTenant = toSignal(this.structureRulesService.localeDataForTenant$);
  protected readonly isSettingButtonClicked = toSignal(this.bsListApiService.settingButtonClicked$);

  protected readonly listOfSupportedLocales = signal<SupportedLocale[] | undefined>(undefined);
  protected readonly businessStructureDataDto = signal<Structure | undefined>(undefined);
  protected readonly structureDetailsDto = signal<Structure | undefined>(undefined);
  protected readonly structureDetailsPolling = signal<Structure | undefined>(undefined);
  protected readonly defaultOrgRulesDto = signal<DefaultOrgRules | undefined>(undefined);
  protected readonly notificationStatusOnRulesDto = signal<NotificationStatus | undefined>(undefined);
  protected readonly uploadProgress = signal<ImportProgress | undefined>(undefined);
  protected readonly sortFields = signal<OrgLevel[]>([]);
  protected readonly zuvList = signal<OrgLevel[]>([]);
  protected readonly bsRulesList = signal<OrgLevel[]>([]);
  protected readonly generationHasFailed = signal(false);
  protected readonly isGenerating = signal(false);

  /**
   * Only a name that is already taken gets a text of its own here. For any other problem the
   * function returns undefined.
   */
  protected readonly submission = makeSubmission(({ type }) =>
    type === StructureProblem.nameTaken ? 'cxhr.positionStructure.settingsPage.nameValidationErrorMessage' : undefined,
  );

  protected readonly pollingHasError = toSignal(this.addStructureService.getStructureDataForPollingError$());
  protected readonly rulesHasError = toSignal(this.addStructureService.getStructureErrors$());
  protected readonly defaultOrgRulesHasError = toSignal(this.addStructureService.getDefaultOrgRulesErrors$());
  protected readonly notificationError = toSignal(this.businessStructureListService.getNotificationStatusErrors$());
  protected readonly bsStructureError = toSignal(this.businessStructureListService.getBsTreeListErrors$());
  protected readonly uploadProgressError = toSignal(
    this.businessStructureListService.getImportPositionsUploadProgressErrors$(),
  );
  protected readonly featureFlagError = toSignal(this.featureFlags.hasErrorGettingSecurityRights());
  private readonly localeDataError = toSignal(this.tenantService.getLocaleDataError$());
  private readonly deletePositionsError = toSignal(this.addStructureService.getDeletePositionsErrors$());
  /**
   * The search stops at the first flag that is set. That is enough for a computed signal: when
   * this flag changes, the list is read again and the later flags are tracked.
   */
  protected readonly hasError = computed(() =>
    [
      this.pollingHasError,
      this.rulesHasError,
      this.defaultOrgRulesHasError,
      this.notificationError,
      this.bsStructureError,
      this.featureFlagError,
      this.uploadProgressError,
      this.localeDataError,
      this.deletePositionsError,
    ].some(flag => flag()),
  );

  constructor() {
    // Old state is reset before anything is followed, so that the subscriptions below don't begin
    // with what an earlier visit left in the services.
    this.addStructureService.resetSettingsState();
    this.businessStructureListService.resetBsStructureData$();
    this.businessStructureListService.resetUploadProgressState$(this.structureId);
    this.checkForFeatureFlagEnabled();
    if (this.isNew) this.loadDefaultOrgsListForNewStructure();
    else this.loadExistingStructureData();
    // Nothing that changes the structure is repeated without the user.
    const mayRepeat = () => !!this.hasError() && !this.generationHasFailed() && !this.deletePositionsError();
    // The callback tests the condition again when it runs, because a generation or a deletion may
    // have failed since the first test. Repeating those is left to the user, as
    // receivedRefreshGetEvent would start them again.
    reloadWhenOutdated(mayRepeat, () => mayRepeat() && this.receivedRefreshGetEvent());
  }

  ngOnDestroy(): void {
    // Ends the polling together with the page. A save that is still running can't start it again,
    // because startPolling does nothing once the page is no longer shown.
    this.addStructureService.pollBsStructureListData(false);
    this.bsListApiService.settingButtonClicked(false);
  }

  protected leave(): void {
    // The flag tells that the user came from the tree, so that is where the way back leads. save()
    // clears it, and after that the list or the home page is the target.
    if (this.isSettingButtonClicked()) this.navigation.back(BS_TREE_STRUCTURE, { structureId: this.structureId });
    else this.navigation.back(this.isNew ? BS_HOME : BS_STRUCTURES_LIST);
  }

  protected onSave(data: StructureUpdate): void {
    void this.submission.run(() => this.save(data));
  }

  protected createNewStructure(data: NewStructureData): void {
    void this.submission.run(() => this.create(this.preparePayloadForStructureCreation(data)));
  }

  protected receivedPollEventAtSettingsPage({ flag, id, isBsApiFlag, bsToPaTransition }: StructurePollEvent): void {
    // A request to start is dropped while polling is active, since the form sends one for each
    // unfinished record it receives. Two kinds get through: a request to stop, and a start that
    // marks the transition to the other kind of record, which has to replace the running poll.
    if (flag && id && this.addStructureService.isStructurePollingActive && !bsToPaTransition) return;
    this.addStructureService.pollBsStructureListData(flag, id, isBsApiFlag);
  }

  protected receivedRefreshGetEvent(): void {
    const { structureId } = this;
    // Only one of these three branches runs. A failed generation comes first, because polling or
    // loading again would only bring back the failed status. A new structure has no stored data to
    // fetch, so without a failure nothing happens here.
    if (this.generationHasFailed()) this.generateAgain();
    else if (this.pollingHasError()) this.startPolling();
    else if (!this.isNew) this.addStructureService.fetchBsData(structureId);
    // The checks from here on are independent of each other: several requests may have failed, and
    // each is repeated for its own flag. The deletion goes through the submission, like the save
    // it belongs to.
    if (this.deletePositionsError()) void this.submission.run(() => this.deletePositions());
    if (this.notificationError()) this.businessStructureListService.getNotificationStatus$(structureId);
    if (this.defaultOrgRulesHasError()) this.loadDefaultOrgsListForNewStructure();
    if (this.bsStructureError()) this.businessStructureListService.refreshBsListStore();
    if (this.featureFlagError()) this.featureFlags.fetchPaFlagServiceInstance();
    if (this.uploadProgressError()) this.checkImportPositionIsInProgress();
    if (this.localeDataError()) this.tenantService.fetchLocaleData();
  }

  private checkForFeatureFlagEnabled(): void {
    // The other requests are nested in this handler because they depend on its result: locales are
    // loaded only for a localised tenant, and the record is requested with isLocalised as an
    // argument. Started side by side, the record could be requested with the initial false.
    this.follow('features', this.structureRulesService.featureFlagForFunctionality$, features => {
      this.isLocalised = this.structureRulesService.checkForFeatureFlagEnabled(features, TenantFeature.localization);
      if (this.isLocalised)
        this.follow('locales', this.tenantService.getLocaleData$(), locales =>
          this.listOfSupportedLocales.set(locales),
        );
      // There is no record to load before the structure has been created.
      if (this.isNew) return;
      this.follow(
        'record',
        this.businessStructureListService.getBsTreeByStructureId$(this.structureId, this.isLocalised),
        record => {
          this.businessStructureDataDto.set(record);
          // The page may be opened while a tree is still being generated. Polling then starts
          // without any action of the user.
          if (!isStableStatus(record.status)) this.startPolling();
        },
      );
    });
  }

  private loadDefaultOrgsListForNewStructure(): void {
    // The same rules serve two purposes: the signal tells the form that the structure is new, and
    // the lists are built from their levels.
    this.follow('rules', this.addStructureService.getDefaultOrgRulesForCreation$(), rules => {
      this.defaultOrgRulesDto.set(rules);
      this.buildDualSelectData(rules);
    });
    this.addStructureService.invalidateNewStructureCache();
  }

  private loadExistingStructureData(): void {
    this.checkImportPositionIsInProgress();
    this.follow('notification', this.businessStructureListService.getNotificationStatus$(this.structureId), status =>
      this.notificationStatusOnRulesDto.set(status),
    );
    this.handleListDataPollingCall();
    // The record shown so far is read before it is replaced below. If it were set first, both
    // dates would be equal and the lists would never be built again.
    this.follow('rules', this.addStructureService.getStructure$(this.structureId), structure => {
      const shown = this.structureDetailsDto();
      // Refresh also reloads the levels after another request failed. That must not undo the user's choice.
      if (!shown || structure.updatedOn !== shown.updatedOn) this.buildDualSelectData(structure);
      // Set even if the lists stay as they are, so that the rest of the page gets the latest data.
      this.structureDetailsDto.set(structure);
    });
  }

  private checkImportPositionIsInProgress(): void {
    // Clears the previous progress or error first, because this method also serves as the retry
    // after a failed request.
    this.businessStructureListService.resetUploadProgressState$(this.structureId);
    this.follow(
      'import',
      this.businessStructureListService.getImportPositionsUploadProgresStatus$(this.structureId),
      progress => this.uploadProgress.set(progress),
    );
  }

  private buildDualSelectData({ orgTypeRules, toviraOrgTypes }: DefaultOrgRules): void {
    if (this.newStructureClickFlag) return;
    const rules = this.structureRulesService;
    // The separate list of levels is preferred. If there is none, the rules themselves provide the
    // levels to choose from.
    this.sortFields.set(rules.mapToviraRules(toviraOrgTypes ?? orgTypeRules));
    // Reads sortFields, so it has to come after the line above. Otherwise the available levels
    // would be worked out from the previous list.
    this.zuvList.set(rules.filterTovira(this.sortFields(), orgTypeRules));
    this.bsRulesList.set(rules.filterBusinessRules(rules.mapBusinessRules(orgTypeRules)));
  }

  private preparePayloadForStructureCreation({
    orgTypeRules: levels,
    title,
    description,
    translations,
  }: NewStructureData): StructureCreationRequest {
    // Takes out title and code and numbers the levels by their place in the list. The new order is
    // written after the rest of the rule and so replaces an old one: levels with the orders 0, 3
    // and 1 are sent as 0, 1 and 2.
    const orgTypeRules = levels.map(({ orgTypeTitle: _title, orgTypeCode: _code, ...rule }, order) => ({
      ...rule,
      order,
    }));
    // A localised structure carries its texts in the translations alone. Otherwise the single
    // title and description are sent with their white space tidied.
    return this.isLocalised
      ? { orgTypeRules, translations }
      : { orgTypeRules, title: cleanText(title), description: cleanText(description) };
  }

  private async save(data: StructureUpdate): Promise<void> {
    const { structureId, addStructureService: service } = this;
    this.bsListApiService.settingButtonClicked(false);
    // Drops the last polled record. The form prefers it to the loaded one when it decides whether
    // to wait, so an old status would mislead it during the new generation.
    this.structureDetailsPolling.set(undefined);
    // The status in the response decides what happens next. If the response has none, the
    // requested status counts. When the request fails, none of the steps below run.
    const { status = data.status } = await service.saveStructure({
      structureId,
      data,
      shown: this.businessStructureDataDto(),
    });
    service.resetTreeCachedDataBeforeReGeneration(structureId);
    // With one of these two statuses there is no generation to wait for, so the user goes straight
    // to the tree.
    if (status === StructureStatus.DRAFT || status === StructureStatus.PUBLISHED)
      return this.page.leave(bsUrl(BS_TREE_STRUCTURE, { structureId }));
    this.isGenerating.set(true);
    // Only if the levels have changed. The user has confirmed that.
    if (data.rulesModified) await this.deletePositions();
    else this.startPolling();
  }

  private async create(payload: StructureCreationRequest): Promise<void> {
    const { addStructureService: service, businessStructureListService: list } = this;
    // Stays set even if the creation is refused, so the user's levels are still there for another
    // try.
    this.newStructureClickFlag = true;
    const { isValid } = await list.checkCreation();
    // The draft may be this one, if the response to the first try was lost.
    if (!isValid && !(await firstValueFrom(this.addStructureApiService.isCreated(payload))))
      throw new Refusal('cxhr.positionStructure.settingsPage.draftTreeAlreadyExist');
    // Reached if the server allows a new draft, or if the existing draft turns out to match this
    // payload.
    const { structureId } = await service.createStructure(payload, this.isLocalised);
    // Created, but the server doesn't tell which one it is. The list shows its progress, too.
    if (!structureId) return this.page.leave(bsUrl(BS_STRUCTURES_LIST));
    // Must be stored before the next two calls, as both read the id from this field.
    this.structureId = structureId;
    if (this.page.isShown()) this.handleListDataPollingCall();
    this.startPolling();
  }

  /** If this fails, the page offers to repeat it. A user who has left is told by the submission. */
  private async deletePositions(): Promise<void> {
    try {
      // Polling waits for the deletion. If that fails, the line below is skipped and no polling
      // starts.
      await this.addStructureService.deletePositions(this.structureId);
      this.startPolling();
    } catch (error) {
      // While the page is shown the error ends here, and deletePositionsError is what the page and
      // the refresh go by. Otherwise it is thrown on, as nobody sees the page's own message.
      if (!this.page.isShown()) throw error;
    }
  }

  /**
   * Only listens to the records; startPolling is what requests them. The id is read at the time of
   * the call, which is why create() calls this again after storing the new one.
   */
  private handleListDataPollingCall(): void {
    this.follow(
      'polled',
      this.addStructureService.fetchStructureDetailsStatusFromStore(this.structureId, true),
      record => {
        // Computed from each record, so a later one with another status takes the failure back.
        this.generationHasFailed.set(record.status === StructureStatus.GENERATIONFAILED);
        this.structureDetailsPolling.set(record);
      },
    );
  }

  private startPolling(): void {
    // A save may finish after the user has left. Without this check it would start polling that
    // ngOnDestroy can no longer stop.
    if (!this.page.isShown()) return;
    this.isGenerating.set(true);
    this.receivedPollEventAtSettingsPage({ flag: true, id: this.structureId, isBsApiFlag: true });
  }

  private generateAgain(): void {
    this.treeGenerationService.triggerTreeReGeneration(this.structureId);
    // Waits for the first answer that has data and no error. Until then generationHasFailed stays
    // true, so if this attempt fails as well, a refresh leads here again.
    const started$ = this.treeGenerationService.getTreeStructureData().pipe(
      filter(({ data, error }) => !!data && !error),
      take(1),
    );
    this.follow('generation', started$, () => {
      this.generationHasFailed.set(false);
      this.startPolling();
    });
  }
}
