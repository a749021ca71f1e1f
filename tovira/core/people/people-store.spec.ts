/*
 * These tests run the people store, its effects and its services together against a fake HTTP
 * backend; the base URL, login state, page size, logger, feature flags and navigation are replaced
 * by fixed values or mocks. `setup` configures the injector for one test and returns helpers that
 * answer requests by hand. A test usually subscribes through `latest`, triggers a load or
 * dispatches an action, flushes the expected request and then reads the newest value. As answers
 * arrive only when flushed, a test can also check what is visible while a request is still open,
 * and whether it gets cancelled.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AuthActions, LoggerService, apiBaseUrl$, environment, isLoggedIn$ } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { Store, provideStore } from '@ngrx/store';
import { of, type Observable } from 'rxjs';
import {
  CompanyDataService,
  EmployeeDataService,
  MyselfDataService,
  NavigatedToPersonHub,
  PLEmployeeService,
  PeopleSearch,
  ProfileAccessHelper,
  TeamDataService,
  providePeopleStore,
} from './index';
import { AppVisitToHomePageSuccess } from '../state/app.actions';

/**
 * `asked` puts this in front of its path, so it has to match the base URL that `setup` provides.
 */
const GATEWAY = 'https://gateway.example/api/v2/employees/';
const picture = new Blob(['1'], { type: 'image/png' });

/**
 * A summary as the gateway sends it. With the fixed `coid`, `person('2')` becomes the record
 * `2|C1`; `more` overrides the defaults.
 */
const person = (eeid: string, more = {}) => ({
  eeid,
  coid: 'C1',
  firstName: 'Ada',
  lastName: `N${eeid}`,
  photoId: null,
  ...more,
});
/**
 * A profile answer names its company `companyId`, and `getEmployeeBeforePhoto` builds the record's
 * id from that instead of `coid`.
 */
const profile = (eeid: string, more = {}) => ({ ...person(eeid), companyId: 'C1', homeCompanyId: 'C1', ...more });
/**
 * The answer's limit is 2 although the requests ask for 30, so a few employees are enough for
 * several pages. `page(1, ['2', '3'], 3)` has more because 1 * 2 < 3; `page(2, ['4'], 3)` hasn't
 * because 2 * 2 is not below 3.
 */
const page = (number: number, eeids: string[], totalCount: number) => ({
  employees: eeids.map(eeid => person(eeid)),
  page: number,
  limit: 2,
  totalCount,
  hasMore: number * 2 < totalCount,
});

/**
 * Subscribing at once is what starts a cold request. `value` stays undefined until something is
 * emitted, which keeps "nothing yet" apart from an emitted null.
 */
function latest<T>(stream: Observable<T>): { value?: T } {
  const seen: { value?: T } = {};
  stream.subscribe(value => (seen.value = value));
  return seen;
}

function setup(flagsOn: string[] = [], isLoggedIn = false) {
  // Wrapping and flattening accepts one id as well as a list, so that the same function can serve
  // as `isOn` and `hasAny`.
  const hasAny = (ids: string | string[]) => of([ids].flat().some(id => flagsOn.includes(id)));
  const flags = { hasAny, isOn: hasAny, loadEmployeeFeatureFlags: vi.fn() };
  const navigation = { forward: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideStore(),
      provideEffects(),
      providePeopleStore(),
      { provide: apiBaseUrl$, useValue: of('https://gateway.example') },
      { provide: isLoggedIn$, useValue: of(isLoggedIn) },
      { provide: environment, useValue: { defaultPageSize: 30 } },
      { provide: LoggerService, useValue: { debug: vi.fn(), info: vi.fn(), warn: vi.fn() } },
      { provide: FeatureFlagsService, useValue: flags },
      { provide: NavigationDataService, useValue: navigation },
    ],
  });
  // Numbered URLs show which download a picture came from. Each `setup` starts again at `blob:1`
  // and with a fresh `revokeObjectURL` mock.
  let pictures = 0;
  Object.assign(URL, { createObjectURL: () => `blob:${++pictures}`, revokeObjectURL: vi.fn() });
  const server = TestBed.inject(HttpTestingController);
  // `expectOne` fails for no match and for more than one, so each use also proves that there was
  // no duplicate. The query is part of the compared text, hence the order of its parameters
  // matters.
  const asked = (path: string) => server.expectOne(GATEWAY + path);
  const myself = TestBed.inject(MyselfDataService);
  // Answers nothing but the profile. Requests that follow from it, such as those for the
  // companies, stay open for the test to answer.
  const signIn = (more = {}) => {
    myself.load();
    asked('myself/profile').flush(profile('1', more));
  };
  const [store, client, employees] = [
    TestBed.inject(Store),
    TestBed.inject(PLEmployeeService),
    TestBed.inject(EmployeeDataService),
  ];
  return { server, asked, signIn, myself, store, client, employees, flags, navigation };
}

// Fake timers left on by one test would stop the clock for the next.
afterEach(() => vi.useRealTimers());

test('the signed-in employee loads with their companies, and signing out removes everything about them', () => {
  const { signIn, asked, myself, store, employees } = setup();
  // Subscribed before anything has loaded, so the same four streams show the values after signing
  // in and again after signing out.
  const seen = [
    myself.getMyEeid(),
    myself.getMulticompanyStatus(),
    TestBed.inject(CompanyDataService).getHomeCompanyCountryCode(),
    employees.getEmployeeById('2|C1'),
  ].map(stream => latest<unknown>(stream));
  signIn({ otherCompanies: [{ companyId: 'C2' }] });
  for (const companyId of ['C1', 'C2']) asked(`myself/companies/${companyId}`).flush({ companyId, country: 'USA' });
  expect(seen.map(({ value }) => value)).toEqual(['1', true, 'USA', null]);

  // This request is left open on purpose: signing out has to cancel it, or a late answer could
  // bring employee 2 back after the data was removed.
  employees.loadEmployee('2|C1');
  store.dispatch(AuthActions.Logout());
  expect(asked('2/profile?coid=C1').cancelled).toBe(true);
  expect(seen.map(({ value }) => value)).toEqual([null, false, null, null]);
});

// A 404 counts as a refusal, so C2 is simply left out. A 503 is temporary, so C3 is requested
// again, here within five seconds, and joins the list later. C1 is visible in the meantime.
test('a company that the gateway refuses hides no other, and one that it couldn’t look up is asked for again', () => {
  vi.useFakeTimers();
  const { signIn, asked } = setup();
  const companies = latest(TestBed.inject(CompanyDataService).getAllCompanies());
  signIn({ otherCompanies: [{ companyId: 'C2' }, { companyId: 'C3' }] });
  const company = (companyId: string) => asked(`myself/companies/${companyId}`);
  company('C1').flush({ companyId: 'C1' });
  company('C2').flush(null, { status: 404, statusText: 'Not Found' });
  company('C3').flush(null, { status: 503, statusText: 'Service Unavailable' });
  expect(companies.value?.map(({ id }) => id)).toEqual(['C1']);
  vi.advanceTimersByTime(5000);
  company('C3').flush({ companyId: 'C3' });
  expect(companies.value?.map(({ id }) => id)).toEqual(['C1', 'C3']);
});

test('the signed-in employee’s name doesn’t wait for their picture, another employee’s record has both', () => {
  const { signIn, asked, server, myself, employees } = setup();
  signIn({ photoId: 'p1' });
  expect(latest(myself.getMyEeid()).value).toBe('1');
  // Loading the signed-in employee doesn't request the picture at all, even though the profile has
  // a `photoId`.
  server.expectNone(`${GATEWAY}1/photo?coid=C1&photoId=p1`);

  const other = latest(employees.getEmployeeById('2|C1'));
  employees.loadEmployee('2|C1');
  asked('2/profile?coid=C1').flush(profile('2', { photoId: 'p2' }));
  // `getEmployee` combines the record with its picture, so nothing is stored while the photo
  // request is open.
  expect(other.value).toBeNull();
  asked('2/photo?coid=C1&photoId=p2').flush(picture);
  expect(other.value?.photoUrl).toBe('blob:1');
});

// The first request ends with a 404, which leaves nobody known; the visit to the home page then
// makes a second attempt. Once that has succeeded, another visit sends no request.
test('if the signed-in employee can’t be loaded at the start, the home page loads them', () => {
  const { asked, server, store, myself } = setup([], true);
  myself.load();
  asked('myself/profile').flush(null, { status: 404, statusText: 'Not Found' });
  store.dispatch(AppVisitToHomePageSuccess());
  asked('myself/profile').flush(profile('1'));
  expect(latest(myself.getMyEeid()).value).toBe('1');
  store.dispatch(AppVisitToHomePageSuccess());
  server.expectNone(`${GATEWAY}myself/profile`);
});

// Of the three phones, null goes first, then the one with the empty number. The last has neither
// type nor country and gets an empty type and the company's `CAN`.
test('empty entries and phones without a number are dropped, and a missing country defaults to the company’s', () => {
  const { signIn, myself } = setup();
  signIn({
    companyCountryCode: 'CAN',
    phoneNumbers: [null, { type: 'Home', number: '' }, { number: '5' }],
    emails: [null, { type: 'Primary', address: 'ada@example.org' }],
    addresses: [null],
  });
  expect(latest(myself.getMyProfile()).value).toMatchObject({
    phoneNumbers: [{ type: '', number: '5', countryCode: 'CAN' }],
    emails: [{ type: 'Primary' }],
    addresses: [],
  });
});

// The id is split at the bar into `a/b?c` and `C&1`, and each part is encoded. Unencoded, the
// slash would add a path segment, the question mark would start the query and the ampersand would
// start another parameter.
test('an id cannot change the path of a request', () => {
  const { client, asked } = setup();
  client.getEmployeeProfile('a/b?c|C&1').subscribe();
  expect(asked('a%2Fb%3Fc/profile?coid=C%261').request.method).toBe('GET');
});

// A 204 has a null body. It is normalised to an empty first page, and as 0 employees are fewer
// than the limit of 30, there is no further page.
test('for an employee without direct reports, the server may return nothing', () => {
  const { client, asked } = setup();
  const reports = latest(client.getDirectReports('1|C1'));
  asked('1/directreports?limit=30&employeeCoid=C1&page=1').flush(null, { status: 204, statusText: 'No Content' });
  expect(reports.value).toMatchObject({ employees: [], hasMore: false });
});

// All four have the same termination date, so the status decides: `A` and `l` drop the
// termination, `T` and a missing status keep it. The lowercase letter shows that case doesn't
// matter.
test('somebody who will leave, or has come back, isn’t terminated', () => {
  const { client } = setup();
  const terminationInfo = { terminationDate: '2027-02-27' };
  const terminated = ['A', 'l', 'T', null].filter(
    employmentStatus =>
      client.normalizeEmployeeSummary(person('5', { employmentStatus, terminationInfo })).terminationInfo,
  );
  expect(terminated).toEqual(['T', null]);
});

test('direct reports are stored at their positions, in whatever order their pages load', () => {
  const { employees, asked } = setup();
  const reports = latest(employees.getDirectReportsForEmployee('1|C1'));
  const ids = () => reports.value?.map(report => report?.id);
  // With a `focusEeid` the page number isn't sent, as the client can't know which page contains
  // that employee; the answer tells.
  employees.loadDirectReport({ id: '1|C1', page: 1, focusEeid: '4', filterOrgChartExclusions: true });
  employees.loadDirectReport({ id: '1|C1', page: 1, filterOrgChartExclusions: false });
  asked('1/directreports?limit=30&employeeCoid=C1&focusEeid=4&filterOrgChartExclusions=true').flush(page(2, ['4'], 3));
  // Page 2 with a limit of 2 starts at index (2 - 1) * 2 = 2, so the first two places stay empty
  // until page 1 arrives.
  expect(ids()).toEqual([undefined, undefined, '4|C1']);
  asked('1/directreports?limit=30&employeeCoid=C1&page=1').flush(page(1, ['2', '3'], 3));
  expect(ids()).toEqual(['2|C1', '3|C1', '4|C1']);
});

test('the team loads page by page, and a refresh cancels the request for a further page', () => {
  const { asked } = setup();
  const team = TestBed.inject(TeamDataService);
  const members = latest(team.getTeamMembers());
  team.refresh();
  asked('myself/directreports?limit=30&page=1').flush(page(1, ['2', '3'], 5));
  // The second call comes while page 2 is still loading and must not send the request again, which
  // `asked` would report as a duplicate.
  team.loadMore();
  team.loadMore();
  asked('myself/directreports?limit=30&page=2').flush(page(2, ['4', '5'], 5));
  expect(members.value).toHaveLength(4);

  // Four of five members are loaded, so page 3 is requested. The refresh has to cancel it, or its
  // answer could be added to the new list.
  team.loadMore();
  team.refresh(true);
  expect(asked('myself/directreports?limit=30&page=3').cancelled).toBe(true);
  asked('myself/directreports?limit=30&page=1&noCache=true').flush(page(1, ['3'], 1));
  expect(members.value?.map(({ id }) => id)).toEqual(['3|C1']);
});

// The delay applies to each instance separately: `zz` doesn't displace `ad`, while `ad` replaces
// `a`. One search failing leaves the other's results and error state alone.
test('two searches keep their own results, and only the last text typed is sent', () => {
  vi.useFakeTimers();
  const { asked, server } = setup();
  // `PeopleSearch` calls `inject` in its fields and constructor, so it can only be created in an
  // injection context.
  const [one, other] = TestBed.runInInjectionContext(() => [new PeopleSearch(), new PeopleSearch()]);
  one.search('a');
  one.search('ad');
  other.search('zz');
  vi.advanceTimersByTime(200);
  asked('search?query=ad&page=1&limit=30').flush(page(1, ['2', '3'], 3));
  asked('search?query=zz&page=1&limit=30').flush(null, { status: 403, statusText: 'Forbidden' });
  one.loadMore();
  asked('search?query=ad&page=2&limit=30').flush(page(2, ['4'], 3));
  // Fails if any request is still unexpected, which is how a request for `a` would be noticed.
  server.verify();
  expect([one.results().length, one.hasMore(), one.error()]).toEqual([3, false, null]);
  expect([other.results(), other.loading(), !!other.error()]).toEqual([[], false, true]);
});

// An undefined relation means that the view must be settled without asking the gateway, because
// the hub is one's own or no team flag is on. In the other rows the gateway's answer decides.
test.each([
  ['myself', ['CORE_TEAM_VIEW'], undefined, 'profile'],
  ['2|C1', [], undefined, 'profile'],
  ['2|C1', ['PTA_TEAM_VIEW'], false, 'profile'],
  ['2|C1', ['PTA_TEAM_VIEW'], true, 'manager'],
])('the hub of %s with the flags %j and the relation %s shows the %s view', (id, flagsOn, isManager, expected) => {
  const { signIn, asked, store, client } = setup(flagsOn);
  signIn();
  const mode = latest(client.getPersonHubViewMode(id));
  store.dispatch(NavigatedToPersonHub({ id }));
  if (isManager !== undefined) asked('myself/team/2?coid=C1').flush({ isManager });
  expect(mode.value).toBe(expected);
});

test('one’s own hub asks only for the licence flags, another’s for the photo and termination flags too', () => {
  const { signIn, asked, store, flags } = setup();
  // Reduces each call to its employee and the first flag of its list. Sorting makes the comparison
  // independent of the order of the calls.
  const firstFlags = () => flags.loadEmployeeFeatureFlags.mock.calls.map(([id, [first]]) => `${id} ${first}`).sort();
  // Dispatched before the signed-in employee is known: the flags are then loaded for the complete
  // id `1|C1`, not for `myself`.
  store.dispatch(NavigatedToPersonHub({ id: 'myself' }));
  signIn();
  expect(firstFlags()).toEqual(['1|C1 CORE_TEAM_LICENSE_VIEW']);

  flags.loadEmployeeFeatureFlags.mockClear();
  store.dispatch(NavigatedToPersonHub({ id: '2|C1' }));
  asked('2/profile?coid=C1').flush(profile('2'));
  expect(firstFlags()).toEqual([
    '2|C1 CORE_TEAM_EMPLOYEE_PHOTO_CREATE',
    '2|C1 CORE_TEAM_LICENSE_VIEW',
    '2|C1 CORE_TEAM_TERMINATION_VIEW',
  ]);
});

// The user is `1|C1`. The third row has the same `eeid` in another company, and the flag for one's
// own profile doesn't open that hub.
test.each([
  ['1|C1', 'CORE_CROSSLINK_TO_PROFILE', 0],
  ['1|C1', 'CORE_MYSELF_PROFILE_VIEW', 1],
  ['1|C2', 'CORE_MYSELF_PROFILE_VIEW', 0],
  ['2|C1', 'CORE_CROSSLINK_TO_PROFILE', 1],
])('a link to %s with only %s opens %i hubs', (id, flag, count) => {
  const { navigation } = setup([flag]);
  TestBed.inject(ProfileAccessHelper).navigateToProfileIfPermitted('1|C1', id);
  expect(navigation.forward).toHaveBeenCalledTimes(count);
});

describe('pictures', () => {
  // Two subscribers share the open request, and a third gets the finished picture. Logging out
  // revokes the URL and empties the cache, so the next call downloads again; a second logout
  // cancels that download.
  test('each is downloaded once however many avatars show it, and again for the next user', () => {
    const { client, asked, store } = setup();
    const both = [latest(client.getEmployeePhoto('7|A')), latest(client.getEmployeePhoto('7|A'))];
    asked('7/photo?coid=A').flush(picture);
    expect([...both, latest(client.getEmployeePhoto('7|A'))].map(({ value }) => value)).toEqual([
      'blob:1',
      'blob:1',
      'blob:1',
    ]);

    store.dispatch(AuthActions.Logout());
    expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:1');
    latest(client.getEmployeePhoto('7|A'));
    store.dispatch(AuthActions.Logout());
    expect(asked('7/photo?coid=A').cancelled).toBe(true);
  });

  // An answer that isn't an image, such as an HTML page with status 200, counts as a failure too.
  // That the second request exists shows that the first failure wasn't remembered.
  test('a download that fails leaves no picture and can be tried again', () => {
    const { client, asked } = setup();
    const failed = latest(client.getEmployeePhoto('7|A'));
    asked('7/photo?coid=A').error(new ProgressEvent('error'));
    const noImage = latest(client.getEmployeePhoto('7|A'));
    asked('7/photo?coid=A').flush(new Blob(['<html>'], { type: 'text/html' }));
    expect([failed.value, noImage.value]).toEqual([null, null]);
  });

  // Unlike a failed download, a 404 is remembered: the second call gives null without waiting for
  // an answer. Removing the picture from the cache forgets this as well.
  test('for an employee without one, there is a single request until one is uploaded', () => {
    const { client, asked } = setup();
    latest(client.getEmployeePhoto('7|A'));
    asked('7/photo?coid=A').flush(null, { status: 404, statusText: 'Not Found' });
    expect(latest(client.getEmployeePhoto('7|A')).value).toBeNull();

    client.removeEmployeePhotoFromCache('7|A');
    const uploaded = latest(client.getEmployeePhoto('7|A'));
    asked('7/photo?coid=A').flush(picture);
    expect(uploaded.value).toBe('blob:1');
  });

  test('they are added to the records after a second without new ones, and removed for one person at a time', () => {
    vi.useFakeTimers();
    const { client, asked, employees } = setup();
    employees.loadManager('1|C1');
    asked('1/managers?limit=30&employeeCoid=C1&page=1').flush({
      ...page(1, [], 1),
      employees: [person('7', { photoId: 'p' })],
    });
    const record = latest(employees.getEmployeeById('7|C1'));
    // `7|C1` and `7|C2` are one person in two companies. `77|C1` is somebody else whose id merely
    // begins with the same digit, and their picture has to survive the removal.
    for (const id of ['7|C1', '7|C2', '77|C1']) latest(client.getEmployeePhoto(id));
    for (const path of ['7/photo?coid=C1&photoId=p', '7/photo?coid=C2', '77/photo?coid=C1']) asked(path).flush(picture);
    expect(record.value?.photoUrl).toBeNull();
    vi.advanceTimersByTime(1000);
    // Both pictures belong to person 7, so either may end up in the record.
    expect(record.value?.photoUrl).toMatch(/blob:[12]/);

    client.removeEmployeePhotoFromCache('7|C1');
    expect(vi.mocked(URL.revokeObjectURL).mock.calls).toEqual([['blob:1'], ['blob:2']]);
    expect(record.value?.photoUrl).toBeNull();
  });
});
