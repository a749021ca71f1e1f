/*
 * Checks the form helpers against fixed samples: typed text becomes numbers, wall times get a
 * zone's offset, and date limits are compared by day. The second half follows a failed change from
 * the server's answer to what the user is told: `refusalOf` finds the reason, and `outcomeOf` says
 * whether the change was refused or is still unconfirmed. The answers `closed` and `graphQlErrors`
 * serve both the table of HTTP refusals and the last test, so editing them affects both.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { FormControl } from '@angular/forms';
import { CancelledError, ChangedMeanwhileError, NotSentError } from '@frame/http/not-sent';
import { LostChange } from '@frame/http/explained-error';
import { TokenNotRenewedError } from '@frame/http/retry-strategy';
import { firstValueFrom, type Observable } from 'rxjs';
import { parseNumber } from './number-text';
import { outcomeOf } from './outcome';
import { changeFailureKey, refusalOf } from './refusal';
import { acceptedAnswer, formatValidationIssues } from './validation-issues';
import { maxDate, minDate, startAfter, startAfterAsync } from './validators';
import { wallTimeOf, withOffset } from './zoned-time';

// A comma before three digits groups thousands, so "1,500" is 1500, but after a lone zero it is a
// decimal sign: "0,125" is 0.125. Blank text gives null, not 0. `toBe` uses `Object.is`, so NaN
// matches NaN.
test.each([
  ['1,500', 'en-US', 1500],
  ['$1,500.25', 'en-US', 1500.25],
  ['1,5', 'en-US', 1.5],
  ['0,125', 'en-US', 0.125],
  ['1.500,25 €', 'de-DE', 1500.25],
  ['1 500,25', 'fr-CA', 1500.25],
  ['-.5', 'en-US', -0.5],
  ['1.2.3', 'en-US', NaN],
  ['1,50.00', 'en-US', NaN],
  [' ', 'en-US', null],
])('"%s" in %s is %s', (text, locale, number) => expect(parseNumber(text, locale)).toBe(number));

// New York skips from 02:00 to 03:00 on 9 March 2025. For 03:30, `withOffset` first looks up 03:30
// UTC and gets -05:00, then looks up 08:30 UTC and gets the right -04:00; a single lookup would be
// an hour off.
test.each([
  ['2025-03-08T13:05', 'America/New_York', '-05:00'],
  ['2025-03-09T03:30', 'America/New_York', '-04:00'],
  ['2025-03-09T01:30', 'America/New_York', '-05:00'],
  ['2025-06-01T23:45', 'Asia/Kathmandu', '+05:45'],
  ['2025-06-01T00:10', 'utc', '+00:00'],
])('%s in %s has the offset %s, and is read back from UTC', (wallTime, zone, offset) => {
  const text = withOffset(wallTime, zone);
  expect(text).toBe(`${wallTime}:00${offset}`);
  // `toISOString` ends in "Z", so `wallTimeOf` can't take the text as already local and has to
  // apply the zone.
  expect(wallTimeOf(new Date(text).toISOString(), zone)).toBe(wallTime);
});

test('the limit of a date validator is a calendar day, whatever its time', async () => {
  // Months count from 0, so this is 3 March. At 23:30, a comparison of instants would wrongly put
  // the day "2025-03-03" before the limit.
  const limit = new Date(2025, 2, 3, 23, 30);
  const days = ['2025-03-02', '2025-03-03', '2025-03-04', null];
  const range = (startDate: string | null) => new FormControl({ startDate });
  expect(days.map(day => !!minDate(limit)(new FormControl(day)))).toEqual([true, false, false, false]);
  expect(days.map(day => !!maxDate(limit)(new FormControl(day)))).toEqual([false, false, true, false]);
  expect(days.map(day => !!startAfter(limit)(range(day)))).toEqual([true, false, false, false]);
  // The limit's own day fails here, although `startAfter` has just accepted it.
  expect(await firstValueFrom(startAfterAsync(limit)(range('2025-03-03')) as Observable<unknown>)).toEqual({
    startAfter: true,
  });
});

test('validation issues without a date come first, the others by their date as written', () => {
  // The order is that of the text, not of time: "01/02/2025" precedes "12/01/2024". Issues without
  // a date are sorted too, since "Absent" overtakes "Short".
  const texts = [
    'Date: 12/01/2024 Message: Late',
    'Date: 01/02/2025 Message: Early',
    'Date: null Message: Short',
    ' Absent ',
  ];
  expect(formatValidationIssues({ messages: texts.map(text => ({ text })) })).toEqual({
    hasErrors: false,
    hasWarnings: true,
    messages: ['Absent', 'Short', '01/02/2025 - Early', '12/01/2024 - Late'].map(text => ({ text })),
  });
});

const closed = { messages: [{ error: true, text: 'Date: null Message: The period is closed.' }] };
const graphQlErrors = {
  errors: [{ message: 'The note is empty.', extensions: { code: 'BAD_USER_INPUT' } }],
};
const brokenGraphQl = { errors: [{ message: 'Null pointer', extensions: { code: 'INTERNAL_SERVER_ERROR' } }] };

// A `detail` wins over the `title`, and a body may be JSON text. With 404 and 500 even a readable
// title is withheld.
test.each([
  [400, { title: 'No such bank.' }, 'No such bank.'],
  [422, { title: 'Validation failed', detail: 'The number is too short.' }, 'The number is too short.'],
  [409, JSON.stringify({ title: 'There is one already.' }), 'There is one already.'],
  [400, closed, 'The period is closed.'],
  [400, graphQlErrors, 'The note is empty.'],
  [400, brokenGraphQl, undefined],
  [400, '<html>Bad Request</html>', undefined],
  [400, null, undefined],
  [404, { title: 'Not found' }, undefined],
  [500, { title: 'Out of memory' }, undefined],
])('a refusal with status %i and %j says "%s"', (status, error, reason) => {
  expect(refusalOf(new HttpErrorResponse({ status, error }))).toBe(reason);
});

const status = (code: number) => new HttpErrorResponse({ status: code });

// The last two columns are the outcomes without and with an earlier lost response. After one, a
// 500 no longer proves that nothing was changed, so "refused" becomes "unconfirmed".
test.each([
  ['a refusal', status(409), 'refused', 'refused'],
  ['no answer', new LostChange(504), 'unconfirmed', 'unconfirmed'],
  ['a broken server', status(500), 'refused', 'unconfirmed'],
  ['no answer to a read before it', status(504), 'refused', 'unconfirmed'],
  ['no network', new NotSentError(), 'refused', 'unconfirmed'],
  ['a question to which the user said no', new CancelledError(), 'cancelled', 'unconfirmed'],
  ['somebody else’s change of the same value', new ChangedMeanwhileError('8 hours'), 'refused', 'refused'],
])('a change that failed because of %s', (_reason, error, first, afterLostResponse) => {
  expect([outcomeOf(error, false), outcomeOf(error, true)]).toEqual([first, afterLostResponse]);
});

test('whoever is online isn’t told that they are offline if their token couldn’t be renewed', () => {
  expect(changeFailureKey(new TokenNotRenewedError())).toBe('mobile.core.error');
});

test('a refusal with HTTP 200 has its reason, too', () => {
  const warning = { messages: [{ error: false, text: 'Two hours are missing.' }] };
  expect(acceptedAnswer(warning).hasWarnings).toBe(true);
  let refusal: unknown;
  // The thrown value itself is needed for `refusalOf`. If nothing were thrown, `refusal` would
  // stay undefined and the check of its reason would fail.
  try {
    acceptedAnswer(closed);
  } catch (error) {
    refusal = error;
  }
  expect(refusalOf(refusal)).toBe('The period is closed.');
  expect(refusalOf(graphQlErrors)).toBe('The note is empty.');
  expect(refusalOf(new Error('A fault of the app'))).toBeUndefined();
});
