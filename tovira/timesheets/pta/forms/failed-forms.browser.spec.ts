import { openPage, refusal } from '@tovira/testing';
import { PtaPath, PtaTimesheetPath as Path } from '@tovira/time/pta';
import * as area from '../../timesheets.area';
import { WEEK, answerOf, playPta, workSummary } from '../testing';

test('an elapsed time that could not be saved stays as typed, and is not made twice if only the response was lost', async () => {
  const withTimes = (...minutes: number[]) =>
    workSummary(4, {
      daily: false,
      elapsedTimes: minutes.map((one, index) => ({ ovrId: index + 1, ovrDate: '2031-03-04', minutes: one })),
    });
  const query = new URLSearchParams({ empName: 'E1', ...WEEK, workDate: '2031-03-04' });
  const app = await openPage(`/pta-timesheet-day?${query}`, {
    area,
    flags: ['PTA_MYSELF_TIMESHEET_VIEW'],
    server: server => playPta([withTimes(90)])(server).on('POST', Path.elapsedTimes, refusal(504)),
  });
  await app.shows('1:30');
  await app.pressForModal('Add');
  await app.fill('pta-elapsed-time-form pta-duration-fields', '2');
  await app.press('Save');
  await app.shows('couldn’t confirm');
  expect((await app.find<HTMLInputElement>('pta-duration-fields input')).value).toBe('2');
  app.server.on('GET', Path.workSummaries, answerOf([withTimes(90, 120)]));
  await app.press('Try again');
  await expect.poll(() => document.querySelector('pta-elapsed-time-form')).toBeNull();
  expect(app.server.requests('POST', Path.elapsedTimes)).toHaveLength(1);
  expect(app.toasts).toEqual([]);
});

test('the types of a clock are offered once they have loaded', async () => {
  let answer = (_types: object[]) => {};
  const types = new Promise<object[]>(resolve => (answer = resolve));
  const query = new URLSearchParams({ empName: 'E1', ...WEEK, workDate: '2031-03-04' });
  const app = await openPage(`/pta-timesheet-day?${query}`, {
    area,
    flags: ['PTA_MYSELF_TIMESHEET_VIEW'],
    server: server => playPta([workSummary(4)])(server).on('GET', PtaPath.transactionTypes, () => types),
  });
  (await app.find('pla-section-heading:has(+ [data-automation=clocks]) zuv-button')).click();
  (await app.find('pta-clock-form pla-select[formcontrolname=type]')).click();
  answer([{ id: 1, name: 'ON', locName: 'Clock on' }]);
  await app.press('Clock on');
  await expect.poll(() => document.querySelector('ion-action-sheet')).toBeNull();
});

test('a comment whose response was lost is found, although the server has dropped the blank at its end', async () => {
  const query = new URLSearchParams({ empName: 'E1', ...WEEK, workDate: '2031-03-04' });
  const app = await openPage(`/pta-timesheet-day?${query}`, {
    area,
    flags: ['PTA_MYSELF_TIMESHEET_VIEW'],
    server: server => playPta([workSummary(4)])(server).on('POST', Path.comments, refusal(504)),
  });
  await app.pressForModal('Comment');
  await app.fill('pta-work-summary-comments zuv-textarea', 'Late bus ');
  app.server.on('GET', Path.workSummaries, answerOf([workSummary(4, { comments: 'Late bus' })]));
  await app.press('Save');
  await expect.poll(() => document.querySelector('pta-work-summary-comments')).toBeNull();
  expect(app.server.requests('POST', Path.comments)).toHaveLength(1);
});
