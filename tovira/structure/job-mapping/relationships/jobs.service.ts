import { Injectable, inject } from '@angular/core';
import { Subject, of, tap, type Observable } from 'rxjs';
import { StructureClient } from '../../core/clients/structure-client';
import {
  ASC,
  DISPLAY_VALUE,
  JobMappingPath,
  JobTypeCode,
  Remote,
  type JobCandidates,
  type JobsPage,
  type MappedJob,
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

const searchAndSort = ({ searchValue, sortField, sortOrder }: ListQuery) => ({
  search: searchValue || undefined,
  sort: `${sortOrder === ASC ? '+' : '-'}${sortField}`,
});

@Injectable({ providedIn: 'root' })
export class JobsApiService extends StructureClient {
  getJobs(query: JobsQuery): Observable<JobsPage> {
    const { jobTypeCode, filter, pageNumber: page, perPageCount: pageSize } = query;
    return this.get('JobsApiService.getJobs', JobMappingPath.jobs, {
      query: { jobTypeCode, page, pageSize, filter: filter || undefined, ...searchAndSort(query) },
    });
  }

  /** All of them: the page cuts the list. */
  getCandidates(query: CandidatesQuery): Observable<JobCandidates> {
    return this.get('JobsApiService.getCandidates', JobMappingPath.candidates, {
      params: { jobId: query.jobId! },
      query: { jobTypeCode: query.candidateJobTypeCode, ...searchAndSort(query) },
    });
  }

  saveRelationship(jobId: string, body: RelationshipRequest): Observable<MappedJob> {
    return this.post('JobsApiService.saveRelationship', JobMappingPath.relationship, { params: { jobId }, body });
  }

  getReport(): Observable<Blob> {
    return this.getFile('JobsApiService.getReport', JobMappingPath.report);
  }
}

function cached<T>(cache: Map<string, T>, key: string, request: Observable<T>): Observable<T> {
  const known = cache.get(key);
  return known ? of(known) : request.pipe(tap(answer => cache.set(key, answer)));
}

@Injectable()
export class JobMappingJobsService {
  private readonly api = inject(JobsApiService);
  private cache = new Map<string, JobsPage>();

  readonly jobs = new Remote<JobsPage>();
  /** The relationships were changed, by a save or an import. */
  readonly changed$ = new Subject<void>();
  /** The last one, so that the table is found as it was left. */
  query: JobsQuery = { ...defaultJobsQueryInfo, filter: '', jobTypeCode: JobTypeCode.TOV };

  updateTableData(query: JobsQuery): void {
    if (query.jobTypeCode !== this.query.jobTypeCode) this.jobs.clear();
    this.query = query;
    // The query keeps the filter of the workforce tab, which means nothing for the main product's jobs.
    const sent = query.jobTypeCode === JobTypeCode.TOV ? { ...query, filter: '' } : query;
    this.jobs.load(cached(this.cache, JSON.stringify(sent), this.api.getJobs(sent)));
  }

  updateTableDataPerPageCount$(perPageCount: number): void {
    this.query = { ...this.query, perPageCount };
  }

  invalidateMappedJobsCache(): void {
    // A new one: an answer that is on its way goes into the old.
    this.cache = new Map();
  }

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

  save(jobId: string, mappedJobId: string): Observable<unknown> {
    return this.api.saveRelationship(jobId, { mappedJobId }).pipe(tap(() => this.jobService.reportChange()));
  }
}
