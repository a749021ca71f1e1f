/*
 * Holds the query, the loaded page of rows and the checks before an action for the lists of
 * positions. A change to the query is stored, written to the address and then loaded, and the
 * answer goes to showPositions. A move is first checked for employees, and runAction follows once
 * validateJobNode has got the answer FOUND. Each request that can fail is paired with its repeat:
 * loads holds what may be fetched again at will, steps holds changes that the user has begun.
 */
import { computed, inject, signal, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isoDay } from '@tovira/ui/formats/local-days';
import { catchError, map, of } from 'rxjs';
import {
  AllPositionsFacade,
  BS_POSITIONS_HISTORY,
  BS_POSITIONS_MOVE,
  BS_STRUCTURE_SETTINGS,
  BsPaFeatureFlagsService,
  BusinessStructureListService,
  PositionsApiService,
  PositionsFacade,
  PositionsPermission,
  SortOrder,
  StructureNavigation,
  StructureRulesService,
  TenantFeature,
  TreeSearchService,
  flagOf,
  type DeletionAnswer,
  type ImportProgress,
  type MovementValidation,
  type NotificationStatus,
  type PositionQuery,
  type PositionRow,
  type PositionsPage,
} from '../core';
import { injectChange, injectFollow, reloadWhenOutdated } from '../shared';
import type {
  Incumbents,
  PageRequest,
  PositionFilterValues,
  RowActionRequest,
  RowToggle,
  SortRequest,
} from './list-events';
import { injectListQuery } from './list-query';

/** A request that can fail, and how to repeat it. */
type Failure = [hasFailed: Signal<boolean>, repeat: () => void];

/**
 * Future employees count too: a position that is vacant today but has somebody assigned for next
 * month is not free to move without a question.
 */
const isEmployeesNotPresent = ({ hasActiveEmployees, hasFutureDatedEmployees }: MovementValidation) =>
  !hasActiveEmployees && !hasFutureDatedEmployees;

/** The base class of both position lists: keeps the query, and checks a row before an action. */
export abstract class PositionListPage {
  protected readonly treeSearchService = inject(TreeSearchService);
  protected readonly positionsFacade = inject(PositionsFacade);
  protected readonly allPositionsFacade = inject(AllPositionsFacade);
  protected readonly navigation = inject(StructureNavigation);
  protected readonly businessStructureListService = inject(BusinessStructureListService);
  protected readonly featureFlags = inject(BsPaFeatureFlagsService);
  protected readonly commonDataService = inject(StructureRulesService);
  private readonly positionsApiService = inject(PositionsApiService);
  private readonly change = injectChange();
  protected readonly follow = injectFollow();

  /**
   * Undefined until the first value arrives. The feature signals below are computed from it, so
   * they follow when it does.
   */
  private readonly features = toSignal(this.commonDataService.featureFlagForFunctionality$);
  protected readonly isEffectiveDatingFeatureEnabled = this.hasFeature(TenantFeature.effectiveDating);
  protected readonly isLocalizationFeatureEnabled = this.hasFeature(TenantFeature.localization);
  protected readonly canEnableJobTypeColumn = flagOf(
    this.featureFlags.isOn(PositionsPermission.canEnableJobTypeColumn),
  );

  protected readonly address = injectListQuery();
  /**
   * Starts with the choices in the address, which is how a list comes back to its page and
   * filters. It needs the address field above to be initialized first.
   */
  protected readonly queryInfo = signal(this.address.read());
  protected readonly positions = signal<PositionsPage | undefined>(undefined);
  protected readonly notificationStatus = signal<NotificationStatus | undefined>(undefined);
  protected readonly importStatus = signal<ImportProgress | undefined>(undefined);
  protected readonly incumbents = signal<Incumbents>({});
  /**
   * Set only if employees stand in the way of a move. An answer without employees goes straight on
   * to the next check.
   */
  protected readonly movePositionResponse = signal<MovementValidation | undefined>(undefined);
  protected readonly invalidPositionWarning = signal(false);

  protected readonly positionsError = flagOf(this.allPositionsFacade.getPositionsErrors$());
  protected readonly lacksPositions = flagOf(this.allPositionsFacade.lacksPositions$());
  protected readonly positionsLoading = flagOf(this.allPositionsFacade.getAllPositionsDataLoading$());
  protected readonly isValidatingMovement = flagOf(this.positionsFacade.positionMovementValidationDataLoading$());
  private readonly deletePositionLoading = flagOf(this.positionsFacade.deletePositionsLoading$());
  private readonly deletePositionVersionLoading = flagOf(this.positionsFacade.deletePositionsVersionLoading$());
  protected readonly isDeleting = computed(() => this.deletePositionLoading() || this.deletePositionVersionLoading());

  private readonly notificationError = flagOf(this.businessStructureListService.getNotificationStatusErrors$());
  private readonly deletePositionError = flagOf(this.positionsFacade.deletePositionsError$());
  private readonly deletePositionVersionError = flagOf(this.positionsFacade.deletePositionsVersionError$());
  private readonly movePositionValidationError = flagOf(this.positionsFacade.positionMovementValidationDataErrors$());
  private readonly featureFlagError = flagOf(this.featureFlags.hasErrorGettingSecurityRights());
  private readonly uploadProgressError = flagOf(
    this.businessStructureListService.getImportPositionsUploadProgressErrors$(),
  );
  private readonly jobNodeValidationError = flagOf(this.positionsFacade.jobNodeValidationErrors$());

  /**
   * These three remember the latest request of each kind, so that the entries in steps can repeat
   * it. They are set before the request starts; the non-null assertions below depend on that.
   */
  private positionRowToBeDeleted?: PositionRow;
  private positionObjectWhileValidatingEmployees?: RowActionRequest;
  private jobNodeEvent?: RowActionRequest;
  /** Whether the positions are loading with another filter. */
  private hasNewFilter = false;

  /** What can fail to load, and how to repeat it. Pages add their own. */
  protected readonly loads: Failure[] = [
    [this.notificationError, () => this.loadNotificationStatus()],
    [this.featureFlagError, () => this.featureFlags.fetchPaFlagServiceInstance()],
    [this.uploadProgressError, () => this.checkImportPositionIsInProgress(this.queryInfo().structureId)],
  ];
  /** Changes that the user has started. Only their tap on Refresh repeats these, never a reload. */
  private readonly steps: Failure[] = [
    [this.deletePositionError, () => this.deletePositionEventHandler(this.positionRowToBeDeleted!)],
    [this.deletePositionVersionError, () => this.positionsFacade.resetVersionDeletion()],
    [this.movePositionValidationError, () => this.validateMovement(this.positionObjectWhileValidatingEmployees!)],
    [this.jobNodeValidationError, () => this.validateJobNode(this.jobNodeEvent!)],
  ];
  /**
   * The array is not a signal, so an entry added later does not trigger a new computation. Pages
   * therefore have to add theirs in their constructors, before this is first read.
   */
  private readonly hasLoadError = computed(() => this.loads.some(([hasFailed]) => hasFailed()));
  protected readonly hasError = computed(() => this.hasLoadError() || this.steps.some(([hasFailed]) => hasFailed()));

  constructor() {
    // Runs before the constructor of the subclass continues, so the resets can not wipe out the
    // requests that it starts.
    this.positionsFacade.resetPositionRequests();
    this.allPositionsFacade.resetAllPositions();
    // The loading field belongs to the subclass and does not exist yet at this point. Reading it
    // inside an arrow function delays the access until it does.
    reloadWhenOutdated(
      this.hasLoadError,
      () => this.reloadOutdated(),
      () => this.loading(),
      () => !!this.positions(),
    );
  }

  protected abstract readonly loading: Signal<boolean>;

  /**
   * Has to read queryInfo at the time of the call, since changeQuery stores the new query just
   * before.
   */
  protected abstract loadPositions(): void;
  /** Runs the action, after the server has confirmed that the position is still where the row shows it. */
  protected abstract runAction(request: RowActionRequest): void;
  /**
   * Called with the server's answer after a successful removal, to reload the list or leave it.
   */
  protected abstract afterDeletion(answer: DeletionAnswer): void;

  protected repeatFailed(): void {
    // The filter collects what has failed before the first repeat runs, so a repeat that clears or
    // sets a flag does not change which others follow.
    for (const [, repeat] of [...this.loads, ...this.steps].filter(([hasFailed]) => hasFailed())) repeat();
  }

  protected handlePositionRefresh(): void {
    // The warning says that a row was out of date, which no longer holds once the list is fetched
    // again.
    this.invalidPositionWarning.set(false);
    this.loadPositions();
  }

  private reloadOutdated(): void {
    for (const [hasFailed, repeat] of this.loads) if (hasFailed()) repeat();
    // One of the repeats may have started loading the positions already, and a second request
    // would be superfluous.
    if (!this.loading()) this.loadPositions();
  }

  protected changeQuery(changes: Partial<PositionQuery>): void {
    // Storing comes first, as loadPositions takes the query from the signal and not as an
    // argument.
    this.setQuery({ ...this.queryInfo(), ...changes });
    this.loadPositions();
  }

  /**
   * The chosen page may not exist any more: after a removal, the last one is shown then, and after a filter the first.
   */
  protected showPositions(page: PositionsPage): void {
    const { pageNumber, perPageCount } = this.queryInfo();
    // With 60 positions and 25 on a page, the last page is 3. A total of 0 gives 1, so an empty
    // list counts as page 1 and does not cause another request.
    const lastPage = Math.max(1, Math.ceil(page.totalCount / perPageCount));
    const isMissing = pageNumber > lastPage && !page.list.length;
    // Asked for page 9 of those 3, the list moves to page 3, or to page 1 after a new filter. The
    // rows shown so far stay until the next answer.
    if (isMissing) this.changeQuery({ pageNumber: this.hasNewFilter ? 1 : lastPage });
    else this.positions.set(page);
    // Cleared only after the line above has used it, and on every answer, so that a later removal
    // leads to the last page again.
    this.hasNewFilter = false;
    // Its response was lost, or the user is looking at other rows. Refresh must not repeat it then.
    const removed = this.positionRowToBeDeleted?.positionId;
    // An empty page counts as well, because every is true for an empty list.
    if (this.deletePositionError() && page.list.every(({ positionId }) => positionId !== removed))
      this.positionsFacade.resetDeletion();
  }

  /**
   * The signal and the address change together; setting queryInfo alone would lose the choice when
   * the user comes back.
   */
  protected setQuery(query: PositionQuery): void {
    this.queryInfo.set(query);
    this.address.write(query);
  }

  /** The paginator also sends this event for each new total. */
  protected handlePageChanged({ pageInfo: { currentPage, rowsPerPage } }: PageRequest): void {
    const { pageNumber, perPageCount } = this.queryInfo();
    // Without this comparison, the event for a new total would load the same page once more.
    if (currentPage !== pageNumber || rowsPerPage !== perPageCount)
      this.changeQuery({ pageNumber: currentPage, perPageCount: rowsPerPage });
  }

  protected handleSearchChanged(searchValue: string): void {
    // A new search starts on page 1, since the current page number says nothing about the new
    // results.
    if (searchValue !== this.queryInfo().searchValue) this.changeQuery({ searchValue, pageNumber: 1 });
  }

  /**
   * Stays on the current page unless the caller passes another page number.
   */
  protected handleSortChanged({ key, isAsc }: SortRequest, pageNumber = this.queryInfo().pageNumber): void {
    this.changeQuery({ sortField: key, sortOrder: SortOrder[isAsc], pageNumber });
  }

  protected handleFilterApplyButtonClicked(values: PositionFilterValues): void {
    const isDated = this.isEffectiveDatingFeatureEnabled();
    // Has to be set before the query changes. The page number is kept here: on page 3, a filter
    // that leaves 30 positions at 25 a page gives only 2 pages, and showPositions then goes to
    // page 1.
    this.hasNewFilter = true;
    this.changeQuery({
      statusFilter: values.statusValues,
      orgLevelFilter: values.orgLevelValues,
      fteStart: values.fteStart,
      fteEnd: values.fteEnd,
      fromEffectiveDate: isDated ? values.fromEffectiveDate : undefined,
      toEffectiveDate: isDated ? values.toEffectiveDate : undefined,
    });
  }

  protected handleRowToggled({ data, status }: RowToggle): void {
    // Opening a row fetches what belongs below it, closing it discards that. After a failure,
    // closing and opening the row is therefore the way to try again.
    if (status === 'update') this.allPositionsFacade.loadChildPositions(this.queryInfo(), data);
    else this.allPositionsFacade.resetChildPositions(data);
  }

  protected loadNotificationStatus(): void {
    // The earlier status goes first, so that it is not taken for the new one while the request
    // runs.
    this.notificationStatus.set(undefined);
    const status$ = this.businessStructureListService.getNotificationStatus$(this.queryInfo().structureId);
    this.follow('notification', status$, status => this.notificationStatus.set(status));
  }

  protected checkImportPositionIsInProgress(structureId: string): void {
    this.importStatus.set(undefined);
    this.businessStructureListService.resetUploadProgressState$(structureId);
    const status$ = this.businessStructureListService.getImportPositionsUploadProgresStatus$(structureId);
    this.follow('import', status$, status => this.importStatus.set(status));
  }

  /** As of today, or of the nearest day on which the row's version is valid. */
  protected loadIncumbents({ positionId, effectivePeriod: { start, end } }: PositionRow): void {
    const today = isoDay();
    // The dates are ISO text, so comparing them as strings puts them in order of time. A start of
    // 2999-01-01 gives that day, an end of 2021-12-31 gives that one, and a period that has begun
    // and has no end gives today.
    const day = start > today ? start : end && end < today ? end : today;
    this.incumbents.set({});
    // An empty answer and an error both become a failed result, so the stream itself never ends in
    // an error and the view can offer to load again.
    const incumbents$ = this.positionsApiService.getIncumbentsDataByPositionId(positionId, day).pipe(
      map(employees => (employees ? { employees } : { failed: true })),
      catchError(() => of({ failed: true })),
    );
    this.follow('incumbents', incumbents$, incumbents => this.incumbents.set(incumbents));
  }

  protected validateMovement(request: RowActionRequest): void {
    this.positionsFacade.resetJobNodeValidationState(request.row.positionId);
    // Kept before the request starts, since its failure makes Refresh call this method with the
    // same request.
    this.positionObjectWhileValidatingEmployees = request;
    this.movePositionResponse.set(undefined);
    // The first of two checks. Without employees the job node is checked next; otherwise the
    // answer waits in movePositionResponse, and the second check is not started from here.
    this.follow(
      'movement',
      this.positionsFacade.positionMovementValidationData$(request.row, this.isEffectiveDatingFeatureEnabled()),
      answer => (isEmployeesNotPresent(answer) ? this.validateJobNode(request) : this.movePositionResponse.set(answer)),
    );
  }

  protected validateJobNode(request: RowActionRequest, asOfToday = false): void {
    this.movePositionResponse.set(undefined);
    // Kept for Refresh in the same way, also if the call comes from validateMovement.
    this.jobNodeEvent = request;
    const { parentStructureNodeId, jobStructureNodeId, positionId, effectivePeriod } = request.row;
    const answer$ = this.positionsFacade.jobNodeValidation$({
      parentStructureNodeId,
      jobStructureNodeId,
      positionId,
      effectivePeriod: asOfToday ? '' : effectivePeriod,
    });
    // Anything but FOUND means that the row is out of date, so the action is dropped and the user
    // is asked to refresh.
    this.follow('job node', answer$, ({ status }) =>
      status === 'FOUND' ? this.runAction(request) : this.invalidPositionWarning.set(true),
    );
  }

  protected deletePositionEventHandler(row: PositionRow): void {
    // Used by the repeat in steps, and by showPositions to see whether the position has gone
    // although the removal failed.
    this.positionRowToBeDeleted = row;
    void this.remove(row, this.positionsFacade.deletePosition(row, this.isEffectiveDatingFeatureEnabled()));
  }

  protected deletePositionVersionEventHandler(row: PositionRow): void {
    // The row is not remembered, because Refresh only clears a failed removal of a version and
    // does not repeat it.
    void this.remove(row, this.positionsFacade.deleteVersion(row));
  }

  private async remove({ title }: PositionRow, removal: Promise<DeletionAnswer>): Promise<void> {
    // Read before the await, as the user may choose another structure while the server is working.
    const { structureId } = this.queryInfo();
    const answer = await this.change(removal, {
      title,
      successKey: 'cxhr.positionStructure.snackBar.removeSuccessMessage',
      params: { orgUnit: title, orgType: '' },
      isShown: () => structureId === this.queryInfo().structureId,
    });
    // Refresh must not repeat the removal in another structure, whose user has seen the failure in a toast.
    if (structureId !== this.queryInfo().structureId) this.positionsFacade.resetPositionRequests();
    // Without an answer nothing has been confirmed, so the list is neither reloaded nor left.
    if (answer) this.afterDeletion(answer);
  }

  /** The route parameters for the position of a row. */
  protected placeOf({ structureId, jobStructureNodeId, parentStructureNodeId, positionId }: PositionRow) {
    // A row without its own structure id belongs to the structure that the list shows. The job
    // node of the row becomes structureNodeId, the name that the routes use.
    return {
      structureId: structureId ?? this.queryInfo().structureId,
      structureNodeId: jobStructureNodeId,
      parentStructureNodeId,
      positionId,
    };
  }

  protected navigateToMovePositions(row: PositionRow): void {
    const date = this.isEffectiveDatingFeatureEnabled() ? row.effectivePeriod.start : '';
    // Despite its name, this call passes the date on: the service holds it afterwards. It has to
    // happen before the navigation to the page for moving.
    this.commonDataService.getEffectiveDateForMovePosition(date);
    this.navigation.go(BS_POSITIONS_MOVE, this.placeOf(row));
  }

  protected navigateToHistory(row: PositionRow): void {
    this.navigation.go(BS_POSITIONS_HISTORY, {
      ...this.placeOf(row),
      effectiveDate: row.effectivePeriod.start || isoDay(),
    });
  }

  protected navigateToSettings(): void {
    this.navigation.go(BS_STRUCTURE_SETTINGS, { id: this.queryInfo().structureId });
  }

  /**
   * Returns a signal instead of a value, because it is called while the fields are initialized,
   * when the features may not have arrived.
   */
  private hasFeature(name: string): Signal<boolean> {
    return computed(() => this.commonDataService.checkForFeatureFlagEnabled(this.features(), name));
  }
}
