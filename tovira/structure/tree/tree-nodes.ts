/*
 * Holds the state of the tree page and drives each change to the tree from request to result. The
 * node list is a signal fed by the structure service, and edits go back through that service
 * instead of being made on the signal. Adding, removing and archiving share one path: wait for the
 * response, collapse the affected part into a loading row, poll, then reload that part and raise
 * the success flag. A level has to be picked before a unit can be added, and the siblings counted
 * before a node is removed or archived, because later steps read what those calls leave in plain
 * fields.
 */
import { ElementRef, Injectable, computed, inject, signal, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { injectPage } from '@frame/navigation';
import { combineLatest, take } from 'rxjs';
import {
  BusinessStructureListService,
  BusinessStructureNode,
  BusinessStructureService,
  LOC,
  LOCATION,
  TreeNodeService,
  titleOfLevel,
  type ChosenOrgUnit,
  type NodeAssignmentStatus,
  type NodeQuery,
  type OrgUnit,
} from '../core';
import { injectFollow } from '../shared';
import { scrollToElement } from './scroll-to-element';
import { TreeDialogsService, type NodeChange, type OrgTypeMenuEvent } from './tree-dialogs.service';

/**
 * The flag is true to start polling and false to end it. The id holds the node that was acted on:
 * the parent of an added node, or the node that was removed or archived.
 */
interface NodePollEvent {
  flag: boolean;
  id: NodeQuery;
  isNodeAdded: boolean;
}

/** The nodes whose ancestors are all open. */
export function visibleNodes(nodes: readonly BusinessStructureNode[]): BusinessStructureNode[] {
  // One pass is enough only because parents come before their children in the list. Take A at the
  // top, open, with B below it, closed, and C below B, open: A and B are kept, but B never joins
  // the set, so C is dropped, and as C doesn't join either, so is everything below it.
  const open = new Set<string | null>([null]);
  return nodes.filter(({ id, parentNodeId, isExpanded }) => {
    if (isExpanded && open.has(parentNodeId)) open.add(id);
    return open.has(parentNodeId);
  });
}

/**
 * The nodes of the tree page: loads them, and adds, removes and archives them. After a change, the changed part of the
 * tree is one loading row until polling has ended.
 */
@Injectable()
export class TreeNodes implements OnDestroy {
  private readonly businessStructureService = inject(BusinessStructureService);
  private readonly businessStructureListService = inject(BusinessStructureListService);
  private readonly treeNodeService = inject(TreeNodeService);
  private readonly dialogs = inject(TreeDialogsService);
  private readonly page = injectPage();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly follow = injectFollow();
  private readonly structureId: string = inject(ActivatedRoute).snapshot.params['structureId'];

  readonly nodes = toSignal(this.businessStructureService.getBusinessStructureNodes$(this.structureId));
  readonly modifyTreeNodeSuccessFlag = signal(false);
  /** The error, if there is one. */
  readonly modifyTreeNodeErrorFlag = signal<unknown>(false);
  readonly displayArchiveModalFlag = signal(false);
  readonly employeeAssignStatus = signal<NodeAssignmentStatus | undefined>(undefined);
  readonly employeeAssignStatusError = signal(false);
  readonly orgUnitsError = signal(false);
  /**
   * Undefined while the units of the picked level are being fetched, and an empty list if none can
   * be offered; orgUnits passes that difference on.
   */
  private readonly unitsOfPickedType = signal<OrgUnit[] | undefined>(undefined);
  private readonly isChanging = signal(false);
  /**
   * Not a signal, so orgUnits isn't told when it changes. It has to be set before
   * unitsOfPickedType, whose update makes orgUnits read it again.
   */
  private nodeQueryInfo?: NodeQuery;
  private pickedLevel?: string;
  /** The server has made this change, and the page tells the user when the tree shows it. */
  private untoldChange?: NodeChange;
  /**
   * The row that is being reloaded. handleResetStoreByParentId sets it, and polling and
   * reloadAroundParent can't run before that.
   */
  private parentNodeDetails?: NodeQuery;
  private parentNodeChildrenCount = 0;

  /** True while the tree is empty or a part of it is being changed. */
  readonly isBusinessStructureTreeLoaded = computed(
    () => this.isChanging() || !this.nodes()?.length || this.nodes()!.some(({ isLoadingNode }) => isLoadingNode),
  );
  /** Without those that the node already has. */
  readonly orgUnits = computed(() => {
    const children = this.nodes()?.filter(({ parentNodeId }) => parentNodeId === this.nodeQueryInfo?.nodeDetails.id);
    return this.unitsOfPickedType()?.filter(({ orgUnitId }) => !children?.some(({ unitId }) => unitId === orgUnitId));
  });

  ngOnDestroy(): void {
    // The change went through but polling hasn't ended, so the success is told here, as the page
    // can no longer do it.
    if (this.untoldChange) this.dialogs.tellResult(this.untoldChange);
    const nodes = this.nodes();
    // The service's list is what the next visit starts from, so a loading mark left in it would
    // keep showing a spinner that no polling ends.
    if (nodes)
      this.store(
        nodes.map(node => BusinessStructureNode.cloneModel(node, { isLoadingNode: false, isSelected: false })),
      );
  }

  loadChildren(node: BusinessStructureNode): void {
    this.businessStructureService.fetchNodes(this.structureId, node);
  }

  updateNode(changed: BusinessStructureNode): void {
    this.store((this.nodes() ?? []).map(node => (node.id === changed.id ? changed : node)));
  }

  handleOrgTypeMenuEvent({ node, event: level }: OrgTypeMenuEvent): void {
    const { structureId, treeNodeService } = this;
    this.nodeQueryInfo = { structureId, nodeDetails: node };
    const { orgTypeId, orgTypeCode } = level;
    this.pickedLevel = titleOfLevel(level);
    this.unitsOfPickedType.set(undefined);
    // The children have to be in the list for orgUnits to leave out the units that the node
    // already has.
    if (node.hasChildren && !node.isExpanded) this.loadChildren(node);
    const orgTypeList$ = treeNodeService.getTreeNodesData$(this.nodeQueryInfo);
    const units$ = treeNodeService.getOrgUnitsData$(
      { structureId, orgDetails: orgTypeId },
      // The title may be translated.
      orgTypeCode === LOC || this.pickedLevel === LOCATION ? node.id : undefined,
    );
    // Nothing is set until both responses are there. If the picked level isn't among the types the
    // server returns for this node, the result is an empty list, not undefined, so that it doesn't
    // look like loading.
    this.follow('units', combineLatest([orgTypeList$, units$]), ([types, units]) =>
      this.unitsOfPickedType.set(types.some(type => type.orgTypeId === orgTypeId) ? units : []),
    );
    this.follow(
      'unitsError',
      combineLatest([treeNodeService.getTreeNodesDataError$(), treeNodeService.getOrgUnitsDataError$()]),
      errors => this.orgUnitsError.set(errors.some(Boolean)),
    );
  }

  /**
   * Needs an earlier handleOrgTypeMenuEvent, which supplies both the parent node and the level
   * named in the result.
   */
  handleAddNewNodeEvent(unit: ChosenOrgUnit): void {
    const query = this.nodeQueryInfo!;
    const payload = { parentStructureNodeId: query.nodeDetails.id, ...unit };
    const change: NodeChange = { kind: 'add', orgUnit: unit.orgUnitTitle, orgType: this.pickedLevel };
    void this.awaitChange(query, change, this.businessStructureService.addNode(this.structureId, payload));
  }

  /**
   * The count includes the node itself and has to be taken while it is still in the list, before
   * performNodeRemoval or performNodeArchive.
   */
  countSiblings({ parentNodeId }: BusinessStructureNode): void {
    this.parentNodeChildrenCount = this.nodes()?.filter(node => node.parentNodeId === parentNodeId).length ?? 0;
  }

  performNodeRemoval(nodeDetails: BusinessStructureNode): void {
    const { structureId } = this;
    const change: NodeChange = { kind: 'remove', orgUnit: nodeDetails.name, orgType: nodeDetails.type };
    const removal = this.businessStructureService.removeNode(structureId, nodeDetails);
    void this.awaitChange({ structureId, nodeDetails }, change, removal);
  }

  handleArchiveMenuSelectedEvent(node: BusinessStructureNode): void {
    const service = this.businessStructureService;
    service.getEmployeeAssignStatusByNodeId(node);
    // Until the response arrives, the menus of other rows are disabled, as they share the dialog.
    this.isChanging.set(true);
    this.follow('assignments', service.getEmployeeAssignStatusByNodeId$().pipe(take(1)), status => {
      this.isChanging.set(false);
      this.employeeAssignStatus.set(status);
    });
    // A failure must release the menus too, since no status will arrive to do it.
    this.follow('assignmentsError', service.getEmployeeAssignStatusByNodeIdError$(), hasFailed => {
      if (hasFailed) this.isChanging.set(false);
      this.employeeAssignStatusError.set(hasFailed);
    });
    // The dialog opens at once and gets its status or error later through the signals above.
    this.displayArchiveModalFlag.set(true);
  }

  performNodeArchive(nodeDetails: BusinessStructureNode): void {
    const { structureId } = this;
    const change: NodeChange = { kind: 'archive', orgUnit: nodeDetails.name, orgType: nodeDetails.type };
    const archiving = this.businessStructureService.archiveNode(structureId, nodeDetails);
    void this.awaitChange({ structureId, nodeDetails }, change, archiving);
  }

  /**
   * Open nodes below a closed one are skipped, as their rows can't be seen.
   */
  reloadOpenNodes(): void {
    this.businessStructureService.fetchAllBsNodes(this.structureId);
    for (const node of visibleNodes(this.nodes() ?? [])) if (node.isExpanded) this.loadChildren(node);
  }

  /** A user who has left the page by then is told the result at once. */
  private async awaitChange(id: NodeQuery, change: NodeChange, response: Promise<unknown>): Promise<void> {
    this.modifyTreeNodeSuccessFlag.set(false);
    this.modifyTreeNodeErrorFlag.set(false);
    this.isChanging.set(true);
    // A rejection becomes a value, so this method doesn't throw and its callers can ignore the
    // promise.
    const error = await response.then(
      () => null,
      (cause: unknown) => cause,
    );
    if (!this.page.isShown()) return this.dialogs.tellResult(change, error);
    this.isChanging.set(false);
    // After a failure the list is left as it was, and no polling starts.
    if (error) return this.modifyTreeNodeErrorFlag.set(error);
    this.untoldChange = change;
    const isNodeAdded = change.kind === 'add';
    this.treeNodeService.invalidateNodesCache();
    // The loading row takes over from isChanging here, so the tree still counts as busy while
    // polling runs. It also sets parentNodeDetails, which the polling on the next line needs.
    this.handleResetStoreByParentId(id, isNodeAdded);
    this.recievedPollingEventOnAddOrRemoveNode({ flag: true, id, isNodeAdded });
  }

  /** The changed part of the tree becomes one loading row. */
  private handleResetStoreByParentId({ structureId, nodeDetails }: NodeQuery, isNodeAdded: boolean): void {
    const nodes = this.nodes() ?? [];
    const parent = nodes.find(({ id }) => id === (isNodeAdded ? nodeDetails.id : nodeDetails.parentNodeId))!;
    // The count still includes the node that goes. With 3 siblings the parent keeps its children
    // and stays open; with 1 it has none left and loses its toggle.
    const hasChildren = isNodeAdded || this.parentNodeChildrenCount > 1;
    this.parentNodeDetails = { structureId, nodeDetails: parent };
    const loading = BusinessStructureNode.cloneModel(parent, {
      hasChildren,
      isExpanded: hasChildren,
      isLoadingNode: true,
    });
    // Only the descendants of the parent are dropped; the parent keeps its place in the list as
    // the loading row.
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
      // The loading row has the same id, so this replaces it with an open node, whose children are
      // then fetched with the new one among them.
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
      scrollToElement(this.host.querySelector('.bs-tree-container__header-format'), 'nearest');
      this.reloadAroundParent();
      this.businessStructureListService.getNotificationStatus$(this.structureId);
    }
    // From here on the success flag reports the change; if this were kept, ngOnDestroy would
    // report it a second time.
    this.untoldChange = undefined;
    this.modifyTreeNodeSuccessFlag.set(true);
  }

  reloadAroundParent(): void {
    this.businessStructureService.getTreeAfterNodeRemove$(this.structureId, this.parentNodeDetails!.nodeDetails);
  }

  /**
   * Takes the complete list, not just the changed nodes: handleResetStoreByParentId removes rows
   * by leaving them out.
   */
  private store(nodes: readonly BusinessStructureNode[]): void {
    this.businessStructureService.clearParentsChildren(this.structureId, nodes);
  }
}
