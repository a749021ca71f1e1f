/*
 * Runs one scenario for three products: after the app comes back from the background, the punch
 * buttons stay disabled until the status has been fetched again. Each row has the flags and
 * answers that bring up one clock, the path of its status, and the button text before and after.
 * The test holds the status request open, fails it with a 503, and then lets the one that follows
 * the `online` event succeed. Finally it checks that a reload through `Writes` requests the status
 * again.
 */
import type { FeatureFlagId } from '@frame/feature-flags';
import { Writes } from '@frame/http/writes';
import { openPage, refusal, type FakeGateway } from '@tovira/testing';
import * as area from '../time.area';
import { PtaFormName, PtaPath } from '../pta';
import { VaqPath } from '../vaq';
import { PtaTimeClockPath } from './pta/pta-time-clock-api';
import { PtmTimeClockPath } from './ptm/ptm-time-clock-api';
import { VaqTimeClockPath } from './vaq/vaq-time-clock-api';

const companies = [{ coId: 'A', name: 'A' }];

test.each<{
  product: string;
  flags: FeatureFlagId[];
  server: (server: FakeGateway) => unknown;
  status: string;
  out: object;
  in: object;
  shown: [string, string];
}>([
  {
    product: 'pta',
    flags: ['PTA_MYSELF_MOBILE_CLOCK_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaPath.accessibleElements, {
          mapOfAccessibleFormElements: { [PtaFormName.HOME_CLOCKS]: { ACTION_CLOCKSTATUS_ALLOW_CLOCKONOFF: 'ACT' } },
        }),
    status: PtaTimeClockPath.status,
    out: { status: 'OFF' },
    in: { status: 'ON' },
    shown: ['Clock on', 'Clock off'],
  },
  {
    product: 'ptm',
    flags: ['PTM_MYSELF_PUNCH_VIEW'],
    server: server =>
      server.on('GET', PtmTimeClockPath.activeEmployee, { responses: { isPunchEnabled: true, utcOffset: 0 } }),
    status: PtmTimeClockPath.recentActivity,
    out: { responses: [] },
    in: { responses: [{ punchTime: '2024-02-20T09:00:00Z', direction: 'In', laborMetrics: [] }] },
    shown: ['Punch', 'Punch'],
  },
  {
    product: 'vaq',
    flags: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW', 'VAQ_MYSELF_MOBILE_CLOCK_EDIT'],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [{ id: 'me', employee: {}, componentCompany: companies[0], timeZone: 'UTC' }])
        .on('GET', VaqTimeClockPath.punches, []),
    status: VaqTimeClockPath.timeClock,
    out: { timeClockConfigGroup: { punchButtons: [{ code: 'CHECK_IN', nameKey: 'CHECK_IN' }] } },
    in: { timeClockConfigGroup: { punchButtons: [{ code: 'CHECK_OUT', nameKey: 'CHECK_OUT' }] } },
    shown: ['CHECK_IN', 'CHECK_OUT'],
  },
])('back from the background, nobody can punch in $product until the current status has loaded', async of => {
  const app = await openPage('/time-clock', {
    area,
    flags: of.flags,
    server: server => of.server(server.on('GET', of.status, of.out)),
  });
  // Texts of the buttons that can be pressed. For ptm the text is Punch before and after, so only
  // the empty list in between shows that the button was blocked.
  const enabledButton = () =>
    [...document.querySelectorAll<HTMLZuvButtonElement>('.pla-buttons zuv-button')]
      .filter(({ disabled }) => !disabled)
      .map(({ textContent }) => textContent!.trim());
  await expect.poll(enabledButton).toEqual([of.shown[0]]);

  // Set once the app asks for the status again. The test waits for this before it swaps in the new
  // answer; if swapped earlier, the request after `resume` could already get the new status, and
  // the failure would go untested.
  let respond!: (response: unknown) => void;
  app.server.on('GET', of.status, () => new Promise(resolve => (respond = resolve)));
  document.dispatchEvent(new Event('resume'));
  await expect.poll(enabledButton).toEqual([]);
  await expect.poll(() => respond).toBeDefined();
  app.server.on('GET', of.status, of.in);
  respond(refusal(503));
  expect(enabledButton()).toEqual([]);
  window.dispatchEvent(new Event('online'));
  await expect.poll(enabledButton).toEqual([of.shown[1]]);

  // Compared with the count before, because opening the page, `resume` and `online` have already
  // requested the status.
  const loads = () => app.server.requests('GET', of.status).length;
  const before = loads();
  // For example after an upload of offline punches.
  app.get(Writes).reload();
  await expect.poll(loads).toBe(before + 1);
});
