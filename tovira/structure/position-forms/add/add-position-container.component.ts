import { Component, computed, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { take } from 'rxjs';
import {
  ACTIVE,
  BS_TREE_STRUCTURE,
  PositionsPermission,
  type AddPositionSaveEvent,
  type AssignmentAnswer,
  type EligibleEmployee,
  type SavedPosition,
} from '../../core';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { PositionPage, flagOf, type Failure } from '../position-page';
import { AddPositionFormComponent } from './add-position-form.component';

const FAILURE_MESSAGES = {
  all: 'cxhr.positionStructure.addEditPosition.allEmployeeAssignmentFailureMessage',
  few: 'cxhr.positionStructure.addEditPosition.fewEmployeeAssignmentFailureMessage',
};

@Component({
  selector: 'bs-pa-add-position-container',
  imports: [AddPositionFormComponent, PlaSharedModule, PositionFormBannersComponent],
  template: `
    <wr2-page
      pageTitle="cxhr.positionStructure.addPosition.addPositionLabel"
      contentPadding
      overrideBackButton
      (backButtonClicked)="leave()">
      <div class="page narrow" [attr.aria-busy]="isSaving()">
        <bs-pa-position-form-banners
          [hasError]="hasError()"
          [errorText]="
            createEmployeeError() ? ('cxhr.positionStructure.addEditPosition.assignmentNotSent' | translate) : ''
          "
          [isDraft]="isDraft()"
          [notificationStatus]="notificationStatus()"
          (refreshClickEvent)="handlerefreshClickEvent()" />
        @if (canChangePositions()) {
          <wr2-content-area [isLoading]="loading()" [contentLoaded]="!loading()">
            <bs-pa-add-position-form
              [structureId]="structureId"
              [parentStructureNodeId]="structureNodeId"
              [jobOrgUnitId]="params['jobOrgUnitId']"
              [allJobsData]="allJobsData()"
              [nodeSummaryData]="nodeSummaryData()"
              [eligibleEmployees]="allEmployeesData()"
              [hasEmployeeError]="employeesError()"
              [enableJobTypeColumn]="canEnableJobTypeColumn()"
              [enableEffectiveDateFeature]="isEffectiveDatingFeatureEnabled"
              [localizationFlagEnabled]="localizationFlagEnabled"
              [listOfSupportedLocales]="supportedLocales()"
              [isSaving]="isSaving()"
              [isReadOnly]="createEmployeeError()"
              (savePayloadEmitter)="savePayloadHandler($event)"
              (emitJobChangedEvent)="handleJobChangedEvent($event)"
              (postionNodePathClickEvent)="openTreeAtNode()"
              (cancelEvent)="leave()" />
          </wr2-content-area>
        } @else if (!rightsError()) {
          <pla-list-placeholder icon="lock">{{
            'cxhr.positionStructure.addEditPosition.noPermission' | translate
          }}</pla-list-placeholder>
        }
      </div>
    </wr2-page>
  `,
  styleUrl: '../../shared/page.css',
})
export class AddPositionContainerComponent extends PositionPage {
  protected readonly nodeSummaryData = toSignal(this.positionsFacade.fetchNodePathData$(this.structureNodeId));
  protected readonly allJobsData = toSignal(this.positionsFacade.getAllJobsData$(ACTIVE));
  protected readonly allEmployeesData = signal<EligibleEmployee[] | undefined>(undefined);
  protected readonly loading = flagOf(this.positionsFacade.fetchNodeDataLoading$());
  private readonly canCreateJobNode = flagOf(this.bsPaFeatureFlagsService.isOn(PositionsPermission.canCreateJobNode));

  protected readonly employeesError = flagOf(this.positionsFacade.getEmployeesDataErrors$());
  protected readonly createEmployeeError = flagOf(this.positionsFacade.createEmployeeErrorData$());
  private readonly createPositionError = flagOf(this.positionsFacade.createPositionError$());
  private readonly createJobNodeError = flagOf(this.positionsFacade.createJobNodeError$());

  private readonly savePayload = signal<AddPositionSaveEvent | undefined>(undefined);
  protected readonly isSaving = computed(
    () =>
      !!this.savePayload() && !this.createJobNodeError() && !this.createPositionError() && !this.createEmployeeError(),
  );
  private chosenJobOrgUnitId = '';
  /** The job nodes that this page has created, by their job. */
  private readonly jobNodeIds = new Map<string, string>();
  private created?: SavedPosition;

  protected readonly failures: Failure[] = [
    [
      flagOf(this.positionsFacade.fetchNodeDataErrors$()),
      () => this.positionsFacade.fetchNodePathData$(this.structureNodeId),
    ],
    [flagOf(this.positionsFacade.getAllJobsError$()), () => this.positionsFacade.getAllJobsData$(ACTIVE)],
    [this.createPositionError, () => this.positionsFacade.createPositionDispatcher(this.savePayload()!)],
    [this.employeesError, () => this.handleJobChangedEvent(this.chosenJobOrgUnitId)],
    [this.createEmployeeError, () => this.assignEmployeesAgain()],
    [this.createJobNodeError, () => this.savePayloadHandler(this.savePayload()!)],
    ...this.commonFailures,
  ];

  constructor() {
    super();
    this.positionsApiService.beginPosition(this.structureId, this.structureNodeId, this.localizationFlagEnabled);
    this.positionsFacade
      .getEmployeesData$()
      .pipe(takeUntilDestroyed())
      .subscribe(({ employeesData }) => this.allEmployeesData.set(employeesData));
  }

  protected handleJobChangedEvent(jobOrgUnitId: string): void {
    this.chosenJobOrgUnitId = jobOrgUnitId;
    this.allEmployeesData.set(undefined);
    const { structureId, structureNodeId } = this;
    this.positionsFacade.fetchEmployeeData$({ jobOrgUnitId, structureNodeId, structureId });
  }

  protected savePayloadHandler(event: AddPositionSaveEvent): void {
    if (this.isSaving() || this.created) return;
    this.savePayload.set(event);
    const job = event.jobNodePayload.orgUnitId;
    if (!this.canCreateJobNode() || (this.jobNodeIds.has(job) && !this.createJobNodeError())) {
      this.createPosition(event, this.jobNodeIds.get(job));
      return;
    }
    this.positionsFacade
      .createJobNode$(event, this.localizationFlagEnabled)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ id }) => {
        this.jobNodeIds.set(job, id);
        this.createPosition(event, id);
      });
  }

  /** Not while saving: the next request of the chain would never be sent. */
  protected leave(): void {
    if (!this.isSaving()) this.navigation.back(BS_TREE_STRUCTURE, { structureId: this.structureId });
  }

  private createPosition(event: AddPositionSaveEvent, jobStructureNodeId?: string): void {
    const save = jobStructureNodeId
      ? { ...event, positionsPayload: { ...event.positionsPayload, jobStructureNodeId } }
      : event;
    this.savePayload.set(save);
    this.positionsFacade
      .createPositionSuccessData$(save, this.localizationFlagEnabled)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(created => this.viewPositionRedirect(created, save));
  }

  private viewPositionRedirect(created: SavedPosition, { employee }: AddPositionSaveEvent): void {
    this.created = created;
    const finish = (answer?: AssignmentAnswer) => {
      this.setFailureErrorMessage(answer, FAILURE_MESSAGES);
      this.goToPositions(created);
    };
    if (!employee.length) finish();
    else
      this.positionsFacade
        .createEmployeeSuccessData$()
        .pipe(take(1), takeUntilDestroyed(this.destroyRef))
        .subscribe(finish);
  }

  /** The position exists by now. */
  private assignEmployeesAgain(): void {
    this.positionsFacade.createEmployeeDispatcher({
      positionId: this.created!.positionId,
      employees: this.savePayload()!.employee,
    });
  }
}
