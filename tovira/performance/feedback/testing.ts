/*
 * Builds fake gateway records and opens the feedback pages for tests. A fake feedback embeds a
 * fake topic, whose texts have the shape of the gateway's translated contents. To open a page,
 * answers to three queries are added to those of playPeople, and the server then goes to the
 * test's own function.
 */
import { openPage, type FakeGateway } from '@tovira/testing';
import { IDA, playPeople, fakePerson } from '../core/testing';
import * as area from '../performance.area';

export const englishText = (english: string) => ({
  __typename: 'I18nContentDetail',
  resources: [{ languageTag: 'en-US', text: english }],
});

/**
 * The spread of more comes last and is shallow: a test that passes its own currentVersion replaces
 * the name and both prompts, so it must give all that it needs.
 */
export const fakeTopic = (more: object = {}, anonymous = false) => ({
  __typename: 'FeedbackTopic',
  id: 'skills',
  type: 'SKILL_FEEDBACK_FIRST_PERSON',
  currentVersion: {
    name: englishText('Skills'),
    anonymous,
    prompts: [
      { id: 'advice', content: englishText('Advice on {{SKILL_NAME}}?'), responses: [{ responseType: 'OPEN_ENDED' }] },
      {
        id: 'level',
        content: englishText('How good?'),
        responses: [{ responseType: 'RATING_SCALE', ratingScalePoints: ['Low', 'Fair', 'High'].map(englishText) }],
      },
    ],
  },
  ...more,
});

export const COLLEAGUES = ['Ann', 'Bo', 'Cy', 'Di'].map(name => fakePerson(name.toLowerCase(), name, 'Lee'));

/**
 * The due time lies far ahead, so a test of overdue feedback must pass its own dueAt.
 */
export const fakeFeedback = (more: object = {}) => ({
  __typename: 'Feedback',
  id: 'f1',
  status: 'CREATED',
  topic: fakeTopic(),
  context: { skillName: 'Baking' },
  initiator: IDA,
  createdAt: '2020-03-01T12:00:00',
  startAt: '2020-03-01T12:00:00',
  dueAt: '2099-03-15T12:00:00',
  ...more,
});

/** An empty list is null, as the gateway may send it. */
export const onePage = (items: unknown[]) => ({
  items: items.length ? items : null,
  page: { __typename: 'PageInfo', number: 0, size: 20, totalElements: items.length, totalPages: 1 },
});

/** Ida has agreed to the pledge, has one topic to ask about, and nothing needs her attention. */
export const openFeedback = (route: string, more: (server: FakeGateway) => unknown = () => undefined) =>
  openPage(`feedback-about-me${route}`, {
    area,
    flags: ['PERFORMANCE_FEEDBACK_ABOUT_ME'],
    // The test's function runs after the defaults are registered. The attention list is empty
    // here, so its items are null, not [].
    server: server =>
      more(
        playPeople(server)
          .onGraphQl('feedbackTopics', { feedbackTopics: [fakeTopic()] })
          .onGraphQl('feedbackAttention', { feedbackAttention: onePage([]) })
          .onGraphQl('getPerformancePersonSettingById', {
            getPerformancePersonSettingById: { id: 'ida', feedbackSettings: { confirmedPledge: true } },
          }),
      ),
  });
