/*
 * Runs the store, the effects and the service together in AuthTestApp and answers the requests by
 * hand, to check when the discovery document is requested and which sign-in address results. The
 * start function waits for AuthStateRestored, because the effects don't compare issuers before it.
 * It also replaces the shared app, so a test has to call it before it uses app.
 */
import { TestBed } from '@angular/core/testing';
import { AuthActions, TenantActions } from '@frame/contracts';
import { firstValueFrom } from 'rxjs';
import { OpenIdConfigService, versionedIdentityHosts } from './open-id-config.service';
import {
  IDENTITY,
  ISSUER,
  AuthTestApp,
  authNCompany,
  company,
  type AuthTestAppOptions,
  eventually,
} from './testing/auth-test-app';

const DOCUMENT = '/.well-known/openid-configuration';
let app: AuthTestApp;

async function start(options?: AuthTestAppOptions): Promise<OpenIdConfigService> {
  app = new AuthTestApp(options);
  await eventually(() => expect(app.types()).toContain(AuthActions.AuthStateRestored.type));
  return TestBed.inject(OpenIdConfigService);
}
/**
 * The address ends in a slash, so the expected fallback address also shows that the slash is
 * trimmed.
 */
const endpoint = (service: OpenIdConfigService) =>
  firstValueFrom(service.getSafeAuthorizationEndpoint(`${IDENTITY}/`, 'tenant-1'));

test('the discovery document is loaded for each new company', async () => {
  const service = await start();
  (await app.request(ISSUER + DOCUMENT)).answer({ authorization_endpoint: 'https://elsewhere.example/authorize' });
  expect(await endpoint(service)).toBe('https://elsewhere.example/authorize');

  app.tenant.next(null);
  app.dispatch(TenantActions.ClearTenant());
  // The endpoint loaded above must be gone after the clear, which leaves the fallback.
  expect(await endpoint(service)).toBe(`${ISSUER}/authorize`);
  app.tenant.next({ ...company, id: 'tenant-2' });
  (await app.request(`${IDENTITY}/oauth2/t/tenant-2${DOCUMENT}`)).answer({});

  app.tenant.next(null);
  app.dispatch(TenantActions.ClearTenant());
  app.tenant.next(authNCompany);
  // The effect compares issuers in a scheduled task. Without this pause, expectNone would look too
  // early and pass even if a request were about to follow.
  await new Promise(resolve => setTimeout(resolve));
  app.server.expectNone(({ url }) => url.endsWith(DOCUMENT));
  expect(await firstValueFrom(service.getAuthNEndpoint(`${IDENTITY}/`))).toBe(`${IDENTITY}//authorize`);
});

test('a document that can’t be loaded is requested once, and users can sign in without it', async () => {
  const service = await start();
  const { request } = await app.request(ISSUER + DOCUMENT);
  request.flush(null, { status: 503, statusText: 'Unavailable' });
  await new Promise(resolve => setTimeout(resolve));
  app.server.expectNone(ISSUER + DOCUMENT);
  // The failed load left no endpoint in the store, so the address is built from the identity
  // address and the company's id.
  expect(await endpoint(service)).toBe(`${ISSUER}/authorize`);
});

// The rows cover several slashes at the end, a host that matches in spite of its capitals and
// keeps them, and a path after the host, which prevents "/v2".
test.each([
  ['https://id.example//', 'https://id.example'],
  ['https://X.Suffix.Example/', 'https://X.Suffix.Example/v2'],
  ['https://x.suffix.example/more', 'https://x.suffix.example/more'],
])('the identity address %s means %s', async (given, expected) => {
  // Without a company both the needed and the held issuer are null, so no document is requested
  // here.
  const providers = [{ provide: versionedIdentityHosts, useValue: ['.suffix.example'] }];
  const service = await start({ tenant: null, providers });
  expect(service.updateIdentityUrl(given)).toBe(expected);
});
