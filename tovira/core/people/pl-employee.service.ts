import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthActions, LoggerService, apiBaseUrl$, environment } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { GatewayClient, mayPass, type GatewayPath } from '@frame/http';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  Subject,
  buffer,
  catchError,
  combineLatest,
  debounceTime,
  defer,
  filter,
  finalize,
  map,
  of,
  share,
  switchMap,
  take,
  takeUntil,
  tap,
  throwError,
  type Observable,
  type OperatorFunction,
} from 'rxjs';
import type { EmployeePhotoProvider } from '../../ui/person-avatar/employee-photo-provider';
import { employeeDataFeature } from './employee-data.slice';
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
import {
  composeNames,
  normalizeJobInfo,
  normalizeSalaryInfo,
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
  type EmployeePage,
  type EmployeeRelation,
  type EmployeeSummary,
  type EmploymentAnswer,
  type ProfileAnswer,
  type TeamAssociation,
} from './employees-api';
import { MyselfDataService } from './myself-data.service';
import { PersonHubViewMode, TeamProductViewFlags } from './people-constants';
import { EmployeePhotoRemoved, EmployeePhotosCached, type CachedPhoto } from './people.actions';

/** Debounce time for telling the store about new pictures, in ms. */
const PHOTO_BATCH_REST = 1000;

const photoKey = (id: EmployeeId, photoId?: string | null) => (photoId ? `${id}:${photoId}` : id);

interface EmployeeSearchFilter {
  query: string;
  page?: number;
  limit?: number;
}

/** The client of the gateway's employee endpoints, with the app's photo cache. */
@Injectable({ providedIn: 'root' })
export class PLEmployeeService implements EmployeePhotoProvider {
  private readonly gateway = inject(GatewayClient);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly logger = inject(LoggerService);
  private readonly myself = inject(MyselfDataService);
  private readonly pageSize = inject(environment).defaultPageSize;
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  private readonly storedEmployees = this.store.selectSignal(employeeDataFeature.selectEmployees);

  private readonly photoUrlCache = new Map<string, string>();
  /** Photo keys of employees who have no picture. */
  private readonly withoutPhoto = new Set<string>();
  private readonly activePhotoRequests = new Map<string, Observable<string | null>>();
  private readonly photoCached$ = new Subject<CachedPhoto>();

  // For code that gets this service injected and handles ids. Other code imports the functions from `employee-id`.
  readonly validateIdFormat = validateIdFormat;
  readonly extractIds = extractIds;
  readonly makeUniqueId = makeUniqueId;
  readonly isSamePersonById = isSamePersonById;
  readonly isSamePerson = isSamePerson;

  constructor() {
    this.photoCached$
      .pipe(buffer(this.photoCached$.pipe(debounceTime(PHOTO_BATCH_REST))), takeUntilDestroyed())
      .subscribe(photos => {
        const kept = new Set(this.photoUrlCache.values());
        const cachedPhotos = photos.filter(({ photoUrl }) => kept.has(photoUrl));
        if (cachedPhotos.length) this.store.dispatch(EmployeePhotosCached({ cachedPhotos }));
      });
    this.signedOut$.pipe(takeUntilDestroyed()).subscribe(() => this.releasePhotos(() => true));
  }

  withMobileGateway<T>(step: OperatorFunction<string, T>): Observable<T> {
    return this.gatewayUrl$.pipe(take(1), step);
  }

  /** Emits one id; for "myself", once the signed-in employee is known. */
  getCompleteEmployeeId(id: EmployeeId): Observable<EmployeeId> {
    return id === MYSELF ? this.getMyId() : of(id);
  }

  getMyId(): Observable<EmployeeId> {
    return this.myself.getMyId().pipe(filter(Boolean), take(1));
  }

  getEmployeeProfile(id: EmployeeId): Observable<ProfileAnswer | null> {
    return this.read<ProfileAnswer | null>('getEmployeeProfile', EmployeePath.profile, id).pipe(
      map(profile => profile && this.withCompletePhoneNumbers(profile)),
    );
  }

  getEmployee(id: EmployeeId): Observable<EmployeeWithProfile> {
    return this.getEmployeeProfile(id).pipe(
      filter(Boolean),
      switchMap(answer => {
        const { eeid, companyId, homeCompanyId, otherCompanies, photoId } = answer;
        const completeId = makeUniqueId(eeid, companyId);
        const companies = [companyId, ...(otherCompanies ?? []).map(company => company.companyId)];
        return this.getEmployeePhoto(completeId, photoId === '' ? undefined : photoId).pipe(
          map(photoUrl => ({
            employee: { ...this.normalizeEmployeeSummary({ ...answer, coid: companyId }), photoUrl },
            profile: { id: completeId, defaultCompanyId: homeCompanyId, companies, loadedOn: Date.now(), ...answer },
          })),
        );
      }),
    );
  }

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
    const query = {
      limit: limit || null,
      employeeCoid: coid || null,
      focusEeid: focusEeid || null,
      page: focusEeid ? null : page || null,
      filterOrgChartExclusions: filterOrgChartExclusions || null,
    };
    return this.gateway
      .get<EmployeePage>(EmployeePath.relation, { params: { eeid, relation }, query, retry: false })
      .pipe(map(answer => this.normalizeEmployeeSummaryPagedResponse(answer)));
  }

  getTeamMembers(page: number, noCache: boolean): Observable<EmployeeSummaryPage> {
    const params = { eeid: MYSELF, relation: 'directreports' };
    return this.gateway
      .get<EmployeePage>(EmployeePath.relation, {
        params,
        query: { limit: this.pageSize, page, noCache: noCache || null },
      })
      .pipe(map(answer => this.normalizeEmployeeSummaryPagedResponse(answer)));
  }

  /** Only a 4xx response means that the user isn't the employee's manager; other errors are passed on. */
  getTeamAssociation(id: EmployeeId): Observable<TeamAssociation> {
    return this.read<TeamAssociation>('getTeamAssociation', EmployeePath.teamAssociation, id).pipe(
      catchError((error: unknown) =>
        mayPass(error) ? throwError(() => error) : of({ isManager: false, isDirectReport: false }),
      ),
    );
  }

  search({ query, page = 1, limit = this.pageSize }: EmployeeSearchFilter): Observable<EmployeeSummaryPage> {
    return this.flags.isOn('ENABLE_TERMINATION_FILER').pipe(
      take(1),
      switchMap(withTerminated =>
        this.gateway.get<EmployeePage>(withTerminated ? EmployeePath.searchWithTerminated : EmployeePath.search, {
          query: { query, page, limit },
          retry: this.loggedRetry('search'),
        }),
      ),
      tap({
        error: (error: HttpErrorResponse) => {
          if (error.status !== 404)
            this.logger.info('PLEmployeeService.search. Employee service error response', { error });
        },
      }),
      map(answer => this.normalizeEmployeeSummaryPagedResponse(answer)),
    );
  }

  getCompanyForEmployee(id: EmployeeId): Observable<CompanyRecord> {
    const { eeid, coid } = extractIds(id);
    return this.gateway
      .get<CompanyAnswer>(EmployeePath.company, {
        params: { eeid: eeid || MYSELF, coid: coid || '_home' },
        retry: false,
      })
      .pipe(map(({ companyId, companyName, country }) => ({ id: companyId, name: companyName, country })));
  }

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
   * The picture's object URL, downloaded once per sign-in. Null if there is none or the download fails.
   * @param photoId null for an employee without a picture; defaults to the one in the store
   */
  getEmployeePhoto(id: EmployeeId, photoId = this.storedEmployees()[id]?.photoId): Observable<string | null> {
    return defer(() => {
      const known = this.getKnownPhoto(id, photoId);
      if (known !== undefined) return of(known);
      const key = photoKey(id, photoId);
      const request = this.activePhotoRequests.get(key) ?? this.downloadPhoto(id, photoId);
      this.activePhotoRequests.set(key, request);
      return request;
    });
  }

  getKnownPhoto(id: EmployeeId, photoId = this.storedEmployees()[id]?.photoId): string | null | undefined {
    const key = photoKey(id, photoId);
    return photoId === null || this.withoutPhoto.has(key) ? null : this.photoUrlCache.get(key);
  }

  /** Call this after a picture has changed, then load the employee again. */
  removeEmployeePhotoFromCache(id: EmployeeId): void {
    this.store.dispatch(EmployeePhotoRemoved({ id }));
    this.releasePhotos(key => {
      if (!isSamePersonById(key, id)) return false;
      this.logger.debug(`PLEmployeeService: Photo for employee ${id} removed from cache.`);
      return true;
    });
  }

  normalizeEmployeeSummaryPagedResponse(answer: EmployeePage): EmployeeSummaryPage {
    return { ...answer, employees: answer.employees.map(summary => this.normalizeEmployeeSummary(summary)) };
  }

  normalizeEmployeeSummary(summary: EmployeeSummary): EmployeeRecord {
    const { firstName, lastName, jobTitle, directReports, photoId, terminationInfo } = summary;
    const id = makeUniqueId(summary.eeid, summary.coid);
    const names = composeNames(summary);
    return {
      id,
      ...names,
      fullName: summary.fullName || names.fullName,
      firstName,
      lastName,
      jobTitle,
      directReports,
      photoId,
      photoUrl: this.photoUrlCache.get(photoKey(id, photoId)) ?? null,
      companyId: summary.coid,
      employmentStatus: summary.employmentStatus?.toUpperCase() || null,
      terminationInfo: terminationInfo ? { terminationDate: terminationInfo.terminationDate ?? null } : null,
      loadedOn: Date.now(),
    };
  }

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

  private loggedRetry(operation: string) {
    return {
      onRetry: (error: unknown) => this.logger.info(`PLEmployeeService.${operation}: Retrying request.`, { error }),
    };
  }

  private withCompletePhoneNumbers(profile: ProfileAnswer): ProfileAnswer {
    if (!profile.phoneNumbers) return profile;
    const { employeeId, companyId, companyCountryCode } = profile;
    const phoneNumbers = profile.phoneNumbers
      .filter(phone => phone?.number)
      .map(phone => {
        if (phone.countryCode) return phone;
        this.logger.info(`${phone.type} phone number for ${employeeId}|${companyId} is missing country code`);
        return { ...phone, countryCode: companyCountryCode || 'USA' };
      });
    return { ...profile, phoneNumbers };
  }

  private downloadPhoto(id: EmployeeId, photoId?: string | null): Observable<string | null> {
    const { eeid, coid } = extractIds(id);
    const key = photoKey(id, photoId);
    return this.gateway
      .getBlob(EmployeePath.photo, { params: { eeid }, query: { coid: coid || null, photoId }, retry: false })
      .pipe(
        takeUntil(this.signedOut$),
        map((photo: Blob | null) => {
          if (!photo?.type.startsWith('image/')) return null;
          const photoUrl = URL.createObjectURL(photo);
          this.photoUrlCache.set(key, photoUrl);
          this.photoCached$.next({ id, photoUrl });
          return photoUrl;
        }),
        catchError(({ status }: HttpErrorResponse) => {
          if (status === 404) this.withoutPhoto.add(key);
          return of(null);
        }),
        finalize(() => this.activePhotoRequests.delete(key)),
        share(),
      );
  }

  private releasePhotos(isReleased: (key: string) => boolean): void {
    for (const [key, url] of this.photoUrlCache) {
      if (!isReleased(key)) continue;
      URL.revokeObjectURL(url);
      this.photoUrlCache.delete(key);
    }
    for (const key of this.withoutPhoto) if (isReleased(key)) this.withoutPhoto.delete(key);
  }
}
