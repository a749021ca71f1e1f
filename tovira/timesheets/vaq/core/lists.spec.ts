/*
 * Tests the lists that the timesheet pages derive from their data: notes and their targets, time
 * zones of days, team options, chart slices and map addresses. Most cases call plain functions on
 * records from the test helpers. The chart cases start an app with the time store first, because
 * the slices come from an injected class.
 */
import { startApp } from '@tovira/testing';
import { provideTimeStore } from '@tovira/time';
import { mapAddressOf } from '@tovira/time/vaq';
import { VaqChartSlices } from '../period/chart-slices';
import { choice, day, entry, note, persona, punch } from '../testing/test-timesheets';
import { getDayNoteItems, getDayNoteTargets } from './day-notes';
import { readTimesheet } from './read-timesheet';
import { convertTeamsToFilterOptions } from './vaq-team-options';

describe('the notes of a day', () => {
  // Both times are set, so the entry that spreads them is expected to be named by its times
  // instead of its duration.
  const hourly = { startTime: '2024-03-05T14:00:00Z', endTime: '2024-03-05T15:30:00Z' };
  const noted = day('2024-03-05', {
    notes: [note('day')],
    parts: [
      {
        edits: [
          entry({ notes: [note('long')] }),
          entry({ id: 'e2', ...hourly, notes: [note('timed')] }),
          entry({ id: 'e3', duration: 0 }),
        ],
        punches: [punch({ notes: [note('in')] }), punch({ id: 'p2' })],
      },
    ],
  });
  // In the order of the list: the day, the entry with a bare duration, the one with times, then
  // the punch. The third entry and the second punch have no notes and so add nothing.
  const parts = [
    { timeCode: 'Day' },
    { duration: 90, timeCode: 'TRN' },
    { ...hourly, timeCode: 'TRN' },
    { punchType: 'CHECK_IN', time: punch().time },
  ];

  // The slices follow from that order. A day of another type loses the punch at the end, and one
  // without parts keeps only its own note.
  test.each([
    ['a day of the clock', noted, parts],
    ['another day', { ...noted, type: 'TIME_ENTRY' as const }, parts.slice(0, 3)],
    ['a day without a list of notes', { ...noted, notes: undefined }, []],
    ['a day without parts', { ...noted, parts: [] }, parts.slice(0, 1)],
  ])('%s', (_, given, expected) => {
    expect(getDayNoteItems(given).map(({ detail }) => detail.part)).toEqual(expected);
  });

  // Reading the timesheet turns the missing list into an empty one, so getDayNoteItems doesn't
  // stop early. Only the day's own note is gone, hence the slice from 1.
  test('those on entries and punches are listed if the server leaves out the empty list of the day', () => {
    const record = {
      persona: persona('me', 'Ida'),
      status: 'NOT_SUBMITTED' as const,
      days: [{ ...noted, notes: undefined }],
    };
    const [read] = readTimesheet(record, noted.date).days;
    expect(getDayNoteItems(read).map(({ detail }) => detail.part)).toEqual(parts.slice(1));
  });

  // Here notes don't matter but values do: e3 has a duration of 0 and no times, so it is no
  // target, while p2 is one without having notes.
  test('a new one can go on the day, on entries with a value and on every punch', () => {
    const ids = getDayNoteTargets(noted).map(target => target.timesheetEditUuid ?? target.punchUuid ?? target.date);
    expect(ids).toEqual(['2024-03-05', 'e1', 'e2', 'p1', 'p2']);
  });
});

test('days without a time zone have that of the employee, not of the device', () => {
  const record = {
    persona: { ...persona('me', 'Ida'), timeZone: 'America/Los_Angeles' },
    status: 'NOT_SUBMITTED' as const,
    days: [{ ...day('2024-03-05'), timeZone: undefined }],
  };
  expect(readTimesheet(record, '2024-03-05').days).toMatchObject([{ timeZone: 'America/Los_Angeles' }]);
});

// Of the three teams, A is administrative, so the value for all teams joins just B and C. A can
// still be chosen by itself. With a single team, its own option is the only one.
test('the option for all teams leaves out the administrative ones, and needs two teams', () => {
  const teams = ['A', 'B', 'C'].map(id => ({ id, name: id, adminTeam: id === 'A', delegatedTeam: id === 'C' }));
  expect(convertTeamsToFilterOptions(teams).map(({ label, value }) => [label.value, value])).toEqual([
    [undefined, 'B,C'],
    ['A', 'A'],
    ['B', 'B'],
    ['C (Delegated)', 'C'],
  ]);
  expect(convertTeamsToFilterOptions(teams.slice(0, 1))).toHaveLength(1);
});

// In the first case the 0 is dropped and the other five are sorted. In the second, the two
// smallest of seven, 25 and 20, merge into 45, which is sorted in between 50 and 40, so six slices
// are drawn.
describe('the charts', () => {
  test.each([
    [
      [10, 20, 30, 40, 50, 0],
      [50, 40, 30, 20, 10],
    ],
    [
      [25, 20, 30, 40, 50, 60, 70],
      [70, 60, 50, 45, 40, 30],
    ],
  ])('keep five slices of %j and sort the merged one among them', async (values, drawn) => {
    const charts = (await startApp({ providers: [provideTimeStore()] })).get(VaqChartSlices);
    expect(charts.slicesOf(values.map(value => ({ value }))).map(({ value }) => value)).toEqual(drawn);
  });

  // The two entries with the job add up to 120 + 30 = 150 minutes, shown as 2h 30m. No entry is
  // booked on the project, so that metric gets the placeholder but keeps the selector.
  test('sum the choices of the selected metric only', async () => {
    const charts = (await startApp({ providers: [provideTimeStore()] })).get(VaqChartSlices);
    const job = choice('J1', 'Cook');
    const details = [entry({ job, duration: 120 }), entry({ job, duration: 30 })];
    const choices = { JOB: [job], PROJECT: [choice('P1')] };
    expect(charts.getLaborMetricChartsData(details, choices, 'JOB').slices).toMatchObject([
      { name: 'Cook - J1', subLabel: '2h 30m' },
    ]);
    expect(charts.getLaborMetricChartsData(details, choices, 'PROJECT')).toMatchObject({
      showLaborMetricSelector: true,
      showLaborMetricPlaceHolder: true,
    });
  });
});

// The user agent decides the scheme of the address: geo for Android, maps for the iPhone.
test.each([
  ['Linux; Android 15', 'geo:39.3,-76.6?q=39.3,-76.6'],
  ['iPhone; CPU iPhone OS 18', 'maps://?q=39.3,-76.6'],
])('a punch opens in the map application of "%s"', (userAgent, address) => {
  expect(mapAddressOf(userAgent, 39.3, -76.6)).toBe(address);
});
