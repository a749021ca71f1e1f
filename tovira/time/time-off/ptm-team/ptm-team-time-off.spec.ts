import { openPage, refusal } from '@tovira/testing';
import * as area from '../../time.area';
import { PtmTimeOffPath, type PtmTeamRequestDetail } from '../ptm/ptm-time-off-api';
import { ApprovePtmRequests } from './ptm-team-time-off.slice';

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

test('a request whose approval was saved although the response was lost cannot be approved again', async () => {
  const app = await openPage('/team-time-off-detail/7', {
    area,
    flags: ['PTM_TEAM_VIEW'],
    server: server =>
      server
        .on('GET', PtmTimeOffPath.teamRequest, { responses: REQUEST })
        .on('GET', PtmTimeOffPath.teamBalances, { responses: [] })
        .on('POST', PtmTimeOffPath.approve, refusal(504)),
  });
  await app.shows('Approve');
  app.server.on('GET', PtmTimeOffPath.teamRequest, {
    responses: { ...REQUEST, kind: 'history', requestStatus: 'Approved' },
  });
  app.store.dispatch(ApprovePtmRequests({ requestIds: [7] }));
  await app.shows('Approved');
  expect(app.text()).not.toMatch(/Approve\b/);
  expect(app.toasts.join()).toContain('couldn’t confirm');
});
