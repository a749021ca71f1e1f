import { ME, openPage } from '@tovira/testing';
import * as area from '../people.area';
import { LicensePath } from './licenses-api';
import { expiryOf } from './licenses.service';

test.each([
  ['2025-03-02', 'expired'],
  ['2025-03-03', 'expiring'],
  ['2025-05-02', 'expiring'],
  ['2025-05-03', null],
  [null, null],
])('on 3 March 2025 a licence to be renewed on %s is %s', (dateRenewal, expiry) => {
  expect(expiryOf({ dateRenewal }, new Date(2025, 2, 3, 23))).toBe(expiry);
});

test('without the right to another employee’s licences they are not asked for', async () => {
  const flags = ['CORE_CROSSLINK_TO_PROFILE', 'CORE_LICENSES_AND_CERTS'] as const;
  const app = await openPage(`licenses/7%7C${ME.companyId}`, {
    area,
    flags: [...flags],
    server: server =>
      server.on('GET', '/api/v1/featureflags', ({ headers }) => {
        const asked = headers.get('X-Feature-Flags')?.split(',');
        return (asked ?? flags).map(key => ({ key, active: !asked }));
      }),
  });
  await vi.waitFor(() => expect(JSON.stringify(app.toasts)).toMatch(/permission/i));
  expect(app.server.requests('GET', LicensePath.list)).toEqual([]);
});
