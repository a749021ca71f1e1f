import { Component, computed, inject, type OnDestroy } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { CancelledError } from '@frame/http/not-sent';
import { injectQuery } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { afterAnother } from '@tovira/ui/forms/outcome';
import { filter, firstValueFrom, map, merge, tap } from 'rxjs';
import {
  BS_POSITIONS,
  BS_STRUCTURE_SETTINGS,
  EDIT_STRUCTURE_RIGHTS,
  StructureStatus,
  flagOf,
  type AssignmentAnswer,
  type EligibleEmployee,
  type PositionDetails,
  type ShowPopupPayload,
  type StaffedPosition,
  type VersionStatus,
} from '../../core';
import { makeSubmission } from '../../shared';
import { PENDING_ASSIGNMENT } from '../employees/assigned-employee';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { PositionPage, type Failure } from '../position-page';
import {
  EditPositionFormComponent,
  fullNameOf,
  isPending,
  type EditPositionSaveEvent,
} from './edit-position-form.component';

const FAILURE_MESSAGES = {
  all: 'cxhr.positionStructure.addEditPosition.allEmployeeAssignmentFailureEditMessage',
  few: 'cxhr.positionStructure.addEditPosition.fewEmployeeAssignmentFailureEditMessage',
};

/** Edits or only shows a position, as of today or of one of its versions. */
@Component({
  selector: 'bs-pa-edit-position-container',
  imports: [EditPositionFormComponent, PlaForms, PlaSharedModule, PositionFormBannersComponent],
  templateUrl: './edit-position-container.component.html',
})
export class EditPositionContainerComponent extends PositionPage implements OnDestroy {
  private readonly dialogs = inject(DialogService);

  private readonly positionId = this.params['positionId'];
  protected readonly parentStructureNodeId = this.params['parentStructureNodeId'];
  private effectiveFromDate = this.params['effectiveFromDate'] ?? '';

  private readonly isViewMode = flagOf(this.commonDataService.disableEffectiveDateForViewPosition$);
  protected readonly isReadOnly = computed(
    () => this.isViewMode() || !this.canChangePositions() || this.structure()?.status === StructureStatus.DEACTIVATED,
  );
  protected readonly canEditStructure = flagOf(this.bsPaFeatureFlagsService.areOn(...EDIT_STRUCTURE_RIGHTS));

  protected readonly nodeSummaryData = toSignal(this.positionsFacade.fetchNodePathData$(this.structureNodeId));
  protected readonly currentPositionData = toSignal(
    this.loadPosition().pipe(tap(position => this.getEligibleEmployeesListData(position))),
  );
  protected readonly loading = flagOf(this.positionsFacade.getPrefilledEditPositionDataLoading$());
  protected readonly allJobsData = toSignal(this.positionsFacade.getAllJobsData$());
  private readonly employeesData = toSignal(this.positionsFacade.getEmployeesData$());
  /** An employee whose assignment hasn't started yet is listed once, as pending. */
  protected readonly allEmployeeData = computed((): EligibleEmployee[] | undefined => {
    const eligible = this.employeesData()?.employeesData;
    if (!eligible) return undefined;
    const position = this.currentPositionData();
    const pending = (position?.employees ?? [])
      .filter(employee => isPending(employee, position!))
      .map(employee => ({
        employeeId: employee.employeeId,
        employeeNumber: this.translate.instant(PENDING_ASSIGNMENT),
        employeeName: fullNameOf(employee),
        availableFte: employee.availableFte ?? 0,
        jobType: eligible.find(({ employeeId }) => employeeId === employee.employeeId)?.jobType,
      }));
    return [
      ...eligible.filter(({ employeeId }) => !pending.some(other => other.employeeId === employeeId)),
      ...pending,
    ];
  });

  protected readonly employeesError = flagOf(this.positionsFacade.getEmployeesDataErrors$());
  protected readonly submission = makeSubmission();
  /** The employees, if they have been saved and the position itself was refused then. */
  private saved?: Pick<StaffedPosition, 'employees'>;
  private versionQuestion?: ShowPopupPayload;
  /** While the question about a new date is open: whether the form will be filled with another version. */
  private versionAnswer?: Promise<boolean>;
  /** A date that has a version of its own already, which the user has chosen to replace. */
  private replacedVersionDate?: string;

  protected readonly actions = computed(() =>
    this.canEditStructure() && !this.isReadOnly()
      ? [
          {
            label: { translationKey: 'cxhr.positionStructure.structuresTree.treeSettingAction' },
            handler: () => this.leaveBy(() => this.navigation.go(BS_STRUCTURE_SETTINGS, { id: this.structureId })),
          },
        ]
      : [],
  );

  protected readonly failures: Failure[] = [
    [flagOf(this.positionsFacade.getPositionByIdError$()), () => this.loadPosition()],
    [flagOf(this.positionsFacade.getAllJobsError$()), () => this.positionsFacade.getAllJobsData$()],
    [
      flagOf(this.positionsFacade.fetchNodeDataErrors$()),
      () => this.positionsFacade.fetchNodePathData$(this.structureNodeId),
    ],
    [this.employeesError, () => this.getEligibleEmployeesListData(this.currentPositionData()!)],
    [flagOf(this.positionsFacade.getPositionVersionError$()), () => this.askForVersion(this.versionQuestion!)],
    ...this.commonFailures,
  ];

  constructor() {
    super();
    // In the address, so that a reload doesn't make a past version editable.
    const view = injectQuery('view');
    if (this.isViewMode()) view.set('only');
    else this.commonDataService.setDisableEffectiveDateForViewPosition(view() === 'only');
  }

  ngOnDestroy(): void {
    this.commonDataService.setDisableEffectiveDateForViewPosition(false);
  }

  protected save(event: EditPositionSaveEvent): void {
    const send = async () => {
      if (await this.versionAnswer) throw new CancelledError();
      await this.sendChanges(event);
    };
    void this.submission.run(send, { saved: null });
  }

  protected askForVersion(question: ShowPopupPayload): void {
    this.versionQuestion = question;
    const answer = (this.versionAnswer = this.offerVersion(question));
    void answer.then(() => {
      if (this.versionAnswer === answer) this.versionAnswer = undefined;
    });
  }

  /** Offers to fill the form with the version that is valid on the chosen date. Resolves to whether the user wants it. */
  private async offerVersion(question: ShowPopupPayload): Promise<boolean> {
    const status$ = this.positionsFacade.getPositionVersionStatus$(this.positionId, question);
    const failed$ = this.positionsFacade.getPositionVersionError$().pipe(
      filter(Boolean),
      map((): VersionStatus => ({})),
    );
    const answer$ = merge(status$, failed$).pipe(takeUntilDestroyed(this.destroyRef));
    const { showPopup } = await firstValueFrom(answer$, { defaultValue: {} as VersionStatus });
    if (!showPopup || question !== this.versionQuestion) return false;
    const wantsVersion = await this.dialogs.confirm({
      header: 'cxhr.positionStructure.addEditPosition.confirmPositionVersionFoundHeading',
      message: 'cxhr.positionStructure.addEditPosition.versionConfirmationText',
      cancel: 'cxhr.positionStructure.addEditPosition.continueWithExistingData',
      confirm: 'cxhr.positionStructure.addEditPosition.continueWithLatestData',
    });
    if (this.destroyRef.destroyed) return false;
    const { effectiveDate } = question;
    this.replacedVersionDate = wantsVersion ? undefined : effectiveDate;
    if (!wantsVersion) return false;
    this.effectiveFromDate = effectiveDate;
    this.loadPosition();
    return true;
  }

  protected goBack(): void {
    this.navigation.back(BS_POSITIONS, this.params);
  }

  private loadPosition() {
    this.saved = undefined;
    return this.positionsFacade.getCurrentPositionData$(
      this.positionId,
      this.effectiveFromDate,
      this.localizationFlagEnabled,
    );
  }

  private getEligibleEmployeesListData({ jobOrgUnitId }: PositionDetails): void {
    if (!jobOrgUnitId) return;
    const { structureId, parentStructureNodeId: structureNodeId } = this;
    this.positionsFacade.fetchEmployeeData$({ jobOrgUnitId, structureNodeId, structureId });
  }

  /** Saves the employees first and then the position, each only if it has changed. */
  private async sendChanges(event: EditPositionSaveEvent): Promise<void> {
    const [facade, { positionId }, { shown, employee: employees }] = [this.positionsFacade, this, event];
    const { effectiveDate: startsOn } = event.positionsPayload;
    const basedOn = startsOn === this.replacedVersionDate ? shown.effectiveDate : undefined;
    let answer: AssignmentAnswer | undefined;
    const saveEmployees = async () => {
      answer = await facade.saveAssignments({ positionId, employees, startsOn, basedOn }, { ...shown, ...this.saved });
      this.saved = { employees };
    };
    const savePosition = async () => {
      await facade.savePosition(event.positionsPayload, this.localizationFlagEnabled, shown, basedOn);
    };
    const steps = [
      (event.isEmployeeDataChanged || basedOn) && saveEmployees,
      event.isPositionDataChanged && savePosition,
    ];
    // Nobody can be assigned to a position before its first day.
    if (startsOn < (shown.effectiveDate ?? '')) steps.reverse();
    const [first, second] = steps.filter(step => !!step);
    await first?.();
    if (await this.isLeaving) return false;
    await second?.().catch(afterAnother);
    // Not earlier: the message says that the position was updated.
    this.tellOutcome(event.positionsPayload, 'cxhr.positionStructure.addEditPosition.saved', answer, FAILURE_MESSAGES);
    this.goToPositions(this.parentStructureNodeId, this.structureNodeId);
  }
}
