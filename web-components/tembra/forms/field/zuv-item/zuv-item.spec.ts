/*
 * Checks how a row merges the states of its controls: a new report replaces the sender's earlier
 * one, and a class stays while some control still reports it as true.
 */
import { mount, settled } from '../../../testing';

const report = (control: Element, detail: object) =>
  control.dispatchEvent(new CustomEvent('zuvStyle', { detail, bubbles: true, composed: true }));

test('a row shows a state as long as any of its controls reports it', async () => {
  const row = await mount('<zuv-item><i></i><b></b></zuv-item>');
  const first = row.querySelector('i')!;
  const second = row.querySelector('b')!;
  const shown = async () => {
    await settled();
    return [...row.classList].filter(name => name.startsWith('item-')).sort();
  };
  report(first, { label: true });
  report(second, { input: true, 'zuv-invalid': true });
  expect(await shown()).toEqual(['item-input', 'item-label', 'item-zuv-invalid']);
  report(second, { input: true, 'zuv-invalid': false });
  expect(await shown()).toEqual(['item-input', 'item-label']);
  second.remove();
  // Removing a control sends nothing; its state is dropped when the next report arrives, so the
  // other control has to report again.
  report(first, { label: true });
  expect(await shown()).toEqual(['item-label']);
});
