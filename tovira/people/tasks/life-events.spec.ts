/*
 * Runs the life events page and the task detail page against a fake server, checking how a failed
 * refresh is told and how the assigned day is written.
 */
import { openPage, refusal } from '@tovira/testing';
import * as area from '../people.area';
import { TaskPath, type LifeEvent } from './tasks-api';

const events: LifeEvent[] = [{ id: 'MOVE', shortTitle: 'You moved', description: 'New home', suggestedTasks: [] }];

test('after a failed pull-to-refresh the events stay on the page, and one toast tells the failure', async () => {
  const app = await openPage('life-events', { area, server: server => server.on('GET', TaskPath.events, events) });
  await app.shows('You moved');

  // A later answer for the same path replaces the earlier one, so the next refresh fails although
  // the first load succeeded.
  app.server.on('GET', TaskPath.events, refusal(500));
  const refresher = await app.find('ion-refresher');
  refresher.dispatchEvent(new CustomEvent('ionRefresh'));
  await vi.waitFor(() => expect(app.toasts).toEqual(['Oops, something went wrong. Please try again later']));
  expect(app.text()).toContain('You moved');
  // The message belongs in the toast; an error text in the page would push aside events that are
  // still useful.
  expect(app.text()).not.toContain('Something went wrong');

  app.server.on('GET', TaskPath.events, [{ ...events[0], shortTitle: 'You married' }]);
  refresher.dispatchEvent(new CustomEvent('ionRefresh'));
  await app.shows('You married');
  // Still the one toast from before: the successful refresh adds none.
  expect(app.toasts).toHaveLength(1);
});

test.each([
  ['midnight UTC', '2026-03-03T00:00:00Z', 'March 3, 2026'],
  ['a text', '03/04/2026', '03/04/2026'],
  ['a French text', '3 mars 2026', '3 mars 2026'],
])('a task was assigned on the day that the server names, also if that comes as %s', async (_, assignedDate, shown) => {
  // In New York, midnight UTC on March 3 is 19:00 on March 2, so a plain conversion to local time
  // would show the wrong day.
  vi.stubEnv('TZ', 'America/New_York');
  const task = { task: 'Change your address', taskDetails: '', completedDate: null, comments: '' };
  const app = await openPage('task-detail/1', {
    area,
    server: server => server.on('GET', TaskPath.task, { ...task, assignedDate }),
  });
  await app.shows(shown);
});
