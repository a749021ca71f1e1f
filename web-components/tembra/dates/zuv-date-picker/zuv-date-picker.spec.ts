/*
 * Tests a date field together with its calendar button and the picker behind it, by real key
 * presses and clicks. Each test mounts its own field through `setup`, then either types into the
 * parts of the field or opens the picker and acts inside it. The checks compare what the field
 * holds as an ISO date, what its parts show and which error it reports. Whatever is expected to
 * close the picker is passed to `closePicker` as a callback.
 */
import { expectAccessible, inner, recordEvents, settled, userEvent } from '../../testing';
import {
  DESK,
  PHONE,
  closePicker,
  day,
  focusedDay,
  leaveField,
  mountIn,
  openPicker,
  shownDate,
  typeDate,
} from '../../testing/dates';

type Language = Parameters<typeof mountIn>[0];

/**
 * The attributes go into the markup as they are, so they can carry only text. A function such as
 * `disableDates` has to be set on the returned input afterwards. The default screen is the wide
 * one; tests of the modal pass `PHONE`.
 */
async function setup(attributes = '', language: Language = 'en-US', screen: readonly [number, number] = DESK) {
  const frame = await mountIn(
    language,
    `<zuv-input-container>
      <zuv-label>First day</zuv-label>
      <zuv-input type="date" ${attributes}></zuv-input>
      <zuv-button slot="end" icon-only parent-icon="calendar" aria-label="Choose date"></zuv-button>
    </zuv-input-container>`,
    screen,
  );
  const button = inner(frame, 'zuv-button');
  // Opening is left to the test, so it can set properties first and open the same field several
  // times.
  const open = () => openPicker(() => userEvent.click(button));
  return { input: inner<HTMLZuvInputElement>(frame, 'zuv-input'), button, open };
}

/**
 * Sunday is 0 and Saturday is 6, and both leave no remainder when divided by 6. Monday to Friday,
 * 1 to 5, do.
 */
const isWeekend = (date: Date) => date.getDay() % 6 === 0;

describe('typing', () => {
  // Digits alone must fill the parts in the order of the language. In the rows with separators the
  // month has one digit, so the separator ends that part and 3 is shown as 03.
  test.each([
    ['en-US', '03292026', ['03', '29', '2026']],
    ['en-US', '3/29/2026', ['03', '29', '2026']],
    ['fr-FR', '29032026', ['29', '03', '2026']],
    ['de-DE', '29.3.2026', ['29', '03', '2026']],
  ] as const)('in %s, %s is the 29th of March', async (language, keys, shown) => {
    const { input } = await setup('', language);
    await typeDate(input, keys);
    expect([input.value, shownDate(input)]).toEqual(['2026-03-29', shown]);
  });

  // No bounds are set here, so the second and third rows rely on the default ones. March 7, 2026
  // is a Saturday. In the last row 03 completes the month, and Backspace then empties the day.
  test.each([
    ['02302026', 'invalid_date'],
    ['12311989', 'prior_to_min_date'],
    ['01012031', 'posterior_to_max_date'],
    ['03072026', 'disabled_date'],
    ['03{Backspace}', 'day_missing'],
  ])('%s replaces the previous date with the error %s, until it is corrected', async (keys, code) => {
    const { input } = await setup('value="2026-03-05"');
    input.disableDates = isWeekend;
    await typeDate(input, keys);
    await leaveField();
    expect([input.value, input.errorDetail]).toEqual(['', code]);
    // The value is empty, but the wrong entry must stay visible so that the user can correct it.
    expect(shownDate(input).join('')).not.toBe('');

    await typeDate(input, '03062026');
    expect([input.value, input.errorDetail]).toEqual(['2026-03-06', null]);
  });

  test('a tap on the still invisible year of an empty date starts with the first part', async () => {
    const { input } = await setup();
    await userEvent.click(inner(inner(input, 'zuv-date-input-text'), '.year-input'));
    await userEvent.keyboard('03292026');
    expect(input.value).toBe('2026-03-29');
  });

  test('Backspace empties a part and stays in it; only from an empty part does it go back to the one before', async () => {
    const { input } = await setup('value="2026-03-24"');
    await userEvent.click(inner(inner(input, 'zuv-date-input-text'), '.year-input'));
    await userEvent.keyboard('{Backspace}2028');
    expect(input.value).toBe('2028-03-24');
    // The year now holds four typed digits, which take four presses. The fifth, from the empty
    // year, goes back to the day, where 15 replaces 24. The month stays 03.
    await userEvent.keyboard('{Backspace}{Backspace}{Backspace}{Backspace}{Backspace}15');
    expect(shownDate(input)).toEqual(['03', '15', '']);
  });

  test('a required field that is left empty is in error before it reports the blur', async () => {
    const { input } = await setup('required');
    const codes: unknown[] = [];
    // The error is read inside the listener because a check after the blur could not tell which
    // came first. The single entry expected below also means that Tab from one part to the next
    // reports no blur.
    input.addEventListener('zuvBlur', () => codes.push(input.errorDetail));
    await typeDate(input, '{Tab}');
    await leaveField();
    expect(codes).toEqual(['missing_value']);
  });

  test('arrows step a part, and keep the day within its month', async () => {
    const { input } = await setup('value="2026-01-31"');
    // Typing starts in the month: January 31 becomes February, which has 28 days in 2026.
    await typeDate(input, '{ArrowUp}');
    expect(input.value).toBe('2026-02-28');
  });

  test('an impossible date from the page is shown as an error', async () => {
    const { input } = await setup();
    input.value = '2023-02-30';
    await settled();
    expect([input.errorDetail, shownDate(input)]).toEqual(['invalid_date', ['02', '30', '2023']]);
  });
});

describe('picking', () => {
  test('on a wide screen a click on a day ends the choice', async () => {
    const { input, button, open } = await setup('value="2026-03-05"');
    const changes = recordEvents(input, 'zuvChange');
    const picker = await open();
    await expectAccessible(picker.closest('zuv-popover')!);
    // Outside a modal the picker calls its done handler as soon as a day is selected, so no click
    // on Done follows.
    await closePicker(() => userEvent.click(day('2026-03-08')));
    expect(changes.map(({ detail }) => detail)).toEqual([{ value: '2026-03-08' }]);
    expect([document.activeElement, picker.isConnected]).toEqual([button, false]);
  });

  test('on a phone the choice waits for Done; the X and Escape change nothing, Clear empties the field', async () => {
    const { input, open } = await setup('value="2026-03-05" required', 'en-US', PHONE);
    const calendar = await open();
    expect(inner(calendar, 'header h2').textContent).toBe('Choose date');
    await userEvent.click(day('2026-03-07'));
    await closePicker(() => userEvent.click(inner(calendar, '.date-picker-close')));
    await open();
    await userEvent.click(day('2026-03-08'));
    await closePicker(() => userEvent.keyboard('{Escape}'));
    // Checked after both ways out: neither the 7th, left with the X, nor the 8th, left with
    // Escape, may reach the field.
    expect(input.value).toBe('2026-03-05');

    let picker = await open();
    await userEvent.click(day('2026-03-09'));
    const done = inner(picker, '.date-picker-done');
    // The label follows the selection only after a new render, so it is polled.
    await expect.poll(() => inner(done, 'button').ariaLabel).toBe('Done, date selected is March 9, 2026');
    await closePicker(() => userEvent.click(done));
    expect(input.value).toBe('2026-03-09');

    picker = await open();
    await closePicker(() => userEvent.click(inner(picker, '.date-picker-clear')));
    expect([input.value, input.errorDetail, shownDate(input).join('')]).toEqual(['', 'missing_value', '']);
  });

  test('Done takes the day that the picker opened on, and empty bounds are no bounds', async () => {
    const { input, open } = await setup('start-date="2026-03-05" min-date="" max-date=""', 'en-US', PHONE);
    const picker = await open();
    // The field has no value, so the picker falls back to the start date and selects it while
    // loading. That is why Done works below without a click on a day.
    expect(day('2026-03-05').ariaPressed).toBe('true');
    const choices = Array.from(picker.querySelectorAll('zuv-calendar-grid-cell'), ({ textContent }) => textContent);
    expect(choices).toContain(String(new Date().getFullYear()));
    await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
    expect(input.value).toBe('2026-03-05');
  });

  test.each(['zuv-date-picker', 'zuv-toolbar'])('if %s fails to load, the next tap opens the calendar', async tag => {
    const { button, open } = await setup('', 'en-US', PHONE);
    const never = new Promise<HTMLZuvDatePickerElement>(() => undefined);
    const elements = customElements.get(tag)!.prototype as HTMLZuvDatePickerElement;
    // The spy sits on the prototype because the element doesn't exist before the tap. Only the
    // first wait hangs; later calls get the real method.
    const waits = vi.spyOn(elements, 'componentOnReady').mockReturnValueOnce(never);
    await userEvent.click(button);
    // The first attempt must have reached the hanging wait before the second tap, or that tap
    // would not test a retry.
    await expect.poll(() => waits.mock.calls).toHaveLength(1);
    const picker = await open();
    expect(document.querySelectorAll('zuv-date-picker')).toHaveLength(1);
    await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
  });

  test('arrows lead into the next month, but not past a bound; an unavailable day cannot be chosen', async () => {
    const { input, open } = await setup('value="2026-10-23" max-date="2026-11-02"');
    input.disableDates = isWeekend;
    await open();
    // Each row starts from the day that the one before reached. A week after October 30 would be
    // November 6, past the bound, so the focus is expected on October 31. That is a Saturday, so
    // Enter there must neither choose it nor close the picker.
    for (const [keys, date] of [
      ['{ArrowDown}', '2026-10-30'],
      ['{ArrowDown}{Enter}', '2026-10-31'],
      ['{ArrowRight}', '2026-11-01'],
      ['{ArrowDown}{ArrowRight}{ArrowRight}', '2026-11-02'],
    ]) {
      await userEvent.keyboard(keys);
      await expect.poll(focusedDay).toBe(date);
    }
    await closePicker(() => userEvent.keyboard('{Enter}'));
    expect(input.value).toBe('2026-11-02');
  });

  test.each([
    ['min-date="2029-05-10" max-date="2029-08-31"', '2029-05-10'],
    ['min-date="2020-01-01" max-date="2020-03-05"', '2020-03-05'],
  ])('with %s it opens on the month with the nearest day', async (bounds, nearest) => {
    const { open } = await setup(bounds);
    await open();
    // The day has to be in the month shown, and neither form of disabling may apply to it.
    expect(day(nearest).matches(':disabled, [aria-disabled=true]')).toBe(false);
  });

  test('the focus moves on from a month button that is disabled at the bound', async () => {
    const { open } = await setup('value="2026-10-23" max-date="2026-11-02"');
    const picker = await open();
    // November is the last month within the bound, so this one click disables the button that has
    // the focus.
    await userEvent.click(inner(picker, '[id^=next-button]'));
    await expect.poll(() => document.activeElement).toBe(inner(picker, '[id^=prev-button]'));
  });

  test('in French weeks begin on Monday, and June is not July; Escape closes only the months', async () => {
    const { open } = await setup('value="2026-03-05"', 'fr-FR');
    const picker = await open();
    expect(inner(picker, '.weekdays .header-cell-text').textContent).toBe('Lu');
    // March 1, 2026 is a Sunday: the last column, index 6, when weeks begin on Monday.
    expect(day('2026-03-01').closest('td')!.cellIndex).toBe(6);
    const months = Array.from(inner(picker, 'zuv-calendar-grid').querySelectorAll('button'));
    expect(months.slice(4, 7).map(({ textContent }) => textContent)).toEqual(['Mai', 'Juin', 'Juil']);

    // The first round leaves the months with Escape, and the picker must survive that for the
    // second to work. The second goes from March one row down, three months on, and takes June.
    for (const keys of ['{ArrowRight}{Escape}', '{ArrowDown}{Enter}']) {
      await userEvent.click(inner(picker, '#month-button'));
      await expect.poll(() => document.activeElement).toBe(months[2]);
      await userEvent.keyboard(keys);
      await settled();
    }
    expect(day('2026-06-30').ariaLabel).toBe('30 juin 2026');
    await closePicker(() => userEvent.keyboard('{Escape}'));
  });

  test('a date typed into the picker shows in its calendar, and Enter takes it', async () => {
    const { input, open } = await setup('show-input', 'de-DE', PHONE);
    const picker = await open();
    await typeDate(inner(picker, 'zuv-input'), '25102026');
    await settled();
    expect(day('2026-10-25').ariaPressed).toBe('true');
    // The focus is still in the picker's input, where Enter does the same as Done.
    await closePicker(() => userEvent.keyboard('{Enter}'));
    expect(input.value).toBe('2026-10-25');
  });

  test('Done returns to a wrong entry, and takes no date that was only valid while typing', async () => {
    const { input, open } = await setup('show-input value="2027-01-15"', 'en-US', PHONE);
    const picker = await open();
    const entry = inner<HTMLZuvInputElement>(picker, 'zuv-input');
    // After 02 the entry reads 2027-02-15, which is valid, and only the day 30 makes it
    // impossible. Done must therefore look at the input's error and not just take the last valid
    // selection.
    await typeDate(entry, '02302027');
    await userEvent.click(inner(picker, '.date-picker-done'));
    await expect.poll(() => entry.matches(':focus-within')).toBe(true);
    expect([picker.isConnected, input.value]).toEqual([true, '2027-01-15']);

    await typeDate(entry, '02282027');
    await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
    expect(input.value).toBe('2027-02-28');
  });
});
