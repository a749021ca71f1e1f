/*
 * Renders a nested structure as table rows and turns what the user does there into outputs. Nodes
 * are not edited in place: a new state leaves as a copy through `updateNodeEvent` and shows only
 * once it returns in `businessStructureNodes`. Menu actions run in two halves, first dialogs and
 * an output, then an answer that arrives as an input and is picked up by `ngOnChanges` or an
 * effect. The private fields carry the chosen node, level and org unit from one half to the other,
 * so they must be set before the output is emitted.
 */
import { Location } from '@angular/common';
import {
  Component,
  DOCUMENT,
  Injector,
  afterNextRender,
  afterRenderEffect,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
  type OnChanges,
  type OnDestroy,
  type SimpleChanges,
} from '@angular/core';
import { ZuvDataTable, ZuvDataTableContainer, ZuvProgressCircular, ZuvTh } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { AppLoadingService } from '@frame/ui/app-loading.service';
import { NEVER } from 'rxjs';
import {
  BS_POSITIONS,
  BS_POSITIONS_ADD,
  BusinessStructureNode,
  JOB,
  StructureNavigation,
  StructureRulesService,
  titleOfLevel,
  type ChosenOrgUnit,
  type NodeAssignmentStatus,
  type OrgTypeRule,
  type OrgUnit,
} from '../core';
import { scrollToElement } from './scroll-to-element';
import {
  TreeDialogsService,
  levelsBelow,
  menuEntriesOf,
  type NodeChange,
  type OrgTypeMenuEvent,
  type TreeAbilities,
} from './tree-dialogs.service';
import { visibleNodes } from './tree-nodes';
import { BusinessStructureTreeRowComponent, TREE_TABLE_ID, toggleButtonId } from './tree-row.component';

/**
 * Milliseconds that a new node has to arrive among the rows. If it comes later, it isn't
 * highlighted.
 */
const HIGHLIGHT_DELAY = 2000;
const ROWS_PER_STEP = 300;

/** The rows of a structure with their menu. Whether a row is open or highlighted is kept in its node. */
@Component({
  selector: 'bs-pa-business-structure-tree',
  imports: [
    BusinessStructureTreeRowComponent,
    TranslatePipe,
    ZuvDataTable,
    ZuvDataTableContainer,
    ZuvProgressCircular,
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
  private readonly structureRulesService = inject(StructureRulesService);
  private readonly dialogs = inject(TreeDialogsService);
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
  readonly modifyTreeNodeErrorFlag = input<unknown>(false);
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
  /** "Archive" was chosen: asks whether employees hold positions of the node, which would prevent it. */
  readonly archiveModalMenuSelectedEvent = output<BusinessStructureNode>();
  readonly archiveNodeEvent = output<BusinessStructureNode>();
  readonly resetEmpStatus = output<boolean>();

  private readonly dataTable = viewChild.required(ZuvDataTable);

  protected readonly tableId = TREE_TABLE_ID;
  protected readonly rows = computed(() => visibleNodes(this.businessStructureNodes()));
  /**
   * Its value has no meaning. Raising it makes `addedRows` compute again although `rows` is the
   * same.
   */
  private readonly step = signal(0);
  /** New rows are added in steps, because thousands at once would freeze the page. */
  protected readonly addedRows = linkedSignal<{ rows: BusinessStructureNode[]; step: number }, BusinessStructureNode[]>(
    {
      source: () => ({ rows: this.rows(), step: this.step() }),
      // With 700 rows at first, nothing was there before, so 400 wait and 300 are shown; the next
      // steps show 600 and then 700.
      computation: ({ rows }, previous) => {
        // Compared by id, as an updated node is a new object. A row that is already shown thus
        // stays, with its new content.
        const idsBefore = new Set(previous?.value.map(({ id }) => id));
        const newRows = rows.filter(({ id }) => !idsBefore.has(id));
        const waiting = new Set(newRows.slice(ROWS_PER_STEP));
        // Filtering `rows` keeps their order and drops removed nodes at once.
        return rows.filter(row => !waiting.has(row));
      },
    },
  );
  /** The node whose row menu is open or was used last. */
  private nodeInfo?: BusinessStructureNode;
  /**
   * Outlives `awaitedLevel`, because the result message and the highlight still need the level and
   * its parent node.
   */
  private treeMenuClickEvent?: OrgTypeMenuEvent;
  /** Its org units are being loaded. */
  private readonly awaitedLevel = signal<OrgTypeMenuEvent | undefined>(undefined);
  private selectedEvent?: ChosenOrgUnit;
  /**
   * What the next success or error is about. Without it, a result is not told.
   */
  private lastChange?: NodeChange;
  private hasFetchedBaseNodes = false;
  /**
   * The id that was last scrolled to.
   */
  private shownSelection?: string;
  private highlightTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    // Runs after rendering, since `followNodes` looks for the elements of the rows.
    afterRenderEffect(() => {
      // Repeats until no row is waiting. The frame and the timeout let the browser paint between
      // two steps.
      if (this.addedRows().length < this.rows().length)
        requestAnimationFrame(() => setTimeout(() => this.step.update(step => step + 1)));
      untracked(() => this.followNodes());
    });
    effect(() => {
      // All three are read before the condition, so a change of any of them runs the effect again.
      const [pick, units, hasFailed] = [this.awaitedLevel(), this.orgUnits(), this.orgUnitsError()];
      // An empty list is an answer, too; only `undefined` without an error means that loading goes
      // on.
      if (pick && (units || hasFailed)) untracked(() => this.offerOrgUnits(pick, units));
    });
    const spinner = inject(AppLoadingService);
    effect(onCleanup => {
      if (!this.awaitedLevel()) return;
      // `NEVER` doesn't complete, so the watching ends only with the cleanup: when the awaited
      // level changes or the component is destroyed.
      const waiting = spinner.watchObservable(NEVER, 'TreeComponent.awaitedLevel').subscribe();
      onCleanup(() => waiting.unsubscribe());
    });
  }

  /**
   * Reacts to changes only: a success flag that stays true tells nothing the second time, so it
   * must have been false in between.
   */
  ngOnChanges(changes: SimpleChanges): void {
    if (changes['modifyTreeNodeSuccessFlag']?.currentValue) this.tellResult();
    if (changes['modifyTreeNodeErrorFlag']?.currentValue) this.tellResult(this.modifyTreeNodeErrorFlag());
    // A new status or error starts the check, not the flag alone. The injector is passed because
    // this hook runs outside an injection context.
    if (this.displayArchiveModalFlag() && (changes['employeeAssignStatus'] || changes['employeeAssignStatusError']))
      afterNextRender(() => this.checkArchiveModalConditions(), { injector: this.injector });
  }

  /**
   * A highlight that is still due would emit from a destroyed component, which Angular answers
   * with an error.
   */
  ngOnDestroy(): void {
    clearTimeout(this.highlightTimer);
  }

  protected hasMenu(node: BusinessStructureNode): boolean {
    return menuEntriesOf(node, this.abilities()).length > 0;
  }

  /**
   * Relies on children following their parent directly: if the next row belongs to another parent,
   * or there is none, the children are still to come. After a load error nothing is awaited.
   */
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
    // The table toggles first, because the new state is then read from the row's class.
    await this.dataTable().toggleCollapse(toggleButtonId(node));
    const isExpanded = !!this.document.getElementById(node.id)?.classList.contains('zuv-table-row-expanded');
    this.clearResults();
    // `node` is still the copy from before `clearResults`, so without `isSelected: false` it could
    // bring a cleared highlight back.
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

  protected async openPopover({ node }: { node: BusinessStructureNode }): Promise<void> {
    this.clearResults();
    // Kept for the archive check, which runs after this method has ended.
    this.nodeInfo = node;
    const levels = levelsBelow(node, this.businessRulesTree());
    const choice = await this.dialogs.chooseAction(node, this.abilities(), levels.length > 0);
    if (choice === 'add') await this.chooseLevel(node, levels);
    if (choice === 'addPosition') this.goToNewPosition(node);
    // Emitted before any confirmation, so it also comes when the user then declines.
    if (choice === 'remove' || choice === 'archive') this.removeOrArchiveOptionSelectedEvent.emit(node);
    if (choice === 'remove') await this.confirm('remove', node);
    // No confirmation yet: it follows in `checkArchiveModalConditions` once the assignment status
    // is there.
    if (choice === 'archive') this.archiveModalMenuSelectedEvent.emit(node);
  }

  private goToNewPosition(node: BusinessStructureNode): void {
    // Must precede the navigation, which changes the path.
    this.structureRulesService.setPreviousUrl(this.location.path());
    // A job's position is added to the job's parent: for a job "7" under "3" with unit "40", the
    // node is "3" and the job's unit "40".
    const structureNodeId = node.typeCode === JOB ? node.parentNodeId! : node.id;
    this.navigation.go(BS_POSITIONS_ADD, {
      structureId: this.structureId(),
      structureNodeId,
      jobOrgUnitId: node.unitId,
    });
  }

  private async chooseLevel(node: BusinessStructureNode, levels: readonly OrgTypeRule[]): Promise<void> {
    const event = await this.dialogs.chooseLevel(node, levels);
    if (!event) return;
    this.treeMenuClickEvent = { node, event };
    this.awaitedLevel.set(this.treeMenuClickEvent);
    this.orgTypeMenuEvent.emit(this.treeMenuClickEvent);
  }

  private offerOrgUnits(pick: OrgTypeMenuEvent, units: readonly OrgUnit[] | undefined): void {
    // Cleared first, which also ends the spinner. Otherwise the next change of `orgUnits` would
    // offer the same choice again.
    this.awaitedLevel.set(undefined);
    if (!units) return this.dialogs.tellFailure();
    this.dialogs.chooseOrgUnit(pick, units, ({ orgUnitId, orgUnitCode, orgUnitName }) =>
      this.handleOrgUnitChosen({ orgUnitId, orgUnitCode, orgUnitTitle: orgUnitName }),
    );
  }

  private handleOrgUnitChosen(unit: ChosenOrgUnit): void {
    this.selectedEvent = unit;
    this.lastChange = {
      kind: 'add',
      orgUnit: unit.orgUnitTitle,
      orgType: this.treeMenuClickEvent && titleOfLevel(this.treeMenuClickEvent.event),
    };
    this.createNodeByOrgEvent.emit(unit);
  }

  private async confirm(kind: 'remove' | 'archive', node: BusinessStructureNode): Promise<void> {
    if (!(await this.dialogs.confirm(kind, node))) return;
    // Set only after the confirmation, so a declined dialog doesn't replace the change before it.
    this.lastChange = { kind, orgUnit: node.name, orgType: node.type };
    (kind === 'remove' ? this.removeMenuSelectedEvent : this.archiveNodeEvent).emit(node);
  }

  /** A department or another node can't be archived (closed) while employees hold active positions in it. */
  private checkArchiveModalConditions(): void {
    if (this.employeeAssignStatusError()) return this.dialogs.tellFailure();
    const [status, node] = [this.employeeAssignStatus(), this.nodeInfo!];
    // No answer yet, or it was reset; a later status runs the check again.
    if (!status) return;
    this.resetEmpStatus.emit(true);
    // Both must hold: an active position without an active employee doesn't prevent archiving.
    if (status.hasActivePositions && status.hasActiveEmployeesOnActivePosition)
      this.dialogs.tellToUnassignEmployees(node);
    else void this.confirm('archive', node);
  }

  private followNodes(): void {
    // When a sibling is added or removed, the rows keep their elements but get other class names.
    void this.dataTable().forceRender?.();
    this.handleInitialNodes();
    // Searches the added rows only, as a waiting one has no element yet. It is found in a later
    // step.
    const selected = this.addedRows().find(({ isSelected }) => isSelected)?.id;
    // Scrolls once per selection, or each update of the rows would pull the user back to it.
    if (selected && selected !== this.shownSelection) scrollToElement(this.document.getElementById(selected), 'center');
    this.shownSelection = selected;
  }

  /** Reloads the children of the rows that are still open from the last visit, as they may have changed. */
  private handleInitialNodes(): void {
    // `every` is true for an empty list as well, so this waits for the first loaded row.
    if (this.hasFetchedBaseNodes || this.rows().every(({ isLoadingNode }) => isLoadingNode)) return;
    // Set before emitting, so that the rows' later updates don't request the children again.
    this.hasFetchedBaseNodes = true;
    for (const node of this.rows()) if (node.isExpanded) this.rowToggledEvent.emit({ node });
  }

  private tellResult(error?: unknown): void {
    if (!this.lastChange) return;
    this.dialogs.tellResult(this.lastChange, error);
    if (!error && this.lastChange.kind === 'add') this.highlightNewlyAddedNodeOnTree();
  }

  private highlightNewlyAddedNodeOnTree(): void {
    // Taken now, because another menu action could replace both fields during the delay. The rows,
    // in contrast, are read when it is over.
    const [parentId, unitId] = [this.treeMenuClickEvent?.node.id, this.selectedEvent?.orgUnitId];
    this.highlightTimer = setTimeout(() => {
      // The unit alone isn't enough: the parent tells the new node from the same unit elsewhere in
      // the structure.
      const added = this.rows().find(node => node.unitId === unitId && node.parentNodeId === parentId);
      if (added) this.update(added, { isSelected: true });
    }, HIGHLIGHT_DELAY);
  }

  private clearResults(): void {
    // Stops a highlight that is still due, which would otherwise appear after the user has moved
    // on.
    clearTimeout(this.highlightTimer);
    this.resetSearchResultNodeHighlight();
  }

  private resetSearchResultNodeHighlight(): void {
    // Looks through all nodes instead of `rows`, so a selected node that isn't visible is cleared,
    // too.
    const selected = this.businessStructureNodes().find(({ isSelected }) => isSelected);
    if (selected) this.update(selected, { isSelected: false });
  }

  private update(node: BusinessStructureNode, changes: Partial<BusinessStructureNode>): void {
    this.updateNodeEvent.emit({
      node: BusinessStructureNode.cloneModel(node, changes),
      structureId: this.structureId(),
    });
  }
}
