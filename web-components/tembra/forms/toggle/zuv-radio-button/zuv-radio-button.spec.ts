/*
 * Uses radio rows without a group around them, by pointer and by keyboard. It checks which row
 * shows as chosen, what `zuvSelect` reports and what the form around a row receives.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

test('rows without a group exclude each other by name, within their form', async () => {
  const place = await mount(`
    <div>
      <p><zuv-radio-button name="day" value="1">Monday</zuv-radio-button></p>
      <p><zuv-radio-button name="day" value="2">Tuesday</zuv-radio-button></p>
      <form><zuv-radio-button name="day" value="3" checked>Wednesday</zuv-radio-button></form>
    </div>`);
  const rows = [...place.querySelectorAll('zuv-radio-button')];
  const choices = recordEvents<{ value: unknown }>(place, 'zuvSelect');
  const shown = () =>
    rows.filter(row => inner(row, 'input').getAttribute('aria-checked') === 'true').map(({ value }) => value);
  // Row 1 is clicked twice in a row: it stays chosen and reports again. The row in the form shares
  // the name, yet "3" stays chosen throughout.
  for (const index of [0, 1, 1, 0]) {
    await userEvent.click(rows[index]);
    await settled();
    expect(shown()).toEqual([rows[index].value, '3']);
  }
  expect(choices.map(({ detail }) => detail)).toEqual(
    ['1', '2', '2', '1'].map(value => ({ value, checked: true, focused: false })),
  );
});

test('Enter and Space choose the row and go no further', async () => {
  const form = await mount<HTMLFormElement>(
    '<form><zuv-radio-button name="pay" value="bank">To my bank</zuv-radio-button></form>',
  );
  const [submissions, keys] = ['submit', 'keydown'].map(name => recordEvents(form, name));
  const choices = recordEvents(form, 'zuvSelect');
  await userEvent.keyboard('{Tab}{Enter}');
  expect(choices).toHaveLength(1);
  await userEvent.keyboard(' ');
  expect(choices).toHaveLength(2);
  // Recorded on the form, so an Enter or Space that left the row would show up here. Enter in a
  // form field can also submit the form, which the next check rules out.
  expect(keys.filter(key => (key as unknown as KeyboardEvent).key !== 'Tab')).toEqual([]);
  expect(submissions).toHaveLength(0);
  await settled();
  expect(Object.fromEntries(new FormData(form))).toEqual({ pay: 'bank' });
});
