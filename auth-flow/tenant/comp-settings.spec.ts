/*
 * Runs the company settings and company information through a played company: `start` and `hold`
 * dispatch the actions that set things going, the mock server or the shell's stored values answer,
 * and the assertions read the feature's state. The first tests run outside the shell, where a
 * request is open as soon as `hold` returns. Those in the inner block run with a shell, whose
 * storage comes first, so they wait for actions, requests or state instead.
 */
import { AuthActions, LumenoStorageKey, TenantActions } from '@frame/contracts';
import { b64DecodeJSON, b64EncodeJSON } from '@shell/common/utilities';
import * as CompSettingsActions from './comp-settings.actions';
import { compSettingsFeature } from './comp-settings.slice';
import { GATEWAY, PlayedCompany, SETTINGS, company } from './testing/played-company';

const INFO = `${GATEWAY}/api/v1/companies/current/info`;
const CACHE = LumenoStorageKey.TOV_COMPANY_SETTINGS;

/**
 * The helpers below read this variable when they are called, so a test has to assign a new
 * `PlayedCompany` before it uses them.
 */
let played: PlayedCompany;
const hold = (id: string) =>
  played.dispatch(
    TenantActions.LoadTenantSuccess({ tmsTenant: company(id), companyAccessCode: id, timestamp: Date.now() }),
  );
const start = () => played.dispatch(AuthActions.AuthStateRestored({ isLoggedIn: false }));
const state = () => played.store.selectSignal(compSettingsFeature.selectCompSettingsState)();

test.each([500, 426])('settings refused with %i are asked for once, and do not lock the user out', status => {
  played = new PlayedCompany();
  start();
  hold('acme');
  played.server.expectOne(SETTINGS).flush(null, { status, statusText: 'Refused' });
  // A refusal leaves the app enabled, under the id of the company that was asked about, so a
  // server error can't pass for a company that has disabled the app.
  expect(state().settings).toMatchObject({ tenantId: 'acme', value: { mobileAppEnabled: true } });
  // Fails if a request is still open, which is how a second try after the refusal would show.
  played.server.verify();
  expect(played.alerts).toEqual([]);
});

test('if the company has disabled the app, the user is told and the company cleared', async () => {
  played = new PlayedCompany();
  start();
  hold('acme');
  played.server.expectOne(SETTINGS).flush({ mobileAppEnabled: false });
  await vi.waitFor(() => expect(played.alerts).toEqual(['mobile.login.noAccessErrorMessage']));
  // The company stays until the alert is closed; clearing it earlier would take it away while the
  // user is still reading the reason.
  expect(played.count(TenantActions.ClearTenant)).toBe(0);
  played.closeAlert();
  await played.seen(TenantActions.ClearTenant);
  expect(state().settings.tenantId).toBeNull();
});

test('the company information is loaded for each company, and cleared when the user signs out', () => {
  played = new PlayedCompany();
  start();
  hold('acme');
  // Nobody is signed in yet, and the information, unlike the settings, waits for that.
  played.server.expectNone(INFO);
  played.isLoggedIn.next(true);
  played.server.expectOne(INFO).flush({ name: 'Acme' });
  hold('other');
  // The first company's name has to be gone before the second answer arrives, or "Acme" would be
  // shown for "other" in the meantime.
  expect(state().companyInfo.value).toBeNull();
  played.server.expectOne(INFO).flush({ name: 'Other' });
  expect(state().companyInfo).toMatchObject({ tenantId: 'other', value: { name: 'Other' } });

  played.isLoggedIn.next(false);
  expect(state().companyInfo.value).toBeNull();
  // Counted over the whole test, so neither the signed-out start nor the change of company may add
  // another.
  expect(played.count(CompSettingsActions.clearCompSettings)).toBe(1);
});

describe('inside the shell', () => {
  const loadSettings = async (id: string) => {
    start();
    hold(id);
    await played.seen(CompSettingsActions.loadCompSettings);
  };
  // Gives nothing while the storage has no entry, so an assertion inside `waitFor` fails and is
  // tried again until the write has happened.
  const cached = () => {
    const text = played.shell.values.get(CACHE);
    return text && b64DecodeJSON(text);
  };
  // `expectOne` throws until the request is there, hence the retries. A match also takes the
  // request off the open list, so call this once per request.
  const fetched = () => vi.waitFor(() => played.server.expectOne(SETTINGS));

  beforeEach(() => (played = new PlayedCompany({ inShell: true })));

  // `loadedOn: 1` is one millisecond after the epoch, as old as an entry can reasonably be. The
  // extra `x: 1` proves where the value came from, because `mobileAppEnabled: true` is also what a
  // failed request leaves.
  test.each([
    ['of this company', { tenantId: 'acme' }],
    ['of an earlier version', {}],
  ])('kept settings %s spare the request, however old they are', async (_, owner) => {
    played.shell.values.set(CACHE, b64EncodeJSON({ ...owner, loadedOn: 1, payload: { mobileAppEnabled: true, x: 1 } }));
    await loadSettings('acme');
    await vi.waitFor(() => expect(state().settings.value).toMatchObject({ x: 1 }));
    played.server.verify();
  });

  // The stored entry says false and the server true, so the two sources can't be confused. The
  // fetched answer then replaces the entry under the new owner's id.
  test('another company’s stored settings aren’t used', async () => {
    played.shell.values.set(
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
    // Even the 503 ends in the success action. Waiting for it matters, since the check for writes
    // would pass trivially before the answer was handled.
    await played.seen(CompSettingsActions.loadCompSettingsSuccess);
    expect(played.shell.requests('setGlobalData')).toEqual([]);
  });
});
