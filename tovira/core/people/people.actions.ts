/*
 * These are the messages between the people screens, the effects that call the gateway and the
 * state built from the answers. A request action usually has a success and a failure counterpart,
 * and the payload repeats what is needed to match an answer to its request: the employee's id or
 * the search's `instanceId`. The creators contain no logic. The text in brackets is the action's
 * type, by which the store tells actions apart, so each has to be unique.
 */
import { withPayload } from '@frame/contracts';
import { createAction } from '@ngrx/store';
import type { EmployeeId } from './employee-id';
import type { CompanyRecord, EmployeeSummaryPage, EmployeeWithProfile } from './employee-records';
import type { TeamAssociation } from './employees-api';

/**
 * The default `unknown` adds nothing to the intersection, so a plain `OfEmployee` is just `{ id
 * }`.
 */
type OfEmployee<More = unknown> = { id: EmployeeId } & More;
/**
 * Several employees can be loading at once, so the error travels with the id it belongs to.
 * Failures of loads that exist once, such as the team's, carry the bare error.
 */
type Failure = OfEmployee<{ error: unknown }>;

export const PostLoginLoadMyself = createAction('[Post-Login] Load Myself');
export const HomePageInit = createAction('[Home Page] Init');
export const LoadMyself = createAction('[Myself] Load');
/**
 * Carries the summary record and the full profile together, as both come from one answer.
 */
export const LoadMyselfSuccess = createAction('[Myself] Load Success', withPayload<EmployeeWithProfile>());
export const LoadMyselfFail = createAction('[Myself] Load Fail', withPayload<unknown>());
export const ClearMyselfInfo = createAction('[Myself] Clear Info');
export const PeopleReinitialize = createAction('[People] Reinitialize all keys under /people');

export const LoadCompanies = createAction('[Company API] Load Companies', withPayload<{ coids: string[] }>());
export const LoadCompaniesSuccess = createAction(
  '[Company API] Load Companies Success',
  withPayload<CompanyRecord[]>(),
);
export const LoadCompaniesFail = createAction('[Company API] Load Companies Fail', withPayload<unknown>());
/** Loads the company of any employee. @public */
export const LoadCompany = createAction('[Company API] Load Company', withPayload<OfEmployee>());
/**
 * The company is identified by the record's own id; the employee it was loaded for isn't repeated
 * here, whereas the failure does name them.
 */
export const LoadCompanySuccess = createAction('[Company API] Load Company Success', withPayload<CompanyRecord>());
export const LoadCompanyFail = createAction('[Company API] Load Company Fail', withPayload<Failure>());

export const EmployeeApiLoadEmployee = createAction('[Employee API] Load Employee', withPayload<OfEmployee>());
export const EmployeeApiLoadEmployeeSuccess = createAction(
  '[Employee API] Load Employee Success',
  withPayload<EmployeeWithProfile>(),
);
export const EmployeeApiLoadEmployeeFail = createAction('[Employee API] Load Employee Fail', withPayload<Failure>());

/**
 * `filterOrgChartExclusions` is required, so each caller has to decide. Without a `limit`, the
 * request uses the default page size.
 */
interface RelationRequest {
  id: EmployeeId;
  page: number;
  limit?: number;
  filterOrgChartExclusions: boolean;
}
/**
 * `page` stays required but has no effect together with `focusEeid`: it is then left out of the
 * query, and the response says which page it is.
 */
export interface DirectReportRequest extends RelationRequest {
  /** Loads the page of the list that contains this employee. */
  focusEeid?: string;
}

export const EmployeeApiLoadManager = createAction('[Employee API] Load Manager', withPayload<RelationRequest>());
/**
 * The response doesn't show whether exclusions were filtered, so the flag of the request is passed
 * along.
 */
export const EmployeeApiLoadManagerSuccess = createAction(
  '[Employee API] Load Manager Success',
  withPayload<OfEmployee<{ response: EmployeeSummaryPage; filterOrgChartExclusions: boolean }>>(),
);
export const EmployeeApiLoadManagerFail = createAction('[Employee API] Load Manager Fail', withPayload<Failure>());

export const EmployeeApiLoadDirectReport = createAction(
  '[Employee API] Load Direct Report',
  withPayload<DirectReportRequest>(),
);
/**
 * The response's own `page` and `limit` give the position of its employees: page 2 with a limit of
 * 2 begins at index 2.
 */
export const EmployeeApiLoadDirectReportSuccess = createAction(
  '[Employee API] Load Direct Report Success',
  withPayload<OfEmployee<{ response: EmployeeSummaryPage; focusEeid?: string }>>(),
);
export const EmployeeApiLoadDirectReportFail = createAction(
  '[Employee API] Load Direct Report Fail',
  withPayload<Failure>(),
);

export const ReportingLinesOutdated = createAction('[People] Reporting Lines Outdated');

/** Checks whether the signed-in user manages the employee. */
export const LoadManagerRelation = createAction('[Employee API] Load Manager Relation', withPayload<OfEmployee>());
/**
 * Not being the manager is an answer, not a failure: `getTeamAssociation` turns a 4xx response
 * into `isManager: false`.
 */
export const LoadManagerRelationSuccess = createAction(
  '[Employee API] Load Manager Relation Success',
  withPayload<OfEmployee<{ association: TeamAssociation }>>(),
);
export const LoadManagerRelationFail = createAction(
  '[Employee API] Load Manager Relation Fail',
  withPayload<Failure>(),
);

/**
 * `photoUrl` is an object URL of a downloaded picture. It stops working once the cache revokes it,
 * so records must drop it when the picture is removed.
 */
export interface CachedPhoto {
  id: EmployeeId;
  photoUrl: string;
}
/**
 * Takes a list because downloads are collected until a second has passed without a new one, which
 * spares the records an update for each avatar.
 */
export const EmployeePhotosCached = createAction(
  '[Employee Photos] Cached',
  withPayload<{ cachedPhotos: CachedPhoto[] }>(),
);
/**
 * Removal goes by person, not by company: for `7|C1`, the cached picture of `7|C2` goes as well.
 */
export const EmployeePhotoRemoved = createAction('[Employee Photos] Removed From Cache', withPayload<OfEmployee>());

// Their `id` is the route's: "myself" or a complete id.
export const NavigatedToPersonHub = createAction('[Person Hub Page] Navigated', withPayload<OfEmployee>());
export const NavigatedToPersonal = createAction('[Personal Page] Navigated', withPayload<OfEmployee>());
export const NavigatedToEmployment = createAction('[Employment Page] Navigated', withPayload<OfEmployee>());
export const NavigatedToPersonTerminationInfo = createAction(
  '[Termination Info Page] Navigated',
  withPayload<OfEmployee>(),
);
export const NavigatedToPhotoDetails = createAction('[Photo Details Page] Navigated', withPayload<OfEmployee>());
/**
 * Exported separately so that the action can be recognised by its text without the creator; the
 * shared constant keeps the two equal.
 */
export const NAVIGATED_TO_LICENSES_LIST_PAGE = '[Licenses List Page] Navigated';
export const NavigatedToLicensesListPage = createAction(NAVIGATED_TO_LICENSES_LIST_PAGE, withPayload<OfEmployee>());

/**
 * Has no page number, since the next page follows from what is already loaded. It has no effect
 * while a page is loading.
 */
export const TeamLoadMore = createAction('[Team] Load More');
/**
 * Starts again at page 1 and cancels an open request for a further page.
 */
export const TeamRefresh = createAction('[Team] Refresh', withPayload<{ noCache: boolean }>());
export const TeamLoadSuccess = createAction('[Team API] Load Success', withPayload<EmployeeSummaryPage>());
export const TeamLoadFail = createAction('[Team API] Load Fail', withPayload<unknown>());

/** Each screen that searches has an `instanceId` of its own. An empty query ends its search. */
export const SearchPeople = createAction(
  '[People Search] Search',
  withPayload<{ instanceId: string; query: string }>(),
);
export const SearchPeopleLoadMore = createAction('[People Search] Load More', withPayload<{ instanceId: string }>());
/**
 * The `instanceId` leads the response back to the screen that asked, so that searches open at the
 * same time keep separate results.
 */
export const SearchPeopleSuccess = createAction(
  '[People Search API] Search Success',
  withPayload<{ instanceId: string; response: EmployeeSummaryPage }>(),
);
export const SearchPeopleFail = createAction(
  '[People Search API] Search Fail',
  withPayload<{ instanceId: string; error: unknown }>(),
);
