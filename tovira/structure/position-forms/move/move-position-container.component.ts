/*
 * Loads what a position move needs, shows the form for it and carries out the request that the
 * form emits. The facade's queries become signals, while org units and locations go through `Call`
 * objects that are sent explicitly. A submitted request is first checked against the existing
 * paths, then confirmed by the user, then saved, and at last the tree opens at the position's job
 * node. The effective date is read once at creation and used for loading, saving and looking up
 * that node.
 */
import { Component, computed, inject, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastType } from '@frame/contracts';
import { CancelledError } from '@frame/http/not-sent';
import { injectQuery } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { firstValueFrom } from 'rxjs';
import {
  ACTIVE,
  BS_POSITIONS,
  MAST,
  flagOf,
  type GroupedOrgUnits,
  type MovePositionRequest,
  type OrgUnit,
} from '../../core';
import { Refusal, makeSubmission } from '../../shared';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { Call, PositionPage, type Failure } from '../position-page';
import { MovePositionFormComponent } from './move-position-form.component';

/**
 * The form and its submit button appear under the same condition: the right to change positions,
 * the structure, the org units and the position. Locations, jobs and the node summary may arrive
 * later. The spinner shows only while there is no error, because the banner takes over then.
 */
@Component({
  selector: 'bs-pa-move-position-container',
  imports: [MovePositionFormComponent, PlaForms, PlaSharedModule, PositionFormBannersComponent],
  template: `
    @let details = structure();
    @let units = orgUnits.answer();
    @let position = currentPositionData();
    @let canMove = canChangePositions() && details && units && position;
    <pla-form
      [title]="'cxhr.positionStructure.movePosition.movePositionLabel' | translate"
      [subtitle]="position?.title"
      [submitLabel]="'cxhr.positionStructure.movePosition.movePositionLabel' | translate"
      [submission]="submission"
      [hideSubmitButton]="!canMove"
      (dismissed)="leave()">
      <bs-pa-position-form-banners
        [hasError]="hasError()"
        [isDraft]="isDraft()"
        [notificationStatus]="notificationStatus()"
        (refreshClickEvent)="handlerefreshClickEvent()" />
      @if (!canChangePositions() && !rightsError()) {
        <pla-list-placeholder icon="lock">{{
          'cxhr.positionStructure.addEditPosition.noPermission' | translate
        }}</pla-list-placeholder>
      } @else if (canChangePositions() && details && units && position) {
        <bs-pa-move-position-form
          [businessStructureDetailsDto]="details"
          [groupedOrgUnitData]="units"
          [masterCompanyData]="masterCompanyData()"
          [locationOrgUnits]="locations.answer()"
          [allJobsData]="allJobsData()"
          [currentPositionData]="position"
          [nodeSummaryData]="nodeSummaryData()"
          (locationUnitsFetchEvent)="locations.send(positionsApiService.getLocationOrgUnits($event))"
          (confirmPositionMovement)="movePosition($event)" />
      } @else if (!hasError()) {
        <pla-list-spinner />
      }
    </pla-form>
  `,
})
export class MovePositionContainerComponent extends PositionPage implements OnDestroy {
  private readonly dialogs = inject(DialogService);
  private readonly dateInAddress = injectQuery('date');
  /**
   * The date in the shared service wins over the one in the address; with neither, it is an empty
   * string. This field must stay above `currentPositionData`, whose initializer calls
   * `loadPosition` and reads it.
   */
  private readonly effectiveDate =
    this.commonDataService.effectiveDateForMovePosition$.value || (this.dateInAddress() ?? '');

  protected readonly currentPositionData = toSignal(this.loadPosition());
  protected readonly nodeSummaryData = toSignal(this.positionsFacade.fetchNodePathData$(this.structureNodeId));
  protected readonly allJobsData = toSignal(this.positionsFacade.getAllJobsData$(ACTIVE));
  protected readonly orgUnits = new Call<GroupedOrgUnits>();
  protected readonly locations = new Call<OrgUnit[]>();
  protected readonly submission = makeSubmission();
  /**
   * Empty until the org units have arrived, so the form can read it at any time.
   */
  protected readonly masterCompanyData = computed(
    () => this.orgUnits.answer()?.groupedOrgUnits.filter(({ orgTypeCode }) => orgTypeCode === MAST) ?? [],
  );

  /**
   * Pairs the error flag of a facade query with a function that requests the same data again. The
   * two `Call` objects bring their own entries.
   */
  protected readonly failures: Failure[] = [
    [flagOf(this.positionsFacade.getPositionByIdError$()), () => this.loadPosition()],
    [
      flagOf(this.positionsFacade.fetchNodeDataErrors$()),
      () => this.positionsFacade.fetchNodePathData$(this.structureNodeId),
    ],
    [flagOf(this.positionsFacade.getAllJobsError$()), () => this.positionsFacade.getAllJobsData$(ACTIVE)],
    this.orgUnits.failure,
    this.locations.failure,
    ...this.commonFailures,
  ];

  constructor() {
    super();
    // For a reload, after which the date is no longer known.
    this.dateInAddress.set(this.effectiveDate || null);
    this.orgUnits.send(this.positionsApiService.getAllOrgUnits());
  }

  ngOnDestroy(): void {
    for (const call of [this.orgUnits, this.locations]) call.drop();
    this.commonDataService.getEffectiveDateForMovePosition('');
  }

  /**
   * `isConfirmed` lives outside `move`, so if the submission runs the same function again after a
   * failed save, the user isn't asked a second time. A new request from the form starts
   * unconfirmed.
   */
  protected movePosition(request: MovePositionRequest): void {
    let isConfirmed = false;
    const { structureId } = this;
    const move = async () => {
      isConfirmed ||= await this.confirm(request);
      // Throwing here ends the run before the save when the user declines or has left the page.
      if (!isConfirmed) throw new CancelledError();
      // Replaces the empty `structureId` that the form emits.
      await this.move({ ...request, structureId });
    };
    void this.submission.run(move, { saved: null });
  }

  protected goBack(): void {
    this.navigation.back(BS_POSITIONS, this.params);
  }

  /**
   * Resolves to true only if the user agrees. The position must be loaded, which holds because the
   * form that emits the request is rendered only with a position.
   */
  private async confirm({ orderedOrgUnitIds, jobOrgUnitId: newJobOrgUnitId }: MovePositionRequest): Promise<boolean> {
    const { title: positionName, jobStructureNodeId: existingJobNodeId } = this.currentPositionData()!;
    const { structureId } = this;
    const path = await firstValueFrom(
      this.positionsApiService.validateIfPositionPathExists({
        orderedOrgUnitIds,
        newJobOrgUnitId,
        structureId,
        existingJobNodeId,
      }),
    );
    // Nothing is moved without the user's confirmation, and they may have left.
    if (!this.page.isShown()) return false;
    // Moving a position to where it already is ends with this message, before any dialog opens.
    if (path.isSamePath) throw new Refusal('cxhr.positionStructure.movePosition.samePath');
    // Only an explicit false announces a new path; a missing `pathExists` gets the text for an
    // existing one.
    return this.dialogs.confirm(
      {
        header: 'cxhr.positionStructure.movePosition.confirmMovePositionHeading',
        message:
          path.pathExists === false
            ? 'cxhr.positionStructure.movePosition.createNewPath'
            : 'cxhr.positionStructure.movePosition.existingPath',
        confirm: 'cxhr.positionStructure.movePosition.confirmButton',
      },
      { positionName },
    );
  }

  private async move(request: MovePositionRequest): Promise<void> {
    await firstValueFrom(this.positionsApiService.saveMovePosition(request, this.effectiveDate));
    // Asked after the save, since the answer has to reflect the position's new place.
    const jobNodeId = await firstValueFrom(
      this.positionsApiService.getJobNodeOf(request.positionId, this.effectiveDate),
    );
    this.toasts.showToastLocalized({
      translationKey: 'cxhr.positionStructure.movePosition.movePositionSuccessMessage',
      translationParams: { positionName: this.currentPositionData()!.title },
      type: ToastType.Success,
    });
    this.goToTree(jobNodeId ?? this.structureNodeId);
  }

  /**
   * Serves both the first load and the retry in `failures`, so both use the same date.
   */
  private loadPosition() {
    return this.positionsFacade.getCurrentPositionData$(
      this.params['positionId'],
      this.effectiveDate,
      this.localizationFlagEnabled,
    );
  }
}
