import { DestroyRef, Directive, computed, inject, signal, viewChild, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { FormComponent, type FormSubmission } from '@tovira/ui/forms';
import { ToastService } from '@tovira/ui/overlays/toast.service';
import type { Observable, Subscription } from 'rxjs';
import {
  BS_POSITIONS,
  BS_TREE_STRUCTURE,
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
  bsUrl,
  flagOf,
  isFailedAssignment,
  type AssignmentAnswer,
  type PositionPayload,
} from '../core';
import { reloadWhenOutdated } from '../shared';

/** A request that can fail, and how Refresh repeats it. */
export type Failure = [hasFailed: Signal<boolean>, repeat: () => unknown];

/** A request that only one page needs, so it has no slice. An empty response is a failure. */
export class Call<Answer> {
  readonly answer = signal<Answer | undefined>(undefined);
  readonly isRunning = signal(false);
  private readonly hasFailed = signal(false);
  readonly failure: Failure = [this.hasFailed, () => this.repeat?.()];
  private repeat?: () => void;
  private running?: Subscription;

  send(request: Observable<Answer | null>): void {
    this.drop();
    this.repeat = () => this.send(request);
    this.isRunning.set(true);
    const end = (answer: Answer | null) => {
      this.isRunning.set(false);
      this.hasFailed.set(!answer);
      if (answer) this.answer.set(answer);
    };
    this.running = request.subscribe({ next: end, error: () => end(null) });
  }

  drop(): void {
    this.running?.unsubscribe();
    this.isRunning.set(false);
    this.answer.set(undefined);
    this.hasFailed.set(false);
  }
}

const { canViewPositions, canAddPositions, canEditPositions, canEnableJobTypeColumn } = PositionsPermission;

function injectEmptiedFacade(): PositionsFacade {
  const facade = inject(PositionsFacade);
  facade.resetPositionRequests();
  return facade;
}

/**
 * The base class of the pages that add, edit and move a position.
 * Subscribe to a facade's stream only once: after a Refresh it also emits the new data.
 */
@Directive()
export abstract class PositionPage {
  protected readonly positionsFacade = injectEmptiedFacade();
  protected readonly positionsApiService = inject(PositionsApiService);
  protected readonly businessStructureListService = inject(BusinessStructureListService);
  protected readonly bsPaFeatureFlagsService = inject(BsPaFeatureFlagsService);
  protected readonly commonDataService = inject(StructureRulesService);
  protected readonly navigation = inject(StructureNavigation);
  /** Saving continues after the user has left the page. */
  protected readonly page = injectPage();
  protected readonly destroyRef = inject(DestroyRef);
  protected readonly translate = inject(TranslationService);
  private readonly tenantService = inject(BsPaTenantService);
  private readonly treeSearchService = inject(TreeSearchService);

  protected readonly params = inject(ActivatedRoute).snapshot.params as Record<string, string>;
  protected readonly structureId = this.params['structureId'];
  protected readonly structureNodeId = this.params['structureNodeId'];

  protected readonly toasts = inject(ToastService);
  private readonly form = viewChild.required(FormComponent);
  protected abstract readonly submission: FormSubmission;

  private readonly features = toSignal(this.commonDataService.featureFlagForFunctionality$);
  protected readonly localizationFlagEnabled = this.hasFeature(TenantFeature.localization);
  protected readonly isEffectiveDatingFeatureEnabled = this.hasFeature(TenantFeature.effectiveDating);
  protected readonly supportedLocales = this.localizationFlagEnabled
    ? toSignal(this.tenantService.getLocaleData$())
    : signal(undefined);
  /** Until the locales have been loaded, the form can't tell which locale its texts belong to. */
  protected readonly lacksLocales = computed(() => this.localizationFlagEnabled && !this.supportedLocales());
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

  constructor() {
    reloadWhenOutdated(this.hasError, () => this.failures.forEach(([hasFailed, repeat]) => hasFailed() && repeat()));
  }

  /** Repeats only the first request that failed. */
  protected handlerefreshClickEvent(): void {
    this.failures.find(([hasFailed]) => hasFailed())?.[1]();
  }

  protected leave(): Promise<void> {
    return this.leaveBy(() => this.goBack());
  }

  /** Asks the user first if they would lose what they have entered. */
  protected async leaveBy(openOtherPage: () => void): Promise<void> {
    this.isLeaving = this.form().mayClose();
    if (await this.isLeaving) openOtherPage();
  }

  /** What the user has answered to that. Other questions wait for it. */
  protected isLeaving?: Promise<boolean>;

  protected abstract goBack(): void;

  protected openTreeAtNode(): Promise<void> {
    return this.leaveBy(() => this.treeSearchService.openTreeAt(this.structureId, this.structureNodeId));
  }

  /** Opens a job node's positions after a save, if the user is still on this page. */
  protected goToPositions(parentStructureNodeId: string, structureNodeId: string): void {
    const { structureId } = this;
    this.page.leave(bsUrl(BS_POSITIONS, { structureId, parentStructureNodeId, structureNodeId }));
  }

  /** Shows a node in the tree after a save, if the user is still on this page. */
  protected goToTree(structureNodeId: string): void {
    if (!this.page.isShown()) return;
    const { structureId } = this;
    this.treeSearchService.updateQueryParamOnSearch({ query: { id: structureId }, structureNodeId });
    this.page.leave(bsUrl(BS_TREE_STRUCTURE, { structureId }));
  }

  /**
   * Shows a success message, or lets the positions page show that some employees couldn't be assigned. A user who has
   * left sees either in a toast that names the position.
   */
  protected tellOutcome(
    position: PositionPayload,
    successKey: string,
    answer: AssignmentAnswer | undefined,
    keys: { all: string; few: string },
  ): void {
    const entries = answer?.employeeResponse ?? [];
    const failed = entries.filter(isFailedAssignment).length;
    const type = failed ? ToastType.Danger : ToastType.Success;
    const key = !failed ? successKey : failed === entries.length ? keys.all : keys.few;
    if (!this.page.isShown()) {
      const texts = 'translations' in position ? position.translations : [position];
      const title = texts.find(text => text.title)?.title ?? '';
      return this.toasts.showToastLocalized({ header: title, translationKey: key, type });
    }
    this.positionsApiService.updateEmployeeFailureError(failed ? this.translate.instant(key) : '');
    if (!failed) this.toasts.showToastLocalized({ translationKey: key, type });
  }

  private hasFeature(name: string): boolean {
    return this.commonDataService.checkForFeatureFlagEnabled(this.features(), name);
  }
}
