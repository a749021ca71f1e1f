/*
 * Runs the feedback hub in a browser against a fake server that answers GraphQL operations by
 * name. The tests open a page through openFeedback, press buttons or navigate, and then check the
 * visible text, the URL or the requests that the server recorded. Registering an operation again
 * halfway through a test changes the next answer, which is how the retry and refresh cases work.
 */
import { Reply, refusal } from '@tovira/testing';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { onePage, openFeedback, fakeTopic } from '../testing';

/**
 * Answers both mutations, so that the recorded requests alone show which one was sent. The answers
 * carry an id because agreePledge treats a response without one as a failure.
 */
const withSettings = (settings: object | null) =>
  openFeedback('', server =>
    server
      .onGraphQl('getPerformancePersonSettingById', { getPerformancePersonSettingById: settings })
      .onGraphQl('createPerformancePersonSettingById', { createPerformancePersonSettingById: { id: 'ida' } })
      .onGraphQl('patchPerformancePersonSettingById', { patchPerformancePersonSettingById: { id: 'ida' } }),
  );

// The deciding point is whether a settings record exists, not whether it holds feedback settings:
// a record with null in that field is still patched.
it.each([
  [null, 'createPerformancePersonSettingById'],
  [{ id: 'ida', feedbackSettings: null }, 'patchPerformancePersonSettingById'],
])('with the settings %j the pledge is stored by %s', async (settings, mutation) => {
  const app = await withSettings(settings);
  await app.press('I agree');
  // toEqual on the whole list also proves that the mutation was sent once, with nothing else in
  // its variables.
  await vi.waitFor(() =>
    expect(app.server.graphQlRequests(mutation)).toEqual([
      { id: 'ida', settings: { feedbackSettings: { confirmedPledge: true } } },
    ]),
  );
  await app.shows('Types of feedback');
});

it('leaves for the home page when the pledge is declined', async () => {
  const app = await withSettings(null);
  await app.press('Not now');
  await vi.waitFor(() => expect(app.url).toBe('/home'));
  expect(app.server.graphQlRequests('createPerformancePersonSettingById')).toEqual([]);
});

it('closes the pledge when the user leaves the hub', async () => {
  const app = await withSettings(null);
  await app.shows('I agree');
  await app.open('home');
  await vi.waitFor(() => expect(document.querySelector('pla-feedback-pledge')).toBeNull());
});

it('sends a user without the right to the no-access page, but not one whose right could not be read', async () => {
  const app = await openFeedback('', server => server.onGraphQl('peopleWithPermission', refusal(500)));
  await app.shows('Try again');
  // The refusal said nothing about the right, so the page offered a retry. An empty list is a real
  // answer: the user lacks the right.
  app.server.onGraphQl('peopleWithPermission', { peopleWithPermission: [] });
  await app.press('Try again');
  await app.shows('You don’t have access');
});

it('shows for each topic its contexts, or else its count, or else its questions', async () => {
  // Topic a has both a count of 9 and two contexts, and the contexts win. Topic d has no version,
  // so it falls through to 0 questions.
  const feedbackTopics = [
    fakeTopic({ id: 'a', topicSummary: { topicCount: { count: 9 }, uniqueContexts: ['x', 'y'] } }),
    fakeTopic({ id: 'b', topicSummary: { topicCount: { count: 1 } } }),
    fakeTopic({ id: 'c' }),
    fakeTopic({ id: 'd', currentVersion: null }),
  ];
  const app = await openFeedback('', server => server.onGraphQl('feedbackTopics', { feedbackTopics }));
  await app.shows(/Feedback on 2 skills.*Asked once.*2 questions to ask.*0 questions/);
  expect(app.text()).not.toContain('View all');
});

it('does not show refused contexts as an empty list', async () => {
  const name = 'topicContextSummariesBySubjectId';
  // The refusal arrives with HTTP status 200 and null data, so only the body tells it from a
  // successful answer.
  const app = await openFeedback('/topic/skills/contexts', server =>
    server.onGraphQl(name, new Reply(200, { data: null, errors: [{ message: 'No.' }] })),
  );
  await app.shows('Try again');
  app.server.onGraphQl(name, { [name]: onePage([]) });
  await app.press('Try again');
  await app.shows('You haven’t asked about a skill yet');
  expect(app.server.graphQlRequests(name)[0]).toMatchObject({
    page: '0',
    size: '25',
    searchContext: '',
    exactContextMatch: false,
  });
});

it('lists a skill as soon as a request about it is sent, although its form was left', async () => {
  const name = 'topicContextSummariesBySubjectId';
  const app = await openFeedback('/topic/skills/contexts', server =>
    server
      .onGraphQl(name, { [name]: onePage([]) })
      .onGraphQl('createFeedback', { createFeedback: { id: 'f1', createdAt: '2020-03-01T12:00:00', requests: [] } }),
  );
  // Waiting for the empty list first matters: otherwise the first read could already get the
  // answer registered below, and the test would pass without a refresh.
  await app.shows('You haven’t asked about a skill yet');
  const baking = { __typename: 'ContextSummary', context: 'Baking', count: 1, latestUpdatedAt: '2020-03-01T12:00:00' };
  app.server.onGraphQl(name, { [name]: onePage([baking]) });
  const request = { topicId: 'skills', context: 'Baking', authorIds: ['bo'], startAt: null, dueAt: '2099-03-15' };
  // Calls the service directly, with no form open, and the list must still update.
  app.get(PerformanceFeedbackService).requestFeedback(request).subscribe();
  await app.shows(/Baking.*Asked once/);
});
