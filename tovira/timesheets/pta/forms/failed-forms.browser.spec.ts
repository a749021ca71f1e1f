/*
 * Runs the timesheet's day page in a browser against a played server and checks what its forms do
 * when an answer is late, refused or lost. The first test saves an elapsed time whose response
 * never arrives. The other two open the clock form through a shared helper, which takes the answer
 * for the clock types as a function, so that the test itself decides when and how they arrive.
 */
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
    // A 504 leaves open whether the server has stored the entry, so the form can't simply send it
    // again.
    server: server => playPta([withTimes(90)])(server).on('POST', Path.elapsedTimes, refusal(504)),
  });
  await app.shows('1:30');
  await app.pressForModal('Add');
  await app.fill('pta-elapsed-time-form pta-duration-fields', '2');
  await app.press('Save');
  await app.shows('couldn’t confirm');
  expect((await app.find<HTMLInputElement>('pta-duration-fields input')).value).toBe('2');
  // From here on the server lists 120 minutes too, the 2 hours just typed, as if the first request
  // had been stored after all.
  app.server.on('GET', Path.workSummaries, answerOf([withTimes(90, 120)]));
  await app.press('Try again');
  await expect.poll(() => document.querySelector('pta-elapsed-time-form')).toBeNull();
  expect(app.server.requests('POST', Path.elapsedTimes)).toHaveLength(1);
  expect(app.toasts).toEqual([]);
});

async function openClockForm(types: () => unknown) {
  const query = new URLSearchParams({ empName: 'E1', ...WEEK, workDate: '2031-03-04' });
  const app = await openPage(`/pta-timesheet-day?${query}`, {
    area,
    flags: ['PTA_MYSELF_TIMESHEET_VIEW'],
    server: server => playPta([workSummary(4)])(server).on('GET', PtaPath.transactionTypes, types),
  });
  (await app.find('pla-section-heading:has(+ [data-automation=clocks]) zuv-button')).click();
  const type = await app.find('pta-clock-form pla-select[formcontrolname=type]');
  return { app, type };
}

test('the types of a clock are offered once they have loaded', async () => {
  // A promise runs its executor at once, so this placeholder is replaced before anything calls it.
  let answer = (_types: object[]) => {};
  const types = new Promise<object[]>(resolve => (answer = resolve));
  const { app, type } = await openClockForm(() => types);
  // The tap comes before the answer, so the open selector has to take up types that arrive later.
  type.click();
  answer([{ id: 1, name: 'ON', locName: 'Clock on' }]);
  await app.press('Clock on');
  await expect.poll(() => document.querySelector('ion-action-sheet')).toBeNull();
});

test('if the types of a clock fail to load, the user is told, and their next tap tries again', async () => {
  let isDown = true;
  const { app, type } = await openClockForm(() =>
    isDown ? refusal(500) : [{ id: 1, name: 'ON', locName: 'Clock on' }],
  );
  // The first failure must be over before the server recovers, or the opening request might
  // already succeed.
  await expect.poll(() => app.toasts).toHaveLength(1);
  isDown = false;
  type.click();
  await app.press('Clock on');
  await expect.poll(() => document.querySelector('ion-action-sheet')).toBeNull();
});
