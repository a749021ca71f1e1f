import { Component, ElementRef, computed, inject, signal, viewChild, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ZuvBanner, ZuvButtonGroup, ZuvSearchbar } from '@bindings/generated/elements';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaSharedModule } from '@tovira/ui';
import { FormOpener } from '@tovira/ui/forms';
import { combineLatest, filter, map, merge, take, type Observable } from 'rxjs';
import {
  AddStructureService,
  BS_STRUCTURES_LIST,
  BS_STRUCTURE_SETTINGS,
  BsListApiService,
  BsPaFeatureFlagsService,
  BusinessStructureListService,
  BusinessStructureNode,
  BusinessStructureService,
  EDIT_STRUCTURE_RIGHTS,
  IMPORT_FINISHED,
  IMPORT_IN_PROGRESS,
  LOC,
  LOCATION,
  PositionsPermission,
  StructureNavigation,
  StructureRulesService,
  StructureStatus,
  TreeNodeService,
  TreeSearchService,
  type ChosenOrgUnit,
  type ImportProgress,
  type NodeAssignmentStatus,
  type NodeQuery,
  type OrgUnit,
  type TreeQueryState,
} from '../core';
import { ErrorBannerComponent, injectFollow, notificationMessageOf } from '../shared';
import { StructureStatusComponent } from '../structures/structure-status.component';
import { SearchResultsComponent } from './search-results.component';
import {
  BusinessStructureTreeComponent,
  visibleNodes,
  type OrgTypeMenuEvent,
  type TreeAbilities,
} from './tree.component';

interface NodePollEvent {
  flag: boolean;
  id: NodeQuery;
  isNodeAdded: boolean;
}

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
  private readonly treeNodeService = inject(TreeNodeService);
  private readonly navigation = inject(StructureNavigation);
  private readonly structureSharedService = inject(StructureRulesService);
  private readonly featureFlags = inject(BsPaFeatureFlagsService);
  private readonly dialogs = inject(DialogService);
  private readonly forms = inject(FormOpener);
  private readonly follow = injectFollow();

  protected readonly structureId: string = inject(ActivatedRoute).snapshot.params['structureId'];
  private readonly header = viewChild.required<ElementRef<HTMLElement>>('header');

  protected readonly nodes = toSignal(this.businessStructureService.getBusinessStructureNodes$(this.structureId));
  protected readonly structure = toSignal(this.businessStructureListService.getBsTreeByStructureId$(this.structureId));
  protected readonly orgTypeDetails = toSignal(this.addStructureService.getStructure$(this.structureId));
  protected readonly notificationStatus = toSignal(
    this.businessStructureListService.getNotificationStatus$(this.structureId),
  );
  protected readonly uploadProgress = signal<ImportProgress | undefined>(undefined);
  protected readonly canAddEditBSTree = toSignal(this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS), {
    initialValue: false,
  });
  protected readonly canAddEditPositions = toSignal(
    this.featureFlags.areOn(canViewPositions, canAddPositions, canEditPositions),
    { initialValue: false },
  );
  private readonly keepsComponentCompanies = toSignal(this.featureFlags.isOn(canDisableArchiveForComponentCompany));

  protected readonly bsServiceError = toSignal(this.businessStructureService.getBusinessStructureErrors$(), {
    initialValue: false,
  });
  private readonly bsListServerError = toSignal(this.businessStructureListService.getBsTreeListErrors$());
  private readonly notificationError = toSignal(this.businessStructureListService.getNotificationStatusErrors$());
  private readonly uploadProgressError = toSignal(
    this.businessStructureListService.getImportPositionsUploadProgressErrors$(),
  );
  private readonly featureFlagError = toSignal(this.featureFlags.hasErrorGettingSecurityRights());
  private readonly paStructureHasError = toSignal(this.addStructureService.getStructureErrors$());
  private readonly redirectTreeError = toSignal(this.businessStructureService.updateTreeWithSearchResultError$());
  private readonly reloadAfterRemoveError = toSignal(this.businessStructureService.getTreeAfterNodeRemoveError$());
  protected readonly publishError = toSignal(this.businessStructureService.publishBusinessStructureError$());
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
  protected readonly showImportBanner = signal(true);
  protected readonly modifyTreeNodeSuccessFlag = signal(false);
  protected readonly modifyTreeNodeErrorFlag = signal(false);
  protected readonly displayArchiveModalFlag = signal(false);
  protected readonly employeeAssignStatus = signal<NodeAssignmentStatus | undefined>(undefined);
  protected readonly employeeAssignStatusError = signal(false);
  protected readonly orgUnitsError = signal(false);
  private readonly unitsOfPickedType = signal<OrgUnit[] | undefined>(undefined);
  private readonly isChanging = signal(false);
  private readonly isPublishing = signal(false);
  private nodeQueryInfo?: NodeQuery;
  private parentNodeDetails?: NodeQuery;
  private parentNodeChildrenCount = 0;
  private queryState?: TreeQueryState;

  protected readonly businessStructureTitle = computed(
    () => this.structure()?.title ?? 'cxhr.positionStructure.structuresTree.defaultTitle',
  );
  protected readonly isStatusContainsDraft = computed(() => this.structure()?.status === StructureStatus.DRAFT);
  protected readonly isStatusDeactivated = computed(() => this.structure()?.status === StructureStatus.DEACTIVATED);
  protected readonly notificationMessage = computed(() => notificationMessageOf(this.isStatusContainsDraft()));
  protected readonly isImporting = computed(() => this.uploadProgress()?.status === IMPORT_IN_PROGRESS);
  protected readonly hasImported = computed(
    () => this.uploadProgress()?.status === IMPORT_FINISHED && !this.isStatusDeactivated(),
  );
  /** True while the tree is empty or a part of it is being changed. */
  protected readonly isBusinessStructureTreeLoaded = computed(
    () => this.isChanging() || !this.nodes()?.length || this.nodes()!.some(({ isLoadingNode }) => isLoadingNode),
  );
  protected readonly isPublishedButtonDisabled = computed(
    () =>
      !!this.notificationStatus()?.showNotification ||
      this.isImporting() ||
      (this.isPublishing() && !this.publishError()),
  );
  protected readonly abilities = computed((): TreeAbilities => {
    const isOpen =
      (this.isStatusContainsDraft() || this.structure()?.status === StructureStatus.PUBLISHED) &&
      !!this.orgTypeDetails() &&
      !this.isImporting();
    const canEdit = isOpen && this.canAddEditBSTree();
    return {
      canAddNodes: canEdit,
      canRemoveNodes: canEdit && this.isStatusContainsDraft(),
      canArchiveNodes: canEdit,
      canArchiveComponentCompanies: !this.keepsComponentCompanies(),
      canAddPositions: isOpen && this.canAddEditPositions(),
    };
  });
  /** Without those that the node already has. */
  protected readonly orgUnits = computed(() => {
    const children = this.nodes()?.filter(({ parentNodeId }) => parentNodeId === this.nodeQueryInfo?.nodeDetails.id);
    return this.unitsOfPickedType()?.filter(({ orgUnitId }) => !children?.some(({ unitId }) => unitId === orgUnitId));
  });

  constructor() {
    this.businessStructureService.resetTreeRequests();
    this.checkImportUploadIsInProgress();
    this.follow('queryState', this.treeSearchService.queryState$, queryState => {
      if (queryState?.query.id !== this.structureId) return;
      this.queryState = queryState;
      this.treeSearchService.updateQueryParamOnSearch(null);
      this.treeRedirectionApiHandler();
    });
  }

  ngOnDestroy(): void {
    this.businessStructureService.resetTreeRequests();
    this.treeSearchService.updateQueryParamOnSearch(null);
    const nodes = this.nodes();
    if (nodes)
      this.store(
        nodes.map(node => BusinessStructureNode.cloneModel(node, { isLoadingNode: false, isSelected: false })),
      );
  }

  protected handleBackButtonClicked(): void {
    this.navigation.back(BS_STRUCTURES_LIST);
  }

  protected handleSettingsButtonClicked(): void {
    this.bsListApiService.updateStructureTitle(this.structure()?.title ?? '');
    this.bsListApiService.settingButtonClicked(true);
    this.navigation.go(BS_STRUCTURE_SETTINGS, { id: this.structureId });
  }

  protected handleSearch(text: string): void {
    this.searchValue.set(text);
    if (!text.trim()) this.treeSearchService.updateQueryParamOnSearch(null);
  }

  protected showNode(structureNodeId: string): void {
    this.searchValue.set('');
    this.treeSearchService.updateQueryParamOnSearch({ query: { id: this.structureId }, structureNodeId });
  }

  protected loadChildren(node: BusinessStructureNode): void {
    this.businessStructureService.fetchNodes(this.structureId, node);
  }

  protected updateNode(changed: BusinessStructureNode): void {
    this.store((this.nodes() ?? []).map(node => (node.id === changed.id ? changed : node)));
  }

  protected handleOrgTypeMenuEvent({ node, event: { orgTypeId, orgTypeCode, translation } }: OrgTypeMenuEvent): void {
    const { structureId, treeNodeService } = this;
    this.nodeQueryInfo = { structureId, nodeDetails: node };
    this.unitsOfPickedType.set(undefined);
    if (node.hasChildren && !node.isExpanded) this.loadChildren(node);
    const orgTypeList$ = treeNodeService.getTreeNodesData$(this.nodeQueryInfo);
    const units$ = treeNodeService.getOrgUnitsData$(
      { structureId, orgDetails: orgTypeId },
      // The title may be translated.
      orgTypeCode === LOC || translation?.title === LOCATION ? node.id : undefined,
    );
    this.follow('units', combineLatest([orgTypeList$, units$]), ([types, units]) =>
      this.unitsOfPickedType.set(types.some(type => type.orgTypeId === orgTypeId) ? units : []),
    );
    this.follow(
      'unitsError',
      combineLatest([treeNodeService.getTreeNodesDataError$(), treeNodeService.getOrgUnitsDataError$()]),
      errors => this.orgUnitsError.set(errors.some(Boolean)),
    );
  }

  protected handleAddNewNodeEvent(unit: ChosenOrgUnit): void {
    const [query, service] = [this.nodeQueryInfo!, this.businessStructureService];
    service.createNodeByOrgUnitDispatch$(this.structureId, { parentStructureNodeId: query.nodeDetails.id, ...unit });
    this.awaitChange(query, true, service.createNodeByOrgUnit$(), service.createNodeByOrgUnitErrors$());
  }

  protected countSiblings({ parentNodeId }: BusinessStructureNode): void {
    this.parentNodeChildrenCount = this.nodes()?.filter(node => node.parentNodeId === parentNodeId).length ?? 0;
  }

  protected performNodeRemoval(nodeDetails: BusinessStructureNode): void {
    const { structureId, businessStructureService: service } = this;
    service.removeNode(structureId, nodeDetails);
    this.awaitChange(
      { structureId, nodeDetails },
      false,
      service.removeNodeByOrgUnit$(),
      service.removeNodeByOrgUnitErrors$(),
    );
  }

  protected handleArchiveMenuSelectedEvent(node: BusinessStructureNode): void {
    const service = this.businessStructureService;
    service.getEmployeeAssignStatusByNodeId(node);
    // Until the response arrives, the menus of other rows are disabled, as they share the dialog.
    this.isChanging.set(true);
    this.follow('assignments', service.getEmployeeAssignStatusByNodeId$().pipe(take(1)), status => {
      this.isChanging.set(false);
      this.employeeAssignStatus.set(status);
    });
    this.follow('assignmentsError', service.getEmployeeAssignStatusByNodeIdError$(), hasFailed => {
      if (hasFailed) this.isChanging.set(false);
      this.employeeAssignStatusError.set(hasFailed);
    });
    this.displayArchiveModalFlag.set(true);
  }

  protected performNodeArchive(nodeDetails: BusinessStructureNode): void {
    const { structureId, businessStructureService: service } = this;
    service.archiveNode(structureId, nodeDetails);
    this.awaitChange({ structureId, nodeDetails }, false, service.archiveNodeById$(), service.archiveNodeByIdError$());
  }

  protected openImport(): void {
    const load = () => import('./import-positions-modal.component').then(file => file.ImportPositionsModalComponent);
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
    if (isConfirmed) this.handlePublishConfirmClicked();
  }

  protected handlePublishConfirmClicked(): void {
    this.isPublishing.set(true);
    this.businessStructureService.publishBusinessStructure(this.structureId);
    this.follow('publish', this.businessStructureService.publishBusinessStructureData$().pipe(take(1)), () => {
      this.structureSharedService.publishLoaderMessage$.next(true);
      this.navigation.finishAt(BS_STRUCTURES_LIST);
    });
  }

  protected handleImportRefresh(): void {
    this.showImportBanner.set(false);
    this.reloadOpenNodes();
  }

  protected handleReload(): void {
    const { structureId } = this;
    if (this.redirectTreeError()) this.treeRedirectionApiHandler();
    if (this.reloadAfterRemoveError()) this.reloadAroundParent();
    if (this.bsServiceError()) this.reloadOpenNodes();
    if (this.notificationError()) this.businessStructureListService.getNotificationStatus$(structureId);
    if (this.uploadProgressError()) this.checkImportUploadIsInProgress();
    if (this.bsListServerError()) this.businessStructureListService.refreshBsListStore();
    if (this.featureFlagError()) this.featureFlags.fetchPaFlagServiceInstance();
    if (this.paStructureHasError()) this.addStructureService.fetchBsData(structureId);
  }

  private reloadOpenNodes(): void {
    this.businessStructureService.fetchAllBsNodes(this.structureId);
    for (const node of visibleNodes(this.nodes() ?? [])) if (node.isExpanded) this.loadChildren(node);
  }

  private checkImportUploadIsInProgress(): void {
    this.businessStructureListService.resetUploadProgressState$(this.structureId);
    this.follow(
      'import',
      this.businessStructureListService.getImportPositionsUploadProgresStatus$(this.structureId),
      progress => {
        this.uploadProgress.set(progress);
        if (this.isImporting()) this.showImportBanner.set(true);
      },
    );
  }

  private treeRedirectionApiHandler(): void {
    this.businessStructureService.updateTreeWithSearcResult$(this.structureId, this.queryState!.structureNodeId);
  }

  /** Waits for the result of adding, removing or archiving a node. */
  private awaitChange(
    id: NodeQuery,
    isNodeAdded: boolean,
    done$: Observable<unknown>,
    failed$: Observable<boolean>,
  ): void {
    this.modifyTreeNodeSuccessFlag.set(false);
    this.modifyTreeNodeErrorFlag.set(false);
    this.isChanging.set(true);
    const isDone$ = merge(
      done$.pipe(map(() => true)),
      failed$.pipe(
        filter(Boolean),
        map(() => false),
      ),
    );
    this.follow('change', isDone$.pipe(take(1)), isDone => {
      this.isChanging.set(false);
      if (!isDone) return this.modifyTreeNodeErrorFlag.set(true);
      this.treeNodeService.invalidateNodesCache();
      this.handleResetStoreByParentId(id, isNodeAdded);
      this.recievedPollingEventOnAddOrRemoveNode({ flag: true, id, isNodeAdded });
    });
  }

  /** The changed part of the tree becomes one loading row. */
  private handleResetStoreByParentId({ structureId, nodeDetails }: NodeQuery, isNodeAdded: boolean): void {
    const nodes = this.nodes() ?? [];
    const parent = nodes.find(({ id }) => id === (isNodeAdded ? nodeDetails.id : nodeDetails.parentNodeId))!;
    const hasChildren = isNodeAdded || this.parentNodeChildrenCount > 1;
    this.parentNodeDetails = { structureId, nodeDetails: parent };
    const loading = BusinessStructureNode.cloneModel(parent, {
      hasChildren,
      isExpanded: hasChildren,
      isLoadingNode: true,
    });
    this.store(nodes.filter(node => !node.isBelow(parent.nodeIndices)).map(node => (node === parent ? loading : node)));
  }

  private recievedPollingEventOnAddOrRemoveNode(event: NodePollEvent): void {
    this.treeNodeService.pollModifyTreeNodeData(event.flag, this.parentNodeDetails!);
    this.follow('poll', this.treeNodeService.getModifyTreeNodePollEnd$().pipe(take(1)), () =>
      this.stopPollingOnAddRemoveEvent({ ...event, flag: false }),
    );
  }

  private stopPollingOnAddRemoveEvent({ flag, id, isNodeAdded }: NodePollEvent): void {
    this.treeNodeService.pollModifyTreeNodeData(flag, this.parentNodeDetails!);
    if (isNodeAdded) {
      this.updateNode(
        BusinessStructureNode.cloneModel(id.nodeDetails, {
          isLoadingNode: false,
          isSelected: false,
          hasChildren: true,
          isExpanded: true,
        }),
      );
      this.loadChildren(id.nodeDetails);
    } else {
      this.header().nativeElement.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
      this.reloadAroundParent();
      this.businessStructureListService.getNotificationStatus$(this.structureId);
    }
    this.modifyTreeNodeSuccessFlag.set(true);
  }

  private reloadAroundParent(): void {
    this.businessStructureService.getTreeAfterNodeRemove$(this.structureId, this.parentNodeDetails!.nodeDetails);
  }

  private store(nodes: readonly BusinessStructureNode[]): void {
    this.businessStructureService.clearParentsChildren(this.structureId, nodes);
  }
}
