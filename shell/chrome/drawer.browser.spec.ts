/*
 * Opens a group, focuses an entry in it and then draws the menu again with another product ahead
 * of it. Both the open group and the focus have to survive that redraw.
 */
import { mount, settled } from '../../web-components/tembra/testing';
import { Drawer } from './drawer';
import { dynamicMenuItem, dynamicParentLabel } from './drawer-markup';

const item = (id: string) => dynamicMenuItem(id, 'tov', id, id);
const PAY = `${dynamicParentLabel('pay', 'tov', 'Pay', 'pay')}${item('statements')}</zuv-nav-item-group>`;

test('an answer that comes while the user is in the menu leaves his group open and the focus where it is', async () => {
  Object.assign(window, { LumenoCommon: { DATA: { setUserData: () => Promise.resolve() } } });
  const container = await mount('<div></div>');
  const drawer = new Drawer(window, container);
  const entry = (id: string) => container.querySelector<HTMLElement>(`[data-id="${id}"]`)!;
  drawer.renderMenuItems(new Map([['tov', PAY]]));
  await settled(container);

  entry('pay').querySelector<HTMLElement>('[group-item]')!.click();
  await settled(container);
  entry('statements').focus();
  drawer.renderMenuItems(
    new Map([
      ['vlq', item('timecard')],
      ['tov', PAY],
    ]),
  );
  // The entry is looked up anew on each attempt, so the check also holds if the redraw has
  // replaced the element.
  await vi.waitFor(() => expect(document.activeElement).toBe(entry('statements')));
  expect(getComputedStyle(entry('statements')).visibility).toBe('visible');
});
