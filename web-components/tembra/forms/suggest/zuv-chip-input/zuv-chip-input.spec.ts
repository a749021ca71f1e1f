/*
 * Drives the chip input with real key presses and clicks and reads the outcome from the rendered
 * chips and option rows. Each test mounts a fresh field through `setup`, which gives it three
 * options and waits until they have settled. Chips and lists appear asynchronously, so the tests
 * poll for them before they go on.
 */
import { expectAccessible, inner, mount, page, recordEvents, settled, userEvent } from '../../../testing';
import type { ChipChange } from './zuv-chip-input';

/**
 * Searches the whole document, not just the field, so an empty array means that no row exists
 * anywhere.
 */
const rows = () => Array.from(document.querySelectorAll('zuv-select-item'), ({ label }) => label);

async function setup(attributes: string) {
  await page.viewport(1280, 800);
  const frame = await mount(
    `<zuv-input-container><zuv-label>Food</zuv-label><zuv-chip-input ${attributes}></zuv-chip-input></zuv-input-container>`,
  );
  const field = inner<HTMLZuvChipInputElement>(frame, 'zuv-chip-input');
  field.options = ['ant', 'Banana', 'Kiwi'].map(label => ({ id: label, label, value: label }));
  await settled();
  const shown = () => Array.from(field.querySelectorAll('.text-content'), ({ textContent }) => textContent);
  return { frame, field, shown };
}

test('keys add chips, move between them and remove them', async () => {
  const { frame, field, shown } = await setup('add-chip-trigger="," max-number-of-chips="1"');
  const removals = recordEvents<ChipChange>(field, 'zuvChipRemoved');
  // The second comma meets an empty field and adds nothing, so four triggers give three chips.
  await userEvent.type(page.getByRole('textbox'), 'ab,,c{Enter}d,');
  await expect.poll(shown).toEqual(['ab', 'c', 'd']);
  await expectAccessible(frame);
  // Backspace in the empty field only focuses "d", ArrowLeft goes on to "c", and Delete removes
  // that one and hands the focus to "d".
  await userEvent.keyboard('{Backspace}{ArrowLeft}{Delete}');
  await expect.poll(shown).toEqual(['ab', 'd']);
  await userEvent.keyboard('{Backspace}');
  await expect.poll(shown).toEqual(['ab']);
  // With a limit of 1, two chips are left after the first removal and one after the second.
  expect(removals.map(({ detail }) => detail.overMaxChips)).toEqual([true, false]);
  expect(document.activeElement).toBe(inner(field, 'input'));
});

test('a combobox only offers options that are not chips yet', async () => {
  const { field, shown } = await setup('variant="combobox"');
  const input = inner<HTMLInputElement>(field, 'input');
  await userEvent.type(page.getByRole('combobox'), 'AN');
  // The search ignores case, but the order does not: a capital "B" sorts before a small "a".
  await expect.poll(rows).toEqual(['Banana', 'ant']);
  await userEvent.click(page.getByRole('option', { name: /B\s?an\s?ana/ }));
  await expect.poll(() => [shown(), input.value, rows()]).toEqual([['Banana'], '', []]);

  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(rows).toEqual(['ant', 'Kiwi']);
  await userEvent.click(page.getByRole('button', { name: 'Delete Banana' }));
  await userEvent.click(page.getByRole('combobox'));
  await expect.poll(rows).toEqual(['ant', 'Banana', 'Kiwi']);
});

test('in a select the chips are the ticked options, and no others', async () => {
  const { frame, field, shown } = await setup('variant="select"');
  // No option has the id "gone", so that chip is dropped before it is rendered.
  field.chips = [
    { id: 'Kiwi', label: 'Kiwi' },
    { id: 'gone', label: 'Gone' },
  ];
  await expect.poll(shown).toEqual(['Kiwi']);
  await userEvent.click(inner(frame, 'zuv-label'));
  for (const name of ['Kiwi', 'ant']) await userEvent.click(page.getByRole('option', { name }));
  await userEvent.click(page.getByRole('button', { name: 'OK' }));
  await expect.poll(shown).toEqual(['ant']);
});

test('a chip is added once the page has rewritten it, and its text comes back if that fails', async () => {
  const { field, shown } = await setup('');
  const input = page.getByRole('textbox');
  field.customAddChip = async chip => ({ ...chip, label: chip.label!.toUpperCase() });
  await userEvent.type(input, 'pear{Enter}');
  await expect.poll(shown).toEqual(['PEAR']);

  field.customAddChip = () => Promise.reject(new Error('The server is away'));
  await userEvent.type(input, 'plum{Enter}');
  await expect.element(input).toHaveValue('plum');
  expect(shown()).toEqual(['PEAR']);
});

test('Backspace corrects the text of a combobox without opening its list', async () => {
  const { frame } = await setup('variant="combobox"');
  const presented = recordEvents(frame, 'zuvAutocompletePresented');
  await userEvent.type(page.getByRole('combobox'), 'an');
  await expect.poll(rows).toEqual(['Banana', 'ant']);
  await userEvent.keyboard('{Escape}');
  await expect.poll(rows).toEqual([]);
  await userEvent.keyboard('{Backspace}');
  // Nothing is expected to happen here, and a poll would pass before a late list could appear.
  await settled();
  expect([presented.length, rows()]).toEqual([1, []]);
  await userEvent.keyboard('n');
  await expect.poll(rows).toEqual(['Banana', 'ant']);
});
