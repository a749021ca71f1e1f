/*
 * Mounts lists, rows and section headings in a browser page, drives them with keys, clicks and
 * window sizes, and compares focus, events, ARIA and measured geometry with fixed expectations. A
 * row built by the helper has its name both as id and as text, so results can be read back as
 * lists of names. The components redraw some time after a change, so the tests wait for them to
 * settle, or poll, before they look at the result. The window size and the root font size are
 * shared by the whole page, so a test that alters them also puts them back.
 */
import { expectAccessible, inner, mount, page, recordEvents, settled, userEvent } from '../../testing';

type Row = HTMLZuvListItemElement;

/**
 * The attributes and the extra markup go in as raw HTML. The extra markup follows the paragraph
 * inside the row, so the slot it names decides where it ends up.
 */
const row = (name: string, attributes = '', more = '') =>
  `<zuv-list-item id="${name}" ${attributes}><p class="zuv-line-primary">${name}</p>${more}</zuv-list-item>`;
/**
 * Focus sits on the div with the role button, which has no id, so the search climbs to the row.
 * The id of a row's text div is passed over, as it would not name a row.
 */
const focused = () => document.activeElement?.closest('[id]:not(.text)')?.id;
const rowIds = (list: Element) => Array.from(list.querySelectorAll('zuv-list-item'), ({ id }) => id);

test('the arrow keys walk through a list that is one stop for Tab, also when its rows change', async () => {
  const list = await mount<HTMLZuvListElement>(
    `<zuv-list roving-tabindex>${row('one')}${row('two', 'disabled')}${row('three')}${row('four')}</zuv-list>`,
  );
  // ArrowUp on the first row and ArrowDown on the last aim at indexes -1 and 3 of the three
  // enabled buttons, find nothing there and leave the focus alone. The disabled row "two" is not
  // among those buttons, so ArrowDown leads from "one" straight to "three".
  const walked: unknown[] = [];
  for (const key of ['Tab', 'ArrowUp', 'ArrowDown', 'End', 'ArrowDown', 'Home', 'ArrowDown']) {
    await userEvent.keyboard(`{${key}}`);
    walked.push(focused());
  }
  expect(walked).toEqual(['one', 'one', 'three', 'four', 'four', 'one', 'three']);
  // This row has the focus and is the tab stop at this point, so without a new one Tab could no
  // longer enter the list.
  document.getElementById('three')!.remove();
  await settled();
  const tabStops = Array.from(list.querySelectorAll<HTMLElement>('[role=button]'), ({ tabIndex }) => tabIndex);
  // The stop falls back to "one". The disabled row "two" has no tabindex attribute, and a div
  // without one reports -1, just as the enabled row "four" does by its attribute.
  expect(tabStops).toEqual([0, -1, -1]);
});

test('the texts of an inline list stand side by side down to its breakpoint', async () => {
  const texts = `<p class="zuv-line-tertiary">more</p>`;
  // The breakpoint lies one pixel below the present width, so the list starts inline and the
  // smallest possible narrowing reaches it.
  const list = await mount(
    `<zuv-list is-inline breakpoint="${innerWidth - 1}">${row('one', '', texts)}${row('two', '', texts)}</zuv-list>`,
  );
  const isSideBySide = () =>
    Array.from(list.querySelectorAll('zuv-list-item'), item => {
      const [first, second] = Array.from(item.querySelectorAll('p'), text => text.getBoundingClientRect());
      // Side by side means a gap of exactly 16 pixels between the end of the first text and the
      // start of the second; texts below each other give another number.
      return second!.left - first!.right === 16;
    });
  expect(isSideBySide()).toEqual([true, true]);
  const { innerWidth: width, innerHeight: height } = window;
  // The window is now exactly as wide as the breakpoint, which still counts as narrow because the
  // list compares with "less than or equal".
  await page.viewport(width - 1, height);
  await settled();
  expect(isSideBySide()).toEqual([false, false]);
  await page.viewport(width, height);
  await settled();
  expect(isSideBySide()).toEqual([true, true]);
});

test('rows that are added later appear where the page puts them', async () => {
  // The comment node serves as a place marker among the list's children. insertBefore throws if
  // its reference node is no longer a child of the list, so the marker must stay where the page
  // put it.
  const list = await mount(`<zuv-list>${row('one')}<!--anchor--></zuv-list>`);
  const make = (id: string) => Object.assign(document.createElement('zuv-list-item'), { id, textContent: id });
  const anchor = Array.from(list.childNodes).find(({ nodeType }) => nodeType === Node.COMMENT_NODE)!;
  list.insertBefore(make('two'), anchor);
  list.insertBefore(make('three'), anchor);
  list.insertBefore(make('zero'), document.getElementById('one'));
  list.appendChild(make('four'));
  await settled();
  expect(rowIds(list)).toEqual(['zero', 'one', 'two', 'three', 'four']);
  // Comment nodes are not assigned elements, so the marker is not counted and five rows remain.
  expect(list.shadowRoot!.querySelector('slot')!.assignedElements()).toHaveLength(5);
});

test('on narrow screens the list reaches the edges of a padded page', async () => {
  const { innerWidth: width, innerHeight: height } = window;
  const place = await mount(`
    <div style="padding: 0 16px" class="zuv-no-side-padding">
      <zuv-list>${row('one')}</zuv-list><zuv-list no-negative-margin>${row('two')}</zuv-list>
    </div>`);
  // For each list this gives the distance from the wrapper's left edge and the width beyond the
  // space between its two 16 pixel paddings. A list that stays inside gives [16, 0]; one that
  // begins at the wrapper's edge and is 24 pixels wider gives [0, 24].
  const measure = () => [
    ...Array.from(place.querySelectorAll('zuv-list'), list => {
      const { left, width: own } = list.shadowRoot!.querySelector('.zuv-list-container')!.getBoundingClientRect();
      return [left - place.getBoundingClientRect().left, own - (place.clientWidth - 32)];
    }),
    getComputedStyle(inner(place, '.content-container')).paddingLeft,
  ];
  const measured: unknown[] = [];
  // Two switches lie side by side here: the row's own padding goes between 598 and 599, the list's
  // reach between 599 and 600.
  for (const size of [598, 599, 600]) {
    await page.viewport(size, height);
    measured.push(measure());
  }
  // Restored before the comparison, so that a failed expectation doesn't leave a narrow window to
  // the tests after it.
  await page.viewport(width, height);
  const [reaching, own] = [
    [0, 24],
    [16, 0],
  ];
  expect(measured).toEqual([
    [reaching, own, '16px'],
    [reaching, own, '0px'],
    [own, own, '0px'],
  ]);
});

test('a section has a line above its heading, unless told otherwise', async () => {
  const list = await mount(`
    <zuv-list>
      <zuv-list-section>One</zuv-list-section>
      <zuv-list-section divider="false" size="small">Two</zuv-list-section>
    </zuv-list>`);
  // Stencil adds scope classes to the host that end in a single letter, such as
  // "zuv-list-section-h". Asking for two or more letters skips them and finds the size.
  const sections = Array.from(list.querySelectorAll('zuv-list-section'), section => [
    section.className.match(/zuv-list-section-\w{2,}/)?.[0],
    !!section.querySelector('zuv-divider'),
    getComputedStyle(inner(section, '.container')).padding,
    !!section.querySelector('.right-button'),
  ]);
  expect(sections).toEqual([
    ['zuv-list-section-large', true, '16px 16px 6px', true],
    ['zuv-list-section-small', false, '8px 16px', true],
  ]);
});

describe('a row', () => {
  test('is pressed once by Enter, Space or a click', async () => {
    const item = await mount<Row>(row('one'));
    const clicks = recordEvents(item, 'click');
    const presses = recordEvents(item, 'zuvListItemClicked');
    await userEvent.keyboard('{Tab}{Enter}');
    expect([clicks.length, presses.length]).toEqual([1, 1]);
    await userEvent.keyboard(' ');
    // Holding Enter sends five keydowns but one keyup. The row is pressed on keyup, so this adds
    // one press: with the Enter and the Space before it that makes three.
    await userEvent.keyboard('{Enter>5/}');
    expect([clicks.length, presses.length]).toEqual([3, 3]);
    await userEvent.click(item.querySelector('p')!);
    expect([clicks.length, presses.length]).toEqual([4, 4]);
  });

  test('is not pressed by a key that went down elsewhere', async () => {
    const place = await mount(`<div><button>Close</button>${row('one')}</div>`);
    const presses = recordEvents(place, 'zuvListItemClicked');
    const [button, item] = place.children as unknown as HTMLElement[];
    // Moving the focus during keydown sends the keyup of the same key to the row, which never saw
    // it go down.
    button!.addEventListener('keydown', () => inner(item!, '[role=button]').focus());
    button!.focus();
    await userEvent.keyboard('{Enter}');
    // The focus is checked as well, since zero presses would prove nothing if the keyup had not
    // gone to the row.
    expect([focused(), presses.length]).toEqual(['one', 0]);
  });

  test('is a button, unless it holds a control of its own', async () => {
    const place = await mount(`
      <div>
        ${row('switch', 'primary-id="name"', '<zuv-switch slot="right" labelled-by="name"></zuv-switch>')}
        ${row('link', '', '<a href="#there">There</a>')}
        ${row('text', 'tabindex="-1"')}
        ${row('plain')}
      </div>`);
    const buttons = () =>
      Array.from(place.querySelectorAll('[role=button]'), button => button.closest('zuv-list-item')!.id);
    expect(buttons()).toEqual(['plain']);
    const presses = recordEvents(place, 'zuvListItemClicked');
    await userEvent.click(place.querySelector('zuv-switch')!);
    expect(presses).toHaveLength(0);

    // Both changes happen after loading, so the row has to notice them itself: "plain" gains a
    // control and stops being a button, "text" loses its tabindex and becomes one.
    place.lastElementChild!.append(Object.assign(document.createElement('zuv-switch'), { slot: 'right' }));
    place.querySelector('#text')!.removeAttribute('tabindex');
    await settled();
    expect(buttons()).toEqual(['text']);
    // The row has no shadow root, so a node appended to it must be moved into the wrapper of its
    // slot.
    expect(place.querySelector('#plain .right > zuv-switch')).not.toBeNull();
  });

  test('is an item of the list around it, unless it is already inside a list item', async () => {
    const place = await mount(`
      <div>
        <div role="list" id="list">${row('one')}<div>${row('two')}</div><div role="listitem">${row('three')}</div></div>
        ${row('four')}
      </div>`);
    // The nearest list or list item around a row decides. "two" finds the list through a plain
    // div, "three" meets a list item first, and "four" finds neither.
    expect(Array.from(place.querySelectorAll('zuv-list-item'), item => item.getAttribute('role'))).toEqual([
      'listitem',
      'listitem',
      null,
      null,
    ]);
    await expectAccessible(place);
  });

  test('passes its ARIA attributes on to its button, also when they change', async () => {
    const item = await mount<Row>(row('one', 'aria-label="First"'));
    await expect.element(page.getByRole('button', { name: 'First' })).toBeVisible();
    item.setAttribute('aria-label', 'Second');
    await expect.element(page.getByRole('button', { name: 'Second' })).toBeVisible();
    // The row takes the attribute off itself only after its observer has run, so this has to
    // follow the wait for the new name.
    expect(item.hasAttribute('aria-label')).toBe(false);
  });

  test('that is disabled cannot be pressed, what is in it can', async () => {
    const item = await mount<Row>(row('one', 'disabled', '<button slot="right">About</button>'));
    const events = ['click', 'dblclick', 'zuvListItemClicked'].map(name => recordEvents(item, name));
    // A double click also sends two clicks, and none of the three events may reach listeners on
    // the row.
    await userEvent.dblClick(item.querySelector('p')!);
    expect(events.map(({ length }) => length)).toEqual([0, 0, 0]);
    await userEvent.click(item.querySelector('button')!);
    // The click on the inner button passes through the disabled row, but does not count as a press
    // of the row.
    expect(events.map(({ length }) => length)).toEqual([1, 0, 0]);
    expect(item.hasAttribute('disabled')).toBe(true);
  });

  test('has a check box in edit mode, which a tap on the row ticks as well', async () => {
    const item = await mount<Row>(row('one', 'edit-mode-id="tick"', '<i slot="left">i</i>'));
    // Set as a property, so that the events report the number 7; an attribute would make it a
    // string.
    item.value = 7;
    await item.updateEdit(true, true);
    await settled();
    expect(inner(item, '.left').offsetWidth).toBe(0);
    const changes = recordEvents<{ checked: boolean; value: number }>(item, 'zuvCheckboxChanged');
    await userEvent.click(item.querySelector('p')!);
    await userEvent.click(item.querySelector('#tick')!);
    // The box starts ticked, so the tap on the text unticks it and the click on the box ticks it
    // again. Exactly two entries also show that a click on the box isn't passed on to it a second
    // time.
    expect(changes.map(({ detail }) => [detail.value, detail.checked])).toEqual([
      [7, false],
      [7, true],
    ]);
    expect(page.getByRole('checkbox', { name: 'one' }).query()).toBe(item.querySelector('#tick'));
  });

  test.each([
    '<zuv-switch slot="right" aria-label="Fingerprint"></zuv-switch>',
    '<span slot="right" style="white-space: nowrap">$1,376.77</span>',
  ])('with large text moves the content on the right out of the way of the words: %s', async right => {
    const root = document.documentElement;
    root.style.fontSize = '200%';
    try {
      const item = await mount<Row>(`
        <zuv-list-item>
          <zuv-icon slot="left" name="info"></zuv-icon>
          <p><b style="display: inline-block; width: 200px">Fingerprint</b></p>
          ${right}
        </zuv-list-item>`);
      const text = inner(item, '.text-content');
      // The bold word is a block of 200 pixels that can't wrap, so a text column squeezed by the
      // content on the right would scroll wider than it is.
      expect(text.scrollWidth).toBe(text.clientWidth);
    } finally {
      // Has to happen on failure too: the next test expects heights and font sizes in pixels.
      root.style.fontSize = '';
    }
  });

  test('shows its state', async () => {
    const item = await mount<Row>(row('one', 'has-divider="true"', '<p class="zuv-line-tertiary">more</p>'));
    const look = (selector: string) => getComputedStyle(inner(item, selector));
    expect(look('.bottom-divider').borderBottomWidth).toBe('1px');
    expect([item.offsetHeight, look('.zuv-line-tertiary').fontSize]).toEqual([58, '14px']);
    // The three calls change separate properties, so they can run together and share one wait.
    await Promise.all([item.updateSelected(true), item.updateChecked(true), item.updateDivider(false)]);
    await settled();
    expect(look('.zuv-line-primary').fontWeight).toBe('600');
    expect(look('.checked-highlight').display).toBe('block');
    expect(look('.bottom-divider').borderBottomWidth).toBe('0px');
  });
});
