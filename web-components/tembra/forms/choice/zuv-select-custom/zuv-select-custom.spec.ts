/*
 * Runs the same two tests on either side of the width at which the list changes from a dialog to a
 * popover, using a small tree as the content. They cover choosing by key with the focus returning,
 * and the difference between searching, accepting and cancelling.
 */
import { inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../../testing';

// At 767 px the list opens in a dialog, at 768 px in a popover.
describe.each([767, 768])('in a window of %i px', width => {
  async function setup(attributes: string, tree: string) {
    await page.viewport(width, 800);
    const frame = await mount(`<zuv-input-container><zuv-label>Team</zuv-label>
      <zuv-select-custom select-text="Sales" ${attributes}>
        <zuv-tree aria-label="Teams" ${tree}>
          <zuv-tree-item selectable value="north"><div slot="item">North</div></zuv-tree-item>
          <zuv-tree-item selectable value="south"><div slot="item">South</div></zuv-tree-item>
        </zuv-tree>
      </zuv-select-custom></zuv-input-container>`);
    const select = inner<HTMLZuvSelectCustomElement>(frame, 'zuv-select-custom');
    // Listens before it acts, so that a quick event isn't missed, then lets rendering settle
    // before the next step.
    const until = async (name: string, action: () => Promise<unknown>) => {
      const event = nextEvent(select, name);
      await action();
      await event;
      await settled();
    };
    return { select, until };
  }

  test('keys choose a row, again and again, and the focus comes back', async () => {
    const { select, until } = await setup(
      'change-on-events="zuvTreeItemChanged" dismiss-on-events="zuvTreeItemChanged"',
      'single-selectable',
    );
    const changes = recordEvents(select, 'zuvChange');
    // The field's label, a colon and the `select-text`.
    expect(select.ariaLabel).toBe('Team: Sales');
    select.focus();
    // Each opening starts at the first row, whatever was chosen before: arrow down and space
    // choose "south", and in the second round space alone chooses "north".
    for (const [keys, value] of [
      ['{ArrowDown} ', 'south'],
      [' ', 'north'],
    ]) {
      await until('zuvPresented', () => userEvent.keyboard('{Enter}'));
      expect(!!document.activeElement?.closest('zuv-dialog')).toBe(width < 768);
      await until('zuvDismissed', () => userEvent.keyboard(keys));
      expect([changes.at(-1)?.detail, document.activeElement]).toEqual([{ value }, select]);
      // After closing, the content is back in the hidden part of the field, ready for the next
      // opening.
      expect(inner(select, 'zuv-tree').checkVisibility()).toBe(false);
    }
  });

  test('a search is not reported as a change; OK accepts the ticked items and Escape cancels', async () => {
    const { select, until } = await setup('multiple filter', 'multi-selectable');
    // In the order of the expected lists below.
    const events = ['zuvSearch', 'zuvChange', 'zuvAccept', 'zuvCancel'].map(name => recordEvents(select, name));
    await until('zuvPresented', () => userEvent.click(select));
    // Filtering is up to the page, and this one does none, so both rows stay in the list.
    await userEvent.type(page.getByRole('searchbox'), 's');
    await userEvent.click(page.getByText('South'));
    await until('zuvDismissed', () => userEvent.click(page.getByRole('button', { name: 'OK' })));
    await until('zuvPresented', () => userEvent.click(select));
    await until('zuvDismissed', () => userEvent.keyboard('{Escape}'));
    // `zuvChange` stays empty because no `change-on-events` are given and the search field's own
    // event is stopped and sent on as `zuvSearch`. OK carries the tree's value, an array with
    // `multi-selectable`; Escape brings no data and so ends in `zuvCancel`.
    expect(events.map(list => list.map(({ detail }) => detail))).toMatchObject([
      [{ value: 's' }],
      [],
      [{ value: ['south'] }],
      [null],
    ]);
  });
});
