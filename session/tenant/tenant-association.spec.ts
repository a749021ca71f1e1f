import { TestBed } from '@angular/core/testing';
import { AuthActions, TenantActions, TenantLookupErrorType, type LumenoTenant } from '@frame/contracts';
import { AppStateRestored } from '@frame/state';
import type { StoredTenant } from '@shell/common/types';
import { b64DecodeJSON, b64EncodeJSON, b64EncodeStr } from '@shell/common/utilities';
import { WORKFORCE_SIGNED_OUT_KEY } from '@plugins/web-session';
import { TenantDataService } from './tenant-data.service';
import { tenantFeature } from './tenant.slice';
import { TenantTestApp, SETTINGS, TMS, company } from './testing/tenant-test-app';

const VANITY = 'https://acme.velquist.example';
const notFound = { status: 404, statusText: 'Not Found' };

let app: TenantTestApp;
const submit = (companyAccessCode: string) => app.dispatch(TenantActions.LoadTenant({ companyAccessCode }));
const select = <T>(selector: (state: object) => T) => app.store.selectSignal(selector)();

describe('an app by itself', () => {
  beforeEach(() => (app = new TenantTestApp()));

  test('after a wrong access code the right one still works, and one lookup runs at a time', () => {
    expect(select(tenantFeature.selectIsValidTenant)).toBeNull();
    submit('WRONG');
    submit('WRONG AGAIN');
    app.server.expectOne(TMS).flush(null, notFound);
    expect(select(tenantFeature.selectFailure)).toEqual({
      companyAccessCode: 'WRONG',
      errorType: TenantLookupErrorType.INVALID,
    });
    expect(select(tenantFeature.selectIsValidTenant)).toBe(false);

    submit('qa:acme');
    expect(select(tenantFeature.selectIsLookingUp)).toBe(true);
    app.server.expectOne('https://tms-qa.example/v2/activation').flush(company('acme'));
    expect(select(tenantFeature.selectTenantState)).toMatchObject({
      held: { companyAccessCode: 'qa:acme', tmsTenant: { id: 'acme' } },
      failure: null,
      isLookingUp: false,
    });
  });

  test('clearing a company deletes its data', () => {
    const tenants = TestBed.inject(TenantDataService);
    const urls: (string | null)[] = [];
    tenants.getPzrVanityUrl().subscribe(url => urls.push(url));
    submit('acme');
    app.server.expectOne(TMS).flush(company('acme', ['VELQUIST.Vanity', VANITY]));
    app.dispatch(TenantActions.ClearTenant());
    expect(urls).toEqual([null, VANITY, null]);
    expect(app.count(AuthActions.RevokeAccessToken)).toBe(1);
    expect(select(tenantFeature.selectIsValidTenant)).toBeNull();
  });
});

describe('inside the shell', () => {
  beforeEach(() => (app = new TenantTestApp({ inShell: true })));

  const tov = { tmsTenant: company('acme'), companyAccessCode: 'acme' };
  const acme: StoredTenant = { name: 'ACME', products: ['tov'], attributes: b64EncodeJSON({ tov }) };

  const lookUp = (accessCode: string, settings: object, ...services: [string, string][]) => {
    submit(accessCode);
    app.server.expectOne(({ url }) => url.startsWith('https://tms')).flush(company('acme', ...services));
    const request = app.server.expectOne(SETTINGS);
    expect(request.request.headers.get('X-Tenant-Id')).toBe('acme');
    request.flush(settings);
  };

  test('a company that doesn’t allow the app is refused with a message, and another one can be entered', async () => {
    lookUp('other', { mobileAppEnabled: true, oneMobileAppEnabled: false });
    await vi.waitFor(() => expect(app.alerts).toEqual(['mobile.lumeno.authentication.lumenoNotEnabledMessage']));
    expect(select(tenantFeature.selectHeld)).toBeNull();

    lookUp('qa:acme', { oneMobileAppEnabled: true }, ['velquist.vanity', VANITY]);
    await vi.waitFor(() => expect(app.shell.requests('upsertTenant')).toHaveLength(1));
    const [record] = app.shell.requests('upsertTenant') as [{ attributes: string }];
    expect(record).toMatchObject({ name: 'ACME', products: ['tov', 'velquist'] });
    const attributes = b64DecodeJSON<LumenoTenant['attributes']>(record.attributes);
    expect(Object.keys(attributes)).toEqual(['tov', 'parentProduct', 'velquist']);
    expect(attributes.tov).toMatchObject({
      companyAccessCode: 'qa:acme',
      prod: false,
      homeHubUrl: 'https://hub-test.example',
    });
  });

  test('a company whose settings can’t be loaded counts as a failed connection, after retries', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    submit('acme');
    app.server.expectOne(TMS).flush(company('acme'));
    for (const delay of [1000, 2000, 3000, 0]) {
      app.server.expectOne(SETTINGS).flush(null, { status: 503, statusText: 'Unavailable' });
      await vi.advanceTimersByTimeAsync(delay);
    }
    expect(select(tenantFeature.selectFailure)).toMatchObject({ errorType: TenantLookupErrorType.OTHER });
    expect(app.alerts).toEqual([]);
  });

  test('the shell’s company is used without a lookup', async () => {
    app.shell.tenant = { ...acme, products: ['tov', 'velquist'] };
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.LoadTenantSuccess);
    expect(select(tenantFeature.selectHeld)).toMatchObject({ ...tov, tovquists: true });
    expect(app.shell.requests('upsertTenant')).toEqual([]);
  });

  test('at each sign-in, the company’s record is looked up again; without an answer, the old one stays', async () => {
    app.shell.tenant = acme;
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.LoadTenantSuccess);
    app.dispatch(AuthActions.BrowserLoginContainerInit());
    app.server.expectOne(TMS).flush(null, notFound);
    app.dispatch(AuthActions.BrowserLoginContainerInit());
    app.server.expectOne(TMS).flush(null);
    expect(select(tenantFeature.selectHeld)).toMatchObject(tov);

    const moved = company('acme', ['Mobile.App.Gateway.External', 'https://moved.example']);
    app.dispatch(AuthActions.BrowserLoginContainerInit());
    app.server.expectOne(TMS).flush(moved);
    expect(select(tenantFeature.selectMobileGatewayUrl)).toBe('https://moved.example');
    await vi.waitFor(() => expect(app.shell.requests('upsertTenant')).toHaveLength(1));
  });

  test('if the code belongs to another company by now, its servers don’t get the last user’s tokens', async () => {
    app.shell.tenant = acme;
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.LoadTenantSuccess);
    const signInOpens = () => {
      app.dispatch(AuthActions.BrowserLoginContainerInit());
      app.server.expectOne(TMS).flush(company('other'));
    };

    app.isLoggedIn.next(true);
    signInOpens();
    expect(select(tenantFeature.selectHeld)).toMatchObject(tov);

    app.isLoggedIn.next(false);
    signInOpens();
    expect(select(tenantFeature.selectIsValidTenantLumeno)).toBe(false);
    expect(app.count(TenantActions.ClearTenant)).toBe(1);
    expect(app.shell.requests('upsertTenant')).toEqual([]);
  });

  test('the shell is asked for its company while the stored state is being read, and again later', async () => {
    app.shell.tenant = acme;
    const timesAsked = () => app.shell.requests('getCurrentTenant').length;
    await vi.waitFor(() => expect(timesAsked()).toBe(1));
    expect(select(tenantFeature.selectHeld)).toBeNull();
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.LoadTenantSuccess);
    expect(timesAsked()).toBe(1);

    app.shell.tenant = { name: '', products: [], attributes: '' };
    app.dispatch(TenantActions.LoadCurrentTenantLumeno());
    await app.seen(TenantActions.TenantLoadAborted);
  });

  test('a shell that doesn’t answer at first is asked again', async () => {
    app.shell.tenant = acme;
    app.shell.refusesEverything = true;
    await vi.waitFor(() => expect(app.shell.requests('getCurrentTenant')).toHaveLength(1));
    await new Promise(resolve => setTimeout(resolve));
    app.shell.refusesEverything = false;
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.LoadTenantSuccess);
  });

  test('without a company in the shell, the user has to enter one', async () => {
    expect(select(tenantFeature.selectIsValidTenantLumeno)).toBeNull();
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.TenantLoadAborted);
    expect(select(tenantFeature.selectIsValidTenantLumeno)).toBe(false);
    expect(app.assign).not.toHaveBeenCalled();
  });

  const workforceCompany = {
    name: 'ACME',
    products: ['velquist' as const],
    attributes: b64EncodeJSON({ velquist: { vanityUrl: VANITY } }),
  };

  test('for a company with only the workforce product, the user signs on there with the phone’s stored tokens', async () => {
    app.shell.tenant = workforceCompany;
    app.isSignedOnAtWorkforce = true;
    app.dispatch(AppStateRestored());
    await vi.waitFor(() => expect(app.assign).toHaveBeenCalledExactlyOnceWith(`${VANITY}/mobileapp/authdone`));
  });

  test('a user who signed out there can enter another company', async () => {
    app.shell.tenant = workforceCompany;
    app.shell.values.set(WORKFORCE_SIGNED_OUT_KEY, b64EncodeStr(WORKFORCE_SIGNED_OUT_KEY));
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.CompanyAddressKnown);
    expect(select(tenantFeature.selectIsValidTenantLumeno)).toBe(false);
    expect(select(tenantFeature.selectKnownAddress)).toBe(VANITY);
    expect(app.assign).not.toHaveBeenCalled();
    // Even after a restart, until a user has signed on again.
    expect(app.shell.values.size).toBe(1);
    expect(app.logger.lines('debug')).toContain(
      '[tenant-association-effects] Extended Auth clear tokens because user signed out',
    );
  });

  test('a cleared company stays cleared after a restart, until the next one is entered', async () => {
    app.shell.tenant = acme;
    app.dispatch(TenantActions.ClearTenant());
    await vi.waitFor(() => expect(app.shell.requests('setGlobalData')).toHaveLength(1));
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.TenantLoadAborted);

    lookUp('acme', { oneMobileAppEnabled: true });
    await vi.waitFor(() => expect(app.shell.requests('deleteGlobalData')).toHaveLength(2));
    app.dispatch(AppStateRestored());
    await vi.waitFor(() => expect(app.count(TenantActions.LoadTenantSuccess)).toBe(2));
  });

  test('the store clears the company even if the shell fails, which is logged once', async () => {
    app.dispatch(AppStateRestored());
    await app.seen(TenantActions.TenantLoadAborted);
    lookUp('acme', { oneMobileAppEnabled: true });
    await vi.waitFor(() => expect(app.shell.requests('upsertTenant')).toHaveLength(1));
    app.shell.refusesEverything = true;
    app.dispatch(TenantActions.ClearTenant());
    expect(select(tenantFeature.selectHeld)).toBeNull();
    await vi.waitFor(() => expect(app.logger.lines('error')).toHaveLength(1));
    expect(app.logger.entries.find(({ level }) => level === 'error')?.options).toEqual({
      context: { errors: Array.from({ length: 7 }, () => expect.stringContaining('refused')) },
    });
  });
});
