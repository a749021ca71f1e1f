/*
 * Loads a position, gives it to the edit form and saves what the form sends back. A new date from
 * the form starts two requests: the staffing on that day, and whether another version is valid
 * then, which the user may load into the form instead. The staffing answer, or else the loaded
 * position, decides who counts as assigned and who as pending. A save waits for an open version
 * question, counts the employees again if they were changed, and then stores employees and
 * position one after the other.
 */
import { Component, computed, inject, linkedSignal, type OnDestroy } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { CancelledError } from '@frame/http/not-sent';
import { injectQuery } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { readForWrite } from '@tovira/core/http/record-writes';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { afterAnother } from '@tovira/ui/forms/outcome';
import { filter, firstValueFrom, map, merge, tap } from 'rxjs';
import {
  APPROVED,
  BS_POSITIONS,
  BS_STRUCTURE_SETTINGS,
  EDIT_STRUCTURE_RIGHTS,
  StructureStatus,
  flagOf,
  type AssignmentAnswer,
  type EligibleEmployee,
  type PositionDetails,
  type PositionEmployee,
  type ShowPopupPayload,
  type Staffing,
  type VersionStatus,
} from '../../core';
import { makeSubmission } from '../../shared';
import {
  OVERSTAFFING_QUESTION,
  PENDING_ASSIGNMENT,
  totalFte,
  withChoice,
  type AssignedEmployee,
} from '../employees/assigned-employee';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { Call, PositionPage, type Failure } from '../position-page';
import { EditPositionFormComponent, type EditPositionSaveEvent } from './edit-position-form.component';

/** How long a save may wait to count the employees again, in milliseconds. */
const LONGEST_COUNT_MS = 3000;

const FAILURE_MESSAGES = {
  all: 'cxhr.positionStructure.addEditPosition.allEmployeeAssignmentFailureEditMessage',
  few: 'cxhr.positionStructure.addEditPosition.fewEmployeeAssignmentFailureEditMessage',
};

const fullNameOf = ({ employeeFirstName, employeeLastName }: PositionEmployee): string =>
  `${employeeFirstName ?? ''} ${employeeLastName ?? ''}`.trim();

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
  /**
   * Changes when the user switches to another version. A retry after a failed load then asks for
   * that version too.
   */
  private effectiveFromDate = this.params['effectiveFromDate'] ?? '';

  private readonly isViewMode = flagOf(this.commonDataService.disableEffectiveDateForViewPosition$);
  /**
   * Any one of these is enough to lock the form: the view mode, a missing right to change
   * positions, or a deactivated structure.
   */
  protected readonly isReadOnly = computed(
    () => this.isViewMode() || !this.canChangePositions() || this.structure()?.status === StructureStatus.DEACTIVATED,
  );
  protected readonly canEditStructure = flagOf(this.bsPaFeatureFlagsService.areOn(...EDIT_STRUCTURE_RIGHTS));

  protected readonly nodeSummaryData = toSignal(this.positionsFacade.fetchNodePathData$(this.structureNodeId));
  /**
   * The eligible employees depend on the job of the position, so they are requested whenever a
   * position arrives, also after a switch to another version.
   */
  protected readonly currentPositionData = toSignal(
    this.loadPosition().pipe(tap(position => this.getEligibleEmployeesListData(position))),
  );
  protected readonly loading = flagOf(this.positionsFacade.getPrefilledEditPositionDataLoading$());
  protected readonly allJobsData = toSignal(this.positionsFacade.getAllJobsData$());
  private readonly employeesData = toSignal(this.positionsFacade.getEmployeesData$());
  /** Loaded when the user chooses another day, and again before employees are saved. */
  protected readonly staffing = new Call<Staffing>();
  /** Those who hold the position on the chosen day, and those who start later. */
  private readonly employees = computed(() => {
    // Until a staffing answer exists, the loaded position is used and holders is undefined.
    const { position = this.currentPositionData(), holders } = this.staffing.answer() ?? {};
    const eligible = this.employeesData()?.employeesData;
    // Holders are compared by employee number, but the position lists its employees by id. The
    // eligible employees supply the number for an id.
    const numberOf = (id: string) => eligible?.find(({ employeeId }) => employeeId === id)?.employeeNumber;
    // With holders, an employee starts later if none of them has their number. Without holders,
    // the position's own date decides: on a position that began last month an approved employee
    // counts as starting later, on one that begins next month they don't.
    const startsLater = ({ employeeId }: PositionEmployee) =>
      holders
        ? !holders.some(({ employeeNumber }) => employeeNumber === numberOf(employeeId))
        : (position?.effectiveDate ?? '') <= isoDay();
    return (position?.employees ?? []).map(employee => ({
      ...employee,
      isPending: employee.positionEmployeeStatusCode === APPROVED && startsLater(employee),
    }));
  });
  /** An employee who starts later is listed once, as pending. */
  protected readonly allEmployeeData = computed((): EligibleEmployee[] | undefined => {
    // Undefined means that the employees are still loading, which differs from an empty list.
    const eligible = this.employeesData()?.employeesData;
    if (!eligible) return undefined;
    const pending = this.employees()
      .filter(({ isPending }) => isPending)
      .map(employee => ({
        employeeId: employee.employeeId,
        employeeNumber: this.pendingText,
        employeeName: fullNameOf(employee),
        availableFte: employee.availableFte ?? 0,
        jobType: eligible.find(({ employeeId }) => employeeId === employee.employeeId)?.jobType,
      }));
    // A pending employee who is also eligible would appear twice, so the eligible entry gives way
    // to the pending one.
    return [
      ...eligible.filter(({ employeeId }) => !pending.some(other => other.employeeId === employeeId)),
      ...pending,
    ];
  });

  /** Those who are assigned to the position. The form adds the user's changes. */
  protected readonly assignedEmployees = linkedSignal(() =>
    this.employees().map((employee): AssignedEmployee => {
      // This is a linked signal because sendChanges writes to it after saving employees. The next
      // change of the employees or of the eligible list computes it anew and replaces what was
      // written.
      const { employeeId, employeeFte, availableFte: free = 0, isPending } = employee;
      const eligible = this.allEmployeeData()?.find(other => other.employeeId === employeeId);
      // With 0.3 still free and a share of 0.2 here, availableFte becomes 0.5, the most that this
      // position may take, while availableFteForView stays 0.3.
      return {
        employeeId,
        employeeName: employee.employeeName || fullNameOf(employee),
        employeeNumber: isPending ? this.pendingText : eligible?.employeeNumber,
        jobType: eligible?.jobType,
        employeeFte,
        selected: true,
        index: employeeId,
        // The server has already subtracted this position's share.
        availableFte: roundDecimal(free + employeeFte),
        availableFteForView: free,
      };
    }),
  );

  private readonly eligibleError = flagOf(this.positionsFacade.getEmployeesDataErrors$());
  protected readonly employeesError = computed(() => this.eligibleError() || this.staffing.failure[0]());
  protected readonly submission = makeSubmission();
  /**
   * The question asked last. An answer to an earlier one is recognised by comparing with it, and a
   * retry after an error sends it again.
   */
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

  /**
   * Each entry pairs an error flag with the call that tries again.
   */
  protected readonly failures: Failure[] = [
    [flagOf(this.positionsFacade.getPositionByIdError$()), () => this.loadPosition()],
    [flagOf(this.positionsFacade.getAllJobsError$()), () => this.positionsFacade.getAllJobsData$()],
    [
      flagOf(this.positionsFacade.fetchNodeDataErrors$()),
      () => this.positionsFacade.fetchNodePathData$(this.structureNodeId),
    ],
    [this.eligibleError, () => this.getEligibleEmployeesListData(this.currentPositionData()!)],
    [flagOf(this.positionsFacade.getPositionVersionError$()), () => this.askForVersion(this.versionQuestion!)],
    this.staffing.failure,
    ...this.commonFailures,
  ];

  constructor() {
    super();
    // In the address, so that a reload doesn't make a past version editable.
    const view = injectQuery('view');
    // The view mode is kept in a shared service and in the address. If the service has it, the
    // address is updated; otherwise, as after a reload, the address sets the service.
    if (this.isViewMode()) view.set('only');
    else this.commonDataService.setDisableEffectiveDateForViewPosition(view() === 'only');
  }

  ngOnDestroy(): void {
    this.staffing.drop();
    // The service outlives this page, so without the reset the next position would open as
    // read-only.
    this.commonDataService.setDisableEffectiveDateForViewPosition(false);
  }

  private get pendingText(): string {
    return this.translate.instant(PENDING_ASSIGNMENT);
  }

  protected save(event: EditPositionSaveEvent): void {
    // Declared outside send, so that a second run of send neither counts nor asks again once the
    // count is done.
    let isCounted = !event.isEmployeeDataChanged;
    const send = async () => {
      // If the user accepts another version, the form is about to be filled with it, and saving
      // the old entries would be wrong. This comes before the count because the answer may end the
      // save.
      if (await this.versionAnswer) throw new CancelledError();
      if (!isCounted) await this.countAgain(event);
      isCounted = true;
      await this.sendChanges(event);
    };
    void this.submission.run(send, { saved: null });
  }

  protected askForVersion(question: ShowPopupPayload): void {
    this.versionQuestion = question;
    // The staffing is requested at once, without waiting for the user's answer about the version.
    this.staffing.send(this.positionsApiService.getStaffing(this.currentPositionData()!, question.effectiveDate));
    const answer = (this.versionAnswer = this.offerVersion(question));
    void answer.then(() => {
      // A newer question may have replaced this one. If date A is answered while date B is still
      // open, a save must go on waiting for B.
      if (this.versionAnswer === answer) this.versionAnswer = undefined;
    });
  }

  /** Offers to fill the form with the version that is valid on the chosen date. Resolves to whether the user wants it. */
  private async offerVersion(question: ShowPopupPayload): Promise<boolean> {
    const status$ = this.positionsFacade.getPositionVersionStatus$(this.positionId, question);
    // A failed request is turned into an empty status, which offers no version. Otherwise the
    // promise, and a save that waits for it, could stay open.
    const failed$ = this.positionsFacade.getPositionVersionError$().pipe(
      filter(Boolean),
      map((): VersionStatus => ({})),
    );
    const answer$ = merge(status$, failed$).pipe(takeUntilDestroyed(this.destroyRef));
    // The stream ends without a value when the page is destroyed. The default keeps firstValueFrom
    // from rejecting then.
    const { showPopup } = await firstValueFrom(answer$, { defaultValue: {} as VersionStatus });
    if (await this.isLeaving) return false;
    // The user may have chosen a further date in the meantime, and then this answer no longer fits
    // the form.
    if (!showPopup || question !== this.versionQuestion) return false;
    const wantsVersion = await this.dialogs.confirm({
      header: 'cxhr.positionStructure.addEditPosition.confirmPositionVersionFoundHeading',
      message: 'cxhr.positionStructure.addEditPosition.versionConfirmationText',
      cancel: 'cxhr.positionStructure.addEditPosition.continueWithExistingData',
      confirm: 'cxhr.positionStructure.addEditPosition.continueWithLatestData',
    });
    if (this.destroyRef.destroyed) return false;
    const { effectiveDate } = question;
    // Keeping the own entries for a date that has a version means replacing that version.
    // sendChanges recognises the case by this date.
    this.replacedVersionDate = wantsVersion ? undefined : effectiveDate;
    if (!wantsVersion) return false;
    // Must be set before the call below, which reads it. The result of that call isn't used: the
    // new version has to arrive through the stream to which currentPositionData is subscribed.
    this.effectiveFromDate = effectiveDate;
    this.loadPosition();
    return true;
  }

  protected goBack(): void {
    this.navigation.back(BS_POSITIONS, this.params);
  }

  private loadPosition() {
    return this.positionsFacade.getCurrentPositionData$(
      this.positionId,
      this.effectiveFromDate,
      this.localizationFlagEnabled,
    );
  }

  private getEligibleEmployeesListData({ jobOrgUnitId }: PositionDetails): void {
    // Without a job there is nothing by which to find eligible employees.
    if (!jobOrgUnitId) return;
    const { structureId, parentStructureNodeId: structureNodeId } = this;
    this.positionsFacade.fetchEmployeeData$({ jobOrgUnitId, structureNodeId, structureId });
  }

  /** Somebody else may have assigned employees meanwhile. The form shows them, and asks the user if that makes too many. */
  private async countAgain({ shown, positionsPayload, employeeChoice }: EditPositionSaveEvent): Promise<void> {
    const latest$ = this.positionsApiService.getStaffing(shown, positionsPayload.effectiveDate);
    // A failed or late count gives undefined, and the save goes on without it rather than being
    // blocked.
    const latest = await firstValueFrom(readForWrite(latest$, LONGEST_COUNT_MS)).catch(() => undefined);
    if (!latest || !this.page.isShown()) return;
    // Has to come before the totals: assignedEmployees is derived from this answer, so the second
    // total then includes what others have assigned.
    this.staffing.answer.set(latest);
    // The first total is what the user saw on saving, the second is the latest state with the
    // user's changes applied to it.
    const [seen, now] = [employeeChoice.entered, withChoice(this.assignedEmployees(), employeeChoice)].map(employees =>
      totalFte(employees, this.pendingText),
    );
    // With a position FTE of 1, a rise from 1 to 1.5 asks the user. If the user already saw 1.5,
    // or the position has an FTE of 2, the save continues without a question.
    if (now > Math.max(seen, positionsPayload.fte) && !(await this.dialogs.confirm(OVERSTAFFING_QUESTION)))
      throw new CancelledError();
  }

  /** Saves the employees first and then the position, each only if it has changed. */
  private async sendChanges(event: EditPositionSaveEvent): Promise<void> {
    const [facade, { positionId }] = [this.positionsFacade, this];
    const { shown, employee: employees, employeeChoice } = event;
    const { effectiveDate: startsOn } = event.positionsPayload;
    // Names the version whose data the user kept when replacing another one. In other cases it
    // stays undefined.
    const basedOn = startsOn === this.replacedVersionDate ? shown.effectiveDate : undefined;
    let answer: AssignmentAnswer | undefined;
    const saveEmployees = async () => {
      // The assignments are compared with the employees as the form first showed them, not with
      // the latest count.
      const staffed = { ...shown, employees: employeeChoice.shown };
      answer = await facade.saveAssignments({ positionId, employees, startsOn }, staffed);
      // For another try, if the position itself is refused now.
      this.assignedEmployees.update(latest => withChoice(latest, employeeChoice));
    };
    const savePosition = async () => {
      await facade.savePosition(event.positionsPayload, this.localizationFlagEnabled, shown, basedOn);
    };
    // An unchanged part leaves false in the list, which is filtered out below. If just one part
    // has changed, it becomes the first step.
    const steps = [event.isEmployeeDataChanged && saveEmployees, event.isPositionDataChanged && savePosition];
    // Nobody can be assigned to a position before its first day.
    if (startsOn < (shown.effectiveDate ?? '')) steps.reverse();
    const [first, second] = steps.filter(step => !!step);
    // If the first step fails, the error ends the method and the second isn't tried. A failure of
    // the second is passed through afterAnother, since something has been saved by then.
    await first?.();
    await second?.().catch(afterAnother);
    // Not earlier: the message says that the position was updated.
    this.tellOutcome(event.positionsPayload, 'cxhr.positionStructure.addEditPosition.saved', answer, FAILURE_MESSAGES);
    this.goToPositions(this.parentStructureNodeId, this.structureNodeId);
  }
}
