/*
 * Starts the app with the root providers for timesheets, collects the hub links that a manager
 * gets for one employee, and compares whether they are enabled under different flags.
 */
import { Injector } from '@angular/core';
import type { FeatureFlagId } from '@frame/feature-flags';
import { PersonHubViewMode, personHubLinks, type HubPerson } from '@tovira/core/people';
import { startApp } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { provideTimesheetsRoot } from './timesheets.root';

test.each<[FeatureFlagId[], boolean]>([
  [['VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW'], true],
  [['PTM_TEAM_TIMESHEET_VIEW'], true],
  [['VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW', 'PTM_TEAM_TIMESHEET_VIEW', 'PTA_MYSELF_TIMESHEET_VIEW'], false],
])('for a manager with %j the hub leads to the timesheet of its employee: %s', async (flags, isOffered) => {
  const app = await startApp({ flags, providers: [provideTimesheetsRoot()] });
  const person = { profile: { id: 'E2|C1', ptmEmpId: '7' }, viewMode: PersonHubViewMode.MANAGER, isMyself: false };
  const links = app.get(personHubLinks).flatMap(source => source(app.get(Injector), person as HubPerson));
  // The array has one value for each link, so this also checks that there is exactly one. With a
  // pta flag the link is still there, but disabled.
  expect(await Promise.all(links.map(link => firstValueFrom(link.enabled$)))).toEqual([isOffered]);
});
