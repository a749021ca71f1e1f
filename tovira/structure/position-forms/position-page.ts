import { DestroyRef, computed, inject, signal, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import type { Observable } from 'rxjs';
import {
  BS_POSITIONS,
  BsPaFeatureFlagsService,
  BsPaTenantService,
  BusinessStructureListService,
  PositionsApiService,
  PositionsFacade,
  PositionsPermission,
  StructureNavigation,
  StructureRulesService,
  StructureStatus,
  TenantFeature,
  TreeSearchService,
  type AssignmentAnswer,
  type SavedPosition,
} from '../core';

export const flagOf = (flag$: Observable<boolean>): Signal<boolean> => toSignal(flag$, { initialValue: false });

/** Something that can fail, and what Refresh does about it. */
export type Failure = [hasFailed: Signal<boolean>, repeat: () => unknown];

const { canViewPositions, canAddPositions, canEditPositions, canEnableJobTypeColumn } = PositionsPermission;

function injectEmptiedFacade(): PositionsFacade {
  const facade = inject(PositionsFacade);
  facade.resetPositionRequests();
  return facade;
}

/**
 * What the pages that add, edit and move a position share.
 * A read is followed once: its stream goes on with the answer when Refresh calls its getter again.
 */
export abstract class PositionPage {
  protected readonly positionsFacade = injectEmptiedFacade();
  protected readonly positionsApiService = inject(PositionsApiService);
  protected readonly businessStructureListService = inject(BusinessStructureListService);
  protected readonly bsPaFeatureFlagsService = inject(BsPaFeatureFlagsService);
  protected readonly commonDataService = inject(StructureRulesService);
  protected readonly navigation = inject(StructureNavigation);
  protected readonly destroyRef = inject(DestroyRef);
  protected readonly translate = inject(TranslationService);
  private readonly tenantService = inject(BsPaTenantService);
  private readonly treeSearchService = inject(TreeSearchService);

  protected readonly params = inject(ActivatedRoute).snapshot.params as Record<string, string>;
  protected readonly structureId = this.params['structureId'];
  protected readonly structureNodeId = this.params['structureNodeId'];

  private readonly features = toSignal(this.commonDataService.featureFlagForFunctionality$);
  protected readonly localizationFlagEnabled = this.hasFeature(TenantFeature.localization);
  protected readonly isEffectiveDatingFeatureEnabled = this.hasFeature(TenantFeature.effectiveDating);
  protected readonly supportedLocales = this.localizationFlagEnabled
    ? toSignal(this.tenantService.getLocaleData$())
    : signal(undefined);
  protected readonly canEnableJobTypeColumn = flagOf(this.bsPaFeatureFlagsService.isOn(canEnableJobTypeColumn));
  protected readonly canChangePositions = flagOf(
    this.bsPaFeatureFlagsService.areOn(canViewPositions, canAddPositions, canEditPositions),
  );

  protected readonly structure = toSignal(this.businessStructureListService.getBsTreeByStructureId$(this.structureId));
  protected readonly isDraft = computed(() => this.structure()?.status === StructureStatus.DRAFT);
  protected readonly notificationStatus = toSignal(
    this.businessStructureListService.getNotificationStatus$(this.structureId),
  );

  protected readonly rightsError = flagOf(this.bsPaFeatureFlagsService.hasErrorGettingSecurityRights());
  protected readonly commonFailures: Failure[] = [
    [
      flagOf(this.businessStructureListService.getNotificationStatusErrors$()),
      () => this.businessStructureListService.getNotificationStatus$(this.structureId),
    ],
    [flagOf(this.tenantService.getLocaleDataError$()), () => this.tenantService.fetchLocaleData()],
    [
      flagOf(this.businessStructureListService.getBsTreeListErrors$()),
      () => this.businessStructureListService.refreshBsListStore(),
    ],
    [this.rightsError, () => this.bsPaFeatureFlagsService.fetchPaFlagServiceInstance()],
  ];
  protected abstract readonly failures: Failure[];
  protected readonly hasError = computed(() => this.failures.some(([hasFailed]) => hasFailed()));

  /** Only the first failure is repeated. */
  protected handlerefreshClickEvent(): void {
    this.failures.find(([hasFailed]) => hasFailed())?.[1]();
  }

  protected openTreeAtNode(): void {
    this.treeSearchService.openTreeAt(this.structureId, this.structureNodeId);
  }

  /** Back from the positions page must not lead into a form that has been saved, nor to the same list again. */
  protected goToPositions(place: Pick<SavedPosition, 'jobStructureNodeId' | 'parentStructureNodeId'>): void {
    const { jobStructureNodeId: structureNodeId, parentStructureNodeId } = place;
    const params = { structureId: this.structureId, parentStructureNodeId, structureNodeId };
    if (this.navigation.cameFrom(BS_POSITIONS, params)) this.navigation.back(BS_POSITIONS, params);
    else this.navigation.go(BS_POSITIONS, params, { replaceUrl: true });
  }

  /** Hands the positions page one of the two texts, or none where every employee was assigned. */
  protected setFailureErrorMessage(answer: AssignmentAnswer | undefined, keys: { all: string; few: string }): void {
    const entries = answer?.employeeResponse ?? [];
    const failed = entries.filter(({ status }) => status !== 'SUCCESS').length;
    this.positionsApiService.updateEmployeeFailureError(
      failed ? this.translate.instant(failed === entries.length ? keys.all : keys.few) : '',
    );
  }

  private hasFeature(name: string): boolean {
    return this.commonDataService.checkForFeatureFlagEnabled(this.features(), name);
  }
}
