/*
 * Checks that a checkbox which is attached again and again before its first render removes as many
 * media query listeners as it adds. The first checkbox gets the element's code loaded, and it is
 * gone before the spies start counting.
 */
import { defineCustomElements } from 'tembra/loader';

test('an element that moves before its first render, as in Ionic’s pages, leaves no listener behind', async () => {
  await defineCustomElements();
  const [first, checkbox] = [document.createElement('zuv-checkbox'), document.createElement('zuv-checkbox')];
  document.body.append(first);
  await vi.waitUntil(() => first.matches('.hydrated'));
  first.remove();
  const added = vi.spyOn(MediaQueryList.prototype, 'addEventListener');
  const removed = vi.spyOn(MediaQueryList.prototype, 'removeEventListener');

  // Its file is there, but it isn't rendered before the element around it, whose file is still loading.
  const parent = document.createElement('zuv-toolbar');
  parent.append(checkbox);
  // Appending a parent that is already in the page disconnects and reconnects it, together with
  // the checkbox.
  while (!checkbox.matches('.hydrated')) {
    document.body.append(parent);
    await new Promise(resolve => setTimeout(resolve));
  }
  expect(added).toHaveBeenCalled();
  parent.remove();
  await vi.waitFor(() => expect(removed).toHaveBeenCalledTimes(added.mock.calls.length));
});
