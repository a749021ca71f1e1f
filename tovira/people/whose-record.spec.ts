/*
 * Checks whose name the app bar shows when a page is opened directly by its URL, and how often
 * that person's profile is requested.
 */
import type { FeatureFlagId } from '@frame/feature-flags';
import { EmployeePath } from '@tovira/core/people';
import { ME, openPage } from '@tovira/testing';
import * as area from './people.area';

const TOM = { ...ME, eeid: 'E200', employeeId: 'E200', firstName: 'Tom', lastName: 'Reed' };

// %7C is an encoded "|", so the addresses contain E200|C1 or E100|C1. Only the part before the bar
// differs between the last two rows.
test.each([
  ['emergency-contacts/E200%7CC1', 'Tom Reed', 1],
  ['personal/E200%7CC1', 'Tom Reed', 1],
  ['personal/E100%7CC1', undefined, 0],
])('opened by its URL, %s shows the name of another employee, who is loaded once', async (address, name, requests) => {
  const path = EmployeePath.profile.replace(':eeid', TOM.eeid);
  const flags: FeatureFlagId[] = ['CORE_TEAM_EMERGENCY_CONTACTS_VIEW'];
  const app = await openPage(address, { area, flags, server: server => server.on('GET', path, TOM) });
  // Waits until the bar is drawn. Otherwise the row that expects no name would pass too early.
  await app.find('pla-app-bar pla-person-avatar');
  expect(app.page.querySelector('pla-app-bar p')?.textContent).toBe(name);
  expect(app.server.requests('GET', path)).toHaveLength(requests);
});
