/*
 * Counts the requests that wait for approval on an employee, by kind.
 * PendingRequestsCounterService splits an employee id into eeid and coid and picks a method of
 * PLPendingRequestsCounterService by name; that one sends the GET with the matching job code and
 * unwraps the count. On the way back a failure is logged and turned into a value, so callers must
 * tell a number from an error object.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { extractIds, type EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { catchError, map, of, shareReplay, type Observable } from 'rxjs';
import { JobPath } from '../job/job-api';

/**
 * Test it with typeof, not for truth: 0 is a valid count, and an error object is truthy.
 */
type PendingCount = number | { error: unknown };

@Injectable({ providedIn: 'root' })
export class PLPendingRequestsCounterService {
  private readonly gateway = inject(GatewayClient);

  getPendingTerminationRequestsCount(eeid: string, coid: string): Observable<number> {
    return this.count(eeid, coid, WorkflowJobCode.Termination);
  }

  getPendingSalaryRequestsCount(eeid: string, coid: string): Observable<number> {
    return this.count(eeid, coid, WorkflowJobCode.Salary);
  }

  getPendingJobRequestsCount(eeid: string, coid: string): Observable<number> {
    return this.count(eeid, coid, WorkflowJobCode.JobPosition);
  }

  private count(eeid: string, coid: string, jobCode: WorkflowJobCode): Observable<number> {
    return this.gateway
      .get<{ count: number }>(JobPath.pendingCount, { params: { eeid }, query: { coid, jobCode } })
      .pipe(map(({ count }) => count));
  }
}

/**
 * How many changes to an employee wait for approval. Each call sends one request, however many subscribers its stream
 * has.
 */
@Injectable({ providedIn: 'root' })
export class PendingRequestsCounterService {
  private readonly plPendingRequestsCounterService = inject(PLPendingRequestsCounterService);
  private readonly logger = inject(LoggerService);

  /** How many terminations wait for approval. @public */
  getPendingTerminationRequestsCount(id: EmployeeId): Observable<PendingCount> {
    return this.count(
      id,
      'getPendingTerminationRequestsCount',
      'PendingRequestsCounterService: Error getting pending termination requests from server',
    );
  }

  getPendingSalaryChangeRequestsCount(id: EmployeeId): Observable<PendingCount> {
    return this.count(
      id,
      'getPendingSalaryRequestsCount',
      'PendingRequestsCounterService: Error getting pending salary requests from server',
    );
  }

  getPendingJobChangeRequestsCount(id: EmployeeId): Observable<PendingCount> {
    return this.count(
      id,
      'getPendingJobRequestsCount',
      'PendingRequestsCounterService: Error getting pending job requests from server',
    );
  }

  /**
   * counter can name only the public methods of the other service, as keyof leaves out private
   * members, and these share the parameters eeid and coid. failure is the text for the log.
   */
  private count(
    id: EmployeeId,
    counter: keyof PLPendingRequestsCounterService,
    failure: string,
  ): Observable<PendingCount> {
    const { eeid, coid } = extractIds(id);
    // catchError stands before shareReplay, so the error object is what gets replayed: a late
    // subscriber receives it without a second log entry. A new call builds a new stream, so a
    // failure isn't kept for later calls.
    return this.plPendingRequestsCounterService[counter](eeid, coid).pipe(
      catchError((error: unknown) => {
        this.logger.error(failure, { error });
        return of({ error });
      }),
      shareReplay(1),
    );
  }
}
