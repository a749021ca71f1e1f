/*
 * Checks how the search bar keeps its `value`, its events and its focus ring in step with the
 * field inside it. Each test mounts a bar, then types into the native input or sets properties as
 * a page would. The bar renders and its field reports changes with a delay, so the tests wait for
 * both before they compare.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

test('listeners get each change once, and the bar already has the text', async () => {
  const bar = await mount<HTMLZuvSearchbarElement>('<zuv-searchbar debounce="0"></zuv-searchbar>');
  const changes: unknown[] = [];
  bar.addEventListener('zuvChange', event => {
    const { target, detail } = event as CustomEvent<{ value: string }>;
    changes.push([target === bar, bar.value, detail]);
  });
  const [clears, inputs] = ['zuvClear', 'zuvInput'].map(name => recordEvents(bar, name));
  (await bar.getInputElement()).focus();
  await userEvent.keyboard('a');
  await settled();
  await userEvent.click(inner(bar, 'zuv-button'));
  await vi.waitFor(() =>
    expect(changes).toEqual([
      [true, 'a', { value: 'a' }],
      [true, '', { value: '' }],
    ]),
  );
  // The second `zuvInput` belongs to the clear, which reports itself as input without a native
  // event.
  expect([clears.length, inputs.length]).toEqual([1, 2]);
});

// The delay of a minute keeps `zuvChange` out of the test, so only the immediate update of `value`
// can make the empty text count as a change.
test('a page can empty the bar while a change is still delayed', async () => {
  const bar = await mount<HTMLZuvSearchbarElement>('<zuv-searchbar debounce="60000" value=""></zuv-searchbar>');
  const input = await bar.getInputElement();
  input.focus();
  await userEvent.keyboard('abc');
  bar.value = '';
  await settled();
  expect(input.value).toBe('');
});

test('a delayed change does not overwrite a text that the page has set since', async () => {
  // Only the timers behind the delay are replaced; promises and animation frames keep running for
  // the renders.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const bar = await mount<HTMLZuvSearchbarElement>('<zuv-searchbar></zuv-searchbar>');
    const changes = recordEvents<{ value: string }>(bar, 'zuvChange');
    bar.value = 'old';
    await settled();
    bar.value = 'new';
    // The delay for "old" ends before "new" has reached the field, so the bar drops that event.
    // The next render hands "new" down and starts a second delay.
    vi.advanceTimersByTime(250);
    await settled();
    vi.advanceTimersByTime(250);
    expect([bar.value, changes.map(({ detail }) => detail.value)]).toEqual(['new', ['new']]);
  } finally {
    vi.useRealTimers();
  }
});

test('the ring shows when the focus came from the keyboard or was requested by a list', async () => {
  const bar = await mount<HTMLZuvSearchbarElement>('<zuv-searchbar></zuv-searchbar>');
  const input = await bar.getInputElement();
  const look = async () => {
    await settled();
    return [bar.classList.contains('zuv-searchbar-has-focus'), await bar.hasFocus()];
  };
  await bar.setFocus();
  expect(await look()).toEqual([false, true]);
  input.blur();
  await bar.setFocus(true);
  expect(await look()).toEqual([true, true]);
  input.blur();
  expect(await look()).toEqual([false, false]);
});
