/*
 * Runs the page for one structure: its tree, search, import, publishing and the way to its
 * settings. Streams from the core services become signals, and the title, the menu abilities and a
 * shared error state are computed from them. A chosen search hit takes a detour through the query
 * state of TreeSearchService, which the constructor follows to request the matching part of the
 * tree. Import progress is followed in the same way and blocks editing and publishing while an
 * import runs. A reload repeats what has failed, and more than that if the data is outdated.
 */
import { Component, computed, inject, signal, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ZuvBanner, ZuvButtonGroup, ZuvSearchbar } from '@bindings/generated/elements';
import { injectPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaSharedModule } from '@tovira/ui';
import { FormOpener } from '@tovira/ui/forms';
import {
  AddStructureService,
  BS_STRUCTURES_LIST,
  BS_STRUCTURE_SETTINGS,
  BsListApiService,
  BsPaFeatureFlagsService,
  BusinessStructureListService,
  BusinessStructureService,
  EDIT_STRUCTURE_RIGHTS,
  IMPORT_FINISHED,
  IMPORT_IN_PROGRESS,
  PositionsPermission,
  StructureNavigation,
  StructureRulesService,
  StructureStatus,
  TreeSearchService,
  bsUrl,
  flagOf,
  type ImportProgress,
  type TreeQueryState,
} from '../core';
import { ErrorBannerComponent, injectChange, injectFollow, notificationMessageOf, reloadWhenOutdated } from '../shared';
import { StructureStatusComponent } from '../structures/structure-status.component';
import { SearchResultsComponent } from './search-results.component';
import type { TreeAbilities } from './tree-dialogs.service';
import { TreeNodes } from './tree-nodes';
import { BusinessStructureTreeComponent } from './tree.component';

const { canViewPositions, canAddPositions, canEditPositions, canDisableArchiveForComponentCompany } =
  PositionsPermission;

/** One structure as a tree. Administrators search it, add and remove nodes, and publish it. */
@Component({
  selector: 'bs-pa-tree-container',
  imports: [
    BusinessStructureTreeComponent,
    ErrorBannerComponent,
    PlaSharedModule,
    SearchResultsComponent,
    StructureStatusComponent,
    ZuvBanner,
    ZuvButtonGroup,
    ZuvSearchbar,
  ],
  providers: [TreeNodes],
  templateUrl: './tree-container.component.html',
  styleUrl: '../shared/page.css',
  styles: `
    zuv-searchbar {
      margin-block-end: var(--zuv_ref_spacing_16);
    }
  `,
})
export class BusinessStructureTreeContainerComponent implements OnDestroy {
  private readonly businessStructureService = inject(BusinessStructureService);
  private readonly treeSearchService = inject(TreeSearchService);
  private readonly businessStructureListService = inject(BusinessStructureListService);
  private readonly bsListApiService = inject(BsListApiService);
  private readonly addStructureService = inject(AddStructureService);
  private readonly navigation = inject(StructureNavigation);
  private readonly structureSharedService = inject(StructureRulesService);
  private readonly featureFlags = inject(BsPaFeatureFlagsService);
  private readonly dialogs = inject(DialogService);
  private readonly forms = inject(FormOpener);
  private readonly page = injectPage();
  private readonly change = injectChange();
  private readonly follow = injectFollow();

  /**
   * Provided by this component, so each page has its own instance, which its child components can
   * inject as well.
   */
  protected readonly tree = inject(TreeNodes);
  /**
   * Read once from the snapshot. All streams and requests below stay tied to this id for the life
   * of the component.
   */
  protected readonly structureId: string = inject(ActivatedRoute).snapshot.params['structureId'];

  protected readonly structure = toSignal(this.businessStructureListService.getBsTreeByStructureId$(this.structureId));
  protected readonly orgTypeDetails = toSignal(this.addStructureService.getStructure$(this.structureId));
  protected readonly notificationStatus = toSignal(
    this.businessStructureListService.getNotificationStatus$(this.structureId),
  );
  /**
   * The import dialog receives this signal itself, not its value, and so follows the progress
   * while it is open.
   */
  protected readonly uploadProgress = signal<ImportProgress | undefined>(undefined);
  protected readonly canAddEditBSTree = flagOf(this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS));
  protected readonly canAddEditPositions = flagOf(
    this.featureFlags.areOn(canViewPositions, canAddPositions, canEditPositions),
  );
  /**
   * This right forbids something: when it is on, `abilities` denies archiving component companies.
   * Until its value is known, it counts as off.
   */
  private readonly keepsComponentCompanies = toSignal(this.featureFlags.isOn(canDisableArchiveForComponentCompany));

  protected readonly bsServiceError = flagOf(this.businessStructureService.getBusinessStructureErrors$());
  private readonly bsListServerError = toSignal(this.businessStructureListService.getBsTreeListErrors$());
  private readonly notificationError = toSignal(this.businessStructureListService.getNotificationStatusErrors$());
  private readonly uploadProgressError = toSignal(
    this.businessStructureListService.getImportPositionsUploadProgressErrors$(),
  );
  private readonly featureFlagError = toSignal(this.featureFlags.hasErrorGettingSecurityRights());
  private readonly paStructureHasError = toSignal(this.addStructureService.getStructureErrors$());
  private readonly redirectTreeError = toSignal(this.businessStructureService.updateTreeWithSearchResultError$());
  private readonly reloadAfterRemoveError = toSignal(this.businessStructureService.getTreeAfterNodeRemoveError$());
  /**
   * Kept out of `hasError`, so a failed publication doesn't count as a loading error and doesn't
   * cause a reload.
   */
  protected readonly publishError = toSignal(this.businessStructureService.publishBusinessStructureError$());
  /**
   * `some` stops at the first signal that is true, and the later ones are then not read. That is
   * fine in a computed signal, because the dependencies are collected anew in each run: once the
   * first error clears, the others are read again.
   */
  protected readonly hasError = computed(() =>
    [
      this.bsServiceError,
      this.bsListServerError,
      this.notificationError,
      this.uploadProgressError,
      this.featureFlagError,
      this.paStructureHasError,
      this.redirectTreeError,
      this.reloadAfterRemoveError,
    ].some(error => error()),
  );

  protected readonly searchValue = signal('');
  /**
   * Hidden by `handleImportRefresh` and shown again as soon as another import is seen running.
   */
  protected readonly showImportBanner = signal(true);
  private readonly isPublishing = signal(false);
  /**
   * A copy of the last request to show a node. The shared state is cleared at once, so a retry
   * needs its own source.
   */
  private queryState?: TreeQueryState;

  /**
   * Falls back to a translation key, not to finished text, while the structure has no title to
   * offer.
   */
  protected readonly businessStructureTitle = computed(
    () => this.structure()?.title ?? 'cxhr.positionStructure.structuresTree.defaultTitle',
  );
  protected readonly isStatusContainsDraft = computed(() => this.structure()?.status === StructureStatus.DRAFT);
  protected readonly isStatusDeactivated = computed(() => this.structure()?.status === StructureStatus.DEACTIVATED);
  protected readonly notificationMessage = computed(() => notificationMessageOf(this.isStatusContainsDraft()));
  protected readonly isImporting = computed(() => this.uploadProgress()?.status === IMPORT_IN_PROGRESS);
  /**
   * The result of an import isn't announced for a deactivated structure.
   */
  protected readonly hasImported = computed(
    () => this.uploadProgress()?.status === IMPORT_FINISHED && !this.isStatusDeactivated(),
  );
  /** A draft can't be published while it needs an update or positions are being imported. */
  protected readonly isPublishedButtonDisabled = computed(
    () => !!this.notificationStatus()?.showNotification || this.isImporting() || this.isPublishing(),
  );
  /** What the rows' menus can offer. Nodes are removed only from drafts, and archived in published structures, too. */
  protected readonly abilities = computed((): TreeAbilities => {
    // Common condition for editing: a draft or published structure, loaded org types and no
    // running import. While a structure is being generated, for example, it is false.
    const isOpen =
      (this.isStatusContainsDraft() || this.structure()?.status === StructureStatus.PUBLISHED) &&
      !!this.orgTypeDetails() &&
      !this.isImporting();
    // With the editing rights, a published structure gives true for adding and archiving and false
    // for removing. When an import starts, all three become false, while
    // `canArchiveComponentCompanies` depends on its right alone.
    const canEdit = isOpen && this.canAddEditBSTree();
    return {
      canAddNodes: canEdit,
      canRemoveNodes: canEdit && this.isStatusContainsDraft(),
      canArchiveNodes: canEdit,
      canArchiveComponentCompanies: !this.keepsComponentCompanies(),
      canAddPositions: isOpen && this.canAddEditPositions(),
    };
  });

  constructor() {
    // The service isn't provided by this component and can outlive it. Its requests are therefore
    // reset here as well as on leaving.
    this.businessStructureService.resetTreeRequests();
    this.checkImportUploadIsInProgress();
    // An outdated page reloads with `true`, which also fetches data that loaded without an error.
    // The last argument tells whether the tree has any nodes yet.
    reloadWhenOutdated(
      this.hasError,
      () => this.handleReload(true),
      this.businessStructureService.isTreeLoading,
      () => !!this.tree.nodes()?.length,
    );
    this.follow('queryState', this.treeSearchService.queryState$, queryState => {
      // Skips the empty state and requests meant for another structure.
      if (queryState?.query.id !== this.structureId) return;
      // The order matters: the state is stored before the shared one is cleared, because the
      // redirection reads the stored copy. Clearing makes sure that the request is used only once.
      this.queryState = queryState;
      this.treeSearchService.updateQueryParamOnSearch(null);
      this.treeRedirectionApiHandler();
    });
  }

  ngOnDestroy(): void {
    this.businessStructureService.resetTreeRequests();
    // A request that is still waiting here would otherwise remain in the shared service after the
    // page is gone.
    this.treeSearchService.updateQueryParamOnSearch(null);
  }

  protected handleBackButtonClicked(): void {
    this.navigation.back(BS_STRUCTURES_LIST);
  }

  protected handleSettingsButtonClicked(): void {
    // The route carries only the id. The title and the information that the settings button was
    // used travel through the service, so they must be set before the navigation.
    this.bsListApiService.updateStructureTitle(this.structure()?.title ?? '');
    this.bsListApiService.settingButtonClicked(true);
    this.navigation.go(BS_STRUCTURE_SETTINGS, { id: this.structureId });
  }

  protected handleSearch(text: string): void {
    this.searchValue.set(text);
    // Only blank text is handled here. For other text, the request comes from
    // SearchResultsComponent when its `searchValue` changes.
    if (!text.trim()) this.treeSearchService.updateQueryParamOnSearch(null);
  }

  protected showNode(structureNodeId: string): void {
    this.searchValue.set('');
    // Doesn't touch the tree directly. The state comes back through the stream followed in the
    // constructor, where the id identifies it as belonging to this page.
    this.treeSearchService.updateQueryParamOnSearch({ query: { id: this.structureId }, structureNodeId });
  }

  protected openImport(): void {
    // The dynamic import loads the code of the dialog only when a user opens it.
    const load = () => import('./import-positions-modal.component').then(file => file.ImportPositionsModalComponent);
    // The deactivation and the access right are passed as plain values, fixed at the time of
    // opening. Only the progress stays live.
    void this.forms.open(load, {
      structureId: this.structureId,
      isStructureDeactivated: this.isStatusDeactivated(),
      canAddEditViewAccess: this.canAddEditPositions(),
      progress: this.uploadProgress,
    });
  }

  protected async publish(): Promise<void> {
    const isConfirmed = await this.dialogs.confirm({
      header: 'cxhr.positionStructure.structuresTree.publishHeading',
      message: 'cxhr.positionStructure.structuresTree.publishConfrimDisclaimer',
      confirm: 'cxhr.positionStructure.structuresTree.treePublishAction',
    });
    if (isConfirmed) await this.handlePublishConfirmClicked();
  }

  protected async handlePublishConfirmClicked(): Promise<void> {
    // Set before the request starts, so that the publish button is disabled until the outcome is
    // known.
    this.isPublishing.set(true);
    const published = await this.change(this.businessStructureService.publishBusinessStructure(this.structureId), {
      title: this.businessStructureTitle(),
      successKey: 'cxhr.positionStructure.structuresTree.publishSuccessMessage',
    });
    // Comes before the check of the result, so that the button works again if the structure wasn't
    // published and the user stays on the page.
    this.isPublishing.set(false);
    if (!published) return;
    // Reached only after a successful publication; then the message is sent before the page is
    // left.
    this.structureSharedService.publishLoaderMessage$.next(true);
    this.page.leave(bsUrl(BS_STRUCTURES_LIST));
  }

  protected handleImportRefresh(): void {
    this.showImportBanner.set(false);
    this.tree.reloadOpenNodes();
  }

  /** @param isOutdated whether to reload everything, and not only what has failed */
  protected handleReload(isOutdated = false): void {
    const { structureId } = this;
    if (this.redirectTreeError()) this.treeRedirectionApiHandler();
    if (this.reloadAfterRemoveError()) this.tree.reloadAroundParent();
    if (isOutdated || this.bsServiceError()) this.tree.reloadOpenNodes();
    // The returned stream isn't needed here, as `notificationStatus` keeps its own subscription.
    if (isOutdated || this.notificationError()) this.businessStructureListService.getNotificationStatus$(structureId);
    if (isOutdated || this.uploadProgressError()) this.checkImportUploadIsInProgress();
    if (isOutdated || this.bsListServerError()) this.businessStructureListService.refreshBsListStore();
    if (this.featureFlagError()) this.featureFlags.fetchPaFlagServiceInstance();
    if (this.paStructureHasError()) this.addStructureService.fetchBsData(structureId);
  }

  private checkImportUploadIsInProgress(): void {
    // Clears the earlier progress state before the stream is requested, also when a reload calls
    // this again.
    this.businessStructureListService.resetUploadProgressState$(this.structureId);
    this.follow(
      'import',
      this.businessStructureListService.getImportPositionsUploadProgresStatus$(this.structureId),
      progress => {
        // Must come before the check below, because `isImporting` is computed from this signal. A
        // running import brings back a banner that was hidden; a finished one leaves it as it is.
        this.uploadProgress.set(progress);
        if (this.isImporting()) this.showImportBanner.set(true);
      },
    );
  }

  private treeRedirectionApiHandler(): void {
    // The constructor fills `queryState` right before its call. A retry after an error sends the
    // same node again.
    this.businessStructureService.updateTreeWithSearcResult$(this.structureId, this.queryState!.structureNodeId);
  }
}
