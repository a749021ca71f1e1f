/*
 * Creates a position, with its job node if needed, and assigns the chosen employees to it.
 * Choosing a job loads its eligible employees; submitting the form runs `save`, which performs the
 * steps in order and then opens the positions list or the tree. What has been achieved is kept in
 * `created` and `jobNodeIds`, so another try after a failure does not create things twice. Loading
 * errors are collected in `failures`, together with the calls that repeat the requests.
 */
import { Component, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { afterAnother } from '@tovira/ui/forms/outcome';
import { firstValueFrom } from 'rxjs';
import {
  ACTIVE,
  BS_TREE_STRUCTURE,
  PositionsPermission,
  flagOf,
  type AddPositionSaveEvent,
  type AssignmentAnswer,
  type EligibleEmployee,
  type SavedPosition,
} from '../../core';
import { makeSubmission } from '../../shared';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { PositionPage, type Failure } from '../position-page';
import { AddPositionFormComponent } from './add-position-form.component';

const FAILURE_MESSAGES = {
  all: 'cxhr.positionStructure.addEditPosition.allEmployeeAssignmentFailureMessage',
  few: 'cxhr.positionStructure.addEditPosition.fewEmployeeAssignmentFailureMessage',
};

@Component({
  selector: 'bs-pa-add-position-container',
  imports: [AddPositionFormComponent, PlaForms, PlaSharedModule, PositionFormBannersComponent],
  template: `
    <pla-form
      [title]="'cxhr.positionStructure.addPosition.addPositionLabel' | translate"
      [submitLabel]="'pellora.Save' | translate"
      [submission]="submission"
      [disableSubmit]="loading() || lacksLocales()"
      [hideSubmitButton]="!canChangePositions()"
      (dismissed)="leave()">
      <bs-pa-position-form-banners
        [hasError]="hasError()"
        [isDraft]="isDraft()"
        [notificationStatus]="notificationStatus()"
        (refreshClickEvent)="handlerefreshClickEvent()" />
      @if (canChangePositions()) {
        @if (loading()) {
          <pla-list-spinner />
        } @else {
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
            [isReadOnly]="!!created()"
            (savePayloadEmitter)="savePayloadHandler($event)"
            (emitJobChangedEvent)="handleJobChangedEvent($event)"
            (postionNodePathClickEvent)="openTreeAtNode()" />
        }
      } @else if (!rightsError()) {
        <pla-list-placeholder icon="lock">{{
          'cxhr.positionStructure.addEditPosition.noPermission' | translate
        }}</pla-list-placeholder>
      }
    </pla-form>
  `,
})
export class AddPositionContainerComponent extends PositionPage {
  protected readonly nodeSummaryData = toSignal(this.positionsFacade.fetchNodePathData$(this.structureNodeId));
  protected readonly allJobsData = toSignal(this.positionsFacade.getAllJobsData$(ACTIVE));
  /**
   * Undefined means that the employees for the chosen job have not arrived, in contrast to an
   * empty list, which is an answer.
   */
  protected readonly allEmployeesData = signal<EligibleEmployee[] | undefined>(undefined);
  protected readonly loading = flagOf(this.positionsFacade.fetchNodeDataLoading$());
  private readonly canCreateJobNode = flagOf(this.bsPaFeatureFlagsService.isOn(PositionsPermission.canCreateJobNode));
  protected readonly employeesError = flagOf(this.positionsFacade.getEmployeesDataErrors$());

  private chosenJobOrgUnitId = '';
  /** The ids of the job nodes that this page has created, by job. */
  private readonly jobNodeIds = new Map<string, string | undefined>();
  /** The position has been created, but its employees have not been assigned yet. */
  protected readonly created = signal<SavedPosition | undefined>(undefined);
  /**
   * Once the position exists, a failure concerns the later steps, so the user is told that the
   * assignment was not sent. Before that no special message is given. The function reads `created`
   * when it is called, not when the page is built.
   */
  protected readonly submission = makeSubmission(() =>
    this.created() ? 'cxhr.positionStructure.addEditPosition.assignmentNotSent' : undefined,
  );

  /**
   * Pairs of an error flag and the call that repeats the request behind it. The employees are
   * requested again for the job chosen last, which is why `chosenJobOrgUnitId` is kept.
   */
  protected readonly failures: Failure[] = [
    [
      flagOf(this.positionsFacade.fetchNodeDataErrors$()),
      () => this.positionsFacade.fetchNodePathData$(this.structureNodeId),
    ],
    [flagOf(this.positionsFacade.getAllJobsError$()), () => this.positionsFacade.getAllJobsData$(ACTIVE)],
    [this.employeesError, () => this.handleJobChangedEvent(this.chosenJobOrgUnitId)],
    ...this.commonFailures,
  ];

  constructor() {
    super();
    // One subscription serves all job changes: `handleJobChangedEvent` merely triggers a request,
    // and the result arrives here.
    this.positionsFacade
      .getEmployeesData$()
      .pipe(takeUntilDestroyed())
      .subscribe(({ employeesData }) => this.allEmployeesData.set(employeesData));
  }

  protected handleJobChangedEvent(jobOrgUnitId: string): void {
    this.chosenJobOrgUnitId = jobOrgUnitId;
    // Cleared before the request, so that the employees of the previous job cannot be chosen for
    // the new one while it runs.
    this.allEmployeesData.set(undefined);
    const { structureId, structureNodeId } = this;
    this.positionsFacade.fetchEmployeeData$({ jobOrgUnitId, structureNodeId, structureId });
  }

  protected savePayloadHandler(event: AddPositionSaveEvent): void {
    void this.submission.run(() => this.save(event), { saved: null });
  }

  protected goBack(): void {
    this.navigation.back(BS_TREE_STRUCTURE, { structureId: this.structureId });
  }

  /** After a failure, the next try continues with the step that failed. */
  private async save(event: AddPositionSaveEvent): Promise<void> {
    // If `created` is set, `??` skips the whole right side, so neither the job node nor the
    // position is requested again. Otherwise the job node comes first, because its id goes into
    // the new position.
    const created = this.created() ?? (await this.createPosition(event, await this.jobNodeOf(event)));
    // Must happen before the assignment. If that throws, the next try finds the position here and
    // goes straight on to assigning; without this line it would create a second position. It also
    // makes the form read-only, so the entries still match the position that was created.
    this.created.set(created);
    // Without chosen employees no request is made and the answer stays undefined.
    const answer = event.employee.length ? await this.assign(created, event) : undefined;
    // The page needs the job node to open the list of positions. An id from this page is used
    // first; otherwise the server is asked by position id and effective date. Without a position
    // id there is nothing to ask with, and the tree is opened instead.
    const jobNodeId =
      this.jobNodeIds.get(event.jobNodePayload.orgUnitId) ??
      (created.positionId &&
        (await firstValueFrom(
          this.positionsApiService.getJobNodeOf(created.positionId, event.positionsPayload.effectiveDate),
        )));
    this.tellOutcome(event.positionsPayload, 'cxhr.positionStructure.addPosition.created', answer, FAILURE_MESSAGES);
    if (jobNodeId) this.goToPositions(this.structureNodeId, jobNodeId);
    else this.goToTree(this.structureNodeId);
  }

  /** The server may have created the position without telling its id. Nobody can be assigned to it then. */
  private async assign(
    { positionId }: SavedPosition,
    { employee: employees, positionsPayload: { effectiveDate: startsOn } }: AddPositionSaveEvent,
  ): Promise<AssignmentAnswer> {
    // Without an id the answer is built here in the form the server would use, with one failed
    // entry per employee: three employees give three times 'FAILED'. The outcome message can then
    // treat both cases alike.
    return positionId
      ? this.positionsFacade.saveNewAssignments({ positionId, employees, startsOn }).catch(afterAnother)
      : { employeeResponse: employees.map(() => ({ status: 'FAILED' })) };
  }

  /** If the user may not create the job node, the server finds it. */
  private async jobNodeOf(event: AddPositionSaveEvent): Promise<string | undefined> {
    const job = event.jobNodePayload.orgUnitId;
    // `has` is used rather than `get`, because the server may have given no id: the map then holds
    // undefined for the job, which still counts as created. Since the map is kept by job, changing
    // to another job and back after a failure does not create the first node again.
    if (this.canCreateJobNode() && !this.jobNodeIds.has(job)) {
      const { id } = await this.positionsFacade.saveNewJobNode(event.jobNodePayload, this.localizationFlagEnabled);
      this.jobNodeIds.set(job, id);
    }
    // Undefined if the user lacks the right or no id was given.
    return this.jobNodeIds.get(job);
  }

  private createPosition(event: AddPositionSaveEvent, jobStructureNodeId?: string): Promise<SavedPosition> {
    // Spreading undefined adds nothing, so without a job node the field is left out of the
    // position altogether.
    const position = { ...event.positionsPayload, ...(jobStructureNodeId && { jobStructureNodeId }) };
    return this.positionsFacade.saveNewPosition(position, this.localizationFlagEnabled);
  }
}
