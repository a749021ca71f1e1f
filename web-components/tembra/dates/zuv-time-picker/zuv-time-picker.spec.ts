/*
 * Drives the time picker in a browser through typing, leaving the field and picking from the list,
 * and compares the value it reports with the text it shows. `setup` mounts one picker in US
 * English and records its `zuvChange` events from then on.
 */
import { inner, page, recordEvents, userEvent } from '../../testing';
import { leaveField, mountIn } from '../../testing/dates';

async function setup(attributes = '') {
  const picker = await mountIn<HTMLZuvTimePickerElement>(
    'en-US',
    `<zuv-time-picker aria-label="Start" ${attributes}></zuv-time-picker>`,
  );
  const changes = recordEvents<{ value: string }>(picker, 'zuvChange');
  return {
    picker,
    input: inner<HTMLInputElement>(picker, 'input'),
    reported: () => changes.map(({ detail }) => detail.value),
  };
}

// The reported value is on the 24-hour clock whatever is shown: with "HH.mm", "7.15" gives the
// value "07:15" and the text "07.15".
test.each([
  ['', '2:00', '02:00', '2:00 AM'],
  ['', '930p', '21:30', '9:30 PM'],
  ['', '12 am', '00:00', '12:00 AM'],
  ['is-24-hour language-format="fr-FR"', '17h05', '17:05', '17:05'],
  ['is-24-hour has-seconds', '1730', '17:30:00', '17:30:00'],
  ['time-format="HH.mm"', '7.15', '07:15', '07.15'],
])('%s: %s is %s', async (attributes, keys, value, shown) => {
  const { input, reported } = await setup(attributes);
  await userEvent.type(input, `${keys}{Enter}`);
  expect([reported(), input.value]).toEqual([[value], shown]);
});

test.each(['25:00', '9:75', '13 am', 'noon'])('%s removes the time and is an error', async text => {
  // Starts with a time because the picker emits `zuvChange` only when the value differs; emptying
  // an empty one would report nothing.
  const { picker, input, reported } = await setup('value="09:00"');
  const errors = recordEvents(picker, 'zuvErrorChange');
  await userEvent.fill(input, text);
  await leaveField();
  expect([reported(), errors.map(({ detail }) => detail), input.value]).toEqual([[''], ['invalid_time'], text]);
});

test('the list offers the times that contain the text', async () => {
  // Steps of 360 minutes give 12:00 AM, 6:00 AM, 12:00 PM and 6:00 PM, so "pm" leaves two.
  const { picker, input } = await setup('step="360"');
  await userEvent.type(input, 'pm');
  await expect.poll(() => document.querySelectorAll('zuv-select-item').length).toBe(2);
  await userEvent.click(page.getByRole('option', { name: /^6:00/ }));
  await expect.poll(() => [picker.value, input.value]).toEqual(['18:00', '6:00 PM']);
  expect(document.activeElement).toBe(input);
});
