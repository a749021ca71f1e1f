/*
 * Follows check-in meetings and their action items through creation, editing and deletion. The
 * first test keeps two signed-in users side by side and alternates between them, so each step of
 * one has to reach the server before the other looks for it. The second follows a single item by
 * its text from one list to another. Both wait for modals and menus to close before they go on.
 */
import type { Page } from 'playwright-core';
import { describe, test } from 'vitest';
import { modalOpened, modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/**
 * Doesn't narrow the result to one element, so a click or wait fails if several visible elements
 * match.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true');
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

describe('check-ins', () => {
  const meeting = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title });
  const field = (page: Page, label: string) => page.getByRole('textbox', { name: label });

  // Takes only the locator of the entry and gets the page from it, because the action sheet opens
  // outside the entry. It waits until the sheet is gone, so that it can't cover what is clicked
  // next.
  async function fromMenu(menu: ReturnType<Page['locator']>, action: string) {
    await menu.getByRole('button', { name: /^Actions for/ }).click();
    const sheet = menu.page().locator('ion-action-sheet');
    await sheet.getByRole('button', { name: action }).click();
    await sheet.waitFor({ state: 'detached' });
  }

  test('manager and employee write a meeting in turn', async () => {
    const [manager, employee] = await Promise.all([system.signIn('jose.alvarez'), system.signIn('zoe.marchetti')]);
    await open(manager, 'my-meetings');
    await press(manager, 'Start a one-on-one meeting');
    await manager.getByRole('searchbox').fill('zoe');
    await manager.locator('pla-performance-person-search').getByText('Zoë Marchetti').click();
    await modalOpened(manager);
    // Typing the title is enough to create the meeting; nothing has been saved yet. The request is
    // recognised by its body, and listening starts before the typing so that it can't be missed.
    const created = manager.waitForResponse(answer => !!answer.request().postData()?.includes('createCheckInV2'));
    await field(manager, 'Title').fill('Spring plans');
    await created;

    await open(employee, 'my-meetings');
    await shown(employee, 'Spring plans today').click();
    await meeting(employee, 'Spring plans').getByText('José is editing these notes right now.').waitFor();

    await field(manager, 'Notes').fill('Lead the stock count');
    await press(manager, 'Save');
    await modalsClosed(manager);
    // The employee's page is still the one from before the save, so it is refreshed to get the new
    // notes and the end of the editing.
    await press(employee, 'Refresh');
    await meeting(employee, 'Lead the stock count').getByText('José has finished editing.').waitFor();
    await fromMenu(meeting(employee, 'Spring plans'), 'Edit');
    await modalOpened(employee);
    await field(employee, 'Title').fill('Summer plans');
    await press(employee, 'Save');
    await modalsClosed(employee);

    await fromMenu(meeting(employee, 'Summer plans'), 'Delete');
    await employee.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
    await meeting(employee, 'Summer plans').waitFor({ state: 'detached' });
  });

  test('an action item is added, deleted, brought back and completed', async () => {
    const page = await system.signIn('idris.kamara');
    // Evaluated anew at each use, so the same locator finds the item in the open list, after
    // "Undo" and among the completed ones.
    const item = page.locator('pla-action-item-row', { hasText: 'Count the pallets' }).locator('visible=true');
    await open(page, 'my-meetings');
    await shown(page, 'Gwen Thackeray').click();
    await shown(page, '5 open action items').click();
    await press(page, 'Add action item');
    await modalOpened(page);
    await field(page, 'What needs to be done').fill('Count the pallets');
    await press(page, 'Save');
    await modalsClosed(page);
    await page.locator('pla-tab-bar').waitFor();

    await fromMenu(item, 'Delete');
    await item.waitFor({ state: 'detached' });
    // Brings back the item just deleted; the checkbox below can be clicked only if it has
    // returned.
    await press(page, 'Undo');
    await item.getByRole('checkbox').click();
    await item.getByText('Completed today').waitFor();
    await open(page, 'my-meetings/action-items/completed-action-items');
    await item.getByText('With Gwen').waitFor();
  });
});
