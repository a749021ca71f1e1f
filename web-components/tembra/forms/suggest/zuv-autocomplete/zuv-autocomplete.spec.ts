/*
 * Checks when the suggestions open and close, and where the focus is meanwhile. `setup` plays the
 * part of the page: it answers `zuvChange` with filtered results and returns once the list is
 * open. Opening, closing and rendering take time, so most checks poll or wait for an event.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../../testing';

const CITIES = ['Bern', 'Bonn', 'Oslo'].map(label => ({ label, value: label.toLowerCase() }));
/**
 * Searches the whole document rather than the host. The tests read an empty array as a closed
 * list.
 */
const rows = () => Array.from(document.querySelectorAll('zuv-select-item'), ({ label }) => label);

async function setup() {
  const place = await mount(`<div><button>Before</button><zuv-input-container>
    <zuv-label>City</zuv-label><zuv-autocomplete><zuv-input></zuv-input></zuv-autocomplete>
  </zuv-input-container></div>`);
  const autocomplete = inner<HTMLZuvAutocompleteElement>(place, 'zuv-autocomplete');
  autocomplete.initialResults = CITIES;
  inner(place, 'zuv-input').addEventListener('zuvChange', event => {
    const text = (event as CustomEvent).detail.value.toLowerCase();
    autocomplete.searchResults = CITIES.filter(({ value }) => value.startsWith(text));
    // An emptied input brings the initial results back.
    autocomplete.showSearchResults = !!text;
  });
  const input = inner<HTMLInputElement>(place, 'input');
  // Waiting starts before the click, so that the event can't be missed.
  const presented = nextEvent(autocomplete, 'zuvAutocompletePresented');
  await userEvent.click(input);
  await presented;
  return { autocomplete, input, place };
}

test('the list follows the typing, also from a row, and Enter takes its first suggestion', async () => {
  const { autocomplete, input, place } = await setup();
  await settled();
  expect([input.role, input.ariaExpanded]).toEqual(['combobox', 'true']);
  await expectAccessible(place);
  await userEvent.keyboard('b{ArrowDown}');
  await expect.poll(() => document.activeElement?.localName).toBe('zuv-select-item');
  // The row has the focus, so the list's key handler adds "o" to the "b" in the input and moves
  // the focus back. Only "Bonn" begins with "bo".
  await userEvent.keyboard('o');
  await expect.poll(rows).toEqual(['Bonn']);
  expect([input.value, document.activeElement]).toEqual(['bo', input]);

  const chosen = nextEvent(autocomplete, 'zuvSelect');
  // The focus is in the input here; Enter clicks the first enabled row.
  await userEvent.keyboard('{Enter}');
  expect((await chosen).detail).toEqual({ value: 'bonn' });
  await expect.poll(rows).toEqual([]);
});

test('Escape in the list returns to the input; a tap opens it again, and a choice keeps the focus there', async () => {
  const { autocomplete, input } = await setup();
  const left = recordEvents(autocomplete, 'zuvFocusedOut');
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(() => document.activeElement?.localName).toBe('zuv-select-item');
  await userEvent.keyboard('{Escape}');
  await expect.poll(rows).toEqual([]);

  const chosen = nextEvent(autocomplete, 'zuvSelect');
  // The input has kept the focus since Escape, so no `focusin` comes and the click itself has to
  // reopen the list.
  await userEvent.click(input);
  await userEvent.click(page.getByRole('option', { name: 'Oslo' }));
  // `zuvFocusedOut` stays silent because the list counts as part of the component.
  expect([(await chosen).detail, document.activeElement, left]).toEqual([{ value: 'oslo' }, input, []]);
});

test('the list closes when the user moves on to something else', async () => {
  await setup();
  await userEvent.click(page.getByRole('button', { name: 'Before' }));
  await expect.poll(rows).toEqual([]);
  expect(document.activeElement?.localName).toBe('button');
});

test('custom content shows below the input as long as the page asks for it, even if there are results', async () => {
  const place = await mount(`<div><zuv-autocomplete manually-present>
    <zuv-input aria-label="City"></zuv-input><p slot="custom-content">Recent cities</p>
  </zuv-autocomplete></div>`);
  const autocomplete = inner<HTMLZuvAutocompleteElement>(place, 'zuv-autocomplete');
  autocomplete.initialResults = CITIES;
  autocomplete.showCustomSearch = true;
  await autocomplete.present();
  await expect.element(page.getByText('Recent cities')).toBeVisible();
  // Turning this off dismisses the popover, which also puts the focus into the input, although
  // nothing had focused it before.
  autocomplete.showCustomSearch = false;
  await expect.element(page.getByText('Recent cities')).not.toBeVisible();
  expect(document.activeElement).toBe(inner(place, 'input'));
});
