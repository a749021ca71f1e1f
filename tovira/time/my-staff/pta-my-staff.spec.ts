/*
 * Opens the staff page against a fake server, chooses a tab, leaves and comes back. The recorded
 * requests show what each visit loads, and in which order.
 */
import { Location } from '@angular/common';
import { openPage } from '@tovira/testing';
import { PtaPath } from '../pta';
import * as area from '../time.area';
import { PtaMyStaffPath } from './pta-my-staff-api';

test('back on the page, managers find the tab that they had chosen, and its list loads only once', async () => {
  const requests: string[] = [];
  const app = await openPage('/home', {
    area,
    flags: ['PTA_TEAM_STAFF_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaMyStaffPath.summary, () => {
          requests.push('summary');
          // Without `canView` all three tabs are shown, even with counts of 0.
          return { absent: 0, present: 0, scheduled: 0 };
        })
        .on('GET', PtaMyStaffPath.employees, ({ query }) => {
          requests.push(query['status']);
          return { entities: [] };
        }),
  });
  await app.open('/pta-my-staff');
  const tabs = await app.find('zuv-tab-bar');
  tabs.dispatchEvent(new CustomEvent('zuvTabSelected', { detail: { identifier: 'AtWork' } }));
  // Waits until the chosen tab has been requested, since its status is in the store from then on.
  await expect.poll(() => requests.at(-1)).toBe('AtWork');

  // Empties the array in place, because the handlers above keep writing to this same one.
  requests.length = 0;
  app.get(Location).back();
  await expect.poll(() => app.url).toBe('/home');
  await app.open('/pta-my-staff');
  // The order matters: the list waits for the new summary. A request for NotClocked first would
  // mean that the chosen tab was forgotten.
  await expect.poll(() => requests).toEqual(['summary', 'AtWork']);
});
