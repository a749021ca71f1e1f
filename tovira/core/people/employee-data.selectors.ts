/*
 * Derives views from the people store: the signed-in user's ids, records found by id, and company
 * countries. The slice keeps lists, teams and searches as ids only, so the selectors here join
 * them with `employees` to hand out records. Functions that take an id build a new memoized
 * selector on each call, so its cache lasts only as long as the caller keeps it. For single
 * lookups, null stands for an entry that the store doesn't hold.
 */
import { createSelector } from '@ngrx/store';
import { ALL_COMPANIES, employeeDataFeature } from './employee-data.slice';
import { MYSELF, extractIds, makeUniqueId, type EmployeeId } from './employee-id';
import type { CompanyRecord, EmployeeProfile } from './employee-records';

const {
  selectMyself,
  selectEmployees,
  selectProfiles,
  selectEmployeeErrors,
  selectManagers,
  selectDirectReports,
  selectTeam,
  selectTeamAssociationErrors,
  selectTeamAssociations,
  selectSearches,
  selectCompanies,
} = employeeDataFeature;

export const selectMyDefaultId = createSelector(selectMyself, ({ defaultId }) => defaultId);
/**
 * With the id "12|AB", this gives "12" and `selectMyCoid` gives "AB". Both are null until the
 * signed-in employee is known, so callers can tell "not yet" from a real id.
 */
export const selectMyEeid = createSelector(selectMyDefaultId, id => (id ? extractIds(id).eeid : null));
export const selectMyCoid = createSelector(selectMyDefaultId, id => (id ? extractIds(id).coid : null));
const selectHomeCompanyId = createSelector(selectMyself, ({ homeCompanyId }) => homeCompanyId);
/**
 * A missing list counts as zero companies, so the status is true only from the second company on.
 */
export const selectMulticompanyStatus = createSelector(selectMyself, ({ companyIds }) => (companyIds?.length ?? 0) > 1);

/** The id under which the store keeps an employee. Empty for "myself" until the signed-in employee is known. */
export const selectCompleteId = (id: EmployeeId) =>
  createSelector(selectMyDefaultId, myId => (id === MYSELF ? myId : id));

/**
 * `myself` is replaced by the real id first, since records are stored under "<eeid>|<coid>".
 */
export const selectEmployeeById = (id: EmployeeId) =>
  createSelector(selectEmployees, selectCompleteId(id), (employees, key) => employees[key] ?? null);
export const selectProfileById = (id: EmployeeId) =>
  createSelector(selectProfiles, selectCompleteId(id), (profiles, key) => profiles[key] ?? null);
/**
 * If the user's own record fails to load, there is no id under which to store the error. It is in
 * `myself.error` then, and is returned as long as the key is empty.
 */
export const selectEmployeeErrorById = (id: EmployeeId) =>
  createSelector(
    selectEmployeeErrors,
    selectCompleteId(id),
    selectMyself,
    (errors, key, myself) => (key ? errors[key] : myself.error) ?? null,
  );

/**
 * Gives out a function so that one subscription can serve many employees. It returns null for an
 * employee without a manager as well as for one whose manager hasn't loaded;
 * `selectManagersLoadedLookup` tells the two apart. The id is used as it is: `myself` is not
 * replaced here.
 */
export const selectManagerLookup = createSelector(
  selectManagers,
  selectEmployees,
  (managers, employees) => (id: EmployeeId) => employees[managers[id]?.managerId ?? ''] ?? null,
);
/**
 * A failed load leaves an entry too, so true means "answered", not "succeeded". `getLoadedManager`
 * in the service needs this to get as far as the error.
 */
export const selectManagersLoadedLookup = createSelector(
  selectManagers,
  managers => (id: EmployeeId) => !!managers[id],
);
export const selectManagerErrorById = (id: EmployeeId) =>
  createSelector(selectManagers, managers => managers[id]?.error ?? null);

const selectReportsEntry = (id: EmployeeId) => createSelector(selectDirectReports, reports => reports[id]);
/**
 * Keeps the positions: an id that hasn't loaded becomes undefined instead of being dropped, so
 * index 23 here is index 23 of the complete list.
 */
export const selectDirectReportsById = (id: EmployeeId) =>
  createSelector(
    selectReportsEntry(id),
    selectEmployees,
    (entry, employees) => entry?.ids.map(key => employees[key ?? '']) ?? null,
  );
export const selectDirectReportsErrorById = (id: EmployeeId) =>
  createSelector(selectReportsEntry(id), entry => entry?.error ?? null);

/**
 * The assertion holds because the reducer adds a page's records in the same step as its ids, and
 * removes records only by resetting the whole state.
 */
export const selectTeamMembers = createSelector(selectTeam, selectEmployees, ({ value: ids }, employees) =>
  ids.map(id => employees[id]!),
);
/**
 * Compares the `eeid` alone, so a member is found whichever company their id names. Only pages
 * that have loaded are searched.
 */
export const selectTeamMemberId = (eeid: string) =>
  createSelector(selectTeam, ({ value: ids }) => ids.find(id => extractIds(id).eeid === eeid) ?? null);
/** Finds people whose record names no company. Those that the store doesn't know are taken to be in the user's own. */
export const selectIdLookup = createSelector(selectEmployees, selectMyCoid, (employees, myCoid) => {
  // If a person is stored under several companies, the last of their ids wins.
  const known = new Map(Object.keys(employees).map(id => [extractIds(id).eeid, id]));
  return (eeid: string | undefined): EmployeeId | null => {
    if (!eeid || !myCoid) return null;
    // For "7" and the user's company "A", "7|A" is taken if it is stored. Otherwise a stored "7|B"
    // is used, and if there is none, "7|A" after all.
    const id = makeUniqueId(eeid, myCoid);
    return employees[id] ? id : (known.get(String(eeid)) ?? id);
  };
});
export const selectTeamAssociationById = (id: EmployeeId) =>
  createSelector(selectTeamAssociations, associations => associations[id] ?? null);
export const selectTeamAssociationErrorById = (id: EmployeeId) =>
  createSelector(selectTeamAssociationErrors, errors => errors[id] ?? null);

const selectSearch = (instanceId: string) => createSelector(selectSearches, searches => searches[instanceId]);
/**
 * The result is empty both for an unknown search and for one without matches, so read it together
 * with the loading and error selectors.
 */
export const selectSearchResults = (instanceId: string) =>
  createSelector(selectSearch(instanceId), selectEmployees, (search, employees) =>
    (search?.value ?? []).map(id => employees[id]!),
  );
export const selectSearchLoading = (instanceId: string) =>
  createSelector(selectSearch(instanceId), search => !!search?.loading);
export const selectSearchHasMore = (instanceId: string) =>
  createSelector(selectSearch(instanceId), search => !!search?.next);
export const selectSearchError = (instanceId: string) =>
  createSelector(selectSearch(instanceId), search => search?.error ?? null);

const selectCompanyMap = createSelector(selectCompanies, ({ byCoid }) => byCoid);
export const selectAllCompanies = createSelector(selectCompanyMap, companies =>
  Object.values(companies).filter(company => !!company),
);
export const selectCompanyByCoid = (coid: string) =>
  createSelector(selectCompanyMap, companies => companies[coid] ?? null);
export const selectHomeCompany = createSelector(
  selectCompanyMap,
  selectHomeCompanyId,
  (companies, coid) => companies[coid] ?? null,
);

/**
 * The gateway may tell the country in the profile or only with the company. If it doesn't, it is the USA, as for phone
 * numbers.
 */
const countryOf = (profile: EmployeeProfile, company: CompanyRecord | null | undefined) =>
  profile.companyCountryCode || company?.country || 'USA';

/** The country of an employee's company. */
export const selectCountryOf = (profile: EmployeeProfile) =>
  createSelector(selectCompanyByCoid(profile.companyId), company => countryOf(profile, company));

/** The country of the signed-in employee's company, once it is known. */
export const selectMyCountryCode = createSelector(
  selectProfileById(MYSELF),
  selectCompanies,
  (profile, { byCoid, errors }) => {
    const company = byCoid[profile?.companyId ?? ''];
    // Without this check, "USA" would be given out as the fallback while the company is still
    // loading. An error settles it as well, since no better answer is then expected.
    const isSettled = !!company || !!errors[ALL_COMPANIES] || !!errors[profile?.companyId ?? ''];
    return profile && (profile.companyCountryCode || isSettled) ? countryOf(profile, company) : null;
  },
);

/** The countries of all companies of the signed-in employee, their own first, once they are known. */
export const selectMyCountryCodes = createSelector(
  selectMyCountryCode,
  selectMulticompanyStatus,
  selectCompanies,
  (own, hasSeveral, { byCoid, errors }) => {
    // The empty array makes `flatMap` leave out companies without a country.
    const countries = Object.values(byCoid).flatMap(company => company?.country ?? []);
    const isSettled = !hasSeveral || countries.length > 0 || !!errors[ALL_COMPANIES];
    // A set keeps the order of insertion: own "CAN" with "USA" and "CAN" from the companies gives
    // "CAN", "USA".
    return own && isSettled ? [...new Set([own, ...countries])] : null;
  },
);

/** The country code of a company, such as "USA"; null while the company is not loaded. */
export const CompanyCountrySelector = (coid: string) =>
  createSelector(selectCompanyByCoid(coid), company => company?.country ?? null);
