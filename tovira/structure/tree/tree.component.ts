import { Location } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  DOCUMENT,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
  viewChildren,
  type OnChanges,
  type OnDestroy,
  type SimpleChanges,
} from '@angular/core';
import {
  ZuvDataTable,
  ZuvDataTableContainer,
  ZuvMenu,
  ZuvMenuItem,
  ZuvProgressCircular,
  ZuvSnackbar,
  ZuvTh,
} from '@bindings/generated/elements';
import { TranslatePipe, TranslationService } from '@frame/language';
import {
  BS_POSITIONS,
  BS_POSITIONS_ADD,
  BusinessStructureNode,
  COMP,
  JOB,
  MAST,
  StructureNavigation,
  StructureRulesService,
  type ChosenOrgUnit,
  type NodeAssignmentStatus,
  type OrgTypeRule,
  type OrgUnit,
} from '../core';
import { ConfirmDialogComponent } from '../shared';
import { AddOrgUnitModalComponent, type OrgTypeMenuEvent } from './add-org-unit-modal.component';
import { BusinessStructureTreeRowComponent, TREE_TABLE_ID, toggleButtonId } from './tree-row.component';

const ADD_POSITION = 'addPosition';
const HIGHLIGHT_DELAY = 2000;

const RESULT_TEXTS = {
  add: ['cxhr.positionStructure.snackBar.addMessage', 'cxhr.positionStructure.snackBar.errorMessage'],
  remove: [
    'cxhr.positionStructure.snackBar.removeSuccessMessage',
    'cxhr.positionStructure.snackBar.removeFailedMessage',
  ],
  archive: [
    'cxhr.positionStructure.snackBar.archiveSuccessMessage',
    'cxhr.positionStructure.snackBar.archiveFailedMessage',
  ],
};

/** What the row menus offer. */
export interface TreeAbilities {
  canAddNodes: boolean;
  canRemoveNodes: boolean;
  canArchiveNodes: boolean;
  canArchiveComponentCompanies: boolean;
  canAddPositions: boolean;
}

/** The nodes whose ancestors are all open. */
export function visibleNodes(nodes: readonly BusinessStructureNode[]): BusinessStructureNode[] {
  const open = new Set<string | null>([null]);
  return nodes.filter(({ id, parentNodeId, isExpanded }) => {
    if (isExpanded && open.has(parentNodeId)) open.add(id);
    return open.has(parentNodeId);
  });
}

/** The rows of a structure with their menu and dialogs. Whether a row is open or highlighted is kept in its node. */
@Component({
  selector: 'bs-pa-business-structure-tree',
  imports: [
    AddOrgUnitModalComponent,
    BusinessStructureTreeRowComponent,
    ConfirmDialogComponent,
    TranslatePipe,
    ZuvDataTable,
    ZuvDataTableContainer,
    ZuvMenu,
    ZuvMenuItem,
    ZuvProgressCircular,
    ZuvSnackbar,
    ZuvTh,
  ],
  templateUrl: './tree.component.html',
  styles: `
    @media (width < 40rem) {
      .type {
        display: none;
      }
    }
  `,
})
export class BusinessStructureTreeComponent implements OnChanges, OnDestroy {
  private readonly navigation = inject(StructureNavigation);
  private readonly location = inject(Location);
  private readonly translate = inject(TranslationService);
  private readonly structureRulesService = inject(StructureRulesService);
  private readonly changeDetector = inject(ChangeDetectorRef);
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);

  readonly structureId = input.required<string>();
  readonly businessStructureNodes = input.required<readonly BusinessStructureNode[]>();
  readonly businessRulesTree = input<readonly OrgTypeRule[]>([]);
  readonly abilities = input.required<TreeAbilities>();
  readonly isBusy = input(false);
  readonly hasLoadError = input(false);
  readonly orgUnits = input<readonly OrgUnit[]>();
  readonly orgUnitsError = input(false);
  readonly modifyTreeNodeSuccessFlag = input(false);
  readonly modifyTreeNodeErrorFlag = input(false);
  readonly employeeAssignStatus = input<NodeAssignmentStatus>();
  readonly employeeAssignStatusError = input(false);
  readonly displayArchiveModalFlag = input(false);

  readonly rowToggledEvent = output<{ node: BusinessStructureNode }>();
  readonly updateNodeEvent = output<{ node: BusinessStructureNode; structureId: string }>();
  readonly orgTypeMenuEvent = output<OrgTypeMenuEvent>();
  readonly createNodeByOrgEvent = output<ChosenOrgUnit>();
  readonly removeOrArchiveOptionSelectedEvent = output<BusinessStructureNode>();
  /** The removal was confirmed. */
  readonly removeMenuSelectedEvent = output<BusinessStructureNode>();
  /** Asks whether employees hold positions of the node. */
  readonly archiveModalMenuSelectedEvent = output<BusinessStructureNode>();
  readonly archiveNodeEvent = output<BusinessStructureNode>();
  readonly resetEmpStatus = output<boolean>();

  private readonly dataTable = viewChild.required(ZuvDataTable);
  private readonly rowMenu = viewChild.required<ZuvMenu>('rowMenu');
  private readonly addOrgUnitModal = viewChild.required(AddOrgUnitModalComponent);
  private readonly removeDialog = viewChild.required<ConfirmDialogComponent>('removeDialog');
  private readonly archiveDialog = viewChild.required<ConfirmDialogComponent>('archiveDialog');
  private readonly unassignDialog = viewChild.required<ConfirmDialogComponent>('unassignDialog');
  private readonly archiveStatusError = viewChild.required<ConfirmDialogComponent>('archiveStatusError');
  /** The first tells of additions, the second of removals and archives. */
  private readonly snackbars = viewChildren(ZuvSnackbar);

  protected readonly tableId = TREE_TABLE_ID;
  protected readonly addPosition = ADD_POSITION;
  protected readonly rows = computed(() => visibleNodes(this.businessStructureNodes()));
  protected readonly nodeInfo = signal<BusinessStructureNode | undefined>(undefined);
  protected readonly subMenuArray = signal<OrgTypeRule[]>([]);
  protected readonly treeMenuClickEvent = signal<OrgTypeMenuEvent | undefined>(undefined);
  protected readonly menuEntries = computed(() => this.entriesOf(this.nodeInfo()));
  protected readonly nodeTexts = computed(() => ({ name: this.nodeInfo()?.name ?? '' }));
  private selectedEvent?: ChosenOrgUnit;
  private lastChange?: { kind: keyof typeof RESULT_TEXTS; orgUnit: string; orgType?: string };
  private hasFetchedBaseNodes = false;
  private shownSelection?: string;
  private highlightTimer?: ReturnType<typeof setTimeout>;

  ngOnChanges(changes: SimpleChanges): void {
    if (changes['businessStructureNodes']) this.afterRender(() => this.followNodes());
    if (changes['modifyTreeNodeSuccessFlag']?.currentValue) this.tellResult(true);
    if (changes['modifyTreeNodeErrorFlag']?.currentValue) this.tellResult(false);
    if (this.displayArchiveModalFlag() && (changes['employeeAssignStatus'] || changes['employeeAssignStatusError']))
      this.afterRender(() => this.checkArchiveModalConditions());
  }

  ngOnDestroy(): void {
    clearTimeout(this.highlightTimer);
  }

  protected hasMenu(node: BusinessStructureNode): boolean {
    return Object.values(this.entriesOf(node)).some(Boolean);
  }

  protected awaitsChildren(node: BusinessStructureNode, next: BusinessStructureNode | undefined): boolean {
    return (
      node.isExpanded &&
      node.hasChildren &&
      !node.isLoadingNode &&
      next?.parentNodeId !== node.id &&
      !this.hasLoadError()
    );
  }

  protected async handleRowToggled({ node }: { node: BusinessStructureNode }): Promise<void> {
    await this.dataTable().toggleCollapse(toggleButtonId(node));
    const isExpanded = !!this.document.getElementById(node.id)?.classList.contains('zuv-table-row-expanded');
    this.clearResults();
    this.update(node, { isExpanded, isSelected: false });
    if (isExpanded) this.rowToggledEvent.emit({ node });
  }

  protected handleRowNavigation({ id, parentNodeId }: BusinessStructureNode): void {
    this.navigation.go(BS_POSITIONS, {
      structureId: this.structureId(),
      structureNodeId: id,
      parentStructureNodeId: parentNodeId!,
    });
  }

  protected openPopover(event: Event, { node }: { node: BusinessStructureNode }): void {
    this.clearResults();
    this.nodeInfo.set(node);
    const rules = this.businessRulesTree();
    const level = rules.find(({ orgTypeCode }) => orgTypeCode.includes(node.typeCode))?.order ?? Infinity;
    this.subMenuArray.set(rules.filter(({ order, orgTypeCode }) => order > level && orgTypeCode !== JOB));
    // The menu reads its entries when it opens.
    this.changeDetector.detectChanges();
    void this.rowMenu().present(event);
  }

  protected handlePopoverMenuSelection(value: unknown): void {
    const node = this.nodeInfo()!;
    if (value === 'remove' || value === 'archive') this.removeOrArchiveOptionSelectedEvent.emit(node);
    if (value === 'remove') this.removeDialog().present();
    if (value === 'archive') this.handleOpenArchiveModal(node);
    if (value !== ADD_POSITION) return;
    this.structureRulesService.setPreviousUrl(this.location.path());
    const structureNodeId = node.typeCode === JOB ? node.parentNodeId! : node.id;
    this.navigation.go(BS_POSITIONS_ADD, {
      structureId: this.structureId(),
      structureNodeId,
      jobOrgUnitId: node.unitId,
    });
  }

  protected handleOrgTypePicked(orgTypeId: unknown): void {
    const event = this.subMenuArray().find(rule => rule.orgTypeId === orgTypeId);
    if (!event) return;
    const pick = { node: this.nodeInfo()!, event };
    this.treeMenuClickEvent.set(pick);
    this.orgTypeMenuEvent.emit(pick);
    this.addOrgUnitModal().present();
  }

  protected handleOrgUnitChosen(unit: ChosenOrgUnit): void {
    this.selectedEvent = unit;
    this.lastChange = {
      kind: 'add',
      orgUnit: unit.orgUnitTitle,
      orgType: this.treeMenuClickEvent()?.event.translation?.title,
    };
    this.createNodeByOrgEvent.emit(unit);
  }

  protected confirm(kind: 'remove' | 'archive'): void {
    const node = this.nodeInfo()!;
    this.lastChange = { kind, orgUnit: node.name, orgType: node.type };
    (kind === 'remove' ? this.removeMenuSelectedEvent : this.archiveNodeEvent).emit(node);
  }

  private entriesOf(node: BusinessStructureNode | undefined) {
    const { canAddNodes, canRemoveNodes, canArchiveNodes, canArchiveComponentCompanies, canAddPositions } =
      this.abilities();
    const isBelowTop = !!node && node.typeCode !== MAST;
    return {
      add: canAddNodes && node?.typeCode !== JOB && !node?.isInvalid,
      remove: canRemoveNodes && isBelowTop,
      archive: canArchiveNodes && isBelowTop && (canArchiveComponentCompanies || node.typeCode !== COMP),
      addPosition: canAddPositions && isBelowTop && !node.isInvalid,
    };
  }

  private handleOpenArchiveModal(node: BusinessStructureNode): void {
    this.archiveModalMenuSelectedEvent.emit(node);
  }

  private checkArchiveModalConditions(): void {
    if (this.employeeAssignStatusError()) return this.archiveStatusError().present();
    const status = this.employeeAssignStatus();
    if (!status) return;
    this.archiveStatusError().dismiss();
    (status.hasActivePositions && status.hasActiveEmployeesOnActivePosition
      ? this.unassignDialog()
      : this.archiveDialog()
    ).present();
    this.resetEmpStatus.emit(true);
  }

  private followNodes(): void {
    // Rows keep their elements when a sibling comes or goes, but change their names.
    void this.dataTable().forceRender?.();
    this.handleInitialNodes();
    const selected = this.rows().find(({ isSelected }) => isSelected)?.id;
    if (selected && selected !== this.shownSelection)
      this.document.getElementById(selected)?.scrollIntoView({ behavior: 'smooth', block: 'center' });
    this.shownSelection = selected;
  }

  /** The rows that were left open are open again; their children may have changed meanwhile. */
  private handleInitialNodes(): void {
    if (this.hasFetchedBaseNodes || this.rows().every(({ isLoadingNode }) => isLoadingNode)) return;
    this.hasFetchedBaseNodes = true;
    for (const node of this.rows()) if (node.isExpanded) this.rowToggledEvent.emit({ node });
  }

  private tellResult(isSuccess: boolean): void {
    if (!this.lastChange) return;
    const { kind, orgUnit, orgType } = this.lastChange;
    const snackbar = this.snackbars()[kind === 'add' ? 0 : 1];
    snackbar.messages = [
      this.translate.instant(RESULT_TEXTS[kind][isSuccess ? 0 : 1], { orgUnit, orgunit: orgUnit, orgType }),
    ];
    void snackbar.open();
    if (isSuccess && kind === 'add') this.highlightNewlyAddedNodeOnTree();
  }

  private highlightNewlyAddedNodeOnTree(): void {
    const [parentId, unitId] = [this.treeMenuClickEvent()?.node.id, this.selectedEvent?.orgUnitId];
    this.highlightTimer = setTimeout(() => {
      const added = this.rows().find(node => node.unitId === unitId && node.parentNodeId === parentId);
      if (added) this.update(added, { isSelected: true });
    }, HIGHLIGHT_DELAY);
  }

  private clearResults(): void {
    clearTimeout(this.highlightTimer);
    for (const snackbar of this.snackbars()) void snackbar.dismiss();
    this.resetSearchResultNodeHighlight();
  }

  private resetSearchResultNodeHighlight(): void {
    const selected = this.businessStructureNodes().find(({ isSelected }) => isSelected);
    if (selected) this.update(selected, { isSelected: false });
  }

  private update(node: BusinessStructureNode, changes: Partial<BusinessStructureNode>): void {
    this.updateNodeEvent.emit({
      node: BusinessStructureNode.cloneModel(node, changes),
      structureId: this.structureId(),
    });
  }

  private afterRender(run: () => void): void {
    afterNextRender(run, { injector: this.injector });
  }
}
