/*
 * Shows the positions of one job node and carries out what the user asks of a row. The constructor
 * adds the ids of the route to the query, then requests the positions, the node's summary, the
 * structure and the status of imports and notifications. Later changes to the query go through the
 * base class, which calls loadPositions here. Actions come back through runAction after the checks
 * of the base class, and lead to another page or to a deletion.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { filter, take, takeUntil } from 'rxjs';
import {
  BS_POSITIONS_EDIT,
  BS_POSITIONS_EDIT_EFFECTIVE_DATE,
  BS_TREE_STRUCTURE,
  EDIT_STRUCTURE_RIGHTS,
  VIEW_RIGHTS,
  flagOf,
  type DeletionAnswer,
  type NodeSummary,
  type PositionRow,
  type Structure,
} from '../../core';
import { ErrorBannerComponent } from '../../shared';
import type { RowActionRequest, TreeRedirect } from '../list-events';
import { PositionListPage } from '../position-list-page';
import { ScrollIntoViewDirective } from '../table/scroll-into-view.directive';
import { PositionsTableComponent } from './positions-table.component';

/** The positions of one job node. */
@Component({
  selector: 'bs-pa-positions-container',
  imports: [ErrorBannerComponent, PlaSharedModule, PositionsTableComponent, ScrollIntoViewDirective],
  templateUrl: './positions-container.component.html',
})
export class PositionsContainerComponent extends PositionListPage {
  /**
   * A snapshot: the ids are those of the route at the time the component is created, and a later
   * change of the route does not reach them.
   */
  private readonly place = inject(ActivatedRoute).snapshot.params as Record<
    'structureId' | 'structureNodeId' | 'parentStructureNodeId',
    string
  >;

  protected readonly canViewPositionsPage = flagOf(this.featureFlags.areOn(...VIEW_RIGHTS));
  protected readonly canAddEditPositionView = flagOf(this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS));
  protected readonly nodeSummary = signal<NodeSummary | undefined>(undefined);
  protected readonly structure = signal<Structure | undefined>(undefined);
  protected readonly loading = computed(() => this.positionsLoading() || this.isValidatingMovement());

  constructor() {
    super();
    const { structureId, structureNodeId } = this.place;
    const lists = this.businessStructureListService;
    // Has to come before the requests below, because loadNotificationStatus and askForPositions
    // read the ids from queryInfo. The spread keeps the page, sorting and filters that were read
    // from the address.
    this.queryInfo.update(query => ({ ...query, structureId, structureNodeId }));
    this.checkImportPositionIsInProgress(structureId);
    this.loadNotificationStatus();
    this.loadNodeSummary();
    this.follow(
      'structure',
      lists.getBsTreeByStructureId$(structureId, this.isLocalizationFeatureEnabled()),
      structure => this.structure.set(structure),
    );
    // Stays the single place where rows arrive: loadPositions only refreshes the store and returns
    // nothing.
    this.follow('positions', this.askForPositions(), page => this.showPositions(page));
    // Goes to the front, so that a repeat starts with the positions and then takes the other
    // failed requests.
    this.loads.unshift([this.positionsError, () => this.loadPositions()]);
    this.loads.push(
      [flagOf(this.positionsFacade.fetchNodeDataErrors$()), () => this.loadNodeSummary()],
      [flagOf(lists.getBsTreeListErrors$()), () => lists.refreshBsListStore()],
    );
  }

  /** Always reloads the list, whichever request has failed. */
  protected handleReload(): void {
    // After a failure of the positions themselves, repeatFailed already loads them through the
    // entry in loads. Without this condition they would be requested twice.
    if (!this.positionsError()) this.loadPositions();
    this.repeatFailed();
  }

  protected override loadPositions(): void {
    this.positionsFacade.refreshPositionsListStore(
      this.queryInfo(),
      this.isEffectiveDatingFeatureEnabled(),
      this.isLocalizationFeatureEnabled(),
    );
  }

  protected handleTreeRedirect({ searchNode: { structureNodeId, pathAction } }: TreeRedirect): void {
    // Other links name a node that can be opened at once. For a position link it has to be known
    // first whether the node still has positions.
    if (pathAction !== 'positionLink') return this.openTreeAt(structureNodeId);
    // One answer is enough, and an error ends the wait, so that a later reload of the list does
    // not suddenly open the tree.
    const page$ = this.askForPositions().pipe(
      take(1),
      takeUntil(this.allPositionsFacade.getPositionsErrors$().pipe(filter(Boolean))),
    );
    // With a total of 0 the tree opens at the parent, with 1 or more at the node itself.
    this.follow('redirect', page$, ({ totalCount }) =>
      this.openTreeAt(totalCount ? structureNodeId : this.place.parentStructureNodeId),
    );
  }

  protected goBack(): void {
    this.navigation.back(BS_TREE_STRUCTURE, { structureId: this.place.structureId });
  }

  protected override validateMovement(request: RowActionRequest): void {
    // Removes the warning of an earlier check, which may have been about another row.
    this.invalidPositionWarning.set(false);
    super.validateMovement(request);
  }

  protected override validateJobNode(request: RowActionRequest): void {
    this.invalidPositionWarning.set(false);
    super.validateJobNode(request);
  }

  protected override runAction({ row, action }: RowActionRequest): void {
    // An action without a case here, such as PathValidation, does nothing.
    switch (action) {
      case 'editPosition':
      case 'viewPosition':
        return this.navigateToEditPositionsPage(row, action === 'viewPosition');
      case 'positionHistory':
        return this.navigateToHistory(row);
      case 'movePosition':
        return this.navigateToMovePositions(row);
      case 'deletePosition':
        return this.deletePositionEventHandler(row);
      case 'deletePositionVersion':
        return this.deletePositionVersionEventHandler(row);
    }
  }

  protected override afterDeletion({ isLastPosition }: DeletionAnswer): void {
    // The job node has no positions left then, so there is no list to reload and the tree opens
    // one level higher.
    if (isLastPosition) this.openTreeAt(this.place.parentStructureNodeId);
    else this.loadPositions();
  }

  private navigateToEditPositionsPage({ positionId, effectivePeriod }: PositionRow, isViewOnly: boolean): void {
    const params = { ...this.place, positionId };
    // The dated route needs a start date. P1 with the start 2020-01-01 leads to a route that ends
    // in that date; without the feature or the date, the plain edit route is used.
    if (!this.isEffectiveDatingFeatureEnabled() || !effectivePeriod.start)
      return this.navigation.go(BS_POSITIONS_EDIT, params);
    this.commonDataService.setDisableEffectiveDateForViewPosition(isViewOnly);
    this.navigation.go(BS_POSITIONS_EDIT_EFFECTIVE_DATE, { ...params, effectiveFromDate: effectivePeriod.start });
  }

  private askForPositions() {
    return this.positionsFacade.getPositions$(
      this.place.structureNodeId,
      this.queryInfo(),
      this.isEffectiveDatingFeatureEnabled(),
      this.isLocalizationFeatureEnabled(),
    );
  }

  private loadNodeSummary(): void {
    // Also the repeat for a failed summary, so it has to work any number of times.
    const summary$ = this.positionsFacade.fetchNodePathData$(this.place.structureNodeId);
    this.follow('node', summary$, summary => this.nodeSummary.set(summary));
  }

  private openTreeAt(structureNodeId: string): void {
    this.treeSearchService.openTreeAt(this.place.structureId, structureNodeId);
  }
}
