/*
 * Checks how the page saves a new order and how it handles a tap on a handle. The first test puts
 * choices into the store, moves a row by keyboard and reads the store again; the second sends the
 * event that Ionic emits when a drag ends.
 */
import { ME, openPage } from '@tovira/testing';
import { SetEmployeePreferences, getEmployeePreferences } from '../state/employee-preferences.slice';
import * as area from './home.area';
import { SHORTCUTS_PREFERENCE } from './quick-links.service';

test('a tile that can’t be shown now keeps its place, and stays hidden when it comes back', async () => {
  const app = await openPage('manage-shortcuts', { area });
  // The middle choice is for a page that isn't available here, so the user sees the other two as
  // neighbours.
  const choices = [
    { id: 'SettingsPage', enabled: true },
    { id: 'PzrSchedule', enabled: false },
    { id: 'NotificationSettingsPage', enabled: true },
  ];
  app.store.dispatch(SetEmployeePreferences({ employeeId: ME.eeid, preferences: { [SHORTCUTS_PREFERENCE]: choices } }));
  const row = await app.find('[data-automation-id=shortcut-item]');
  row.querySelector('ion-reorder')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }));
  const saved = app.store.selectSignal(getEmployeePreferences(ME.eeid))()![SHORTCUTS_PREFERENCE];
  // The visible links swap the first and third places around the hidden one. Only three entries
  // are compared, because links without an earlier choice are saved after them.
  expect((saved as object[]).slice(0, 3)).toEqual([choices[2], choices[1], choices[0]]);
});

test('a tap on a handle focuses it, so that the focus returns there from the menu', async () => {
  const app = await openPage('manage-shortcuts', { area });
  const handle = await app.find('ion-reorder');
  // The simulated document may lack Ionic's styles, and then hides the handles, which can't take the focus.
  const focus = vi.spyOn(handle, 'focus');
  // Equal positions mean that the handle was tapped rather than dragged.
  const detail = { from: 0, to: 0, complete: () => undefined };
  handle.closest('ion-reorder-group')!.dispatchEvent(new CustomEvent('ionReorderEnd', { detail }));
  expect(focus).toHaveBeenCalled();
  await app.shows('Move down');
});
