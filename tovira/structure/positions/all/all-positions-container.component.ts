/*
 * Runs the page that lists the positions of one structure and lets the user switch structure,
 * download the list and act on a row. Tenant status and structures arrive together, a structure is
 * picked from the address or the dropdown order, and its id goes into the query that the positions
 * are loaded with. The address and the query both hold a structure id, and an effect reloads when
 * the address moves away from the query. Failed requests are registered as pairs of an error
 * signal and a repeat function, which Refresh uses.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectQuery } from '@frame/navigation';
import { FileSaverService } from '@frame/storage';
import { PlaSharedModule } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { catchError, combineLatest, concatMap, map, of } from 'rxjs';
import {
  AllPositionsApiService,
  BS_HOME,
  BS_POSITIONS_EDIT_EFFECTIVE_DATE,
  BsPaTenantService,
  EDIT_STRUCTURE_RIGHTS,
  PositionsPermission,
  StructureStatus,
  VIEW_RIGHTS,
  flagOf,
  type PositionRow,
  type Structure,
} from '../../core';
import { ErrorBannerComponent } from '../../shared';
import type { RowActionRequest } from '../list-events';
import { prepareQueryForSearchablePositions } from '../list-query';
import { PositionListPage } from '../position-list-page';
import { AllPositionsTableComponent } from './all-positions-table.component';

const { canViewPositions, canAddPositions, canEditPositions } = PositionsPermission;

/** First the published structures, then drafts, then deactivated ones, newest first. Others have no tree yet. */
function inDropdownOrder(structures: readonly Structure[]): Structure[] {
  const withStatus = (wanted: StructureStatus) => structures.filter(({ status }) => status === wanted);
  // The first entry is also the default when the address names no listed structure. Sorting is in
  // place but touches only the array that filter has just made, not the input. With updatedOn
  // values "2024-02-01", missing and "2024-01-15", the order is February, January, missing,
  // because a missing date counts as an empty string and sorts last.
  return [
    ...withStatus(StructureStatus.PUBLISHED),
    ...withStatus(StructureStatus.DRAFT),
    ...withStatus(StructureStatus.DEACTIVATED).sort((a, b) => (b.updatedOn ?? '').localeCompare(a.updatedOn ?? '')),
  ];
}

/** The positions of a whole structure. */
@Component({
  selector: 'bs-pa-all-positions-container',
  imports: [AllPositionsTableComponent, ErrorBannerComponent, PlaSharedModule],
  templateUrl: './all-positions-container.component.html',
})
export class AllPositionsContainerComponent extends PositionListPage {
  private readonly tenantService = inject(BsPaTenantService);
  private readonly allPostionApiService = inject(AllPositionsApiService);
  private readonly translation = inject(TranslationService);
  private readonly files = inject(FileSaverService);

  protected readonly canViewPositionsAndBsPages = flagOf(this.featureFlags.areOn(...VIEW_RIGHTS));
  protected readonly canAddEditBsTreeView = flagOf(this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS));
  protected readonly canAddEditPositionView = flagOf(
    this.featureFlags.areOn(canViewPositions, canAddPositions, canEditPositions),
  );

  /** The id of the chosen structure. */
  private readonly chosenStructure = injectQuery('structure');
  protected readonly structureDataForTenant = signal<Structure[]>([]);
  /** The structure to show: the first one unless the address says another. */
  private readonly wantedStructure = computed(
    () =>
      this.structureDataForTenant().find(({ id }) => id === this.chosenStructure()) ??
      this.structureDataForTenant().at(0),
  );
  /**
   * Follows the query rather than the address, so it describes the structure whose positions were
   * requested. It is undefined until the structures have arrived.
   */
  protected readonly currentStructureData = computed(() =>
    this.structureDataForTenant().find(({ id }) => id === this.queryInfo().structureId),
  );
  protected readonly isDownloading = signal(false);
  protected readonly downloadPositionError = signal(false);

  private readonly structuresError = flagOf(this.tenantService.getStructuresDataError$());
  protected readonly hasListError = computed(() => this.structuresError() || this.lacksPositions());
  private readonly structureLoading = flagOf(this.tenantService.getStructuresDataLoading$());
  protected readonly loading = computed(
    () => this.structureLoading() || this.positionsLoading() || this.isValidatingMovement(),
  );

  constructor() {
    super();
    this.setUpStructuresData();
    // One entry covers both requests because they depend on each other. If the structures failed,
    // only they are fetched again, and their arrival triggers the loading of the positions through
    // the subscription in setUpStructuresData.
    this.loads.unshift([
      computed(() => this.structuresError() || this.positionsError()),
      // The positions are loaded once the structures have been.
      () => (this.structuresError() ? this.tenantService.fetchStructureData() : this.loadPositions()),
    ]);
    this.loads.push([
      flagOf(this.tenantService.getTenantStatusErrors$()),
      () => this.tenantService.refreshTenantStatus(),
    ]);
    // The address can change while the page is open, for example when the user goes back to another structure.
    effect(() => {
      const wanted = this.wantedStructure()?.id;
      // Only the wanted id may trigger this effect. Without untracked, the signals read here and
      // inside the loading methods would become dependencies too, and a new page or filter in the
      // query would run it again. After the first load the ids already match, so nothing is
      // requested twice.
      untracked(() => {
        if (wanted && wanted !== this.queryInfo().structureId) this.showWantedStructure();
      });
    });
  }

  protected handleRefreshClickEvent(text: string): void {
    if (text) this.repeatFailed();
  }

  protected handleStructureChanged(structureId: string): void {
    // The address is changed along with the query, so that wantedStructure agrees with what is
    // shown. The new query is built from the id alone, so no filter or page of the previous
    // structure is passed on.
    this.chosenStructure.set(structureId);
    this.setQuery(prepareQueryForSearchablePositions(structureId));
    this.showStructure();
  }

  private showStructure(): void {
    // Refresh must not repeat a deletion whose row is no longer shown. The result of a running one is still needed.
    if (!this.isDeleting()) this.positionsFacade.resetPositionRequests();
    // The old rows go before the request starts, so they can't be shown under the newly chosen
    // structure while it loads.
    this.positions.set(undefined);
    this.invalidPositionWarning.set(false);
    this.downloadPositionError.set(false);
    this.loadPositions();
    this.loadNotificationStatus();
  }

  protected override loadPositions(): void {
    // The query and the feature settings are read once, at the time of the call. A later change to
    // them has no effect on this request, so callers set the query first.
    const query = this.queryInfo();
    const page$ = this.allPositionsFacade.getAllPositionsData$(
      query.structureId,
      query,
      this.isEffectiveDatingFeatureEnabled(),
      this.isLocalizationFeatureEnabled(),
    );
    this.follow('positions', page$, page => this.showPositions(page));
  }

  protected handleDownloadAllPositions(): void {
    const fileName = `${this.translation.instant('cxhr.positionStructure.allPositions.downloadPositions')}.csv`;
    this.downloadPositionError.set(false);
    this.isDownloading.set(true);
    const file$ = this.allPostionApiService.downloadAndExportAllPositionsData(
      this.queryInfo(),
      this.isEffectiveDatingFeatureEnabled(),
    );
    // The file is saved inside the pipe, so the download counts as running until saving has ended.
    // Since catchError comes last, a failed request and a failed save both turn into false, and
    // the subscriber below always clears the running state on either outcome.
    const isSaved$ = file$.pipe(
      concatMap(file => this.files.save(fileName, file)),
      map(() => true),
      catchError(() => of(false)),
    );
    // Not with `follow`: users who leave the page still get the file.
    isSaved$.subscribe(isSaved => {
      this.isDownloading.set(false);
      this.downloadPositionError.set(!isSaved);
    });
  }

  protected goBack(): void {
    this.navigation.back(BS_HOME);
  }

  protected override validateJobNode(request: RowActionRequest): void {
    super.validateJobNode(request, !this.isEffectiveDatingFeatureEnabled());
  }

  /**
   * Position rows send their actions here once they may run. Viewing a position uses the edit
   * page, and an action that matches no case does nothing.
   */
  protected override runAction({ row, action }: RowActionRequest): void {
    switch (action) {
      case 'PathValidation':
        return this.treeSearchService.openTreeAt(this.placeOf(row).structureId, row.jobStructureNodeId);
      case 'movePosition':
        return this.navigateToMovePositions(row);
      case 'deletePositon':
        return this.deletePositionEventHandler(row);
      case 'positionHistory':
        return this.navigateToHistory(row);
      case 'viewPosition':
        return this.navigateToEditPositionsPage(row);
      case 'deletePositionVersion':
        return this.deletePositionVersionEventHandler(row);
    }
  }

  /**
   * Asks for the same query again instead of removing the row locally. Unlike showStructure, it
   * leaves the warnings and the download error as they are.
   */
  protected override afterDeletion(): void {
    this.loadPositions();
  }

  private setUpStructuresData(): void {
    // combineLatest waits until both sources have emitted, and afterwards runs the callback again
    // whenever either emits, which also reloads the positions.
    const data$ = combineLatest([
      this.tenantService.getTenantStatusSuccess$(),
      this.tenantService.getStructuresData$(),
    ]);
    this.follow('structures', data$, ([{ features }, structures]) => {
      // The order matters: the features are stored before any positions are requested, and the
      // structures are set before showWantedStructure, which picks from them. A tenant without
      // features gets an empty list.
      this.commonDataService.setFeatureFlagForFunctionality(features ?? []);
      this.structureDataForTenant.set(inDropdownOrder(structures));
      this.showWantedStructure();
    });
  }

  private showWantedStructure(): void {
    const wanted = this.wantedStructure();
    if (!wanted) return;
    const chosen = this.chosenStructure();
    // An address that names an unlisted structure, say "x" when the list starts with "a", is
    // corrected to "a" and its query is dropped. If the address names "a" or nothing, the rest of
    // its query is kept and only the structure id is filled in.
    if (chosen && chosen !== wanted.id) this.handleStructureChanged(wanted.id);
    else {
      this.queryInfo.set({ ...this.address.read(), structureId: wanted.id });
      this.showStructure();
    }
    this.checkImportPositionIsInProgress(wanted.id);
  }

  private navigateToEditPositionsPage(row: PositionRow): void {
    // Set before navigating, so that the setting is in place when the edit page opens.
    this.commonDataService.setDisableEffectiveDateForViewPosition(true);
    this.navigation.go(BS_POSITIONS_EDIT_EFFECTIVE_DATE, {
      ...this.placeOf(row),
      effectiveFromDate: row.effectivePeriod.start || isoDay(),
    });
  }
}
