/*
 * Opens the detail page of one request against a fake server and checks what the manager sees. The
 * tests cover the balances left after a decision, a reload that fails, and an approval whose
 * response gets lost. The later tests change the server's answer while the page is open, so the
 * order of those steps matters.
 */
import { openPage, refusal } from '@tovira/testing';
import * as area from '../../time.area';
import { PtmTimeOffPath, type PtmTeamRequestDetail } from '../ptm/ptm-time-off-api';
import { LoadPtmTeamRequest, LoadPtmTeamRequestFail } from './ptm-team-time-off.slice';

/**
 * One pending day of 8 hours in a policy that counts in hours. With `requestDetails` empty, the
 * total is charged to the pay code of `requestType`.
 */
const REQUEST: PtmTeamRequestDetail = {
  id: 7,
  kind: 'new',
  requestStatus: 'Pending',
  requestType: { payCodeId: 1, description: 'Vacation' },
  fromDate: '2031-03-05',
  toDate: '2031-03-05',
  totalHours: 8,
  totalDays: 1,
  requestDetails: [],
  employeeInfo: { empId: 1, employeeName: 'Ida Berg', eeid: 'E1', coid: 'C1' },
  policyRule: { showPtoInDays: false, ptoBalanceWorkDayHours: 8, scheduleRequestHours: 8 },
  alerts: [],
};

const hoursOff = (description: string, requestedHours: number) => ({
  date: '2031-03-05',
  requestedHours,
  requestType: { description },
});

// From 100 vacation hours, a normal request takes 8 and leaves 92, while a pending cancellation
// gives 8 back and makes 108. That row has no `kind`, so the status alone must be enough. With
// details, each type is charged separately: 100 - 6 = 94 and 40 - 2 = 38.
test.each([
  [{}, 'Vacation92.00 hours'],
  [{ kind: undefined, requestStatus: 'CANCELLATION_PENDING' }, 'Vacation108.00 hours'],
  [
    { requestDetails: [hoursOff('Vacation', 6), hoursOff('Sick Leave', 2)] },
    'Vacation94.00 hoursSick Leave38.00 hours',
  ],
])('a request with %j leaves %s', async (own, balances) => {
  const app = await openPage('/team-time-off-detail/7', {
    area,
    flags: ['PTM_TEAM_VIEW'],
    server: server =>
      server
        .on('GET', PtmTimeOffPath.teamRequest, { responses: { ...REQUEST, ...own } })
        .on('GET', PtmTimeOffPath.teamBalances, {
          responses: [
            { empId: 1, payCodeId: 1, payCodeDescription: 'Vacation', hours: 100 },
            { empId: 1, payCodeId: 2, payCodeDescription: 'Sick Leave', hours: 40 },
          ],
        }),
  });
  await app.shows(balances);
});

test('a request that fails to reload stays on the page, but can’t be decided', async () => {
  const app = await openPage('/team-time-off-detail/7', {
    area,
    flags: ['PTM_TEAM_VIEW'],
    server: server =>
      server
        .on('GET', PtmTimeOffPath.teamRequest, { responses: REQUEST })
        .on('GET', PtmTimeOffPath.teamBalances, { responses: [] }),
  });
  const approve = await app.find<HTMLZuvButtonElement>('pla-footer-buttons zuv-button:last-child');
  // Waiting until the button is enabled shows that the first load is done, so that being disabled
  // later can only come from the reload.
  await expect.poll(() => approve.disabled).toBe(false);
  // Replaces the answer for the second load only; the first one has already succeeded.
  app.server.on('GET', PtmTimeOffPath.teamRequest, refusal(400));
  app.store.dispatch(LoadPtmTeamRequest({ id: '7' }));
  await expect.poll(() => app.actions.some(({ type }) => type === LoadPtmTeamRequestFail.type)).toBe(true);
  // `isConnected` checks that this very button is still in the page, not a new one drawn after an
  // error.
  await expect.poll(() => [approve.isConnected, approve.disabled]).toEqual([true, true]);
  expect(app.text()).toContain('Ida Berg');
});

test('the manager is asked first, and an approval whose response was lost counts if the server has it', async () => {
  const app = await openPage('/team-time-off-detail/7', {
    area,
    flags: ['PTM_TEAM_VIEW'],
    server: server =>
      server
        .on('GET', PtmTimeOffPath.teamRequest, { responses: REQUEST })
        .on('GET', PtmTimeOffPath.teamBalances, { responses: [] })
        .on('POST', PtmTimeOffPath.approve, refusal(504)),
  });
  // Reads the recorded calls anew each time, so it can be used before and after confirming.
  const sent = () => app.server.requests('POST', PtmTimeOffPath.approve).map(({ body }) => body);
  const approve = await app.find('pla-footer-buttons zuv-button:last-child');
  approve.dispatchEvent(new CustomEvent('zuvMenuTrigger'));
  await app.shows('Approve this request?');
  // Opening the question must not send anything yet.
  expect(sent()).toEqual([]);

  // From here on the server reports the request as approved, although the POST still answers 504.
  // This has to be set before the confirmation, as the outcome is then read from the request.
  app.server.on('GET', PtmTimeOffPath.teamRequest, {
    responses: { ...REQUEST, kind: 'history', requestStatus: 'Approved' },
  });
  await app.press('Approve');
  // The header is the text built by `nameOf`: the employee, a comma and the dates.
  await expect.poll(() => app.toasts.join()).toMatch(/^Ida Berg, .*2031.*: The request was approved/);
  await expect.poll(() => app.url).toBe('/team-time-off');
  // One POST in total: the lost response must not lead to a second approval.
  expect(sent()).toEqual([{ requestIds: [7] }]);
});
