/*
 * Reads and changes positions, their job nodes and the shares of the employees on them, through
 * the request helpers of StructureClient. A save that is given the record with which the form
 * opened reads the latest version first and merges both through changeRecord; without that record,
 * the entered values go out directly. After a failed creation, removal or move, a read tells
 * whether the server has done it all the same. Days decide which version of a position is meant,
 * so most methods work out a date before they call. Two things outlast a call: the tries of
 * createPosition and the message about failed assignments.
 */
import { HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { changeRecord, readForWrite } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { isoDay } from '@tovira/ui/formats/local-days';
import { BehaviorSubject, catchError, forkJoin, map, of, switchMap, type Observable } from 'rxjs';
import {
  APPROVED,
  DEFAULT_SORT_FIELD,
  PositionPath,
  type AssignmentAnswer,
  type DeletionAnswer,
  type EligibleEmployee,
  type EligibleEmployeesQuery,
  type EmployeeFteAssignment,
  type GroupedOrgUnits,
  type Incumbent,
  type JobNodeRequest,
  type JobNodeValidation,
  type JobNodeValidationRequest,
  type JobRecord,
  type MovePositionRequest,
  type MovementValidation,
  type NodeSummary,
  type PathCheck,
  type PathCheckRequest,
  type PlannedAssignment,
  type PositionDetails,
  type PositionEmployee,
  type PositionPayload,
  type PositionRecord,
  type PositionsPage,
  type SavedPosition,
  type ShowPopupPayload,
  type StaffedPosition,
  type Staffing,
  type VersionStatus,
} from '../positions-api';
import { SortOrder, type OrgUnit, type StructureNodeRecord } from '../structure-api';
import { valuesOf, withValues, type PositionValues } from './position-values';
import { AllPositionsApiService } from './position-lists-api.service';
import { StructureClient } from './structure-client';
import { TreeNodeApiService } from './tree-api.service';

/**
 * The start of the period tells which version of the position is meant.
 */
export type PositionVersionKey = Pick<PositionRecord, 'positionId' | 'effectivePeriod'>;

export interface PositionLookup {
  positionId: string;
  /** Whether to load the translations too. */
  featureFlag: boolean;
  /**
   * An empty text counts as no date, and the request then names none.
   */
  effectiveDate?: string;
}

/**
 * Keeps a day only if it is after today: tomorrow stays, while today, yesterday and an empty text
 * become undefined. Comparing the texts is enough, because ISO days sort by time.
 */
const ifPlanned = (day = ''): string | undefined => (day > isoDay() ? day : undefined);

/**
 * The server may list an employee twice: with the share that they have now, and with a planned one. Only one of them
 * counts for this version of the position.
 */
function withOneShareEach(position: PositionDetails): PositionDetails {
  // A position without a date counts as current, because an empty text sorts before today.
  const { employees, effectiveDate = '' } = position;
  const isPlanned = effectiveDate > isoDay();
  // In a planned version, the approved entries count, and in a current one those with any other
  // status.
  const isOfVersion = ({ positionEmployeeStatusCode }: PositionEmployee) =>
    (positionEmployeeStatusCode === APPROVED) === isPlanned;
  // Keeps one entry for each employee, in the order of the server. If employee 7 is listed as
  // approved and again with another status, a version that starts tomorrow keeps the approved
  // entry, and one that started yesterday keeps the other. If no entry fits, the first one stays,
  // so nobody drops out of the list.
  const oneEach = employees?.filter(employee => {
    const entries = employees.filter(({ employeeId }) => employeeId === employee.employeeId);
    // This compares the objects themselves and not their ids, since the ids of both entries are
    // the same.
    return employee === (entries.find(isOfVersion) ?? entries[0]);
  });
  return { ...position, employees: oneEach };
}

/**
 * Reduces employees to what the server takes for an assignment. Entered and loaded lists both pass
 * through here, so that they can be compared: a share of "0.5" and one of 0.5 both become 0.5. A
 * missing list becomes an empty one.
 */
export const sharesIn = ({
  employees = [],
}: Pick<StaffedPosition, 'employees'>): { employees: EmployeeFteAssignment[] } => ({
  employees: employees.map(({ employeeId, employeeFte }) => ({ employeeId, employeeFte: Number(employeeFte) })),
});

@Injectable({ providedIn: 'root' })
export class PositionsApiService extends StructureClient {
  private readonly lists = inject(AllPositionsApiService);
  private readonly nodes = inject(TreeNodeApiService);
  /**
   * It belongs to the service and not to a call, so that a second attempt at the same position can
   * be matched with the first.
   */
  private readonly tries = new SecondTries<PositionsPage<PositionRecord>>();
  /**
   * A page that subscribes after the form has closed still gets the message. It stays until an
   * empty text replaces it.
   */
  private readonly employeeFailure = new BehaviorSubject('');
  /** The message about failed assignments that a form leaves for the positions page. Empty if there is none. */
  readonly employeeFailureError$ = this.employeeFailure.asObservable();

  updateEmployeeFailureError(message: string): void {
    this.employeeFailure.next(message);
  }

  /**
   * The path falls back to the name: a node "Nurse" without a path gets "Nurse" for both. If the
   * server sends neither, both are empty texts, so callers needn't check for undefined.
   */
  getNodeSummary(structureNodeId: string): Observable<NodeSummary> {
    return this.get<{ result: Partial<NodeSummary> }>('PositionsApiService.getNodeSummary', PositionPath.nodeSummary, {
      params: { structureNodeId, effectiveDate: isoDay() },
    }).pipe(map(({ result: { name, path } }) => ({ name: name || '', path: path || name || '' })));
  }

  /**
   * If the request fails, the children of the parent node are read, and the one with this job is
   * emitted as if the request had succeeded.
   */
  createJobNode({ structureId, parentStructureNodeId, orgUnitId }: JobNodeRequest): Observable<{ id?: string }> {
    const create$ = this.post<{ id: string }>('PositionsApiService.createJobNode', PositionPath.createJobNode, {
      params: { structureId, effectiveDate: isoDay() },
      body: { parentStructureNodeId, orgUnitId },
    });
    // A node has each job only once.
    const isThisOne = ({ unitId }: StructureNodeRecord) => unitId === orgUnitId;
    // Without such a child, find() gives undefined, which orFound takes as a sign that nothing was
    // created.
    return this.orFound(
      create$,
      this.nodes.getNodes(structureId, parentStructureNodeId).pipe(map(children => children.find(isThisOne))),
    );
  }

  /**
   * The emitted positionId is undefined if the position was created, but neither the response nor
   * the list tells its id. Callers must not create it again then.
   */
  createPosition(body: PositionPayload, isLocalised: boolean): Observable<SavedPosition> {
    const create$ = this.post<SavedPosition>(
      'PositionsApiService.createPosition',
      isLocalised ? PositionPath.createLocalised : PositionPath.create,
      { body },
    );
    // A localised payload has a title for each language, and a plain one has its own. Either way,
    // this is a list of objects with a title.
    const texts = 'translations' in body ? body.translations : [body];
    // The search for a created position covers this one page, so a position that isn't among the
    // first 100 rows in this order isn't found.
    const latest = {
      structureId: body.structureId,
      searchValue: '',
      statusFilter: '',
      sortField: DEFAULT_SORT_FIELD,
      sortOrder: SortOrder.desc,
      pageNumber: 1,
      perPageCount: 100,
    };
    // A row counts as the created position if parent node, job, FTE and title all agree. The title
    // may be that of any entered language, because the list shows just one. An entered " Nurse "
    // with 0.5 matches a row "Nurse" with "0.5", but not one with 0.8.
    return this.create(
      this.tries,
      body,
      create$.pipe(map(({ positionId }) => positionId)),
      ({ list }) =>
        list
          .filter(one => one.parentStructureNodeId === body.parentStructureNodeId)
          .filter(one => one.jobCode === body.jobCode && Number(one.fte) === body.fte)
          .filter(one => texts.some(({ title }) => title.trim() === one.title))
          .map(({ positionId }) => ({ id: positionId })),
      this.lists.getAllPositions(latest, false, isLocalised),
    ).pipe(map(positionId => ({ positionId })));
  }

  /** The job node where a saved position is now, for the page that opens then. Undefined if the server doesn't tell. */
  getJobNodeOf(positionId: string, day: string): Observable<string | undefined> {
    // For today or a past day, the lookup has no date. An error of the read also ends as
    // undefined, because the position is already saved and the page can open without the node.
    const lookup = { positionId, effectiveDate: ifPlanned(day), featureFlag: false };
    return readForWrite(this.getEditPositionDataById(lookup)).pipe(
      map(position => position.jobStructureNodeId),
      catchError(() => of(undefined)),
    );
  }

  /**
   * There is no earlier state to compare with here, so the entered shares are sent without a read
   * before.
   */
  assignEmployees(assignment: PlannedAssignment): Observable<AssignmentAnswer> {
    return this.assignEmployeesPostEdit(assignment);
  }

  /** Replaces the list of employees. Those whom somebody else has assigned since the form opened stay. */
  assignEmployeesPostEdit(
    { positionId, employees, startsOn }: PlannedAssignment,
    shown?: StaffedPosition,
  ): Observable<AssignmentAnswer> {
    // This path needs a date, so today stands in if the assignment doesn't start later.
    const send = (shares: { employees: EmployeeFteAssignment[] }) =>
      this.post<AssignmentAnswer>('PositionsApiService.assignEmployees', PositionPath.assignEmployees, {
        params: { effectiveDate: ifPlanned(startsOn) ?? isoDay() },
        body: { positionId, ...shares },
      });
    const entered = sharesIn({ employees });
    // Without the state that the form showed, changes by others can't be told from those of the
    // user.
    if (!shown) return send(entered);
    const latest$: Observable<StaffedPosition> = this.latestOf(shown, false, ifPlanned(startsOn));
    // Entries of the list are matched by employeeId, which works because withOneShareEach has left
    // one entry for each employee. The last step turns a missing answer into an empty object, so
    // that callers can read its fields.
    return changeRecord(latest$, shown, entered, send, sharesIn, [], { employees: 'employeeId' }).pipe(
      map(answer => answer ?? {}),
    );
  }

  /** Who is assigned to a position on this day, or today if it is in the past. */
  getStaffing(shown: StaffedPosition, day: string): Observable<Staffing> {
    // Both reads run at the same time. This emits once, when both have answered, and fails if
    // either of them fails.
    return forkJoin({
      position: this.latestOf(shown, false, ifPlanned(day)),
      holders: this.getIncumbentsDataByPositionId(shown.positionId, ifPlanned(day)),
    });
  }

  /**
   * Sends the whole position. What somebody else has changed since the form opened stays.
   *
   * @param basedOn a day on which the version that the user has changed is valid, if it isn't the position's new date
   */
  updatePosition(
    body: PositionPayload,
    isLocalised: boolean,
    shown?: PositionDetails,
    basedOn?: string,
  ): Observable<SavedPosition> {
    // Takes either the entered values or the merged ones from changeRecord, and puts them into the
    // payload before it is sent.
    const send = (values: PositionValues) =>
      this.post<SavedPosition>(
        'PositionsApiService.updatePosition',
        isLocalised ? PositionPath.updateLocalised : PositionPath.update,
        { body: withValues(body, values) },
      );
    const entered = valuesOf(body);
    if (!shown) return send(entered);
    // The new date of the position may lie outside the version that the user has changed. In that
    // case the caller passes basedOn, so that the entered values are compared with the right
    // version.
    const latest$ = this.latestOf(shown, isLocalised, basedOn ?? body.effectiveDate);
    return changeRecord(latest$, shown, entered, send, position => valuesOf(position, entered)).pipe(
      map(answer => answer ?? {}),
    );
  }

  /** The version that is valid on this day, or the one with which the form opened if that starts later. */
  private latestOf(
    { positionId, effectiveDate: start = '' }: StaffedPosition,
    featureFlag: boolean,
    day = '',
  ): Observable<PositionDetails> {
    // If the form opened with a version that starts on the 10th, a day of the 5th reads the 10th,
    // and a day of the 20th reads the 20th. An earlier day would return a version that the user
    // hasn't seen. If both are empty, the request has no date.
    return this.getEditPositionDataById({ positionId, effectiveDate: day > start ? day : start, featureFlag });
  }

  /**
   * An empty status counts as no filter.
   */
  getAllJobs(status?: string): Observable<JobRecord[]> {
    return this.getList('PositionsApiService.getAllJobs', PositionPath.jobs, {
      params: { effectiveDate: isoDay() },
      query: { status: status || undefined },
    });
  }

  getEligibleEmployeesData({
    structureNodeId,
    jobOrgUnitId,
    structureId,
  }: EligibleEmployeesQuery): Observable<EligibleEmployee[]> {
    return this.getList('PositionsApiService.getEligibleEmployeesData', PositionPath.eligibleEmployees, {
      query: { 'structure-node-id': structureNodeId, 'job-org-unit-id': jobOrgUnitId, 'structure-id': structureId },
    });
  }

  /**
   * If the request fails, the position is read again. A 404 then counts as a successful removal,
   * while a position that is still there leaves it failed.
   */
  deletePositionById(
    { positionId, effectivePeriod }: PositionVersionKey,
    isDated: boolean,
  ): Observable<DeletionAnswer> {
    // If isDated is false or the period has no start, this is undefined. The removal and the read
    // after it use the same value, so that both mean the same version.
    const effectiveDate = (isDated && effectivePeriod.start) || undefined;
    const removal$ = this.post<DeletionAnswer>('PositionsApiService.deletePositionById', PositionPath.delete, {
      params: { positionId },
      query: { 'effective-date': effectiveDate },
    });
    // Without a date, a proposed position can't be found even if it is still there.
    const read$ = this.getEditPositionDataById({ positionId, featureFlag: false, effectiveDate });
    // Whether it was the node's last one isn't known then, and the list shows it.
    return this.orFound(removal$, this.ifGone(read$, { isLastPosition: false }));
  }

  /**
   * Every read of a single position in this service comes through here, so the callers get one
   * share for each employee.
   */
  getEditPositionDataById({ positionId, featureFlag, effectiveDate }: PositionLookup): Observable<PositionDetails> {
    return this.get<PositionDetails>(
      'PositionsApiService.getEditPositionDataById',
      featureFlag ? PositionPath.localisedPosition : PositionPath.position,
      { params: { positionId }, query: { 'effective-date': effectiveDate || undefined } },
    ).pipe(map(withOneShareEach));
  }

  getIncumbentsDataByPositionId(positionId: string, effectiveDate = isoDay()): Observable<Incumbent[]> {
    return this.getList('PositionsApiService.getIncumbentsDataByPositionId', PositionPath.incumbents, {
      params: { positionId, effectiveDate },
    });
  }

  /**
   * Unlike the deletion, this check names a day in any case: the start of the version if it is
   * dated, or else today.
   */
  validatePositionMovement(
    { positionId, effectivePeriod }: PositionVersionKey,
    isDated: boolean,
  ): Observable<MovementValidation> {
    return this.get('MovePositionApiService.validatePositionMovement', PositionPath.validateMovement, {
      params: { positionId },
      query: { 'effective-date': (isDated && effectivePeriod.start) || isoDay() },
    });
  }

  /**
   * It is a POST just because of its body. As it changes nothing, onlyReads lets it be retried,
   * which also helps saveMovePosition when it looks for the result of a failed move.
   */
  validateIfPositionPathExists(body: PathCheckRequest): Observable<PathCheck> {
    return this.post('PositionsApiService.validateIfPositionPathExists', PositionPath.validatePath, {
      params: { structureId: body.structureId },
      query: { 'effective-date': isoDay() },
      body,
      onlyReads: true,
    });
  }

  /**
   * If the move fails, this finds out whether the position is at its new place already, and then
   * emits the position as the answer.
   */
  saveMovePosition(
    { positionId, orderedOrgUnitIds, jobOrgUnitId, structureId }: MovePositionRequest,
    effectiveDate?: string,
  ): Observable<SavedPosition> {
    // Undefined for today and earlier days. The move then names today, while the read after it has
    // no date.
    const day = ifPlanned(effectiveDate);
    const move$ = this.post<SavedPosition>('PositionsApiService.saveMovePosition', PositionPath.move, {
      params: { positionId },
      query: { 'effective-date': day ?? isoDay() },
      body: { orderedOrgUnitIds, jobOrgUnitId, structureId },
    });
    const latest$ = this.getEditPositionDataById({ positionId, featureFlag: false, effectiveDate: day });
    // The server compares the wanted path with the job node that the position has now, so the
    // position must be read first. If they are the same, the move has been made. If not, undefined
    // tells orFound that the failure is real.
    const isThereNow$ = latest$.pipe(
      switchMap(latest =>
        this.validateIfPositionPathExists({
          orderedOrgUnitIds,
          newJobOrgUnitId: jobOrgUnitId,
          structureId,
          existingJobNodeId: latest.jobStructureNodeId,
        }).pipe(map(({ isSamePath }) => (isSamePath ? latest : undefined))),
      ),
    );
    return this.orFound(move$, isThereNow$);
  }

  getAllOrgUnits(): Observable<GroupedOrgUnits> {
    return this.get('PositionsApiService.getAllOrgUnits', PositionPath.groupedOrgUnits);
  }

  getLocationOrgUnits(componentCompanyId: string): Observable<OrgUnit[]> {
    return this.getList('PositionsApiService.getLocationOrgUnits', PositionPath.locations, {
      query: { 'component-company-id': componentCompanyId, 'effective-date': isoDay() },
    });
  }

  /**
   * A row may have its node id in either field. An empty jobStructureNodeId falls through to
   * structureNodeId as well, and without both the id is an empty text. The day is the start of the
   * row's period, or today.
   */
  getJobNodeValidation(row: JobNodeValidationRequest): Observable<JobNodeValidation> {
    return this.get('PositionsApiService.getJobNodeValidation', PositionPath.jobNodeValidation, {
      params: { jobNodeId: row.jobStructureNodeId || (row.structureNodeId ?? ''), positionId: row.positionId },
      query: { 'effective-date': (row.effectivePeriod && row.effectivePeriod.start) || isoDay() },
    });
  }

  getPositionVersionStatus(positionId: string, body: ShowPopupPayload): Observable<VersionStatus> {
    return this.post('PositionsApiService.getPositionVersionStatus', PositionPath.versionStatus, {
      params: { positionId },
      body,
      onlyReads: true,
    });
  }

  /**
   * Removes one version and not the whole position. It calls send() instead of post(), because the
   * callers get the whole response and not just its body.
   */
  deletePositionVersionById({
    positionId,
    effectivePeriod: { start },
  }: PositionVersionKey): Observable<HttpResponse<DeletionAnswer>> {
    const removal$ = this.send<DeletionAnswer>(
      'PositionsApiService.deletePositionVersionById',
      'POST',
      PositionPath.deleteVersion,
      { params: { positionId }, body: { startDate: start } },
    );
    // Stands in for the lost response. HttpResponse has the status 200 by default, so callers see
    // a success. Whether the position was the last one isn't known.
    const isGone = new HttpResponse({ body: { isLastPosition: false } });
    // Once a version is gone, the server may return the one before it for the same day. With
    // versions from the 1st and the 10th, reading the 10th after its removal gives the one from
    // the 1st. Its start differs, so the removal counts as done. Without the comparison, it would
    // seem to have failed.
    const validThen$ = this.getEditPositionDataById({ positionId, featureFlag: false, effectiveDate: start });
    return this.orFound(
      removal$,
      this.ifGone(validThen$, isGone, ({ effectiveDate }) => effectiveDate === start),
    );
  }
}
