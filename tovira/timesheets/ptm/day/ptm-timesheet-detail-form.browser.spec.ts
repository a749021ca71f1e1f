import { openPage } from '@tovira/testing';
import { PtmPath, PtmTimesheetPath as Path, type PtmEntryRequest } from '@tovira/time/ptm';
import * as area from '../../timesheets.area';
import { entry, timesheet } from '../ptm-timesheets.testing';

async function openMeeting(statusId: number) {
  const groups = { 5: { id: 9, code: 'HQ', description: 'Headquarters' } };
  const entries = [entry({ payCodeId: 3, payCodeDescription: 'MEETING', duration: 8, reasonCode: 'FORGOT', groups })];
  const app = await openPage('ptm-timesheet-day?currentDate=2020-03-02', {
    area,
    flags: ['PTM_MYSELF_TIMESHEET_VIEW'],
    server: server =>
      server
        .on('GET', PtmPath.empIdByEeid, { empId: 1 })
        .on('GET', PtmPath.groupLinkage, { responses: { isGroupLinkageEnabled: false } })
        .on('GET', Path.timesheet, { responses: timesheet({ statusId, days: [{ date: '2020-03-02', entries }] }) })
        .on('POST', Path.saveEntry, { responses: null }),
  });
  await app.shows('Meeting');
  (await app.find('ptm-timesheet-day zuv-list-item')).dispatchEvent(new CustomEvent('zuvListItemClicked'));
  await app.shows('Duration in hours');
  return app;
}

test.each([
  ['-3', -3],
  ['8,00', 8],
  // The minus in Swedish.
  ['−3', -3],
])('a duration that is not a number of hours is not sent, but %s is', async (accepted, duration) => {
  const app = await openMeeting(1);
  for (const text of ['0', 'abc', '1a', '0.abc', accepted]) {
    await app.fill('[formControlName=duration]', text);
    await app.press('Save');
  }
  await expect
    .poll(() => app.server.requests<PtmEntryRequest>('POST', Path.saveEntry).map(({ body }) => body))
    .toMatchObject([{ id: 'e1', duration, reasonCode: 'FORGOT', groups: { 5: 9 } }]);
});

test('an entry of a submitted timesheet can only be read', async () => {
  const app = await openMeeting(2);
  expect(app.text()).not.toMatch(/Save|Delete/i);
  await expect.poll(() => app.page.querySelector('input:enabled')).toBeNull();
});
