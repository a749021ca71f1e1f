import { Component, computed, signal, viewChild, type OnDestroy } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { tap } from 'rxjs';
import {
  APPROVED,
  BS_POSITIONS,
  BS_STRUCTURE_SETTINGS,
  EDIT_STRUCTURE_RIGHTS,
  StructureStatus,
  type AssignmentAnswer,
  type EligibleEmployee,
  type PositionDetails,
  type ShowPopupPayload,
} from '../../core';
import { ConfirmDialogComponent } from '../../shared';
import { PENDING_ASSIGNMENT } from '../employees/assigned-employee';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { PositionPage, flagOf, type Failure } from '../position-page';
import { EditPositionFormComponent, fullNameOf, type EditPositionSaveEvent } from './edit-position-form.component';

const FAILURE_MESSAGES = {
  all: 'cxhr.positionStructure.addEditPosition.allEmployeeAssignmentFailureEditMessage',
  few: 'cxhr.positionStructure.addEditPosition.fewEmployeeAssignmentFailureEditMessage',
};

/** Edits or only shows a position, as of today or of one of its versions. */
@Component({
  selector: 'bs-pa-edit-position-container',
  imports: [ConfirmDialogComponent, EditPositionFormComponent, PlaSharedModule, PositionFormBannersComponent],
  templateUrl: './edit-position-container.component.html',
  styleUrl: '../../shared/page.css',
})
export class EditPositionContainerComponent extends PositionPage implements OnDestroy {
  private readonly versionFoundConfirmationModal = viewChild.required(ConfirmDialogComponent);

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
  private readonly employeesData = toSignal(this.positionsFacade.getEmployeesData$());
  /** An employee whose assignment has not begun is listed once, as pending. */
  protected readonly allEmployeeData = computed((): EligibleEmployee[] | undefined => {
    const eligible = this.employeesData()?.employeesData;
    if (!eligible) return undefined;
    const pending = (this.currentPositionData()?.employees ?? [])
      .filter(({ positionEmployeeStatusCode }) => positionEmployeeStatusCode === APPROVED)
      .map(employee => ({
        employeeId: employee.employeeId,
        employeeNumber: this.translate.instant(PENDING_ASSIGNMENT),
        employeeName: fullNameOf(employee),
        availableFte: employee.availableFte ?? 0,
        jobType: eligible.find(({ employeeId }) => employeeId === employee.employeeId)?.jobType ?? employee.jobType,
      }));
    return [
      ...eligible.filter(({ employeeId }) => !pending.some(other => other.employeeId === employeeId)),
      ...pending,
    ];
  });

  protected readonly employeesError = flagOf(this.positionsFacade.getEmployeesDataErrors$());
  private readonly positionSaveError = flagOf(this.positionsFacade.postEditSaveError$());
  private readonly employeeSaveError = flagOf(this.positionsFacade.postEmployeeEditSaveError$());

  private readonly saveEvent = signal<EditPositionSaveEvent | undefined>(undefined);
  protected readonly isSaving = computed(
    () => !!this.saveEvent() && !this.positionSaveError() && !this.employeeSaveError(),
  );
  private assignmentAnswer?: AssignmentAnswer;
  private versionQuestion?: ShowPopupPayload;

  protected readonly failures: Failure[] = [
    [flagOf(this.positionsFacade.getPositionByIdError$()), () => this.loadPosition()],
    [
      flagOf(this.positionsFacade.fetchNodeDataErrors$()),
      () => this.positionsFacade.fetchNodePathData$(this.structureNodeId),
    ],
    [this.employeesError, () => this.getEligibleEmployeesListData(this.currentPositionData()!)],
    [this.positionSaveError, () => this.updatePosition()],
    [this.employeeSaveError, () => this.assignVacateEmployees()],
    [flagOf(this.positionsFacade.getPositionVersionError$()), () => this.askForVersion(this.versionQuestion!)],
    ...this.commonFailures,
  ];

  constructor() {
    super();
    this.positionsFacade
      .postEditEmployeeSaveSuccessData$()
      .pipe(takeUntilDestroyed())
      .subscribe(answer => {
        this.assignmentAnswer = answer;
        this.updatePosition();
      });
    this.positionsFacade
      .postEditSaveSuccessData$()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.finish());
  }

  ngOnDestroy(): void {
    this.commonDataService.setDisableEffectiveDateForViewPosition(false);
  }

  /** The employees are saved first, then the position: each only where it has changed. */
  protected save(event: EditPositionSaveEvent): void {
    if (this.isSaving()) return;
    this.positionsFacade.postEditResetPositionStoreState();
    this.saveEvent.set(event);
    if (event.isEmployeeDataChanged) this.assignVacateEmployees();
    else this.updatePosition();
  }

  protected askForVersion(question: ShowPopupPayload): void {
    this.versionQuestion = question;
    this.positionsFacade
      .getPositionVersionStatus$(this.positionId, question)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ showPopup }) => {
        if (showPopup && !this.isSaving()) this.versionFoundConfirmationModal().present();
      });
  }

  /** Takes over the version that holds on the chosen date. */
  protected updatePositionData(): void {
    this.effectiveFromDate = this.versionQuestion!.effectiveDate;
    this.loadPosition();
  }

  /** Not while saving: the position's update would never follow that of its employees. */
  protected leave(): void {
    if (!this.isSaving()) this.navigation.back(BS_POSITIONS, this.params);
  }

  protected navigateToSettings(): void {
    this.navigation.go(BS_STRUCTURE_SETTINGS, { id: this.structureId });
  }

  private loadPosition() {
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

  private assignVacateEmployees(): void {
    this.positionsFacade.assignVacateEmployee({ positionId: this.positionId, employees: this.saveEvent()!.employee });
  }

  private updatePosition(): void {
    const { isPositionDataChanged, positionsPayload } = this.saveEvent()!;
    if (!isPositionDataChanged) this.finish();
    else this.positionsFacade.postEditSavePositionDispatcher(positionsPayload, this.localizationFlagEnabled);
  }

  /** The message says that the position was updated, so it is handed over only now. */
  private finish(): void {
    this.setFailureErrorMessage(this.assignmentAnswer, FAILURE_MESSAGES);
    this.goToPositions({ jobStructureNodeId: this.structureNodeId, parentStructureNodeId: this.parentStructureNodeId });
  }
}
