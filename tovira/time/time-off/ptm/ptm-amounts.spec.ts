/*
 * Checks the arithmetic of time-off amounts: rounding of totals, texts with units, conversion
 * between the fields of the form and the hours that are sent, and the balance left after an
 * approval. Most cases use small made-up days and policies from the helpers below, so that each
 * expected number can be worked out by hand.
 */
import { TestBed } from '@angular/core/testing';
import { LanguageService, TranslationService } from '@frame/language';
import { balancesAfterApproval } from '../ptm-team/ptm-team-time-off-detail.component';
import { PtmAmountPipe, sumDays, sumHours } from './ptm-amounts';
import { amountControlsOf, requestedDaysOf } from './ptm-time-off-amounts-form.component';
import type { PtmBalance, PtmTeamRequest } from './ptm-time-off-api';

const entries = (...hours: number[]) => hours.map(hours => ({ hours }));
/**
 * With 0 as the first argument, the second one gives the hours per day; if both are 0, the code
 * falls back to 1.
 */
const inDays = (ptoBalanceWorkDayHours: number, scheduleRequestHours = 0) => ({
  showPtoInDays: true,
  ptoBalanceWorkDayHours,
  scheduleRequestHours,
});
/**
 * A day of 0 hours doubles as a weekend day, which gets no field.
 */
const day = (date: string, hours: number) => ({ date, hours, isWeekend: !hours, isReadonly: !hours });

test('totals are rounded on the decimal text after each addition', () => {
  // The first total goes 0.33, 0.66, 0.99, where rounding only at the end would give 1. 1.005 is
  // stored slightly below its decimal text, so plain binary rounding would give 1 instead of 1.01.
  expect([
    sumHours(entries(0.333, 0.333, 0.334)),
    sumHours(entries(1.005)),
    sumDays(entries(1, 1, 1), 3),
    sumDays([], 8),
  ]).toEqual([0.99, 1.01, 0.99, 0]);
});

// French uses the singular for 0.25, English the plural for 0.5. 7.992 / 8 is 0.999, which reads
// as 1.00 but stays plural, because the unrounded amount decides.
test.each([
  [inDays(8), 4, 'en', '0.50 daysWithValue'],
  [inDays(0, 7.5), 7.5, 'en', '1.00 dayWithValue'],
  [inDays(0), 4, 'fr-CA', '4,00 daysWithValue'],
  [inDays(8), 2, 'fr-CA', '0,25 dayWithValue'],
  [inDays(8), 7.992, 'en', '1.00 daysWithValue'],
  [{ ...inDays(8), showPtoInDays: false }, 1, 'de', '1,00 hourWithValue'],
])('under %j, %d hours read in %s %s', (policy, hours, language, text) => {
  const languages = { getCurrentLanguage: () => language, normalizeToSupportedLanguage: (code: string) => code };
  // Returns the value and the end of the key, so the expected text shows which key was chosen.
  const instant = (key: string, { value }: { value: string }) => key.replace('mobile.time.', `${value} `);
  TestBed.configureTestingModule({
    providers: [
      { provide: LanguageService, useValue: languages },
      { provide: TranslationService, useValue: { instant } },
    ],
  });
  // The pipe calls `inject` in its fields, so it can only be constructed in an injection context.
  expect(TestBed.runInInjectionContext(() => new PtmAmountPipe()).transform(hours, policy)).toBe(text);
});

test('days are sent as hours, without the weekend and without a day set to zero', () => {
  const days = [day('thu', 7.5), day('fri', 7.5), day('sat', 0), day('mon', 7.5)];
  const controls = amountControlsOf(days, inDays(7.5));
  // Fields are numbered by the position in `days`, including days without a field: Saturday is 2
  // and has none, Monday is 3. Half a day is then 0.5 * 7.5 = 3.75 hours.
  controls.patchValue({ workDay0: 0, workDay3: 0.5 });
  // Zero is allowed here because there are several days.
  expect(controls.valid).toBe(true);
  expect(requestedDaysOf(days, controls.value, inDays(7.5))).toEqual([
    { date: 'fri', hours: 7.5 },
    { date: 'mon', hours: 3.75 },
  ]);
});

test('a whole day is sent in full, even if it is shown as a rounded number of days', () => {
  const days = [day('mon', 7)];
  const controls = amountControlsOf(days, inDays(8));
  // 7 / 8 = 0.875 is shown as 0.88. Converting that back would send 7.04 hours, so an amount equal
  // to the shown one stands for the original hours.
  expect(controls.value).toEqual({ workDay0: 0.88 });
  expect(requestedDaysOf(days, controls.value, inDays(8))).toEqual([{ date: 'mon', hours: 7 }]);
});

test.each([
  [0, { isZero: true }],
  [-0.5, { isNegative: true }],
])('a single day of %d is refused', (amount, errors) => {
  const control = amountControlsOf([day('mon', 8)], inDays(8)).controls['workDay0'];
  control.setValue(amount);
  expect(control.errors).toEqual(errors);
});

// A single day replaced by another passes on its 4 whatever the date. Otherwise dates are matched:
// adding Sunday moves Monday from position 0 to 1, and its 4 follows. In the last case Monday's 4
// goes away with Monday, and Tuesday has its own 8.
test.each([
  ['moves with a single day', [day('mon', 8)], [day('tue', 8)], [4]],
  ['stays on its date', [day('mon', 8), day('tue', 8)], [day('sun', 0), day('mon', 8), day('tue', 8)], [4, 8]],
  ['goes with its date', [day('mon', 8), day('tue', 8)], [day('tue', 8)], [8]],
])('an amount that the user has entered %s', (_how, days, others, amounts) => {
  const policy = { ...inDays(8), showPtoInDays: false };
  const controls = amountControlsOf(days, policy);
  controls.patchValue({ workDay0: 4 });
  expect(Object.values(amountControlsOf(others, policy, { days, controls }).value)).toEqual(amounts);
});

// Pay code 1 goes from 40 to 32 for a new request and to 48 for a cancellation; pay code 2 stays
// at 16. The row of employee 2 must not appear, so there are two results.
test.each([
  ['new', [32, 16]],
  ['cancel-pending', [48, 16]],
])('approving a request of the kind %s leaves %j', (kind, left) => {
  const request = {
    kind,
    employeeInfo: { empId: 1 },
    requestType: { payCodeId: 1 },
    totalHours: 8,
    requestDetails: [],
  } as object as PtmTeamRequest;
  const balances = [
    [1, 1, 40],
    [1, 2, 16],
    [2, 1, 99],
  ].map(([empId, payCodeId, hours]) => ({ empId, payCodeId, hours }) as PtmBalance);
  expect(balancesAfterApproval(request, balances).map(({ adjustedBalance }) => adjustedBalance)).toEqual(left);
});
