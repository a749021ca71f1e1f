/*
 * This service turns calls about employees into gateway requests and the differing answers of the
 * gateways into uniform records. An id such as `2|C1` is split into the employee and company parts
 * for the request and rebuilt from the answer. Single-employee reads mostly go through `read`,
 * which waits for the base URL and logs failures; lists end in
 * `normalizeEmployeeSummaryPagedResponse`, which fills in missing paging data. Pictures come from
 * a shared cache, and the id behind "myself" comes from `MyselfDataService`. It stores no answers
 * itself; the store is read just to choose the view of a person's hub.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LoggerService, apiBaseUrl$, environment } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { GatewayClient, isTemporaryFailure, type GatewayPath } from '@frame/http';
import { Store } from '@ngrx/store';
import {
  catchError,
  combineLatest,
  filter,
  map,
  of,
  switchMap,
  take,
  tap,
  throwError,
  type Observable,
  type OperatorFunction,
} from 'rxjs';
import { selectTeamAssociationById } from './employee-data.selectors';
import {
  MYSELF,
  extractIds,
  isSamePerson,
  isSamePersonById,
  makeUniqueId,
  validateIdFormat,
  type EmployeeId,
} from './employee-id';
import { EmployeePhotoCache } from './employee-photo-cache';
import {
  composeNames,
  normalizeJobInfo,
  normalizeSalaryInfo,
  terminationOf,
  type CompanyRecord,
  type EmployeeRecord,
  type EmployeeSummaryPage,
  type EmployeeWithProfile,
  type EmploymentInfo,
} from './employee-records';
import {
  EmployeePath,
  type CompanyAnswer,
  type EditProfileRequest,
  type EmployeePageAnswer,
  type EmployeeRelation,
  type EmployeeSummary,
  type EmploymentAnswer,
  type ProfileAnswer,
  type TeamAssociation,
} from './employees-api';
import { MyselfDataService } from './myself-data.service';
import { PersonHubViewMode, TeamProductViewFlags } from './people-constants';

interface EmployeeSearchFilter {
  query: string;
  page?: number;
  limit?: number;
}

/** Some gateways send numbers as ids. */
const withTextIds = ({ eeid, companyId, homeCompanyId, otherCompanies, ...profile }: ProfileAnswer): ProfileAnswer => ({
  ...profile,
  eeid: String(eeid),
  companyId: String(companyId),
  homeCompanyId: String(homeCompanyId),
  otherCompanies: otherCompanies
    ?.filter(company => company?.companyId)
    .map(company => ({ ...company, companyId: String(company.companyId) })),
});

/** Some gateways send empty entries in lists, or entries without a type. */
const typedEntries = <Entry extends { type: string }>(list: Entry[] | undefined): Entry[] | undefined =>
  list?.filter(Boolean).map(entry => (entry.type ? entry : { ...entry, type: '' }));

/**
 * Has to run before `withCompletePhoneNumbers`, which destructures each phone and would throw on a
 * null entry. A list that is absent stays undefined, so "not sent" remains distinct from "empty".
 */
const withWholeEntries = (profile: ProfileAnswer): ProfileAnswer => ({
  ...profile,
  emails: typedEntries(profile.emails),
  phoneNumbers: typedEntries(profile.phoneNumbers),
  addresses: typedEntries(profile.addresses),
  orgLevels: profile.orgLevels?.filter(Boolean),
});

/** The client of the gateway's employee endpoints. */
@Injectable({ providedIn: 'root' })
export class PLEmployeeService {
  private readonly gateway = inject(GatewayClient);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly logger = inject(LoggerService);
  private readonly myself = inject(MyselfDataService);
  private readonly pageSize = inject(environment).defaultPageSize;
  /**
   * Empty values are skipped, so work that depends on the URL waits until there is one.
   */
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));
  private readonly photos = inject(EmployeePhotoCache);

  // For code that gets this service injected and handles ids. Other code imports the functions from `employee-id`.
  readonly validateIdFormat = validateIdFormat;
  readonly extractIds = extractIds;
  readonly makeUniqueId = makeUniqueId;
  readonly isSamePersonById = isSamePersonById;
  readonly isSamePerson = isSamePerson;

  /**
   * Takes the URL once, so a later change of it doesn't restart the step or send its request
   * again.
   */
  withMobileGateway<T>(step: OperatorFunction<string, T>): Observable<T> {
    return this.gatewayUrl$.pipe(take(1), step);
  }

  /** Emits one id; for "myself", once the signed-in employee is known. */
  getCompleteEmployeeId(id: EmployeeId): Observable<EmployeeId> {
    return id === MYSELF ? this.getMyId() : of(id);
  }

  /**
   * Waits without an error while nobody is signed in, then emits one id and completes. Requests
   * built on it are therefore delayed, not rejected.
   */
  getMyId(): Observable<EmployeeId> {
    return this.myself.getMyId().pipe(filter(Boolean), take(1));
  }

  /**
   * The order matters: ids become text first, then empty list entries go, and then the phones are
   * completed. A null answer is passed on for the caller to handle.
   */
  getEmployeeProfile(id: EmployeeId): Observable<ProfileAnswer | null> {
    return this.read<ProfileAnswer | null>('getEmployeeProfile', EmployeePath.profile, id).pipe(
      map(profile => profile && this.withCompletePhoneNumbers(withWholeEntries(withTextIds(profile)))),
    );
  }

  /**
   * Emits nothing until the cache has answered about the picture. An empty `photoId` is passed as
   * undefined, as if the profile hadn't mentioned one, while null is passed on unchanged.
   */
  getEmployee(id: EmployeeId): Observable<EmployeeWithProfile> {
    return this.getEmployeeBeforePhoto(id).pipe(
      switchMap(({ employee, profile }) =>
        this.getEmployeePhoto(employee.id, profile.photoId === '' ? undefined : profile.photoId).pipe(
          map(photoUrl => ({ employee: { ...employee, photoUrl }, profile })),
        ),
      ),
    );
  }

  /** The same without waiting for the picture, which is null unless it is known. Avatars load it by themselves. */
  getEmployeeBeforePhoto(id: EmployeeId): Observable<EmployeeWithProfile> {
    // With an empty answer, the stream completes without emitting, so callers can't count on a
    // value.
    return this.getEmployeeProfile(id).pipe(
      filter(Boolean),
      map(answer => {
        const { eeid, companyId, homeCompanyId, otherCompanies } = answer;
        const completeId = makeUniqueId(eeid, companyId);
        // The company of this profile comes first. `C1` with `otherCompanies` of `C2` gives
        // `['C1', 'C2']`.
        const companies = [companyId, ...(otherCompanies ?? []).map(company => company.companyId)];
        // Summaries name the company `coid`, profiles `companyId`, hence the renaming for the
        // shared normaliser. The answer is spread last into the profile, so its own fields win
        // over computed ones of the same name.
        return {
          employee: this.normalizeEmployeeSummary({ ...answer, coid: companyId }),
          profile: { id: completeId, defaultCompanyId: homeCompanyId, companies, loadedOn: Date.now(), ...answer },
        };
      }),
    );
  }

  /**
   * Absent job info becomes null without reaching its normaliser, while the salary normaliser is
   * called in either case.
   */
  getEmploymentInfo(id: EmployeeId): Observable<EmploymentInfo> {
    return this.read<EmploymentAnswer>('getEmploymentInfo', EmployeePath.employment, id).pipe(
      map(({ jobInfo, salaryInfo }) => ({
        salaryInfo: normalizeSalaryInfo(salaryInfo),
        jobInfo: jobInfo ? normalizeJobInfo(jobInfo) : null,
      })),
    );
  }

  getDirectReports(
    id: EmployeeId,
    page = 1,
    limit = this.pageSize,
    focusEeid: string | null = null,
    filterOrgChartExclusions = false,
  ): Observable<EmployeeSummaryPage> {
    return this.getRelatedEmployees('directreports', id, page, limit, focusEeid, filterOrgChartExclusions);
  }

  /** The direct manager comes first. */
  getManagers(
    id: EmployeeId,
    page = 1,
    limit = this.pageSize,
    filterOrgChartExclusions = false,
  ): Observable<EmployeeSummaryPage> {
    return this.getRelatedEmployees('managers', id, page, limit, null, filterOrgChartExclusions);
  }

  /** With a `focusEeid`, the gateway returns the page that contains that employee. */
  getRelatedEmployees(
    relation: EmployeeRelation,
    id: EmployeeId,
    page = 1,
    limit = this.pageSize,
    focusEeid: string | null = null,
    filterOrgChartExclusions = false,
  ): Observable<EmployeeSummaryPage> {
    const { eeid, coid } = extractIds(id);
    // A null value leaves the parameter out of the URL. `1|C1` with page 1 and limit 30 gives
    // `1/directreports?limit=30&employeeCoid=C1&page=1`; with a `focusEeid`, that replaces `page`.
    // A filter that is off isn't sent either.
    const query = {
      limit: limit || null,
      employeeCoid: coid || null,
      focusEeid: focusEeid || null,
      page: focusEeid ? null : page || null,
      filterOrgChartExclusions: filterOrgChartExclusions || null,
    };
    // An employee without relations may get an empty response, which arrives as null and becomes
    // an empty page. The requested page and limit are used where the answer doesn't state its own.
    return this.gateway
      .get<EmployeePageAnswer | null>(EmployeePath.relation, {
        params: { eeid, relation },
        query,
        retry: false,
        mayBeEmpty: true,
      })
      .pipe(map(answer => this.normalizeEmployeeSummaryPagedResponse(answer, { page, limit })));
  }

  /**
   * Uses `myself` in the path, so it needn't wait until the signed-in employee's id is known.
   * `noCache` is sent only when it is true.
   */
  getTeamMembers(page: number, noCache: boolean): Observable<EmployeeSummaryPage> {
    const params = { eeid: MYSELF, relation: 'directreports' };
    return this.gateway
      .get<EmployeePageAnswer | null>(EmployeePath.relation, {
        params,
        query: { limit: this.pageSize, page, noCache: noCache || null },
        mayBeEmpty: true,
      })
      .pipe(map(answer => this.normalizeEmployeeSummaryPagedResponse(answer, { page })));
  }

  /** Only a 4xx response means that the user isn't the employee's manager; other errors are passed on. */
  getTeamAssociation(id: EmployeeId): Observable<TeamAssociation> {
    // `read` has already logged the error when it is caught here. Answering a refusal with both
    // fields false gives waiting code a definite result; passing on a temporary failure keeps it
    // from being mistaken for "not the manager".
    return this.read<TeamAssociation>('getTeamAssociation', EmployeePath.teamAssociation, id).pipe(
      catchError((error: unknown) =>
        isTemporaryFailure(error) ? throwError(() => error) : of({ isManager: false, isDirectReport: false }),
      ),
    );
  }

  search({ query, page = 1, limit = this.pageSize }: EmployeeSearchFilter): Observable<EmployeeSummaryPage> {
    // The flag is read once per search. Without `take(1)`, a later change of the flag would send
    // the same search again.
    return this.flags.isOn('ENABLE_TERMINATION_FILER').pipe(
      take(1),
      switchMap(withTerminated =>
        this.gateway.get<EmployeePageAnswer | null>(
          withTerminated ? EmployeePath.searchWithTerminated : EmployeePath.search,
          { query: { query, page, limit }, retry: this.loggedRetry('search'), mayBeEmpty: true },
        ),
      ),
      tap({
        // This only logs: the error, including a 404, still reaches the caller.
        error: (error: HttpErrorResponse) => {
          if (error.status !== 404)
            this.logger.info('PLEmployeeService.search. Employee service error response', { error });
        },
      }),
      map(answer => this.normalizeEmployeeSummaryPagedResponse(answer, { page, limit })),
    );
  }

  /**
   * Both parts of the id are path segments and can't be left empty, so a missing employee becomes
   * `myself` and a missing company `_home`.
   */
  getCompanyForEmployee(id: EmployeeId): Observable<CompanyRecord> {
    const { eeid, coid } = extractIds(id);
    return this.gateway
      .get<CompanyAnswer>(EmployeePath.company, {
        params: { eeid: eeid || MYSELF, coid: coid || '_home' },
        retry: false,
      })
      .pipe(map(({ companyId, companyName, country }) => ({ id: String(companyId), name: companyName, country })));
  }

  /**
   * The signed-in employee's id has to be known first, because a request about oneself is posted
   * under `myself` and one about somebody else under their `eeid`. Until then nothing is sent.
   */
  submitEditProfileRequest<Answer = unknown, Request extends EditProfileRequest = EditProfileRequest>(
    request: Request,
  ): Observable<Answer> {
    const { eeid } = request.profile;
    return this.getMyId().pipe(
      switchMap(myId =>
        this.gateway.post<Answer>(EmployeePath.editProfile, request, {
          params: { eeid: isSamePersonById(eeid, myId) ? MYSELF : eeid },
          headers: { 'High-Risk-Feature': 'true', 'Content-Type': 'application/json' },
        }),
      ),
    );
  }

  /** Waits until the store knows whether the user manages the employee. */
  getPersonHubViewMode(id: EmployeeId): Observable<PersonHubViewMode> {
    // This doesn't load the relation; something else has to, as opening the hub does. Until it is
    // in the store, `filter` holds the result back. For oneself, or without a team flag, the
    // relation isn't consulted and the profile view follows directly. `take(1)` keeps the view
    // from changing after that.
    return combineLatest([this.myself.isMyself(id), this.flags.hasAny(Object.values(TeamProductViewFlags))]).pipe(
      switchMap(([isMyself, hasTeam]) =>
        isMyself || !hasTeam ? of({ isManager: false }) : this.store.select(selectTeamAssociationById(id)),
      ),
      filter(Boolean),
      map(({ isManager }) => (isManager ? PersonHubViewMode.MANAGER : PersonHubViewMode.PROFILE)),
      take(1),
    );
  }

  /**
   * A missing picture and a failed download both give null, so callers can show their fallback
   * without handling errors.
   */
  getEmployeePhoto(id: EmployeeId, photoId?: string | null): Observable<string | null> {
    return this.photos.getEmployeePhoto(id, photoId);
  }

  /** Call this after a picture has changed, then load the employee again. */
  removeEmployeePhotoFromCache(id: EmployeeId): void {
    this.photos.removeEmployeePhotoFromCache(id);
  }

  /** @param asked for answers that don't say which page they are, or whether there are more */
  normalizeEmployeeSummaryPagedResponse(
    response: EmployeePageAnswer | null,
    asked: { page?: number; limit?: number } = {},
  ): EmployeeSummaryPage {
    const answer = response ?? {};
    const employees = (answer.employees ?? []).map(summary => this.normalizeEmployeeSummary(summary));
    // The answer's own values come first, then what was asked for, then the default. `||` also
    // skips a limit of 0, and the number of employees is the last resort.
    const { page = asked.page ?? 1, limit = asked.limit || this.pageSize || employees.length } = answer;
    // The number of employees up to the end of this page, assuming that the earlier pages were
    // full: page 2 with a limit of 2 and one employee gives (2 - 1) * 2 + 1 = 3.
    const count = (page - 1) * limit + employees.length;
    const { totalCount = count } = answer;
    // The gateway's own `hasMore` is preferred. Without it, a known total is compared with the
    // count: 3 of 3 means no more. Without a total, a full page suggests another: 30 employees at
    // a limit of 30 give true, 29 give false. A list that ends exactly on a full page thus leads
    // to one more request.
    const hasMore =
      answer.hasMore ?? (answer.totalCount === undefined ? employees.length >= limit : count < totalCount);
    return { employees, page, limit, totalCount, hasMore };
  }

  /**
   * Gives every list and profile the same record shape. The picture is filled in only if it has
   * already been downloaded; no download starts here. The gateway's full name is preferred to the
   * composed one, and a missing or empty status becomes null.
   */
  normalizeEmployeeSummary(summary: EmployeeSummary): EmployeeRecord {
    const { firstName, lastName, jobTitle, directReports, photoId } = summary;
    const id = makeUniqueId(summary.eeid, summary.coid);
    const names = composeNames(summary);
    return {
      id,
      ...names,
      fullName: summary.fullName || names.fullName,
      firstName,
      lastName,
      jobTitle: jobTitle ?? '',
      directReports: directReports ?? 0,
      photoId,
      photoUrl: this.photos.getDownloadedPhoto(id, photoId),
      companyId: String(summary.coid),
      employmentStatus: summary.employmentStatus?.toUpperCase() || null,
      terminationInfo: terminationOf(summary),
      loadedOn: Date.now(),
    };
  }

  /**
   * For `2|C1` and the profile path, this requests `2/profile?coid=C1`; without a company part,
   * `coid` is left out. The base URL is waited for and logged, but isn't passed to the client. A
   * repeated attempt is logged as info, the final failure as a warning, and the error then goes on
   * to the caller.
   */
  private read<T>(operation: string, path: GatewayPath, id: EmployeeId): Observable<T> {
    const { eeid, coid } = extractIds(id);
    return this.withMobileGateway(
      switchMap(gatewayUrl =>
        this.gateway
          .get<T>(path, { params: { eeid }, query: { coid: coid || null }, retry: this.loggedRetry(operation) })
          .pipe(
            tap({
              error: (error: unknown) =>
                this.logger.warn(`PLEmployeeService.${operation}() failed.`, {
                  error,
                  context: { id, eeid, coid, gatewayUrl },
                }),
            }),
          ),
      ),
    );
  }

  /**
   * Sets no number of attempts and no delay, so these remain up to the gateway client. Calls with
   * `retry: false` opt out instead.
   */
  private loggedRetry(operation: string) {
    return {
      onRetry: (error: unknown) => this.logger.info(`PLEmployeeService.${operation}: Retrying request.`, { error }),
    };
  }

  private withCompletePhoneNumbers(profile: ProfileAnswer): ProfileAnswer {
    if (!profile.phoneNumbers) return profile;
    const { employeeId, companyId, companyCountryCode } = profile;
    // Phones without a number go first, so that the conversion below can't turn a missing number
    // into the text "undefined". A numeric 5 becomes "5".
    const phoneNumbers = profile.phoneNumbers
      .filter(({ number }) => number)
      // Some gateways send numbers instead of texts.
      .map(phone => (typeof phone.number === 'string' ? phone : { ...phone, number: String(phone.number) }))
      .map(phone => {
        if (phone.countryCode) return phone;
        // The message names the type of phone and the employee, but not the number itself.
        this.logger.info(`${phone.type} phone number for ${employeeId}|${companyId} is missing country code`);
        // The company's country is the first choice, `USA` the last. The phone is copied, so the
        // gateway's answer isn't modified.
        return { ...phone, countryCode: companyCountryCode || 'USA' };
      });
    return { ...profile, phoneNumbers };
  }
}
