/*
 * Checks the date helpers by round trip and by counted warnings: text is parsed, then formatted
 * back or tested for NaN.
 */
import moment from 'moment/dist/moment';
import { tembraConfig } from './config';
import { formatIsoDate, isValidIsoDate, parseIsoDate } from './dates';

// A fresh spy for each test starts the warning count at zero.
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => undefined));
afterEach(() => void vi.restoreAllMocks());

test.each([
  ['2024-02-29', true],
  ['0050-01-31', true],
  ['2023-02-29', false],
  ['2024-13-01', false],
  ['2024-01-00', false],
  ['2024-1-05', false],
  [' 2024-01-05', false],
])('"%s" is a date: %s', (text, isDate) => {
  expect(isValidIsoDate(text)).toBe(isDate);
  // Year 0050 has to come back as 0050, not 1950, which the plain Date constructor would make of
  // 50.
  if (isDate) expect(formatIsoDate(parseIsoDate(text))).toBe(text);
});

test('a date is the local midnight of its day', () => {
  const date = parseIsoDate('2024-03-10');
  expect([date.getDate(), date.getHours()]).toEqual([10, 0]);
});

test('a day that does not exist is invalid; any other format is read as the locale writes dates', () => {
  tembraConfig.set('moment', moment);
  expect(parseIsoDate('2024-02-30').getTime()).toBeNaN();
  expect(console.warn).toHaveBeenCalledTimes(1);
  expect(formatIsoDate(parseIsoDate('03/10/2024'))).toBe('2024-03-10');
  // One warning came from 2024-02-30, and two more from the text that lacks the ISO shape: 1 + 2 =
  // 3.
  expect(console.warn).toHaveBeenCalledTimes(3);
  tembraConfig.set('moment', undefined);
  expect(parseIsoDate('03/10/2024').getTime()).toBeNaN();
});
