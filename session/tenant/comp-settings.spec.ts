/*
 * Tests the effects, the service and the reducer together in a test app, with a fake server and,
 * in the last group, a fake shell. The tests restore the session with start and set a company with
 * hold, because nothing is loaded until both have happened. They then answer the requests and
 * check the state, the alerts and the dispatched actions.
 */
import { AuthActions, LumenoStorageKey, TenantActions } from '@frame/contracts';
import { b64DecodeJSON, b64EncodeJSON } from '@shell/common/utilities';
import * as CompSettingsActions from './comp-settings.actions';
import { compSettingsFeature } from './comp-settings.slice';
import { GATEWAY, TenantTestApp, SETTINGS, company } from './testing/tenant-test-app';

const INFO = `${GATEWAY}/api/v1/companies/current/info`;
const CACHE = LumenoStorageKey.TOV_COMPANY_SETTINGS;

let app: TenantTestApp;
/**
 * Skips the lookup by access code, and stores the company as if it had been found.
 */
const hold = (id: string) =>
  app.dispatch(
    TenantActions.LoadTenantSuccess({ tmsTenant: company(id), companyAccessCode: id, timestamp: Date.now() }),
  );
/**
 * Starts the comparison of ids in whileRestored. The tests set the login state through
 * app.isLoggedIn.
 */
const start = () => app.dispatch(AuthActions.AuthStateRestored({ isLoggedIn: false }));
const state = () => app.store.selectSignal(compSettingsFeature.selectCompSettingsState)();

test.each([500, 426])('settings refused with %i are asked for once, and do not lock the user out', status => {
  app = new TenantTestApp();
  start();
  hold('acme');
  app.server.expectOne(SETTINGS).flush(null, { status, statusText: 'Refused' });
  expect(state().settings).toMatchObject({ tenantId: 'acme', value: { mobileAppEnabled: true } });
  // The defaults were stored under acme, so the ids match and no second request may be open.
  app.server.verify();
  expect(app.alerts).toEqual([]);
});

test.each([
  { user: 'user', isLoggedIn: false },
  { user: 'signed-in user', isLoggedIn: true },
])('if the company has disabled the app, a $user is told, and the company cleared', async ({ isLoggedIn }) => {
  app = new TenantTestApp();
  app.isLoggedIn.next(isLoggedIn);
  start();
  hold('acme');
  app.server.expectOne(SETTINGS).flush({ mobileAppEnabled: false });
  await vi.waitFor(() => expect(app.alerts).toEqual(['mobile.login.noAccessErrorMessage']));
  expect(app.count(TenantActions.ClearTenant)).toBe(0);
  app.closeAlert();
  await app.seen(TenantActions.ClearTenant);
  expect(state().settings.tenantId).toBeNull();
  expect(app.count(AuthActions.Logout)).toBe(isLoggedIn ? 1 : 0);
});

test('the company information is loaded for each company, and cleared when the user signs out', () => {
  app = new TenantTestApp();
  start();
  hold('acme');
  app.server.expectNone(INFO);
  app.isLoggedIn.next(true);
  app.server.expectOne(INFO).flush({ name: 'Acme' });
  hold('other');
  // The change of company cleared Acme's record before the new answer came.
  expect(state().companyInfo.value).toBeNull();
  app.server.expectOne(INFO).flush({ name: 'Other' });
  expect(state().companyInfo).toMatchObject({ tenantId: 'other', value: { name: 'Other' } });

  app.isLoggedIn.next(false);
  expect(state().companyInfo.value).toBeNull();
  // Comes from the sign-out. The change of company led straight to a load of the settings, without
  // this action.
  expect(app.count(CompSettingsActions.clearCompSettings)).toBe(1);
});

describe('inside the shell', () => {
  const loadSettings = async (id: string) => {
    start();
    hold(id);
    await app.seen(CompSettingsActions.loadCompSettings);
  };
  // Gives no object while nothing is stored, so that a check inside waitFor fails and is repeated.
  const cached = () => {
    const text = app.shell.values.get(CACHE);
    return text && b64DecodeJSON(text);
  };
  // The request follows the shell's answer, so it has to be waited for.
  const fetched = () => vi.waitFor(() => app.server.expectOne(SETTINGS));

  beforeEach(() => (app = new TenantTestApp({ inShell: true })));

  test.each([
    ['of this company', { tenantId: 'acme' }],
    ['of an earlier version', {}],
  ])('kept settings %s spare the request, however old they are', async (_, owner) => {
    // Here loadedOn is one millisecond after the epoch. The field x shows that the value comes
    // from the record, as the defaults don't have it.
    app.shell.values.set(CACHE, b64EncodeJSON({ ...owner, loadedOn: 1, payload: { mobileAppEnabled: true, x: 1 } }));
    await loadSettings('acme');
    await vi.waitFor(() => expect(state().settings.value).toMatchObject({ x: 1 }));
    app.server.verify();
  });

  test('another company’s stored settings aren’t used', async () => {
    // If this record were used, the app would count as disabled for acme.
    app.shell.values.set(
      CACHE,
      b64EncodeJSON({ tenantId: 'other', loadedOn: 1, payload: { mobileAppEnabled: false } }),
    );
    await loadSettings('acme');
    (await fetched()).flush({ mobileAppEnabled: true });
    await vi.waitFor(() => expect(cached()).toMatchObject({ tenantId: 'acme', payload: { mobileAppEnabled: true } }));
  });

  test.each([
    ['a failure', null, { status: 503, statusText: 'Unavailable' }],
    ['an app that is switched off', { mobileAppEnabled: false }, {}],
  ])('%s is not kept', async (_, body, status) => {
    await loadSettings('acme');
    (await fetched()).flush(body, status);
    // A failure also ends in a success, with the defaults. A write would have been started before
    // this action.
    await app.seen(CompSettingsActions.loadCompSettingsSuccess);
    expect(app.shell.requests('setGlobalData')).toEqual([]);
  });
});
