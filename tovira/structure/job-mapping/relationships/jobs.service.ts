/*
 * Loads jobs and mapping candidates, saves relationships and keeps answers for reuse. The API
 * class builds the requests; two stateful services put a cache in front of them and load each
 * answer into a Remote that the pages read. A save ends by reporting a change to the jobs service,
 * which swaps its cache and notifies its listeners. Job lists are requested page by page,
 * candidates as one complete list.
 */
import { Injectable, inject } from '@angular/core';
import { unlessDone } from '@tovira/core/http/record-writes';
import { Subject, finalize, map, of, tap, type Observable } from 'rxjs';
import { StructureClient } from '../../core/clients/structure-client';
import {
  ASC,
  DISPLAY_VALUE,
  JobMappingPath,
  JobTypeCode,
  Remote,
  type JobCandidates,
  type JobsPage,
  type RelationshipRequest,
} from '../core';
import type { ListQuery } from './paging';

export interface JobsQuery extends ListQuery {
  filter: string;
  jobTypeCode: JobTypeCode;
}

export interface CandidatesQuery extends ListQuery {
  candidateJobTypeCode: JobTypeCode | null;
  jobId: string | null;
}

export const defaultJobsQueryInfo: ListQuery = {
  pageNumber: 1,
  perPageCount: 10,
  searchValue: '',
  sortField: DISPLAY_VALUE,
  sortOrder: ASC,
};

/**
 * An empty search becomes undefined instead of ''. The direction is a prefix of the field name: +
 * for ASC, - for anything else.
 */
const searchAndSort = ({ searchValue, sortField, sortOrder }: ListQuery) => ({
  search: searchValue || undefined,
  sort: `${sortOrder === ASC ? '+' : '-'}${sortField}`,
});

@Injectable({ providedIn: 'root' })
export class JobsApiService extends StructureClient {
  getJobs(query: JobsQuery): Observable<JobsPage> {
    const { jobTypeCode, filter, pageNumber: page, perPageCount: pageSize } = query;
    return this.getPage('JobsApiService.getJobs', JobMappingPath.jobs, {
      query: { jobTypeCode, page, pageSize, filter: filter || undefined, ...searchAndSort(query) },
    });
  }

  /** Returns all candidates; the page splits them into pages. */
  getCandidates(query: CandidatesQuery): Observable<JobCandidates> {
    // The assertion relies on the caller having set jobId, which the type allows to be null. A
    // missing candidates list becomes an empty one, so readers can take its length.
    return this.get<JobCandidates>('JobsApiService.getCandidates', JobMappingPath.candidates, {
      params: { jobId: query.jobId! },
      query: { jobTypeCode: query.candidateJobTypeCode, ...searchAndSort(query) },
    }).pipe(map(answer => ({ ...answer, candidates: answer.candidates ?? [] })));
  }

  /**
   * Hands unlessDone() the save together with a check whether the mapping exists. The check asks
   * the API directly, past the cache, and is true if one of the job's mappings has the requested
   * id.
   */
  saveRelationship(jobId: string, body: RelationshipRequest): Observable<unknown> {
    const save$ = this.post('JobsApiService.saveRelationship', JobMappingPath.relationship, {
      params: { jobId },
      body,
    });
    const latest$ = this.getCandidates({ ...defaultJobsQueryInfo, jobId, candidateJobTypeCode: JobTypeCode.PZR });
    const isMapped = ({ job }: JobCandidates) => !!job.jobMappings?.some(other => other.jobId === body.mappedJobId);
    return unlessDone(save$, latest$.pipe(map(isMapped)));
  }

  getReport(): Observable<Blob> {
    return this.getFile('JobsApiService.getReport', JobMappingPath.report);
  }
}

/**
 * Failures aren't stored, as tap() sees just values here, so the next call tries again. A pending
 * request keeps the map it was given, even if the service has switched to a new one. A second
 * equal request made before the first answer isn't merged with it.
 */
function cached<T>(cache: Map<string, T>, key: string, request: Observable<T>): Observable<T> {
  const known = cache.get(key);
  return known ? of(known) : request.pipe(tap(answer => cache.set(key, answer)));
}

@Injectable()
export class JobMappingJobsService {
  private readonly api = inject(JobsApiService);
  private cache = new Map<string, JobsPage>();

  readonly jobs = new Remote<JobsPage>();
  /** Emits after a save or an import has changed the relationships. */
  readonly changed$ = new Subject<void>();
  /** Kept so that the user finds the table as they left it. */
  query: JobsQuery = { ...defaultJobsQueryInfo, filter: '', jobTypeCode: JobTypeCode.TOV };

  updateTableData(query: JobsQuery): void {
    // Has to come before the assignment, which would make both sides equal. Without the clearing,
    // jobs of the old tab could stand under the other tab's headings until the answer arrives.
    if (query.jobTypeCode !== this.query.jobTypeCode) this.jobs.clear();
    this.query = query;
    // The query still has the workforce tab's filter, which doesn't apply to the main product's jobs.
    const sent = query.jobTypeCode === JobTypeCode.TOV ? { ...query, filter: '' } : query;
    // The key is the query as sent, so two TOV queries that differ just in their filter share one
    // entry.
    this.jobs.load(cached(this.cache, JSON.stringify(sent), this.api.getJobs(sent)));
  }

  /**
   * Records the size without loading anything; the caller does that.
   */
  updateTableDataPerPageCount$(perPageCount: number): void {
    this.query = { ...this.query, perPageCount };
  }

  invalidateMappedJobsCache(): void {
    // Not cleared but replaced, so that a pending response is stored in the old map.
    this.cache = new Map();
  }

  /**
   * The cache goes first, because listeners load again during next() and would otherwise get the
   * old answer.
   */
  reportChange(): void {
    this.invalidateMappedJobsCache();
    this.changed$.next();
  }

  getReport(): Observable<Blob> {
    return this.api.getReport();
  }
}

@Injectable()
export class JobMappingCandidatesService {
  private readonly api = inject(JobsApiService);
  private cache = new Map<string, JobCandidates>();

  readonly candidates = new Remote<JobCandidates>();

  /**
   * The key has no page number, so pages 1 and 2 of the same search share one answer. It has no
   * type code either, so a caller must keep to one type per instance, as the page does with PZR.
   */
  updateTableData(query: CandidatesQuery): void {
    const key = JSON.stringify([query.jobId, searchAndSort(query)]);
    this.candidates.load(cached(this.cache, key, this.api.getCandidates(query)));
  }

  invalidateJobMappingCandidatesCache(): void {
    this.cache = new Map();
  }
}

@Injectable()
export class JobRelationshipService {
  private readonly api = inject(JobsApiService);
  private readonly jobService = inject(JobMappingJobsService);

  /** After a failure, the list loads again, too: only the response may have been lost. */
  save(jobId: string, mappedJobId: string): Observable<unknown> {
    // finalize() runs on success, on error and when the subscriber leaves early, as
    // firstValueFrom() does after the first value. Without the report, the jobs table could show
    // the cached row from before the save.
    return this.api.saveRelationship(jobId, { mappedJobId }).pipe(finalize(() => this.jobService.reportChange()));
  }
}
