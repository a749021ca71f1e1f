/*
 * Drives the answer form in a running app against a fake server, from the attention list to what
 * was or wasn't sent. openForm() sets up the responses and opens the form; the tests then replace
 * single responses, answer, and look at the requests and messages. The order matters: a response
 * has to be replaced before the step that asks for it. The last test calls markWords directly,
 * without an app.
 */
import { refusal } from '@tovira/testing';
import { onePage, openFeedback, fakeFeedback } from '../testing';
import { markWords } from '../ui/text-area-highlight.component';

/**
 * The fake server names the word whatever the text is, so the outcome depends on how the form
 * treats the result.
 */
const FLAGGED = { getToxicWordsFromInput: { flaggedBlockWords: ['idiot'], flaggedWarnWords: [] } };

/**
 * Goes the user's way: it opens the attention list and presses the card. The returned sent() lists
 * the sending requests so far, so an empty array means that nothing was sent.
 */
async function openForm({
  status = 'OPEN',
  toxicWordsConfig = { warnEnabled: true, blockEnabled: true } as object | null,
  more = {},
} = {}) {
  const feedback = fakeFeedback(more);
  const card = { kind: 'FEEDBACK_REQUEST', requestId: 'r1', updatedAt: feedback.startAt, feedback };
  const app = await openFeedback('/feedback-attention', server =>
    server
      .onGraphQl('feedbackAttention', { feedbackAttention: onePage([card]) })
      .onGraphQl('feedbackRequestById', { feedbackRequestById: { requestId: 'r1', status, feedback } })
      .onGraphQl('getTenantConfig', { getTenantConfig: { toxicWordsConfig } })
      .onGraphQl('getToxicWordsFromInput', FLAGGED)
      .onGraphQl('answerFeedbackRequest', { answerFeedbackRequest: { requestId: 'r1' } }),
  );
  await app.press('Skills: Baking');
  // Picks the first rating, which is sent as selectionIndex 0.
  const answer = async (text: string) => {
    await app.fill('pla-long-text', text);
    (await app.find('input[type=radio]')).click();
    await app.press('Send');
  };
  const complete = () =>
    app.server.onGraphQl('feedbackRequestById', {
      feedbackRequestById: { requestId: 'r1', status: 'COMPLETED', feedback },
    });
  return { app, answer, complete, sent: () => app.server.graphQlRequests('answerFeedbackRequest') };
}

it('wants every question answered, and takes the lowest rating for an answer', async () => {
  const { app, answer, sent } = await openForm({ toxicWordsConfig: null });
  await app.press('Send');
  await app.shows(/1\. Advice on Baking\?.*Write an answer.*2\. How good\?.*Choose a rating/);
  await answer(' Knead on. ');
  await vi.waitFor(() => expect(app.toasts).toEqual(['Your feedback was sent']));
  expect(sent()).toEqual([
    {
      requestId: 'r1',
      answers: [
        { promptId: 'advice', unstructured: 'Knead on.' },
        { promptId: 'level', selectionIndex: 0 },
      ],
    },
  ]);
  // Without settings both levels are off, and the text isn't even passed on to be checked.
  expect(app.server.graphQlRequests('getToxicWordsFromInput')).toEqual([]);
});

it('sends nothing unchecked: not when the check fails, nor a blocked word typed a moment ago', async () => {
  const { app, answer, sent } = await openForm();
  app.server.onGraphQl('getToxicWordsFromInput', refusal(504));
  await answer('You idiot');
  await app.shows('Something went wrong');
  app.server.onGraphQl('getToxicWordsFromInput', FLAGGED);
  // "idiot" is not a whole word in this text, so markWords marks nothing and the message has to
  // name the word. Send isn't pressed again: the check after typing finds it.
  await app.fill('pla-long-text', 'You idiots!');
  await app.shows('Not allowed in feedback: idiot');
  expect(sent()).toEqual([]);
});

it('says that feedback was not sent if a flagged word is found after the user has left the form', async () => {
  const { app, answer, sent } = await openForm();
  // The text is checked while the user types, too.
  let respond!: (flagged: object) => void;
  // Held open until the form has gone, so that the result comes too late to ask the user.
  const flagged = new Promise<object>(resolve => (respond = resolve));
  app.server.onGraphQl('getToxicWordsFromInput', () => flagged);
  await answer('That was sloppy');
  await vi.waitFor(() => expect(app.server.graphQlRequests('getToxicWordsFromInput')).not.toEqual([]));
  (await app.find('[data-automation=form-dismiss]')).click();
  await app.press('Leave');
  await vi.waitFor(() => expect(document.querySelector('pla-give-feedback-form')).toBeNull());
  respond({ getToxicWordsFromInput: { flaggedBlockWords: [], flaggedWarnWords: ['sloppy'] } });
  await vi.waitFor(() =>
    expect(app.toasts.join()).toContain('Your feedback was not sent because of these words: sloppy'),
  );
  expect(sent()).toEqual([]);
});

it('says that feedback was sent if it arrived although the connection broke', async () => {
  const { app, answer, complete } = await openForm({ toxicWordsConfig: null });
  // The answers arrive before the failure: from then on the request reads COMPLETED, which tells a
  // lost response from a lost request.
  app.server.onGraphQl('answerFeedbackRequest', () => {
    complete();
    return refusal(0);
  });
  await answer('Knead on.');
  await vi.waitFor(() => expect(app.toasts).toEqual(['Your feedback was sent']));
});

it('says that feedback was not sent if the user has already answered on another device', async () => {
  const { app, answer, complete } = await openForm({ toxicWordsConfig: null });
  // The form has to be loaded first, as a request that is already COMPLETED would open in the
  // state 'closed'.
  await app.shows('How good?');
  complete();
  app.server.onGraphQl('answerFeedbackRequest', refusal(409));
  await answer('Knead on.');
  await app.shows('Something went wrong');
  expect(app.toasts).toEqual([]);
});

it('allows a flagged word whose level is off', async () => {
  // The server still reports "idiot" as blocked, but the level is off, so the form drops it.
  const { answer, sent } = await openForm({ toxicWordsConfig: { warnEnabled: true, blockEnabled: false } });
  await answer('You idiot');
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
});

it('can be given to somebody who has left', async () => {
  const { app } = await openForm({ more: { initiator: null } });
  await app.shows('Former colleague asks for your feedback');
});

it('shows no questions of a cancelled request', async () => {
  const { app } = await openForm({ status: 'CANCELLED' });
  await app.shows('This request was canceled');
  expect(app.text()).not.toContain('How good?');
});

it('marks whole words, ignoring case, and doesn’t read them as patterns', () => {
  // "rat" must not match inside "grate", nor "a.b" match "axb". "rat" is in both lists, in
  // different case, and comes out as 'block'; the empty word marks nothing.
  const pieces = markWords('Rat, grate, a.b axb <b>', ['rat', 'a.b'], ['RAT', '<b>', '']);
  expect(pieces.filter(({ level }) => level)).toEqual([
    { text: 'Rat', level: 'block' },
    { text: 'a.b', level: 'block' },
    { text: '<b>', level: 'warn' },
  ]);
  expect(pieces.map(({ text }) => text).join('')).toBe('Rat, grate, a.b axb <b>');
});
