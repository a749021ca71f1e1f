import { COMPANIES } from '@stand-ins/records';
import { actionItemsArea } from '@stand-ins/servers/gateway/performance/action-items';
import { checkinsArea } from '@stand-ins/servers/gateway/performance/checkins';
import { openPage, type TestApp } from '@tovira/testing';
import * as area from '../performance.area';
import { StandInGateway, idOf, pressIn } from '../testing/stand-in-gateway';

const [ZOE, JOSE] = ['zoe.marchetti', 'jose.alvarez'];
const TITLE = 'zuv-input[formcontrolname=title]';

/** Zoë's meetings with José. */
async function setup({ lockTime = 600_000, query = '' } = {}) {
  const world = { companies: COMPANIES };
  const gateway = new StandInGateway([checkinsArea(world, lockTime), actionItemsArea(world)], ZOE);
  // Reads the list as José, with Zoë as participant, so that assertions don't depend on what the
  // page has cached or rendered. `latest` is the first row of that answer.
  const stored = async () => {
    const { data } = await gateway.ask(
      JOSE,
      `{ checkIns(participant: "${idOf(ZOE)}") { _embedded { activeCheckinLocks checkInList { id title updatedAt } } } }`,
    );
    const { checkInList, activeCheckinLocks } = (
      data as {
        checkIns: {
          _embedded: { activeCheckinLocks: string[]; checkInList: { id: string; title: string; updatedAt: string }[] };
        };
      }
    ).checkIns._embedded;
    return { count: checkInList.length, latest: checkInList[0], locks: activeCheckinLocks };
  };
  // Taken before the page opens. José's lock, unlock and write all aim at this meeting, and his
  // writes carry its `updatedAt` from this moment.
  const { latest } = await stored();
  const jose = {
    locks: () => gateway.ask(JOSE, `mutation { updateCheckinLock(checkinId: "${latest.id}") { id } }`),
    unlocks: () => gateway.ask(JOSE, `mutation { deleteCheckinLock(checkinId: "${latest.id}") { id } }`),
    writes: (title: string) =>
      gateway.ask(
        JOSE,
        `mutation { updateCheckInV2(id: "${latest.id}", title: "${title}", schedule: { startAt: "${new Date().toISOString()}" }, updatedAtOrBefore: "${latest.updatedAt}") { id } }`,
      ),
  };
  const app = await openPage(`my-meetings/person/${idOf(JOSE)}${query}`, {
    area,
    flags: ['PERFORMANCE_CHECKINS'],
    server: gateway.connect,
  });
  return { app, gateway, stored, jose };
}

/**
 * Uses the first meeting on the page. The selector asks for a hydrated button, so that the click
 * comes when the custom element is ready to handle it.
 */
async function choose(app: TestApp, action: string): Promise<void> {
  (await app.find('article zuv-button.hydrated')).click();
  await pressIn('ion-action-sheet', action);
}

/**
 * `times` is a total, not a difference: requests from before this call count, too.
 */
const sent = (app: TestApp, operation: string, times: number) =>
  vi.waitFor(() => expect(app.server.graphQlRequests(operation)).toHaveLength(times));
/**
 * Passes at once if no modal is there, so it proves something only after the editor has opened.
 */
const editorClosed = () => vi.waitFor(() => expect(document.querySelector('ion-modal')).toBeNull());

test('saving while the first automatic save runs updates the meeting that it creates', async () => {
  const { app, gateway, stored } = await setup({ query: '?a=add' });
  // While the answer is held, the form can't know the new meeting's id, yet Save is pressed. The
  // list starts with 13 meetings: 14 at the end means that both titles went to one new meeting,
  // where a second create would give 15.
  const answer = gateway.hold('createCheckInV2');
  await app.fill(TITLE, 'Pla');
  await sent(app, 'createCheckInV2', 1);
  await app.fill(TITLE, 'Plans');
  await app.press('Save');
  answer();
  await editorClosed();
  expect(await stored()).toMatchObject({ count: 14, latest: { title: 'Plans' }, locks: [] });
  await app.shows('Plans');
  expect(app.url).not.toContain('add');
});

test.each([
  ['createCheckInV2', 'checkIns', 14],
  ['updateCheckInV2', 'checkIn', 13],
])('after the response to %s was lost, the next save goes on from there', async (save, read, count) => {
  // The expected count also picks the path: 14 starts with a new meeting, 13 edits an existing
  // one. At the end, it proves that the repeated save created no duplicate.
  const { app, gateway, stored } = await setup({ query: count === 14 ? '?a=add' : '' });
  if (count === 13) await choose(app, 'Edit');
  await app.find(TITLE);
  // Set before the title is filled in, because typing alone starts the automatic save.
  gateway.loseAnswer(save);
  // The connection is still gone when the form looks for what it has sent.
  const connect = gateway.refuse(read);
  await app.fill(TITLE, 'Pla');
  await app.shows('Changes couldn’t be saved');
  connect();
  await app.fill(TITLE, 'Plans');
  await vi.waitFor(async () => expect((await stored()).latest.title).toBe('Plans'));
  // Another answer is lost, this time for the save by button. Reading is possible again, so the
  // form can find out that its update arrived: one success toast and no failure.
  gateway.loseAnswer('updateCheckInV2');
  await app.fill(TITLE, 'Plans for May');
  await app.press('Save');
  await editorClosed();
  expect(await stored()).toMatchObject({ count, latest: { title: 'Plans for May' }, locks: [] });
  expect(app.toasts).toEqual(['Meeting saved']);
});

test('a meeting can’t be edited while the other person edits it', async () => {
  const { app, gateway, jose } = await setup();
  // José is faster between Zoë's check of the lock and her taking it.
  const answer = gateway.hold('updateCheckinLock');
  await choose(app, 'Edit');
  // José locks only after this request has left. Zoë's earlier check has therefore found the
  // meeting free, and it is the answer to her own lock request that has to stop her.
  await sent(app, 'updateCheckinLock', 1);
  await jose.locks();
  answer();
  await app.shows('José is editing these notes right now.');
  expect(document.querySelector('ion-modal')).toBeNull();

  await jose.writes('By José');
  await jose.unlocks();
  // Refresh asks for the lock again, finds it free and reloads the list, hence the new title
  // together with the notice that José has finished.
  await app.press('Refresh');
  await app.shows(/By José.*José has finished editing/);
});

test('the user’s own lock, which the list names during a save, isn’t taken for the other person’s', async () => {
  const { app, gateway } = await setup();
  await choose(app, 'Edit');
  await app.fill(TITLE, 'By Zoë');
  // Keeps Zoë's own lock in the gateway while the list is updated during the save, so the list
  // still names it. The page then asks about that lock and must leave the meeting open.
  const answer = gateway.hold('deleteCheckinLock');
  await app.press('Save');
  await sent(app, 'deleteCheckinLock', 1);
  // Once before the editor opened, and once for the list.
  await sent(app, 'getCheckinLock', 2);
  answer();
  await editorClosed();
  await app.shows('By Zoë');
  expect(app.text()).not.toMatch(/is editing|has finished editing/);
});

test.each(['Copy', 'Delete'])('"%s" stops at a lock that came after the list', async action => {
  const { app, jose } = await setup();
  // The list has to be there before José locks. Otherwise it could bring his lock along, and the
  // meeting would offer Refresh instead of its menu.
  await app.find('article');
  await jose.locks();
  await choose(app, action);
  await app.shows('José is editing');
  expect(document.querySelector('ion-modal, ion-alert')).toBeNull();
});

test.each(['Edit', 'Delete'])('"%s" opens nothing once the user has left the page', async action => {
  const { app, gateway, stored } = await setup();
  // The last request before something would open: the editor follows the taking of the lock, the
  // question about deleting follows the check of it.
  const answer = gateway.hold(action === 'Edit' ? 'updateCheckinLock' : 'getCheckinLock');
  await choose(app, action);
  await sent(app, action === 'Edit' ? 'updateCheckinLock' : 'getCheckinLock', 1);
  // Resolves only after the response.
  const leaving = app.open('home');
  await vi.waitFor(() => expect(app.url).toBe('/home'));
  answer();
  await leaving;
  // Edit has taken the lock by the time it finds the page gone, so it has to give it back. Delete
  // takes none.
  if (action === 'Edit') await sent(app, 'deleteCheckinLock', 1);
  await vi.waitFor(async () => expect((await stored()).locks).toEqual([]));
  expect(document.querySelector('ion-modal, ion-alert')).toBeNull();
});

test('what the other person wrote after the lock expired is not overwritten, and can be loaded', async () => {
  // With a lock time of zero, Zoë's lock doesn't keep José from writing while her editor is open.
  const { app, stored, jose } = await setup({ lockTime: 0 });
  await choose(app, 'Edit');
  await app.find(TITLE);
  await jose.writes('By José');
  await jose.unlocks();
  await app.fill(TITLE, 'By Zoë');
  await app.press('Save');
  await app.press('Keep editing');
  await app.shows('Changes couldn’t be saved');
  expect((await stored()).latest.title).toBe('By José');

  await app.press('Reload');
  await app.shows('Reload the meeting?');
  // The first press only brings up the question, because reloading discards what Zoë has typed.
  // This one answers it.
  await app.press('Reload');
  await vi.waitFor(() => expect(app.page.querySelector('input')?.value).toBe('By José'));
  await app.fill(TITLE, 'By both');
  // Closing the form saves as well: the title is stored without a press on Save.
  (await app.find('[data-automation=form-dismiss]')).click();
  await editorClosed();
  expect(await stored()).toMatchObject({ latest: { title: 'By both' }, locks: [] });
});

test.each([
  ['takes the lock again', false],
  ['ends the edit while the other person holds the lock', true],
])('reloading %s', async (_outcome, joseStillEdits) => {
  const { app, stored, jose, gateway } = await setup();
  const { id } = (await stored()).latest;
  await choose(app, 'Edit');
  await app.find(TITLE);
  // As if Zoë's lock had run out while she was offline.
  await gateway.ask(ZOE, `mutation { deleteCheckinLock(checkinId: "${id}") { id } }`);
  await jose.writes('By José');
  if (!joseStillEdits) await jose.unlocks();
  await app.fill(TITLE, 'By Zoë');
  await app.shows('Changes couldn’t be saved');
  await app.press('Reload');
  await app.shows('Reload the meeting?');
  await app.press('Reload');
  // José's lock decides. While he holds it, Zoë can't take it again, so the editor closes and the
  // list shows his text with the warning. Otherwise both earlier locks are gone, and the one found
  // in the store must be a new one of hers.
  if (joseStillEdits) {
    await editorClosed();
    await app.shows(/By José.*José is editing/);
  } else await vi.waitFor(async () => expect((await stored()).locks).toEqual([id]));
});

test('cancelling a meeting that was never saved requests no lock', async () => {
  const { app, gateway } = await setup({ query: '?a=add' });
  // Since the create is refused, the form never learns of an id, and there is no lock that closing
  // would have to release.
  gateway.refuse('createCheckInV2');
  await app.fill(TITLE, 'Plans');
  await app.press('Save');
  await app.shows('Close without saving?');
  await app.press('Close');
  await editorClosed();
  expect(app.server.graphQlRequests('deleteCheckinLock')).toEqual([]);
});

test('the last changes are saved when something else closes the editor', async () => {
  const { app, stored } = await setup();
  await choose(app, 'Edit');
  await app.fill(TITLE, 'Half a thou');
  // Dismisses the Ionic modal directly, past the form's own buttons, so the form has to save
  // without being asked.
  await document.querySelector('ion-modal')!.dismiss();
  await vi.waitFor(async () => expect(await stored()).toMatchObject({ latest: { title: 'Half a thou' }, locks: [] }));
});

test('if they can’t be saved, the message says which meeting it is about', async () => {
  const { app, gateway } = await setup();
  await choose(app, 'Edit');
  await app.find(TITLE);
  gateway.refuse('updateCheckInV2');
  await app.fill(TITLE, 'Half a thou');
  await document.querySelector('ion-modal')!.dismiss();
  // The editor is gone by now, so the toast itself has to name the meeting.
  await vi.waitFor(() =>
    expect(app.toasts).toEqual(['One-on-one meeting, Shared with José Álvarez Núñez: Changes couldn’t be saved']),
  );
});

test.each([
  ['saved', false, 'One-on-one meeting, Shared with José Álvarez Núñez: Meeting saved'],
  ['refused', true, '“One-on-one meeting, Shared with José Álvarez Núñez”: Changes couldn’t be saved'],
])('whoever leaves the editor during the last save learns that it was %s', async (_outcome, isRefused, toast) => {
  const { app, gateway, stored } = await setup();
  const answer = gateway.hold('updateCheckInV2');
  await choose(app, 'Edit');
  await app.fill(TITLE, 'Plans');
  const close = await app.find('[data-automation=form-dismiss]');
  close.click();
  await sent(app, 'updateCheckInV2', 1);
  // The first click has started a save whose answer is held, so this one brings up the alert.
  // "Wait" keeps the editor open, and "Leave" closes it while the save goes on.
  close.click();
  await pressIn('ion-alert', 'Wait');
  await vi.waitFor(() => expect(document.querySelector('ion-alert')).toBeNull());
  close.click();
  await pressIn('ion-alert', 'Leave');
  await editorClosed();
  // Meanwhile, only this meeting's menu waits.
  (await app.find('article zuv-button.hydrated')).click();
  (await app.find('pla-performance-checkin-meeting-view:nth-of-type(2) zuv-button.hydrated')).click();
  await pressIn('ion-action-sheet', 'Cancel');
  // The request was sent but not answered, so its outcome can still be chosen here.
  if (isRefused) gateway.refuse('updateCheckInV2');
  answer();
  await vi.waitFor(() => expect(app.toasts).toEqual([toast]));
  await vi.waitFor(async () => expect((await stored()).locks).toEqual([]));
  expect(document.querySelector('ion-alert')).toBeNull();
});

test('the editor closes when the lock expires and the user is idle', async () => {
  const { app } = await setup({ lockTime: 60_000 });
  await app.find('article');
  // Has to come before the editor opens, or its interval would run on the real clock. Timeouts
  // stay real and the faked time moves on by itself, so animations and polling keep working.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  await choose(app, 'Edit');
  await app.find(TITLE);
  vi.advanceTimersByTime(60_000);
  await editorClosed();
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringContaining('wasn’t edited for a while')]));
});

test('if it isn’t known whether a meeting was deleted, the message says so', async () => {
  const { app, gateway } = await setup();
  gateway.loseAnswer('deleteCheckIn');
  // With the delete's answer lost and this read refused, neither can tell whether the meeting is
  // gone. The toast must then claim neither success nor failure.
  gateway.refuse('checkIn');
  await choose(app, 'Delete');
  await pressIn('ion-alert', 'Delete');
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringMatching(/^Meeting of .*couldn’t confirm/)]));
});

test('a copy is a new meeting, and a delete is confirmed only by the gateway', async () => {
  const { app, gateway, stored } = await setup();
  const original = (await stored()).latest;
  await choose(app, 'Copy');
  await app.press('Save');
  await editorClosed();
  const { count, latest: copy } = await stored();
  // The count rises from 13 to 14 and the first row has a new id, so the copy was added beside the
  // original and didn't replace it.
  expect([count, copy.title, copy.id === original.id]).toEqual([14, original.title, false]);

  gateway.refuse('deleteCheckIn');
  await choose(app, 'Delete');
  await pressIn('ion-alert', 'Delete');
  await vi.waitFor(() =>
    expect(app.toasts).toEqual(['Meeting saved', expect.stringMatching(/^Meeting of .*: Something went wrong/)]),
  );
});
