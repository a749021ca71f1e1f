import { TestBed } from '@angular/core/testing';
import { TenantService } from './tenant.service';
import { TenantTestApp, TMS, company } from './testing/tenant-test-app';

let app: TenantTestApp;
let tenants: TenantService;

beforeEach(() => {
  app = new TenantTestApp();
  tenants = TestBed.inject(TenantService);
});

test.each([
  ['acme', TMS, 'acme', true],
  ['qa:acme', 'https://tms-qa.example/v2/activation', 'acme', false],
  ['prod:acme', TMS, 'acme', true],
  ['PROD:acme', TMS, 'acme', false],
  [':acme', TMS, 'acme', true],
  ['qa:', 'https://tms-qa.example/v2/activation', '', false],
  ['a:b:c', TMS, 'b', false],
  [' acme', TMS, ' acme', true],
])('"%s" is asked at %s as "%s"', (accessCode, url, header, isProduction) => {
  const found = vi.fn();
  tenants.lookupTenantByAccessCode(accessCode).subscribe(found);
  const request = app.server.expectOne(url);
  expect(request.request.headers.get('Activation-Code')).toBe(header);
  request.flush(company('acme'));
  expect(found).toHaveBeenCalledWith(company('acme'));
  expect(tenants.isProductionTenant(accessCode)).toBe(isProduction);
});

test('codes with the AuthN prefix aren’t looked up', () => {
  const found = vi.fn();
  tenants.lookupTenantByAccessCode('AuthN:whatever').subscribe(found);
  expect(found).toHaveBeenCalledWith(expect.objectContaining({ authN: true }));
  app.server.verify();
});

test('a failed lookup is retried three times with growing pauses, an unknown code isn’t', () => {
  vi.useFakeTimers();
  try {
    const failed = vi.fn();
    tenants.lookupTenantByAccessCode('acme').subscribe({ error: failed });
    for (const pause of [1000, 2000, 3000]) {
      app.server.expectOne(TMS).flush(null, { status: 503, statusText: 'Unavailable' });
      vi.advanceTimersByTime(pause - 1);
      app.server.expectNone(TMS);
      vi.advanceTimersByTime(1);
    }
    app.server.expectOne(TMS).flush(null, { status: 503, statusText: 'Unavailable' });
    expect(failed).toHaveBeenCalledWith(expect.objectContaining({ status: 503 }));

    tenants.lookupTenantByAccessCode('acme').subscribe({ error: failed });
    app.server.expectOne(TMS).flush(null, { status: 404, statusText: 'Not Found' });
    expect(failed).toHaveBeenLastCalledWith(expect.objectContaining({ status: 404 }));

    // Headers can't contain this character.
    tenants.lookupTenantByAccessCode('acme€').subscribe({ error: failed });
    expect(failed).toHaveBeenLastCalledWith(expect.objectContaining({ status: 400 }));
    vi.advanceTimersByTime(10_000);
    app.server.verify();
  } finally {
    vi.useRealTimers();
  }
});
