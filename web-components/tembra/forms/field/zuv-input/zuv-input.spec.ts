/*
 * Checks what a page can observe of `zuv-input`: the order and number of its events, where focus
 * and caret end up, and which attributes reach the markup and the native input. User actions go to
 * the native input inside the component, while values and events are read from the component
 * around it. Rendering is asynchronous, so tests wait with `settled` before they look at classes,
 * attributes or the clear button, whereas change events are checked straight away.
 */
import { inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../../testing';

const nativeOf = (field: Element) => inner<HTMLInputElement>(field, 'input');

test('a typed letter is reported as change, state and input, in this order', async () => {
  const field = await mount<HTMLZuvInputElement>('<zuv-input aria-label="Name"></zuv-input>');
  const order: unknown[] = [];
  for (const name of ['zuvChange', 'zuvStyle', 'zuvInput']) {
    field.addEventListener(name, event => order.push([name, (event as CustomEvent).detail]));
  }
  nativeOf(field).focus();
  // Focusing sends a `zuvStyle` of its own, which is discarded so that just the events of the
  // keystroke remain.
  order.length = 0;
  await userEvent.keyboard('a');
  // The state still says `has-value: false` because it is sent before the field updates its record
  // of being empty. The blur below sends the next state, with true.
  expect(order).toEqual([
    ['zuvChange', { value: 'a' }],
    ['zuvStyle', expect.objectContaining({ 'has-value': false })],
    ['zuvInput', expect.any(InputEvent)],
  ]);
  await settled();
  expect(field.classList).toContain('zuv-has-value');
  nativeOf(field).blur();
  expect(order.at(-1)).toEqual(['zuvStyle', expect.objectContaining({ 'has-value': true })]);
});

test('only a new value is reported, and the first one is not', async () => {
  const field = await mount<HTMLZuvInputElement>('<zuv-input aria-label="Name" value="Ada"></zuv-input>');
  const changes = recordEvents<{ value: string }>(field, 'zuvChange');
  field.value = 'Ada';
  // Assigning an equal value doesn't run the watcher, so nothing is sent. The null below does
  // count as a change, and is reported as an empty string.
  expect(changes).toHaveLength(0);
  field.value = null;
  expect(changes.map(({ detail }) => detail)).toEqual([{ value: '' }]);
  expect(nativeOf(field).value).toBe('');
});

test('the caret stays where it is when the page rewrites the text', async () => {
  const field = await mount<HTMLZuvInputElement>('<zuv-input aria-label="Code" value="ABDE"></zuv-input>');
  field.addEventListener('zuvChange', () => (field.value = field.value!.toUpperCase()));
  await userEvent.click(nativeOf(field));
  // The "c" goes in after "AB", and the page turns "ABcDE" into "ABCDE". If that moved the caret
  // to the end, the "x" would follow the E and the result would be "ABCDEXF".
  await userEvent.keyboard('{Home}{ArrowRight}{ArrowRight}cx{End}f');
  expect(nativeOf(field).value).toBe('ABCXDEF');
});

test('the clear button empties the field and leaves the focus in it', async () => {
  const page = await mount(
    '<div><zuv-input aria-label="Name" value="Ada" clear-input></zuv-input><button>Next</button></div>',
  );
  const field = page.querySelector('zuv-input')!;
  const clicks = recordEvents(page, 'click');
  const blurs = recordEvents(field, 'zuvBlur');
  await userEvent.keyboard('{Tab}');
  await settled();

  // The wait has to begin before the click, as `zuvCleared` is sent while the click is being
  // handled.
  const cleared = nextEvent(field, 'zuvCleared');
  await userEvent.click(inner(field, 'zuv-button'));
  await cleared;
  await settled();
  expect(field.value).toBe('');
  expect(field.querySelector('zuv-button')).toBeNull();
  expect(document.activeElement).toBe(nativeOf(field));
  // The button stops its click from bubbling to the page, and preventing the default of the mouse
  // press keeps the input from losing the focus.
  expect([clicks.length, blurs.length]).toEqual([0, 0]);

  // Typing brings the clear button back, but its tabindex of -1 lets Tab go straight on to "Next".
  await userEvent.keyboard('Ben{Tab}');
  expect(document.activeElement?.textContent).toBe('Next');
});

test('a password is never in the markup, even after it was shown', async () => {
  const field = await mount<HTMLZuvInputElement>(
    '<zuv-input aria-label="Password" type="password" value="s3cret"></zuv-input>',
  );
  const changes = recordEvents(field, 'zuvChange');
  // The step through "text" writes the value into the attribute, so the return to "password" has
  // to remove it again.
  for (const type of ['password', 'text', 'password']) {
    field.type = type;
    await settled();
    expect(field.getAttribute('value')).toBe(type === 'text' ? 's3cret' : null);
    expect([field.value, nativeOf(field).value]).toEqual(['s3cret', 's3cret']);
  }
  // Writing the attribute also sets the property, which must not pass for a change of value.
  expect(changes).toHaveLength(0);
});

test('Enter and leaving the field send a delayed change at once', async () => {
  // With a delay of a minute, a change that arrives during the test can only come from Enter or
  // from leaving the field.
  const field = await mount<HTMLZuvInputElement>('<zuv-input aria-label="Name" debounce="60000"></zuv-input>');
  const changes = recordEvents<{ value: string }>(field, 'zuvChange');
  await userEvent.keyboard('{Tab}Ada');
  expect(changes).toHaveLength(0);
  await userEvent.keyboard('{Enter}');
  expect(changes.map(({ detail }) => detail.value)).toEqual(['Ada']);
  await userEvent.keyboard('m{Tab}');
  expect(changes.map(({ detail }) => detail.value)).toEqual(['Ada', 'Adam']);
});

test('with clear-on-edit the first letter after a return replaces the text', async () => {
  const field = await mount<HTMLZuvInputElement>(
    '<zuv-input aria-label="Code" value="1234" clear-on-edit></zuv-input>',
  );
  // The initial value counts as text from an earlier visit, so no blur is needed before the first
  // edit can replace it.
  nativeOf(field).focus();
  // Moving the caret, copying and Enter are not edits, so they neither erase the text nor use up
  // the replacement.
  await userEvent.keyboard('{ArrowLeft}{Control>}c{/Control}{Enter}');
  expect(field.value).toBe('1234');
  // The 5 erases "1234" and ends the replacing, so the 6 is added to it.
  await userEvent.keyboard('56');
  expect(field.value).toBe('56');
});

test('the page names and describes the native field, else its label does', async () => {
  const frame = await mount(`
    <zuv-input-container>
      <zuv-label>Phone</zuv-label>
      <zuv-input aria-describedby="a b a"></zuv-input>
    </zuv-input-container>`);
  const field = frame.querySelector('zuv-input')!;
  const messages = frame.querySelector('.zuv-input-container-assistive')!;
  // The id of the frame's messages comes first, then the page's own ids, with the repeated "a"
  // used once.
  expect(nativeOf(field).getAttribute('aria-describedby')).toBe(`${messages.id} a b`);
  expect(nativeOf(field).getAttribute('aria-labelledby')).toBe(frame.querySelector('zuv-label')!.id);

  field.setAttribute('aria-label', 'Mobile phone');
  // The attribute is changed after loading and reaches the native input with a later render, hence
  // the polling.
  await expect.poll(() => nativeOf(field).getAttribute('aria-label')).toBe('Mobile phone');
  // `aria-labelledby` takes precedence over `aria-label`, so the page's name would have no effect
  // if both were present.
  expect(nativeOf(field).hasAttribute('aria-labelledby')).toBe(false);
});
