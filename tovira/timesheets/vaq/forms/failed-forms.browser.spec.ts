/*
 * Drives the forms of the day page in a browser while saves are refused, held back or lose their
 * response, and checks what stays on screen, which toasts appear and which requests were sent. A
 * test opens the page with openTimesheets and then works through the app it returns. Answers of
 * the server are replaced with server.on in the middle of a test, so the place of such a call
 * decides which request meets the new answer.
 */
import { ShownData } from '@frame/state/shown-data';
import { refusal, type ReceivedRequest } from '@tovira/testing';
import { VaqTimesheetPath, type VaqTimeEditBody, type VaqTimesheetDay } from '@tovira/time/vaq';
import { entry, note, openTimesheets, punch, timesheetFor } from '../testing/test-timesheets';

const Path = VaqTimesheetPath;
const DAY = '/vaq-timesheet-day?currentDate=2024-03-05';
const HOURS = 'pla-decimal-input[formcontrolname=durationHour]';

test('an entry that could not be saved stays as it was typed, and can be changed and sent again', async () => {
  const locked = refusal(400, { translationKey: 'error.timesheet.locked' });
  const app = await openTimesheets(DAY, { server: server => server.on('POST', Path.edits, locked) });
  await app.pressForModal('Add time');
  await app.fill(HOURS, '7');
  await app.press('Save');
  await app.shows('can no longer be changed');
  expect((await app.find<HTMLInputElement>(`${HOURS} input`)).value).toBe('7');
  expect(app.toasts).toEqual([]);
  // The refusal has to be replaced before the second save, or that one would be refused too.
  app.server.on('POST', Path.edits, {});
  await app.fill(HOURS, '6');
  await app.press('Save');
  await expect.poll(() => document.querySelector('vaq-time-edit-form')).toBeNull();
  expect(app.toasts).toEqual(['Time entry saved']);
  // Durations travel in minutes: 7 × 60 = 420 for the refused attempt and 6 × 60 = 360 for the
  // second.
  expect(app.server.requests<VaqTimeEditBody>('POST', Path.edits).map(({ body }) => body.duration)).toEqual([420, 360]);
});

test('while the day fails to load again after an entry was saved, it counts as outdated, and nothing can be added', async () => {
  const app = await openTimesheets(DAY);
  const isBusy = async () => (await app.find('pla-app-bar [aria-busy]')).ariaBusy;
  await app.pressForModal('Add time');
  await app.fill(HOURS, '7');
  // Set only now, so that the first load succeeds and the one after the save fails.
  app.server.on('GET', Path.timesheet, refusal(503));
  await app.press('Save');
  await expect.poll(() => app.get(ShownData).isOutdated()).toBe(true);
  expect(await isBusy()).toBe('true');
  // No button is pressed after this, so the page has to ask again by itself.
  app.server.on('GET', Path.timesheet, (request: ReceivedRequest) => timesheetFor(request));
  await expect.poll(isBusy).toBe('false');
  expect(app.get(ShownData).isOutdated()).toBe(false);
});

test('if the user leaves an entry that is being sent, the toast doesn’t seem to be about the next one', async () => {
  const app = await openTimesheets(DAY);
  let accept!: (answer: object) => void;
  // The answer waits until the test calls accept, which is set only when the request arrives;
  // hence the poll below.
  app.server.on('POST', Path.edits, () => new Promise(resolve => (accept = resolve)));
  await app.pressForModal('Add time');
  await app.fill(HOURS, '7');
  await app.press('Save');
  await expect.poll(() => accept).toBeDefined();
  (await app.find('[data-automation=form-dismiss]')).click();
  await app.press('Leave');
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
  await app.pressForModal('Add time');
  accept({});
  // The second form is open by now, so the header has to name the entry that the toast is about.
  await expect.poll(() => document.querySelector('ion-toast')?.header).toMatch(/^Add time, Tue, Mar 5, 7h 0m/);
  await app.find('vaq-time-edit-form');
});

test('a tap beside a form closes it only while it is empty', async () => {
  const app = await openTimesheets(DAY);
  const tapBeside = () => (app.page as HTMLIonModalElement).dismiss(undefined, 'backdrop');
  await app.pressForModal('Add note');
  const empty = app.page;
  await tapBeside();
  await expect.poll(() => empty.isConnected).toBe(false);
  await app.pressForModal('Add note');
  await app.fill('zuv-textarea[formcontrolname]', 'Late bus');
  // Angular sets ng-dirty once the control has changed; a tap before that would find an untouched
  // form.
  await app.find('form.ng-dirty');
  await tapBeside();
  await app.press('Keep editing');
  await app.find('form.ng-dirty');
});

test.each<[string, string, string, string, string, string, Partial<VaqTimesheetDay>]>([
  [
    'an entry',
    Path.edits,
    'Add time',
    HOURS,
    'Save',
    'Time entry saved',
    { parts: [{ edits: [entry(), entry({ id: 'e2', duration: 420 })] }] },
  ],
  ['a note', Path.notes, 'Add note', 'zuv-textarea[formcontrolname]', 'Save', 'Note added', { notes: [note('7')] }],
])('%s whose response was lost is not made twice', async (_, path, open, field, submit, done, made) => {
  const app = await openTimesheets(DAY, {
    day: { parts: [{ edits: [entry()], punches: [punch()] }] },
    server: server => server.on('POST', path, refusal(504)),
  });
  await app.pressForModal(open);
  await app.fill(field, '7');
  await app.press(submit);
  await app.shows('couldn’t confirm');
  // The save did take effect here: the day now lists an entry of 420 minutes, or a note 7, just as
  // typed. Trying again must find it there, so the count of POST requests stays at one.
  app.server.on('GET', Path.timesheet, (request: ReceivedRequest) => timesheetFor(request, { day: made }));
  await app.press('Try again');
  await expect.poll(() => app.toasts.at(-1)).toBe(done);
  expect(app.server.requests('POST', path)).toHaveLength(1);
});
