/*
 * Runs the range picker in a real browser and checks it from outside: through the text of its
 * messages, the result of `getDates` and its change event. Each test mounts a fresh picker with
 * `setup`, then types into the two inputs, clicks days in the calendar or calls methods. A helper
 * that opens or closes the calendar wraps the action that causes it, so that the test goes on
 * after the change. The dates lie in March 2026, where the Sundays are 1, 8, 15, 22 and 29.
 */
import { page } from 'vitest/browser';
import { inner, nextEvent, settled, userEvent } from '../../testing';
import { DESK, PHONE, closePicker, day, leaveField, mountIn, openPicker, typeDate } from '../../testing/dates';
import type { DateRangeChange } from './zuv-date-range-picker';

/**
 * The attributes come before the initial dates because an HTML parser keeps the first of two equal
 * attributes. A test can therefore replace the range of 5 to 12 March by passing its own
 * `initial-start-date`.
 */
async function setup(attributes = '', screen: readonly [number, number] = DESK) {
  const range = await mountIn<HTMLZuvDateRangePickerElement>(
    'en-US',
    `<zuv-date-range-picker ${attributes} initial-start-date="2026-03-05" initial-end-date="2026-03-12"></zuv-date-range-picker>`,
    screen,
  );
  const [start, end] = range.querySelectorAll('zuv-input');
  // A function, so that every call reads the messages as they are at that moment, in document
  // order: start before end.
  const messages = () => Array.from(range.querySelectorAll('zuv-assistive-message'), ({ textContent }) => textContent);
  return { range, start, end, messages };
}

test('an end before the start is an error until either is moved, also after a wrong entry in between', async () => {
  const { range, start, end, messages } = await setup();
  await typeDate(end, '03012026');
  await typeDate(end, '13');
  await typeDate(end, '03');
  await leaveField();
  expect(messages()).toEqual(['The end date must be 03/05/2026 or later.']);
  // The end is withheld, not lost: once the start moves to 1 March below, the same end comes back
  // without being typed again. Equal dates are a valid range of one day.
  expect(await range.getDates()).toEqual({ startDate: '2026-03-05', endDate: null });

  await typeDate(start, '03012026');
  await leaveField();
  expect(messages()).toEqual([]);
  expect(await range.getDates()).toEqual({ startDate: '2026-03-01', endDate: '2026-03-01' });
});

test('dates that cannot be chosen are refused with a message', async () => {
  const { range, start, end, messages } = await setup('min-date="2026-01-01" max-date="2026-12-31"');
  range.disableDates = date => date.getDay() === 0;
  // Both entries miss the limits by a single day.
  await typeDate(start, '12312025');
  await typeDate(end, '01012027');
  await leaveField();
  expect(messages()).toEqual([
    'The start date must be 01/01/2026 or later.',
    'The end date must be 12/31/2026 or earlier.',
  ]);
  // 1 and 8 March are Sundays inside the limits and in the right order, so `disableDates` is the
  // sole reason to refuse them.
  await typeDate(start, '03012026');
  await typeDate(end, '03082026');
  await leaveField();
  expect(messages()).toEqual(['This start date is not available.', 'This end date is not available.']);
});

describe.each([
  ['', DESK],
  ['show-input', PHONE],
] as const)('the calendar %s', (attributes, screen) => {
  // The calendar opens with a complete range, so the first click starts a new one. With 10, 06, 20
  // the second click lies before the first and replaces it as the start, then 20 ends the range. A
  // single click leaves the end empty, and the same day twice is a range of one day.
  test.each([
    [['10', '06', '20'], '2026-03-06', '2026-03-20'],
    [['20'], '2026-03-20', null],
    [['20', '20'], '2026-03-20', '2026-03-20'],
  ])('takes clicks on %j', async (clicks, startDate, endDate) => {
    const { range, messages } = await setup(attributes, screen);
    const picker = await openPicker(() => range.openCalendar());
    for (const number of clicks) await userEvent.click(day(`2026-03-${number}`));
    // Before Done, the calendar and the picker around it must already agree on the selection.
    expect(await inner<HTMLZuvCalendarElement>(picker, 'zuv-calendar').getDateSelected()).toEqual(
      await picker.getDateSelected(),
    );
    await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
    expect([await range.getDates(), messages()]).toEqual([{ startDate, endDate }, []]);
  });

  test('empties both fields with Clear and Done', async () => {
    const { range } = await setup(attributes, screen);
    const picker = await openPicker(() => range.openCalendar());
    await userEvent.click(inner(picker, '.date-picker-clear'));
    await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
    expect(await range.getDates()).toEqual({ startDate: null, endDate: null });
  });
});

test('Done in the calendar leaves an end date where it is while the start date is wrong', async () => {
  const { range, start } = await setup();
  // 30 February does not exist, so the start counts as empty, while the end of 12 March must
  // survive Done.
  await typeDate(start, '02302026');
  await leaveField();
  await openPicker(() => range.openCalendar());
  await closePicker(() => userEvent.click(inner(document.body, '.date-picker-done')));
  expect(await range.getDates()).toEqual({ startDate: null, endDate: '2026-03-12' });
});

test('lists the disabled days inside a range, across a change of the clocks', async () => {
  const { range } = await setup();
  range.disableDates = date => date.getDay() === 0;
  // Listening starts before the date is set, so the event cannot be missed.
  const changed = nextEvent<DateRangeChange>(range, 'zuvRangeChange');
  await range.setEndDate('2026-04-05');
  const { invalidDatesInRange } = (await changed).detail;
  // 5 April is a Sunday too but is missing here, since the end itself is not listed. Comparing
  // with local midnights would reveal a day that slipped by an hour when the clocks change in
  // March.
  expect(invalidDatesInRange).toEqual([8, 15, 22, 29].map(sunday => new Date(2026, 2, sunday)));
});

test('shows a message that the page adds later', async () => {
  const { range } = await setup();
  range.append(
    Object.assign(document.createElement('zuv-assistive-message'), { slot: 'message', textContent: 'Late' }),
  );
  await settled();
  // `innerText` leaves out text that is not displayed, so this fails if the message exists but its
  // place stays hidden.
  expect(inner(range, '.zuv-input-container-assistive').innerText).toContain('Late');
});

test('an end date that was typed first stays when the start is chosen in the calendar', async () => {
  const { range } = await setup('show-input initial-start-date="" initial-end-date=""', PHONE);
  const picker = await openPicker(() => range.openCalendar());
  const chosen = inner(picker, 'header p');
  expect(chosen.textContent).toBe('');
  await typeDate(picker.querySelectorAll('zuv-input')[1], '03202026');
  // The ellipsis stands for the missing start. The header follows the typed date with a delay,
  // hence the poll.
  await expect.poll(() => chosen.textContent).toBe('… – Mar 20, 2026');
  await userEvent.click(day('2026-03-06'));
  await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
  expect(await range.getDates()).toEqual({ startDate: '2026-03-06', endDate: '2026-03-20' });
});

test('with text at 200 % on a phone the dates do not overlap, and the calendar fits the screen', async () => {
  const { style } = document.documentElement;
  style.fontSize = '200%';
  // The root element outlives the test, so the font size is put back even if an expectation fails;
  // later tests would otherwise run with doubled text.
  onTestFinished(() => void style.removeProperty('font-size'));
  const { range, start, end } = await setup('', PHONE);
  // The end field begins below the start field, so the two are stacked.
  expect(end.getBoundingClientRect().top).toBeGreaterThanOrEqual(start.getBoundingClientRect().bottom);

  await openPicker(() => range.openCalendar());
  const next = page.getByRole('button', { name: /next month/i });
  await expect.element(next).toBeVisible();
  expect(next.element().getBoundingClientRect().right).toBeLessThanOrEqual(window.innerWidth);
  const bottomOf = (part: string) => Array.from(document.querySelectorAll(part)).at(-1)!.getBoundingClientRect().bottom;
  expect(bottomOf('zuv-calendar-day')).toBeLessThanOrEqual(bottomOf('zuv-calendar .lower-container'));
  await closePicker(() => userEvent.keyboard('{Escape}'));

  // The same picker is opened again with inputs inside the calendar, which need more height; Done
  // must still be wholly visible.
  range.showInput = true;
  const picker = await openPicker(() => range.openCalendar());
  await expect.element(page.elementLocator(inner(picker, '.date-picker-done'))).toBeInViewport({ ratio: 1 });
  await closePicker(() => userEvent.keyboard('{Escape}'));
});
