import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

test('listeners hear each change once and find the text at the bar', async () => {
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
  expect([clears.length, inputs.length]).toEqual([1, 2]);
});

test('a page can empty the bar while a change still waits', async () => {
  const bar = await mount<HTMLZuvSearchbarElement>('<zuv-searchbar debounce="60000" value=""></zuv-searchbar>');
  const input = await bar.getInputElement();
  input.focus();
  await userEvent.keyboard('abc');
  bar.value = '';
  await settled();
  expect(input.value).toBe('');
});

test('a text that the page sets just before an older change is due stays', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const bar = await mount<HTMLZuvSearchbarElement>('<zuv-searchbar></zuv-searchbar>');
    const changes = recordEvents<{ value: string }>(bar, 'zuvChange');
    bar.value = 'old';
    await settled();
    bar.value = 'new';
    vi.advanceTimersByTime(250);
    await settled();
    vi.advanceTimersByTime(250);
    expect([bar.value, changes.map(({ detail }) => detail.value)]).toEqual(['new', ['new']]);
  } finally {
    vi.useRealTimers();
  }
});

test('the ring shows focus that came by the keyboard, or that a list asked for', async () => {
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
