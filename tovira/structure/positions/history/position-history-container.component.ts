/*
 * Hosts the history page of one position: it loads the data and keeps the chosen year and filters
 * in the address. History, years and node are three separate requests, each with its own error
 * flag, and their answers land in signals that the child displays. When the child reports a new
 * year or new filters, the address is written first and the history is then loaded from it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { injectQuery } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import {
  BS_POSITIONS,
  BsPaTenantService,
  PositionHistoryFacade,
  PositionsFacade,
  StructureNavigation,
  StructureRulesService,
  TenantFeature,
  TreeSearchService,
  flagOf,
  type NodeSummary,
  type PositionHistory,
} from '../../core';
import { injectFollow, reloadWhenOutdated } from '../../shared';
import { PositionHistoryComponent, type HistoryFilters } from './position-history.component';

@Component({
  selector: 'bs-pa-position-history-container',
  imports: [PlaSharedModule, PositionHistoryComponent],
  template: `
    <wr2-page
      pageTitle="cxhr.positionStructure.positions.positionsHistoryTitle"
      contentPadding
      overrideBackButton
      (backButtonClicked)="goBack()">
      <bs-pa-position-history
        [positionHistoryData]="positionHistoryData()"
        [nodeDataDto]="nodeDataDto()"
        [tenantDto]="tenantDto()"
        [storedName]="storedName"
        [years]="years()"
        [year]="year() ?? ''"
        [filters]="filters()"
        [isLoading]="isLoading()"
        [hasError]="hasError()"
        (refreshClickEvent)="handleReload()"
        (yearsDropdownSelectionEvent)="showYear($event)"
        (filterSelectionEvent)="applyFilters($event)"
        (resetDrawerClickedEvent)="applyFilters({})"
        (pathClickedFromHistoryEvent)="openTree()" />
    </wr2-page>
  `,
})
export class PositionHistoryContainerComponent {
  private readonly historyFacade = inject(PositionHistoryFacade);
  private readonly positionsFacade = inject(PositionsFacade);
  private readonly rulesService = inject(StructureRulesService);
  private readonly treeSearchService = inject(TreeSearchService);
  private readonly navigation = inject(StructureNavigation);
  private readonly follow = injectFollow();
  /**
   * Taken from the snapshot, so the ids are fixed for the life of this component.
   */
  private readonly place = inject(ActivatedRoute).snapshot.params as Record<
    'structureId' | 'structureNodeId' | 'parentStructureNodeId' | 'positionId',
    string
  >;

  /**
   * Has to be read here: field initialisers run before the constructor body, which clears the
   * stored name.
   */
  protected readonly storedName = this.rulesService.positionName$.value;
  protected readonly tenantDto = toSignal(inject(BsPaTenantService).getTenantStatusSuccess$());
  protected readonly positionHistoryData = signal<PositionHistory | undefined>(undefined);
  protected readonly nodeDataDto = signal<NodeSummary | undefined>(undefined);
  protected readonly years = signal<number[]>([]);
  protected readonly isLoading = flagOf(this.historyFacade.getPositionHistoryLoading$());
  private readonly historyError = flagOf(this.historyFacade.getPositionHistoryError$());
  private readonly yearsError = flagOf(this.historyFacade.getPositionYearsError$());
  private readonly nodeError = flagOf(this.positionsFacade.fetchNodeDataErrors$());
  /**
   * One failed request is enough to show the error; handleReload then looks at the separate flags.
   */
  protected readonly hasError = computed(() => this.historyError() || this.yearsError() || this.nodeError());
  /** What the user has chosen to see stands in the address. Null for all years. */
  protected readonly year = injectQuery('year');
  /**
   * Maps each date field of HistoryFilters to its name in the address, such as fromDate to "from".
   * Both filters and applyFilters walk through this map, so the keys must equal the field names.
   */
  private readonly filterParameters = {
    fromDate: injectQuery('from'),
    toDate: injectQuery('to'),
    fromEffectiveDate: injectQuery('effectiveFrom'),
    toEffectiveDate: injectQuery('effectiveTo'),
  };
  /**
   * Holds the event types as one text joined by commas.
   */
  private readonly events = injectQuery('events');
  /**
   * Rebuilds the filters from the address. "CREATE_POSITION,MOVE_POSITION" becomes a list of two
   * types, and an absent parameter becomes undefined instead of null.
   */
  protected readonly filters = computed((): HistoryFilters => ({
    ...Object.fromEntries(
      Object.entries(this.filterParameters).map(([field, parameter]) => [field, parameter() ?? undefined]),
    ),
    changeEventTypes: this.events()?.split(','),
  }));

  constructor() {
    // The browser's Forward button may open the history of another position, whose name hasn't been stored.
    this.rulesService.setPositionName('');
    this.loadHistory();
    this.loadYears();
    this.loadNode();
    reloadWhenOutdated(this.hasError, () => this.handleReload(), this.isLoading);
  }

  /**
   * Repeats only the requests that failed, so a failure of the years doesn't empty a history that
   * is already on show.
   */
  protected handleReload(): void {
    if (this.historyError()) this.loadHistory();
    if (this.yearsError()) this.loadYears();
    if (this.nodeError()) this.loadNode();
  }

  protected showYear(year: string): void {
    // Null in the address and an empty choice both mean all years, so they are made equal before
    // comparing. An unchanged year causes no request.
    if (year === (this.year() ?? '')) return;
    this.year.set(year || null);
    this.loadHistory();
  }

  /**
   * Writes all five parameters, also those without a value: null takes the place of an empty one.
   * That is why a reset can simply pass an empty object. loadHistory comes after the writes
   * because it reads the same parameters.
   */
  protected applyFilters(filters: HistoryFilters): void {
    for (const [field, parameter] of Object.entries(this.filterParameters))
      parameter.set(filters[field as keyof typeof this.filterParameters] || null);
    this.events.set(filters.changeEventTypes?.join(',') || null);
    this.loadHistory();
  }

  protected openTree(): void {
    this.treeSearchService.openTreeAt(this.place.structureId, this.place.structureNodeId);
  }

  protected goBack(): void {
    this.navigation.back(BS_POSITIONS, this.place);
  }

  private loadHistory(): void {
    // Takes year and filters from the address signals instead of arguments, so the first load, a
    // reload and a new choice all build the query in the same way.
    const query = { ...this.filters(), positionId: this.place.positionId, year: this.year() ?? '' };
    const isDated = this.rulesService.checkForFeatureFlagEnabled(
      this.tenantDto()?.features,
      TenantFeature.effectiveDating,
    );
    // Drops the old records while the new ones load but keeps the rest, so the title of the
    // position doesn't disappear. Before the first answer there is nothing to empty and the value
    // stays undefined.
    this.positionHistoryData.update(history => history && { ...history, historyRecords: [] });
    this.follow('history', this.historyFacade.getPositionHistory$(query, isDated), history =>
      this.positionHistoryData.set(history),
    );
  }

  /**
   * The years depend on the position alone, so a change of year or filters doesn't load them
   * again.
   */
  private loadYears(): void {
    this.follow('years', this.historyFacade.getPositionYears$(this.place.positionId), years => this.years.set(years));
  }

  /**
   * Supplies the path that the child puts before the position's name.
   */
  private loadNode(): void {
    const node$ = this.positionsFacade.fetchNodePathData$(this.place.structureNodeId);
    this.follow('node', node$, node => this.nodeDataDto.set(node));
  }
}
