/*
 * Reads the reference lists of the job form from the gateway, with one injectable class for each
 * list. Each class prepares a logged read with its own retry and failure texts, sends it to a path
 * from JobPath and takes the list out of the reply's wrapper object. A reply without the list
 * gives undefined instead of an error; the success actions turn that into an empty list. Nothing
 * is cached here, since the store keeps the results.
 */
import { Injectable } from '@angular/core';
import type { Code } from '@tovira/core/people';
import { catchError, map, of, type Observable } from 'rxjs';
import { injectLoggedRead } from '../logged-read';
import {
  JobPath,
  type GenericCodeType,
  type JobGroup,
  type JobRecord,
  type OrgLevel,
  type PayGroup,
  type PayScale,
} from './job-api';

@Injectable({ providedIn: 'root' })
export class PLJobReasonsService {
  private readonly read = injectLoggedRead({
    retry: 'PLJobReasonsService.getEmploymentReasons: Retrying request.',
    failure: 'PLJobReasonsService.getEmploymentReasons() failed.',
  });

  getEmploymentReasons(): Observable<Code[] | undefined> {
    // The reasons may come as a bare array or wrapped in an object. Both [a, b] and { reasons: [a,
    // b] } give [a, b], and a null body gives undefined.
    return this.read<Code[] | { reasons?: Code[] } | null>(JobPath.reasons).pipe(
      map(body => (Array.isArray(body) ? body : body?.reasons)),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class PelloraJobGroupsService {
  private readonly read = injectLoggedRead({
    retry: 'PelloraJobGroupsService.getJobGroups: Retrying request.',
    failure: 'PelloraJobs.getJobGroups() failed.',
  });

  getJobGroups(countryCode: string): Observable<JobGroup[] | undefined> {
    return this.read<{ jobGroups?: JobGroup[] }>(JobPath.jobGroups, { params: { countryCode } }).pipe(
      map(body => body?.jobGroups),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class PelloraJobs {
  private readonly read = injectLoggedRead({
    retry: 'PelloraJobGroupsService.getJobs: Retrying request.',
    failure: 'PelloraJobs.getJobs() failed.',
  });

  getJobs(countryCode: string, jobGroupCode?: string): Observable<JobRecord[] | undefined> {
    // An empty or missing group code becomes null, so '' is not sent on as if it were a group. The
    // jobs effect passes only the country.
    const address = { params: { countryCode }, query: { jobGroupCode: jobGroupCode || null } };
    return this.read<{ jobs?: JobRecord[] }>(JobPath.jobs, address).pipe(map(body => body?.jobs));
  }
}

@Injectable({ providedIn: 'root' })
export class PLOrgLevelsService {
  private readonly read = injectLoggedRead({
    retry: 'PLOrgLevelsService.getOrgLevels: Retrying request.',
    failure: 'PLOrgLevelsService.getOrgLevels() failed.',
  });

  getOrgLevels(): Observable<OrgLevel[] | undefined> {
    // Levels without values get an empty array, so that users of a level can go through its values
    // without a check. The spread copies each level and leaves the reply itself unchanged.
    return this.read<{ orgLevels?: OrgLevel[] }>(JobPath.orgLevels).pipe(
      map(body => body?.orgLevels?.map(level => ({ ...level, values: level.values ?? [] }))),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class PLPayGroupsService {
  private readonly read = injectLoggedRead({
    retry: 'PLPayGroupsService.getPayGroups: Retrying request.',
    failure: 'PLPayGroupsService.getPayGroups failed.',
  });

  getPayGroups(coid: string): Observable<PayGroup[] | undefined> {
    // Pay groups depend on the company, so coid goes into the query, while the country and code
    // type of the other reads go into params.
    return this.read<{ payGroups?: PayGroup[] }>(JobPath.payGroups, { query: { coid } }).pipe(
      map(body => body?.payGroups),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class PLPayScalesService {
  private readonly read = injectLoggedRead({
    retry: 'PLPayScalesService.getPayScales: Retrying request.',
    failure: 'PLPayScalesService.getPayScales() failed.',
  });

  /** Empty if the gateway has no such list. Jobs that are paid by pay scales can't be chosen then. */
  getPayScales(): Observable<PayScale[] | undefined> {
    return this.read<{ payScales?: PayScale[] }>(JobPath.payScales).pipe(
      map(body => body?.payScales),
      catchError((error: { status?: number }) => {
        // A 404 ends as a successful empty list, so LoadPayScalesSuccess follows and the form's
        // other lists stay usable. Other errors are thrown again and reach the effect as a
        // failure.
        if (error.status === 404) return of([]);
        throw error;
      }),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class GenericCodesService {
  private readonly read = injectLoggedRead({
    retry: 'GenericCodesService.getGenericCodes: Retrying request.',
    failure: 'GenericCodesService.getGenericCodes() failed.',
  });

  getGenericCodes(codeType: GenericCodeType): Observable<Code[] | undefined> {
    return this.read<{ codes?: Code[] }>(JobPath.genericCodes, { params: { codeType } }).pipe(map(body => body?.codes));
  }
}
