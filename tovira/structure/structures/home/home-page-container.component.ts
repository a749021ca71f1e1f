import { Component, computed, inject, signal, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { Subject } from 'rxjs';
import {
  ACTIVE,
  AddStructureService,
  BsPaFeatureFlagsService,
  BsPaTenantService,
  EDIT_STRUCTURE_RIGHTS,
  StructureStatus,
  VIEW_RIGHTS,
  type ActivationRequest,
  type Structure,
} from '../../core';
import { JobMappingLinkComponent } from '../../job-mapping/job-mapping-link.component';
import { injectFollow, reloadWhenOutdated } from '../../shared';
import { HomePageComponent, type ListPollEvent, type StructurePollEvent } from './home-page.component';

const hasGenerationEnded = ({ status }: Structure) =>
  status === StructureStatus.GENERATIONCOMPLETED || status === StructureStatus.GENERATIONFAILED;

@Component({
  selector: 'bs-pa-home-page-container',
  imports: [HomePageComponent, JobMappingLinkComponent, PlaSharedModule],
  template: `
    <wr2-page pageTitle="cxhr.businessStructure.businessStructure" contentPadding surfaceStyle="light-darker">
      <bs-pa-home
        [statusCode]="statusCode()"
        [activationStep]="activationStep()"
        [paSideError]="paSideError()"
        [bsSideError]="bsSideError()"
        [structures]="structureListData()"
        [structuresPostGeneration]="structuresPostGeneration()"
        [structureId]="structureId()"
        [hasError]="hasError()"
        [canView]="!!canView()"
        [canAddEditBSTree]="!!canAddEdit()"
        (emitActivateTenentEvent)="receivedOnClickOfTenantActivation($event)"
        (bspaRefreshSyncEvent)="handleRefreshReplayEvent($event)"
        (pollBsTreeEvent)="recievedPollBsTreeEvents($event)"
        (pollPaStructureEvent)="handleStartStopPollEventAtPaAfterBsGenerationCompleted($event)"
        (emitTenantsStructureGenerationEvent)="handleStructureApiCall($event)"
        (refreshClickEvent)="handleReload()" />
      <bss-job-mapping-link />
    </wr2-page>
  `,
  styles: ':host { display: contents; }',
})
export class HomePageContainerComponent implements OnDestroy {
  private readonly tenantService = inject(BsPaTenantService);
  private readonly addStructureService = inject(AddStructureService);
  private readonly featureFlags = inject(BsPaFeatureFlagsService);
  private readonly follow = injectFollow();

  readonly canViewBsStructure$ = this.featureFlags.areOn(...VIEW_RIGHTS);
  readonly canAddEditBSTree$ = this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS);
  readonly structureDataPostGenCompleted$ = new Subject<Structure[]>();

  protected readonly canView = toSignal(this.canViewBsStructure$);
  protected readonly canAddEdit = toSignal(this.canAddEditBSTree$);
  protected readonly structuresPostGeneration = toSignal(this.structureDataPostGenCompleted$);
  protected readonly paSideError = toSignal(this.tenantService.getTenantActivationErrorsPaSide$());
  protected readonly bsSideError = toSignal(this.tenantService.getTenantActivationErrorsBsSide$());
  private readonly featureFlagError = toSignal(this.featureFlags.hasErrorGettingSecurityRights());
  private readonly tenantError = toSignal(this.tenantService.getTenantStatusErrors$());
  private readonly structureListError = toSignal(this.tenantService.getErrorStructureList$());
  private readonly structurePollingError = toSignal(this.addStructureService.getStructurePollingErrors$());
  private readonly tenant = toSignal(this.tenantService.getTenantStatusSuccess$());

  protected readonly statusCode = computed(() => this.tenant()?.statusCode);
  protected readonly hasError = computed(
    () =>
      !!(this.featureFlagError() || this.tenantError() || this.structureListError() || this.structurePollingError()),
  );
  protected readonly activationStep = signal<'none' | 'running' | 'paPending' | 'bsPending'>('none');
  protected readonly structureListData = signal<Structure[] | undefined>(undefined);
  protected readonly structureId = signal('');

  constructor() {
    reloadWhenOutdated(this.hasError, () =>
      this.statusCode() === ACTIVE ? this.handleReload() : this.handlePollingAfterActivation(true),
    );
  }

  ngOnDestroy(): void {
    this.tenantService.pollBsTree(false);
    this.tenantService.resetActivation();
    this.addStructureService.resetSettingsState();
  }

  receivedOnClickOfTenantActivation(request: ActivationRequest): void {
    this.activatePaSide(request, () => this.activateBsSide(request, () => this.handlePollingAfterActivation(true)));
  }

  handleRefreshReplayEvent(isPaSide: boolean): void {
    const request = { data: { statusCode: ACTIVE } };
    if (isPaSide) this.activatePaSide(request, () => this.handlePollingAfterActivation(true));
    else this.activateBsSide(request, () => this.handlePollingAfterActivation(false));
  }

  recievedPollBsTreeEvents({ isPolling, isPaFlag }: ListPollEvent): void {
    this.tenantService.pollBsTree(isPolling, isPaFlag);
    if (!isPolling) return this.checkGeneration();
    this.follow('list', this.tenantService.getStructureListData$(isPaFlag), structures => {
      this.structureListData.set(structures);
      if (structures.some(hasGenerationEnded)) this.checkGeneration();
    });
  }

  handleStructureApiCall(isAfterError: boolean): void {
    const structures$ = isAfterError
      ? this.tenantService.getStructureDataPostError$()
      : this.tenantService.getStructuresData$();
    this.follow('structures', structures$, structures => this.passOn(structures));
  }

  handleStartStopPollEventAtPaAfterBsGenerationCompleted({ flag, id, isBsApiFlag }: StructurePollEvent): void {
    if (flag && id && this.addStructureService.isStructurePollingActive) return;
    this.addStructureService.pollBsStructureListData(flag, id, isBsApiFlag);
    if (flag && id)
      this.follow('structure', this.addStructureService.getPaPollingDataAfterBsGenerationCompleted(id), structure =>
        this.passOn([{ ...structure }]),
      );
  }

  protected handleReload(): void {
    if (this.featureFlagError()) this.featureFlags.fetchPaFlagServiceInstance();
    if (this.structurePollingError()) this.addStructureService.resetSettingsState();
    if (this.tenantError()) this.handlePollingAfterActivation(true);
    else if (this.statusCode() === ACTIVE) this.recievedPollBsTreeEvents({ isPolling: true, isPaFlag: true });
  }

  private activatePaSide(request: ActivationRequest, then: () => void): void {
    this.tenantService.resetActivation();
    this.activationStep.set('running');
    this.tenantService.activateTenantPaSide(request);
    this.follow('paSide', this.tenantService.getPaActivationSuccess$(request), ({ data }) =>
      data.statusCode === ACTIVE ? then() : this.activationStep.set('paPending'),
    );
  }

  private activateBsSide(request: ActivationRequest, then: () => void): void {
    this.activationStep.set('running');
    this.tenantService.activateTenantBsSide(request);
    this.follow('bsSide', this.tenantService.getBsActivationSuccess$(request), ({ data }) =>
      data.statusCode === ACTIVE ? then() : this.activationStep.set('bsPending'),
    );
  }

  private handlePollingAfterActivation(isPaFlag: boolean): void {
    this.follow('tenant', this.tenantService.getTenantStatusData(), ({ statusCode }) => {
      this.activationStep.set('none');
      if (statusCode === ACTIVE) this.recievedPollBsTreeEvents({ isPolling: true, isPaFlag });
    });
  }

  /** Once no tree is being generated, loads the list from the positions side. */
  private checkGeneration(): void {
    if (!this.structureListData()?.some(({ status }) => status === StructureStatus.GEN_IN_PROGRESS))
      this.handleStructureApiCall(false);
  }

  private passOn(structures: Structure[]): void {
    if (!structures[0]?.id) return;
    this.structureId.set(structures[0].id);
    this.structureListData.update(
      known => known?.map(old => structures.find(({ id }) => id === old.id) ?? old) ?? structures,
    );
    this.structureDataPostGenCompleted$.next(structures);
  }
}

@Component({
  selector: 'bs-pa-home-page',
  imports: [HomePageContainerComponent],
  template: '<bs-pa-home-page-container />',
})
export class BsPaHomePageComponent {}
