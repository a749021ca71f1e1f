/*
 * Draws a menu twice into one mounted container and checks that the second draw keeps the opened
 * group and the focus.
 */
import { mount, settled } from '../../web-components/tembra/testing';
import { dynamicMenuItem, dynamicParentLabel } from './drawer-markup';
import { MenuView } from './menu-view';

const item = (id: string) => dynamicMenuItem(id, 'tov', id, id);
const PAY = `${dynamicParentLabel('pay', 'tov', 'Pay', 'pay')}${item('statements')}</zuv-nav-item-group>`;

test('a redraw while the user is in the menu leaves their group open and the focus where it is', async () => {
  const container = await mount('<div></div>');
  const menu = new MenuView(container);
  // Looks the entry up anew on each call, because a redraw replaces the elements and an earlier
  // reference would point to a detached one.
  const entry = (id: string) => container.querySelector<HTMLElement>(`[data-id="${id}"]`)!;
  menu.draw(PAY);
  await settled(container);

  entry('pay').querySelector<HTMLElement>('[group-item]')!.click();
  await settled(container);
  entry('statements').focus();
  menu.draw(item('timecard') + PAY);
  await vi.waitFor(() => expect(document.activeElement).toBe(entry('statements')));
  expect(getComputedStyle(entry('statements')).visibility).toBe('visible');
});
