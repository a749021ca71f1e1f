/*
 * Opens a guarded page with different feature flags and checks whether the page itself or the
 * message about permission appears.
 */
import { Component, makeEnvironmentProviders } from '@angular/core';
import { openPage } from '@tovira/testing';
import { forUsersOfProduct } from './time-product.guard';

@Component({ template: 'The timesheet' })
class TimesheetPage {}

// `PTM_TEAM_VIEW` isn't among the page's flags, but its prefix `PTM_` is that of one of them,
// which is enough.
test.each([
  ['another product', ['CORE_TEAM_VIEW', 'VAQ_TEAM_SCHEDULE_VIEW'], 'You don’t have permission to view this page.'],
  ['one of its products, with another flag', ['PTM_TEAM_VIEW'], 'The timesheet'],
] as const)('a page of some time products, for a user of %s', async (_user, flags, text) => {
  const featureFlags = { hasAny: ['PTA_MYSELF_TIMESHEET_VIEW', 'PTM_MYSELF_TIMESHEET_VIEW'] } as const;
  const routes = forUsersOfProduct({ path: 'timesheet', component: TimesheetPage }, { featureFlags });
  const app = await openPage('timesheet', { area: { routes, provideArea: () => makeEnvironmentProviders([]) }, flags });
  await app.shows(text);
  // Both routes have the same path, so the URL stays even without permission.
  expect(app.url).toBe('/timesheet');
});
