/*
 * Reads and saves terminations through the gateway and supplies the lists for the form. Dates are
 * converted as soon as a record is read, so that it carries the same kind of value as a change
 * made by the form. Lists come from the store if all are there, and otherwise from the gateway,
 * whose answer is stored for the next call. Saving reads the record again before it sends the
 * change.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { Store } from '@ngrx/store';
import { changeRecord } from '@tovira/core/http/record-writes';
import { EmployeeApiLoadEmployee, type Code, type EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode, type WorkflowAnswer } from '@tovira/core/workflow';
import { catchError, forkJoin, map, of, tap, throwError, type Observable } from 'rxjs';
import { terminationRecords } from '../people.slice';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import {
  TerminationPath,
  datesFromBeForPresentation,
  type Termination,
  type TerminationAnswer,
  type TerminationChange,
  type TerminationTypes,
} from './termination-api';
import {
  TerminationListsLoaded,
  selectCobraQualifyingReasons,
  selectRoeReasons,
  selectTerminationTypes,
  type TerminationLists,
} from './termination-lists.slice';

/**
 * Numbers pass unchanged, and all else goes through the conversion that the form applies to its
 * days.
 */
const instantOf = (date: string | number | null | undefined) =>
  typeof date === 'number' ? date : datesFromBeForPresentation(date);

/** Requests contain only the codes. */
const withoutDescriptions = ({ reasonDescription: _, typeDescription: __, ...termination }: Termination) => termination;

@Injectable({ providedIn: 'root' })
export class TerminationService {
  private readonly gateway = inject(GatewayClient);
  private readonly store = inject(Store);
  private readonly changes = inject(RecordChangesService);

  /**
   * An empty answer is passed on as it is, since spreading it would produce an object that looks
   * like a record.
   */
  get(id: EmployeeId): Observable<Termination> {
    return this.gateway.get<TerminationAnswer>(TerminationPath.record, addressOf(id)).pipe(
      map(
        termination =>
          termination && {
            ...termination,
            terminationDate: instantOf(termination.terminationDate)!,
            lastDayWorked: instantOf(termination.lastDayWorked),
            paidThroughDate: instantOf(termination.paidThroughDate),
            cobraDate: instantOf(termination.cobraDate),
          },
      ),
    );
  }

  /** Asks the gateway once for each country. */
  getLists(countryCode: string): Observable<TerminationLists> {
    // Calling the signal at once reads the current state without keeping a subscription in this
    // method.
    const types = this.store.selectSignal(selectTerminationTypes({ countryCode }))();
    const cobraQualifyingReasons = this.store.selectSignal(selectCobraQualifyingReasons)();
    const roeReasons = this.store.selectSignal(selectRoeReasons)();
    // An empty array counts as loaded, so a list that the gateway doesn't have isn't requested
    // again for that reason.
    if (types && cobraQualifyingReasons && roeReasons) return of({ types, cobraQualifyingReasons, roeReasons });
    // forkJoin answers only when all three requests have completed. If one fails, the whole call
    // fails and nothing is stored.
    return forkJoin({
      types: this.gateway.get<TerminationTypes>(TerminationPath.types, { params: { countryCode } }),
      cobraQualifyingReasons: this.reasonsAt(TerminationPath.cobraReasons),
      roeReasons: this.reasonsAt(TerminationPath.roeReasons),
    }).pipe(tap(lists => this.store.dispatch(TerminationListsLoaded({ countryCode, ...lists }))));
  }

  /** Each list is for one country. The gateway may not have it for companies that employ nobody there. */
  private reasonsAt(path: typeof TerminationPath.cobraReasons | typeof TerminationPath.roeReasons): Observable<Code[]> {
    // Only these two statuses become an empty list. Without that, one absent list would make
    // forkJoin fail and keep the form from its other lists. Other errors reach the caller.
    const hasNoList = (error: unknown) => error instanceof HttpErrorResponse && [403, 404].includes(error.status);
    return this.gateway
      .getList<Code>(path)
      .pipe(catchError((error: unknown) => (hasNoList(error) ? of([]) : throwError(() => error))));
  }

  /** @param shown the values with which the form opened */
  save(id: EmployeeId, data: TerminationChange, shown: TerminationChange): Promise<void> {
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.Termination,
      data,
      // The record is fetched when the change is sent, and its descriptions are removed before it
      // is combined with the shown and the edited values. The result of that is what the gateway
      // receives, along with the approvers.
      send: approvers =>
        changeRecord(this.get(id).pipe(map(withoutDescriptions)), shown, data, change =>
          this.gateway.put<WorkflowAnswer>(TerminationPath.record, { data: change, approvers }, addressOf(id)),
        ),
      // Both the termination and the employee are requested anew, as they are held as separate
      // records.
      reload: () => [terminationRecords.load({ eeid: id }), EmployeeApiLoadEmployee({ id })],
    });
  }
}
