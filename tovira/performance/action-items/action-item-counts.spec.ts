/*
 * Checks how due dates are sorted into sections and how the counts are put into words. The clock
 * is fixed for each test, and some tests also change the time zone, because a due day must stay
 * the same day wherever it is read.
 */
import { endOfDay } from '@tovira/ui/formats/local-days';
import { bannerOf, bannerTextKey, openItemsText } from './action-item-counts';
import { dueTimeOf } from '../shared/due-time';
import { dueBoundsOf, dueDayOf, dueSectionOf } from './due-days';

/**
 * A time without an offset is read as local time, so the expected values fit the zone in which the
 * tests run.
 */
const local = (time: string) => new Date(time).toISOString();

// Half an hour before midnight: in zones well west of Greenwich the UTC date is already 10 March,
// so a mix-up of local and UTC days would show.
beforeEach(() => void vi.setSystemTime('2025-03-09T23:30'));
afterEach(() => void vi.useRealTimers());

test('the sections by due date change at midnight on this device', () => {
  expect(dueBoundsOf('OVERDUE')).toEqual({ dueDateIsBefore: local('2025-03-09T00:00') });
  expect(dueBoundsOf('DUE_TODAY')).toEqual({
    dueDateIsAtOrAfter: local('2025-03-09T00:00'),
    dueDateIsAtOrBefore: local('2025-03-09T23:59:59.999'),
  });
  expect(dueBoundsOf('DUE_SOON')).toEqual({ dueDateIsAtOrAfter: local('2025-03-10T00:00'), includeNoDueDate: true });
  expect(dueDayOf(endOfDay('2025-03-09'))).toBe('2025-03-09');
});

test.each([
  'Pacific/Pago_Pago',
  'America/Halifax',
  'Europe/Berlin',
  'Asia/Tokyo',
  'Australia/Sydney',
  'Pacific/Auckland',
])('a due day is the same in %s, and overdue only on the next one', timeZone => {
  vi.stubEnv('TZ', timeZone);
  // Registered inside the test, so the zone is reset even if an expectation fails.
  onTestFinished(() => void vi.unstubAllEnvs());
  const item = { dueDate: dueTimeOf('2025-07-09') };
  expect(dueDayOf(item.dueDate)).toBe('2025-07-09');
  // Moves the clock before it asks for the section, so the two times are checked one after the
  // other on the same item.
  const sectionAt = (time: string) => {
    vi.setSystemTime(new Date(time));
    return dueSectionOf(item);
  };
  expect(['2025-07-09T23:59', '2025-07-10T00:00'].map(sectionAt)).toEqual(['DUE_TODAY', 'OVERDUE']);
});

test('a due day reaches colleagues across the date line, and stays the same for those who choose it', () => {
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv('TZ', 'America/New_York');
  const dueDate = dueTimeOf('2025-07-09');
  // The first date was made in New York, 16 hours behind Auckland in July. The January date is
  // both made and read in Auckland, during its summer time.
  vi.stubEnv('TZ', 'Pacific/Auckland');
  expect([dueDate, dueTimeOf('2025-01-09')].map(dueDayOf)).toEqual(['2025-07-09', '2025-01-09']);
});

// In the first row only one of two items is before today, hence the singular. In the second, two
// are due today, and the one without a date belongs to a later section.
test.each([
  { due: ['2025-03-08T23:59', '2025-03-09T08:00'], completed: 0, text: 'overdueBanner.singular' },
  { due: ['2025-03-09T00:00', '2025-03-09T23:59', null], completed: 0, text: 'dueTodayBanner.plural' },
  { due: ['2025-03-10T00:00', null], completed: 3, text: 'dueSoonBanner.plural' },
  { due: [], completed: 5, text: 'completedBanner' },
  { due: [], completed: 0, text: 'emptyBanner' },
])('the banner names the most urgent items: $text', ({ due, completed, text }) => {
  // A null due date stays null instead of becoming a time.
  const items = due.map(time => ({ dueDate: time && local(time) }));
  expect(bannerTextKey(bannerOf(items, completed)).split('actionItems.')[1]).toBe(text);
});

test.each([
  [2, 0, 'Me — 2'],
  [0, 3, 'Tom — 3'],
  [1, 1, 'Me — 1, Tom — 1'],
  [0, 0, ''],
])('%i of mine and %i of theirs read "%s"', (mine, theirs, text) => {
  // The non-breaking spaces are replaced so that the expected texts can be written with ordinary
  // ones.
  expect(openItemsText({ name: 'Me', count: mine }, { name: 'Tom', count: theirs }).replaceAll('\u00a0', ' ')).toBe(
    text,
  );
});
