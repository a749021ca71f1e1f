import { Injectable, inject } from '@angular/core';
import { combineLatest, distinctUntilChanged, map, type Observable } from 'rxjs';
import type { PositionVersionKey } from '../clients/positions-api.service';
import type {
  AddPositionSaveEvent,
  AssignmentAnswer,
  DeletionAnswer,
  EligibleEmployee,
  EligibleEmployeesQuery,
  JobNodeRequest,
  JobNodeValidation,
  JobNodeValidationRequest,
  JobRecord,
  MovementValidation,
  NodeSummary,
  PlannedAssignment,
  PositionDetails,
  PositionPayload,
  PositionQuery,
  PositionRow,
  PositionsPage,
  SavedPosition,
  ShowPopupPayload,
  StaffedPosition,
  VersionStatus,
} from '../positions-api';
import type { RequestError } from '../store/request-slice';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';
import { AllPositionsFacade } from './all-positions.facade';

const creationOf = (save: AddPositionSaveEvent | PositionPayload) =>
  'positionsPayload' in save
    ? { data: structuredClone(save.positionsPayload), employees: structuredClone(save.employee) }
    : { data: structuredClone(save), employees: [] };

/**
 * The positions of one node, and the requests that add, edit, move and delete them. The forms send theirs with
 * `saveNew...` and `save...`, which wait for the response.
 */
@Injectable({ providedIn: 'root' })
export class PositionsFacade {
  private readonly requests = inject(Requests);
  private readonly lists = inject(AllPositionsFacade);

  fetchNodePathData$(structureNodeId: string): Observable<NodeSummary> {
    return this.requests.load(slices.nodeSummary, { structureNodeId });
  }

  fetchNodeDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.nodeSummary);
  }

  fetchNodeDataErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.nodeSummary);
  }

  getAllJobsData$(status?: string): Observable<JobRecord[]> {
    return this.requests.load(slices.jobs, { status });
  }

  /** Whether the jobs are loading. @public */
  getAllJobsDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.jobs);
  }

  getAllJobsError$(): Observable<boolean> {
    return this.requests.failed$(slices.jobs);
  }

  fetchEmployeeData$(query: EligibleEmployeesQuery): Observable<EligibleEmployee[]> {
    return this.requests.load(slices.eligibleEmployees, query);
  }

  getEmployeesData$(): Observable<{ employeesData: EligibleEmployee[]; editPositionData: PositionDetails | null }> {
    const position$ = this.requests.state$(slices.editPosition).pipe(
      map(({ value }) => value),
      distinctUntilChanged(),
    );
    return combineLatest({ employeesData: this.requests.data$(slices.eligibleEmployees), editPositionData: position$ });
  }

  /** Whether the employees who may get the job are loading. @public */
  getEmployeesDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.eligibleEmployees);
  }

  getEmployeesDataErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.eligibleEmployees);
  }

  createJobNode$(request: AddPositionSaveEvent | JobNodeRequest, featureFlag: boolean): Observable<{ id?: string }> {
    this.requests.reset(slices.createPosition);
    const payload = { ...('jobNodePayload' in request ? request.jobNodePayload : request) };
    return this.requests.ask(slices.createJobNode, { payload, featureFlag });
  }

  /** The response to the last `createJobNode$`. @public */
  createJobNodeSuccess$(): Observable<{ id?: string }> {
    return this.requests.data$(slices.createJobNode);
  }

  /** Why the job's node couldn't be created. @public */
  createJobNodeError$(): Observable<RequestError | null> {
    return this.requests.error$(slices.createJobNode);
  }

  /**
   * Creates a position. Given the whole save event, also assigns its employees as soon as the position exists. @public
   */
  createPositionSuccessData$(
    save: AddPositionSaveEvent | PositionPayload,
    featureFlag: boolean,
  ): Observable<SavedPosition> {
    this.requests.reset(slices.createEmployees);
    return this.requests.ask(slices.createPosition, { ...creationOf(save), featureFlag });
  }

  /** Repeats a failed creation. The stream of `createPositionSuccessData$` emits the result. @public */
  createPositionDispatcher(save: AddPositionSaveEvent | PositionPayload): void {
    if (!this.requests.now(slices.createPosition).error) return;
    const creation = creationOf(save);
    this.requests.send(slices.createPosition, { ...creation, featureFlag: 'translations' in creation.data });
  }

  /** Why the position couldn't be created. @public */
  createPositionError$(): Observable<RequestError | null> {
    return this.requests.error$(slices.createPosition);
  }

  /** The response to the assignments of a new position. @public */
  createEmployeeSuccessData$(): Observable<AssignmentAnswer> {
    return this.requests.data$(slices.createEmployees);
  }

  /** Why the employees of a new position couldn't be assigned. @public */
  createEmployeeErrorData$(): Observable<RequestError | null> {
    return this.requests.error$(slices.createEmployees);
  }

  getCurrentPositionData$(
    positionId: string,
    effectiveDate: string,
    featureFlag: boolean,
  ): Observable<PositionDetails> {
    return this.requests.load(slices.editPosition, { positionId, effectiveDate, featureFlag });
  }

  getPrefilledEditPositionDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.editPosition);
  }

  getPositionByIdError$(): Observable<boolean> {
    return this.requests.failed$(slices.editPosition);
  }

  getPositionVersionStatus$(positionId: string, payload: ShowPopupPayload): Observable<VersionStatus> {
    return this.requests.ask(slices.versionStatus, { positionId, payload });
  }

  getPositionVersionError$(): Observable<boolean> {
    return this.requests.failed$(slices.versionStatus);
  }

  /** Whether the edited position or its employees are being saved. @public */
  getEditPositionDataLoading$(): Observable<boolean> {
    return combineLatest([
      this.requests.loading$(slices.savePosition),
      this.requests.loading$(slices.saveEmployees),
    ]).pipe(
      map(running => running.some(Boolean)),
      distinctUntilChanged(),
    );
  }

  /** Saves the position that `getCurrentPositionData$` has loaded for editing. @public */
  postEditSavePositionDispatcher(data: PositionPayload, featureFlag: boolean): void {
    const shown = this.loadedPosition(data.positionId);
    this.requests.load(slices.savePosition, { data: structuredClone(data), featureFlag, shown });
  }

  /** The response to the last saved position. @public */
  postEditSaveSuccessData$(): Observable<SavedPosition> {
    return this.requests.data$(slices.savePosition);
  }

  /** Why the edited position couldn't be saved. @public */
  postEditSaveError$(): Observable<RequestError | null> {
    return this.requests.error$(slices.savePosition);
  }

  /** Saves who is assigned to that position and who leaves it. @public */
  assignVacateEmployee(assignment: PlannedAssignment): void {
    const shown = this.loadedPosition(assignment.positionId);
    this.requests.load(slices.saveEmployees, { assignEmpPayload: structuredClone(assignment), shown });
  }

  /** The response to the last saved assignments. @public */
  postEditEmployeeSaveSuccessData$(): Observable<AssignmentAnswer> {
    return this.requests.data$(slices.saveEmployees);
  }

  /** Why the assignments of an edited position couldn't be saved. @public */
  postEmployeeEditSaveError$(): Observable<RequestError | null> {
    return this.requests.error$(slices.saveEmployees);
  }

  /** Forgets the responses and errors of earlier saves. @public */
  postEditResetPositionStoreState(): void {
    this.requests.reset(slices.savePosition, slices.saveEmployees);
  }

  // The writes of the forms. Each resolves to its own response, or rejects with its error, also if another form is sending
  // the same kind of write.

  saveNewJobNode(payload: JobNodeRequest, featureFlag: boolean): Promise<{ id?: string }> {
    return this.requests.answerTo(slices.createJobNode, { payload: { ...payload }, featureFlag });
  }

  /** Assigns no employees. */
  saveNewPosition(position: PositionPayload, featureFlag: boolean): Promise<SavedPosition> {
    return this.requests.answerTo(slices.createPosition, { ...creationOf(position), featureFlag });
  }

  saveNewAssignments(assignment: PlannedAssignment): Promise<AssignmentAnswer> {
    return this.requests.answerTo(slices.createEmployees, structuredClone(assignment));
  }

  /**
   * @param shown the version with which the form opened: what others have changed since stays
   * @param basedOn a day on which the version that the user has changed is valid; by default the position's date
   */
  savePosition(
    data: PositionPayload,
    featureFlag: boolean,
    shown: PositionDetails,
    basedOn?: string,
  ): Promise<SavedPosition> {
    return this.requests.answerTo(slices.savePosition, { data: structuredClone(data), featureFlag, shown, basedOn });
  }

  saveAssignments(assignment: PlannedAssignment, shown: StaffedPosition): Promise<AssignmentAnswer> {
    return this.requests.answerTo(slices.saveEmployees, { assignEmpPayload: structuredClone(assignment), shown });
  }

  // The removals, likewise.

  deletePosition(row: PositionVersionKey, isDated: boolean): Promise<DeletionAnswer> {
    return this.requests.answerTo(slices.deletePosition, { row, isDated });
  }

  deleteVersion(row: PositionVersionKey): Promise<DeletionAnswer> {
    return this.requests.answerTo(slices.deleteVersion, { row });
  }

  getPositions$(
    structureNodeId: string,
    query: PositionQuery,
    isDated: boolean,
    isLocalised: boolean,
  ): Observable<PositionsPage> {
    return this.lists.getAllPositionsData$(query.structureId, { ...query, structureNodeId }, isDated, isLocalised);
  }

  refreshPositionsListStore(query: PositionQuery, isDated: boolean, isLocalised: boolean): void {
    this.lists.handleAllSearchablePositions(query, isDated, isLocalised);
  }

  /** Whether the positions, or the versions of one, couldn't be loaded. @public */
  getPositionsErrors$(): Observable<boolean> {
    return this.lists.getPositionsErrors$();
  }

  /** Loads the row's versions into its `children`. @public */
  getChildSinglePositionsData$(query: PositionQuery, parentPosition: PositionRow): Observable<PositionsPage> {
    return this.lists.loadChildPositions(query, parentPosition);
  }

  /** Deletes a position, and emits whether its node has any left. @public */
  deletePositionsSuccess$(row: PositionVersionKey, isDated: boolean): Observable<DeletionAnswer> {
    return this.requests.ask(slices.deletePosition, { row, isDated });
  }

  deletePositionsLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.deletePosition);
  }

  deletePositionsError$(): Observable<boolean> {
    return this.requests.failed$(slices.deletePosition);
  }

  /** Deletes a planned version of a position. @public */
  deletePositionsVersionSuccess$(row: PositionVersionKey): Observable<DeletionAnswer> {
    return this.requests.ask(slices.deleteVersion, { row });
  }

  deletePositionsVersionLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.deleteVersion);
  }

  deletePositionsVersionError$(): Observable<boolean> {
    return this.requests.failed$(slices.deleteVersion);
  }

  resetDeletion(): void {
    this.requests.reset(slices.deletePosition);
  }

  resetVersionDeletion(): void {
    this.requests.reset(slices.deleteVersion);
  }

  positionMovementValidationData$(row: PositionVersionKey, isDated: boolean): Observable<MovementValidation> {
    return this.requests.ask(slices.movementValidation, { row, isDated });
  }

  positionMovementValidationDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.movementValidation);
  }

  positionMovementValidationDataErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.movementValidation);
  }

  jobNodeValidation$(row: JobNodeValidationRequest): Observable<JobNodeValidation> {
    return this.requests.ask(slices.jobNodeValidation, { row });
  }

  jobNodeValidationErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.jobNodeValidation);
  }

  /** Only the last validation emits a result, whichever position it was for. */
  resetJobNodeValidationState(_positionId?: string): void {
    this.requests.reset(slices.jobNodeValidation);
  }

  /** Call this when a page opens: clears the results and errors of earlier visits. */
  resetPositionRequests(): void {
    this.requests.reset(
      slices.nodeSummary,
      slices.jobs,
      slices.eligibleEmployees,
      slices.createJobNode,
      slices.createPosition,
      slices.createEmployees,
      slices.editPosition,
      slices.versionStatus,
      slices.savePosition,
      slices.saveEmployees,
      slices.deletePosition,
      slices.deleteVersion,
      slices.movementValidation,
      slices.jobNodeValidation,
    );
  }

  /** The version with which the edit form opened. */
  private loadedPosition(id: string | undefined): PositionDetails | undefined {
    const { value } = this.requests.now(slices.editPosition);
    return value && value.positionId === id ? value : undefined;
  }
}
