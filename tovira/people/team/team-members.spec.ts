/*
 * Checks, for each of two flags, which row of the team list carries the caret that promises a tap.
 */
import { EmployeePath } from '@tovira/core/people';
import { ME, openPage } from '@tovira/testing';
import * as area from '../people.area';

test.each([
  ['CORE_CROSSLINK_TO_PROFILE', 'Ada Moss'],
  ['CORE_MYSELF_PROFILE_VIEW', 'Ida Berg'],
] as const)('with %s, only the row of %s looks as if it could be tapped', async (flag, name) => {
  // The colleague copies the user's record, so the two rows differ just in employee id and name.
  const me = { ...ME, coid: ME.companyId };
  const colleague = { ...me, eeid: '7', firstName: 'Ada', lastName: 'Moss' };
  const app = await openPage('team-members', {
    area,
    flags: [flag],
    server: server =>
      server.on('GET', EmployeePath.relation.replace(':relation', 'directreports'), { employees: [me, colleague] }),
  });
  await app.shows('Ada Moss');
  await vi.waitFor(() => {
    const rows = [...app.page.querySelectorAll('zuv-list-item:not([tabindex]):has([name=menu-caret-right])')];
    // Comparing the whole array also proves that no second row has the caret.
    expect(rows.map(row => row.textContent)).toEqual([expect.stringContaining(name)]);
  });
});
