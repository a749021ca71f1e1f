/*
 * Checks that two suggested tasks can be sent from two news items without their answers getting
 * mixed up. The GET handler builds news whose texts contain the requested id, so the page shows
 * which item is open. The POST handler keeps its answers back, and the test releases them one at a
 * time while it moves between forms.
 */
import { Router } from '@angular/router';
import { openPage } from '@tovira/testing';
import * as area from '../communication.area';
import { provideCommunicationRoot } from '../communication.root';
import { TeamNewsPath, type TeamNewsDetail } from './team-news-api';

const news = (id: string): TeamNewsDetail => ({
  id,
  date: '2031-05-09',
  employeeId: `${id}|C`,
  employeeInitials: 'AL',
  employeeName: `Colleague ${id}`,
  shortTitle: 'Joined the team',
  description: '',
  suggestedTasks: [{ id: 'welcome', title: `Welcome ${id}`, description: '', isCreated: false }],
});
const addressOf = (id: string) => `team-news-task?teamNewsId=${id}&suggestedTaskId=welcome`;

test('a second task is created for its own news while the first is being sent, and no answer leaves its form', async () => {
  const app = await openPage(addressOf('1'), {
    area,
    flags: ['TALENT_TEAM_NEWS_VIEW'],
    providers: [provideCommunicationRoot()],
    server: server => server.on('GET', TeamNewsPath.detail, ({ params }) => news(params['teamNewsId'])),
  });
  const answers: (() => void)[] = [];
  // Each POST stays pending until the test calls its entry in `answers`, so the test decides when
  // a response arrives.
  app.server.on('POST', TeamNewsPath.tasks, () => new Promise(resolve => answers.push(() => resolve({}))));
  const create = async () => (await app.find('pla-form form')).dispatchEvent(new Event('submit'));
  await app.shows('Welcome 1');
  await create();
  await vi.waitFor(() => expect(answers).toHaveLength(1));

  await app.get(Router).navigateByUrl(`/${addressOf('2')}`);
  await app.shows('Welcome 2');
  await create();
  answers[0]();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // The first answer has come in by now, and the second form must still be open.
  expect(app.url).toContain(addressOf('2'));
  answers[1]();
  await vi.waitFor(() => expect(app.url).toBe('/team-news/2'));
  expect(app.server.requests('POST', TeamNewsPath.tasks).map(({ params }) => params['teamNewsId'])).toEqual(['1', '2']);
});
