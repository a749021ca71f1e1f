import { COMPANIES } from '@stand-ins/records';
import { actionItemsArea } from '@stand-ins/servers/gateway/performance/action-items';
import { checkinsArea } from '@stand-ins/servers/gateway/performance/checkins';
import { openPage } from '@tovira/testing';
import * as area from '../performance.area';
import type { ActionItem } from './action-items-api';
import { StandInGateway, idOf, pressIn } from '../testing/stand-in-gateway';

const WITH_JOSE = `my-meetings/person/${idOf('jose.alvarez')}/action-items`;
const OVERDUE = 'Send the figures for last month';

async function setup(route = WITH_JOSE) {
  // Both areas get the same world object, so they work on the same records.
  const world = { companies: COMPANIES };
  const gateway = new StandInGateway([checkinsArea(world), actionItemsArea(world)], 'zoe.marchetti');
  const app = await openPage(route, { area, flags: ['PERFORMANCE_CHECKINS'], server: gateway.connect });
  // Not the first that is ready: a completed item's can be.
  const checkbox = await app.find<HTMLZuvCheckboxElement>('zuv-checkbox');
  // A click counts only once the element has loaded.
  await checkbox.componentOnReady();
  // Opens the first row menu that is ready, then presses the action in the sheet.
  const choose = async (action: string) => {
    (await app.find('pla-action-item-row zuv-button.hydrated')).click();
    await pressIn('ion-action-sheet', action);
  };
  return { app, gateway, checkbox, choose };
}

/** Zoë's items with José, the first to be done first. */
async function stored(gateway: StandInGateway) {
  // Asks the gateway directly, so the result does not depend on what the page has cached.
  const { data } = await gateway.ask(
    'zoe.marchetti',
    `{ actionItems(assigneeOrSubject: "${idOf('jose.alvarez')}") {
      _embedded { actionItemList { id title assignee subject dueDate completedAt } }
    } }`,
  );
  return (data as { actionItems: { _embedded: { actionItemList: ActionItem[] } } }).actionItems._embedded
    .actionItemList;
}

// The two routes take different paths in the row: markComplete in the list with one person,
// toggleComplete in the user's own.
test.each([WITH_JOSE, 'my-meetings/action-items'])(
  'a quick tick and untick both arrive, in order, on %s',
  async route => {
    const { app, checkbox } = await setup(route);
    checkbox.click();
    // The second click follows at once, before the first write can have been answered.
    checkbox.click();
    const sent = () => app.server.graphQlRequests('updateActionItem').map(({ completedAt }) => completedAt);
    // The tick sends a time in UTC, the untick null.
    await vi.waitFor(() => expect(sent()).toEqual([expect.stringMatching(/Z$/), null]));
  },
);

test('a ticked row keeps its place, and a refused untick is reverted', async () => {
  const { app, gateway, checkbox } = await setup();
  checkbox.click();
  await app.shows(/^Action items.*Open ?Send the figures for last month ?Assigned to me ?Completed today/);
  // Set after the tick has gone through, so that only the untick is refused.
  gateway.refuse('updateActionItem');
  checkbox.click();
  // The checkbox has unticked itself on the click, so true here means that the row has reset it.
  await vi.waitFor(() =>
    expect([app.toasts, checkbox.checked]).toEqual([[`${OVERDUE}: The action item couldn’t be saved`], true]),
  );
});

test('an edit can reassign the item and keeps its due date', async () => {
  const { app, choose } = await setup();
  await choose('Edit');
  await app.fill('zuv-input[formcontrolname=title]', 'Send all figures');
  (await app.find('zuv-radio-button.hydrated:last-of-type')).click();
  await app.press('Save');
  // The form was saved without touching the date, so the row must still show it as some days past.
  await app.shows(/Send all figures ?Assigned to José ?Due \d days ago/);
});

test('a change begins with the latest item, and leaves what the other person has changed since', async () => {
  const { app, gateway, checkbox, choose } = await setup();
  const [{ id, assignee, subject, dueDate }] = await stored(gateway);
  // The mutation takes whole items, so the other fields are sent along unchanged.
  const joseRenames = (title: string) =>
    gateway.ask(
      'jose.alvarez',
      `mutation { updateActionItem(id: "${id}", title: "${title}", assignee: "${assignee}", subject: "${subject}", dueDate: "${dueDate}") { id } }`,
    );
  // The page has not heard of this title when the checkbox is clicked; the tick must not put the
  // old one back.
  await joseRenames('Send José the figures');
  checkbox.click();
  await vi.waitFor(async () =>
    expect((await stored(gateway))[0]).toMatchObject({
      title: 'Send José the figures',
      completedAt: expect.any(String),
    }),
  );
  await joseRenames('Send Priya the figures');
  // Read before the mock is in place, which would otherwise call itself.
  const now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now + 70_000);
  // Restores the clock even if an expectation fails.
  onTestFinished(() => void vi.restoreAllMocks());
  await choose('Edit');
  const title = await app.find<HTMLZuvInputElement>('zuv-input[formcontrolname=title]');
  expect(title.value).toBe('Send Priya the figures');
  // Renamed while the form is open with the previous title. The user changes only the assignee, so
  // the newer title has to survive the save.
  await joseRenames('Send all figures');
  gateway.loseAnswer('updateActionItem');
  (await app.find('zuv-radio-button.hydrated:last-of-type')).click();
  await app.press('Save');
  // Both changes are kept: the title from the other person and the assignee from the form.
  await vi.waitFor(async () =>
    expect((await stored(gateway))[0]).toMatchObject({ title: 'Send all figures', assignee: subject }),
  );
  // The modal closes although the answer to the save was lost.
  await vi.waitFor(() => expect(document.querySelector('ion-modal')).toBeNull());
});

test('a tick and a removal count as done if only their responses were lost', async () => {
  const { app, gateway, checkbox, choose } = await setup();
  gateway.loseAnswer('updateActionItem');
  checkbox.click();
  await app.shows(/Send the figures for last month ?Assigned to me ?Completed today/);
  gateway.loseAnswer('deleteActionItem');
  await choose('Delete');
  await vi.waitFor(() => expect(app.text()).not.toContain(OVERDUE));
  // Undo uses the same mutation as the removal, so its answer has to be lost separately.
  gateway.loseAnswer('deleteActionItem');
  await pressIn('ion-toast', 'Undo');
  await app.shows(OVERDUE);
  expect(app.toasts).toEqual([]);
});

test('an item is not created twice if the response was lost', async () => {
  const { app, gateway } = await setup();
  gateway.loseAnswer('createActionItem');
  (await app.find('ion-fab-button')).click();
  await app.fill('zuv-input[formcontrolname=title]', 'Order new gloves');
  await app.press('Save');
  await app.shows(/Order new gloves ?Assigned to me/);
  // The item is on the page although the answer was lost, and the count shows that it was not sent
  // again.
  expect(app.server.graphQlRequests('createActionItem')).toHaveLength(1);
});

test('deleting an item can be undone, even after the user has left the page', async () => {
  const { app, choose } = await setup();
  await choose('Delete');
  await vi.waitFor(() => expect(app.text()).not.toContain(OVERDUE));
  await app.open('my-meetings/action-items');
  await app.shows('From your one-on-one meetings');
  // Another item proves that the list has loaded without the deleted one, so its return below
  // comes from the undo.
  await app.shows('Draft the training plan');
  await pressIn('ion-toast', 'Undo');
  await app.shows(OVERDUE);
});

test('a refused undo shows an error', async () => {
  const { app, gateway, choose } = await setup();
  await choose('Delete');
  await vi.waitFor(() => expect(app.text()).not.toContain(OVERDUE));
  // Refused only from here on, because the removal itself has to succeed first.
  gateway.refuse('deleteActionItem');
  await pressIn('ion-toast', 'Undo');
  await vi.waitFor(() => expect(app.toasts).toEqual([`${OVERDUE}: The action item couldn’t be brought back`]));
});
