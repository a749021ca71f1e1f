/*
 * Checks which changes to an option send a status event and which a value event, once it has
 * loaded.
 */
import { mount, recordEvents, settled } from '../../../testing';

test('an option reports changes to its select, and keeps the type of its value', async () => {
  const list = await mount(
    '<div><zuv-select-option label="May"></zuv-select-option><zuv-select-option label="None" value=""></zuv-select-option></div>',
  );
  const [may, none] = Array.from(list.querySelectorAll('zuv-select-option'));
  // Only an undefined value falls back to the label; an empty string stays.
  expect([may.value, none.value]).toEqual(['May', '']);
  const statuses = recordEvents(list, 'zuvSelectStatusChanged');
  const values = recordEvents(list, 'zuvSelectValueChanged');
  for (const value of [5, true, { id: 5 }]) {
    may.value = value;
    await settled();
    expect(may.value).toBe(value);
  }
  expect([statuses.length, values.length]).toEqual([0, 3]);
  // The new label leaves the value alone, so the value count stays at 3.
  may.selected = true;
  may.label = 'Mai';
  expect([statuses.length, values.length]).toEqual([2, 3]);
});
