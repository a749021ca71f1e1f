/*
 * Checks in a real browser what two time off forms send after their users changed an earlier
 * entry. Each test prepares the server's answers, opens a form through `FormOpener`, works its
 * controls and compares the body of the request. Dates are set with a dispatched event instead of
 * clicks in the calendar.
 */
import { FormOpener } from '@tovira/ui';
import { startApp } from '@tovira/testing';
import { page } from 'vitest/browser';
import * as area from '../time.area';
import { CoreTimeOffPath } from './core/core-time-off-api';
import { CoreTimeOffRequestFormComponent } from './core/core-time-off-request-form.component';
import { PtaTimeOffPath, type PtaTimeOffType } from './pta/pta-time-off-api';
import { PtaTimeOffRequestFormComponent } from './pta/pta-time-off-request-form.component';
import { LoadPtaTimeOffTypesSuccess } from './pta/pta-time-off.slice';

/**
 * Imitates the event of the date picker. A single day has the same start and end.
 */
const range = (start: string, end: string) => new CustomEvent('zuvRangeChange', { detail: { start, end } });

test('pta: users who choose another type keep their times, and need no reason if the type has none', async () => {
  const vacation: PtaTimeOffType = { name: 'VAC', locName: 'Vacation', fullDay: false, payCurrent: false };
  // Requires a reason although the server will return none. The form must not insist on a choice
  // that nobody can make.
  const sickLeave = { ...vacation, name: 'SICK', locName: 'Sick leave', reasonRequired: true };
  const app = await startApp({ area });
  app.server
    .on('GET', PtaTimeOffPath.reasons, [])
    .on('GET', PtaTimeOffPath.typeBalance, null)
    .on('POST', PtaTimeOffPath.requests, {});
  // Puts the types straight into the store, so they need no request of their own.
  app.store.dispatch(LoadPtaTimeOffTypesSuccess({ types: [vacation, sickLeave] }));
  void app.get(FormOpener).open(async () => PtaTimeOffRequestFormComponent, { lastType: vacation });
  (await app.find('zuv-date-range-picker')).dispatchEvent(range('2031-03-07', '2031-03-07'));
  await page.getByRole('switch', { name: 'Partial day' }).click();
  await app.fill('[formcontrolname=startTime]', '13:00');
  await app.fill('[formcontrolname=endTime]', '15:30');
  await app.fill('[formcontrolname=comments]', 'Dentist');
  (await app.find('pla-select')).click();
  await page.getByRole('radio', { name: 'Sick leave' }).click();
  // One request belongs to the first type and one to the new type. Submitting earlier could test
  // the form before it had asked for the new reasons.
  await expect.poll(() => app.server.requests('GET', PtaTimeOffPath.reasons)).toHaveLength(2);
  // The select that remains is the one for the type; a second one would be for the reasons.
  await expect.poll(() => document.querySelectorAll('pla-select')).toHaveLength(1);
  await app.press('Submit');
  // The times entered before the change of type are still there, sent without their colon: 13:00
  // becomes "1300".
  await expect
    .poll(() => app.server.requests('POST', PtaTimeOffPath.requests)[0]?.body)
    .toMatchObject({
      days: [{ type: { name: 'SICK' }, fullDay: false, from: '1300', to: '1530', empComment: 'Dentist', reason: {} }],
    });
});

test('core: the hours and their warning follow the dates, until the user enters other hours', async () => {
  const app = await startApp({ area });
  const vacation = { planCode: 'VAC', planName: 'Vacation', companyId: 'A', type: 'Hours', available: 100 };
  app.server
    .on('GET', CoreTimeOffPath.requestablePlans, [{ ...vacation, userCanView: true, dailyHours: 8 }])
    .on('POST', CoreTimeOffPath.requests, {});
  void app.get(FormOpener).open(async () => CoreTimeOffRequestFormComponent);
  await app.shows('100 hours available');
  const dates = await app.find('zuv-date-range-picker');
  const hours = await app.find<HTMLInputElement>('pla-decimal-input input');
  // At 8 hours a day, March 5th to 6th makes 16 hours, and one more day makes 24.
  for (const [end, shown] of [
    ['2031-03-06', '16'],
    ['2031-03-07', '24'],
  ]) {
    dates.dispatchEvent(range('2031-03-05', end));
    await expect.poll(() => hours.value).toBe(shown);
  }
  // 8 hours against the 24 scheduled for three days brings up the warning.
  await app.fill('pla-decimal-input', '8');
  const warning = page.getByText('The hours are fewer than the scheduled hours.');
  await expect.element(warning).toBeVisible();
  // A single day has 8 scheduled hours, which the entered 8 now match, so the warning must go.
  dates.dispatchEvent(range('2031-03-05', '2031-03-05'));
  await expect.element(warning).not.toBeInTheDocument();
  await app.fill('pla-decimal-input', '3');
  // Another single day also has 8 scheduled hours, but from now on the dates must not overwrite
  // the 3 that the user entered.
  dates.dispatchEvent(range('2031-03-10', '2031-03-10'));
  // Gives the form time to react to the new dates, so that the request shows whether the 3 hours
  // survived them.
  await app.shows('Up to 8 h');
  await app.press('Submit');
  await expect
    .poll(() => app.server.requests('POST', CoreTimeOffPath.requests)[0]?.body)
    .toMatchObject({ hoursRequested: 3 });
});
