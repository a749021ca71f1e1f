/*
 * Drives the feedback pages in a real browser page against a fake gateway and checks both what is
 * shown and which requests are sent. The first group covers the summary of one feedback round, the
 * second the reminders to people who haven't answered, and the third the list of past requests
 * with the wizard for a new one. Tests replace a gateway answer midway to play a failure followed
 * by another try.
 */
import { refusal, type TestApp } from '@tovira/testing';
import { addDays, dayOfInstant, isoDay } from '@tovira/ui';
import { pressIn } from '../../testing/stand-in-gateway';
import { COLLEAGUES, englishText, onePage, openFeedback, fakeFeedback, fakeTopic } from '../testing';

/** The colleagues with a rating have answered, the others have not. */
function openDetails(ratings: number[], anonymous = false, more = {}) {
  // An anonymous round comes from the gateway without authors, on requests and responses alike.
  const authorOf = (index: number) => (anonymous ? null : COLLEAGUES[index]);
  // The length of `ratings` decides who has answered: with [1, 1], Ann and Bo have, while Cy and
  // Di are still open. `more` is spread last, so a test can replace any of these fields.
  const feedbackById = fakeFeedback({
    topic: fakeTopic({}, anonymous),
    authors: COLLEAGUES,
    requests: COLLEAGUES.map(({ id }, index) => ({
      requestId: `r-${id}`,
      status: index < ratings.length ? 'COMPLETED' : 'OPEN',
      updatedAt: '2020-03-02T12:00:00',
      author: authorOf(index),
    })),
    responses: ratings.map((selectionIndex, index) => ({
      promptId: 'level',
      author: authorOf(index),
      promptResponse: { selectionIndex },
    })),
    ...more,
  });
  return openFeedback('/feedback/f1/details', server =>
    server
      .onGraphQl('feedbackById', { feedbackById })
      .onGraphQl('createN10nRequest', { createN10nRequest: { id: 'n' } })
      .onGraphQl('anonymousNudge', { anonymousNudgeResponse: { id: 'n' } }),
  );
}

/**
 * Stops with the dialog open, so that the caller can still read or change the note before
 * confirming. The header is checked because it tells who is about to be reminded.
 */
async function startNudge(app: TestApp, label: string, header: string) {
  await app.press('People');
  await app.press(label);
  await app.find('.alert-wrapper');
  await app.shows(header);
}

describe('the summary', () => {
  it('shows up to three ratings one by one', async () => {
    const app = await openDetails([0, 2, 1]);
    await app.shows(/Nobody has answered this yet.*Ann Lee.*Bo Lee.*Cy Lee/);
    const filled = (row: number) =>
      app.page.querySelectorAll(`[data-automation=person-rating-${row}] .filled-rating-point`).length;
    // The selection is an index from 0, so index 0 fills one point and index 2 fills three.
    expect([0, 1, 2].map(filled)).toEqual([1, 3, 2]);
    expect(app.text()).not.toContain('avg');
  });

  it('shows the average of four ratings, and each person’s on demand', async () => {
    // The indexes stand for 3, 3, 2 and 2 points, which is 10 / 4 = 2.5. From four ratings on, the
    // names stay hidden until the details are opened.
    const app = await openDetails([2, 2, 1, 1]);
    await app.shows('2.5 / 3.0 avg');
    expect(app.text('pla-feedback-rating-scale')).not.toContain('Ann Lee');
    await app.press('Show details');
    await app.find('[data-automation=person-name-3]');
  });

  it('counts from 0 if the scale does', async () => {
    const topic = fakeTopic();
    // The second prompt is the rating question. It is changed in place, so the topic has to be
    // handed over afterwards.
    const [, question] = topic.currentVersion.prompts;
    question.responses = [{ ...question.responses[0], ratingScalePoints: ['0', '1', '2'].map(englishText) }];
    const app = await openDetails([2, 2, 1, 1], false, { topic });
    // On a scale from 0, the same indexes count as they are: (2 + 2 + 1 + 1) / 4 = 1.5, out of 2.
    await app.shows('1.5 / 2.0 avg');
  });

  it('names nobody in anonymous feedback, even if the gateway sends the authors', async () => {
    // Ann is given as the author in both rounds, so the second one shows that the page itself
    // withholds the name.
    const responses = [{ promptId: 'advice', author: COLLEAGUES[0], promptResponse: { unstructured: 'Rest more' } }];
    const named = await openDetails([], false, { responses });
    await named.shows(/Ann Lee.*Rest more/);
    const anonymous = await openDetails([], true, { responses });
    await anonymous.shows(/Anonymous.*Rest more/);
    expect(anonymous.text('pla-feedback-request-summary')).not.toContain('Ann Lee');
  });

  it('shows the answers of colleagues who have left, without the ratings that they left out', async () => {
    // A null author stands for somebody who has left. This round is not anonymous, so the page
    // says "Former colleague" instead of "Anonymous".
    const answer = (promptId: string, promptResponse: object | null) => ({ promptId, author: null, promptResponse });
    const responses = [
      answer('advice', { unstructured: 'Rest more' }),
      answer('level', { selectionIndex: null }),
      answer('level', { selectionIndex: 2 }),
      answer('level', null),
    ];
    const app = await openDetails([], false, { responses, authors: [null], initiator: null, startAt: null });
    await app.shows(/Former colleague.*Rest more/);
    // Of the three answers to the rating question, one has no selection and one no content at all,
    // which leaves one row.
    expect(app.page.querySelectorAll('[data-automation^=person-rating]')).toHaveLength(1);
  });

  it('says that a round was cancelled, although nobody’s request has that status', async () => {
    // Only the round is cancelled: the four requests keep COMPLETED or OPEN. The open ones must
    // not bring back the buttons.
    const app = await openDetails([1], false, { status: 'CANCELLED' });
    await app.shows(/Skills: Baking ?Canceled/);
    expect(app.text()).not.toMatch(/Give more time|Nudge/);
  });

  it('adds a week to the due date', async () => {
    // In UTC, it is already the next day.
    const oldDueAt = '2099-03-15T23:59:59-07:00';
    const app = await openDetails([], false, { dueAt: oldDueAt });
    app.server.onGraphQl('updateFeedbackDueDate', { updateFeedbackDueDate: { id: 'f1' } });
    await app.press('Give more time');
    await pressIn('ion-action-sheet', 'One more week');
    await vi.waitFor(() => expect(app.toasts).toEqual(['Skills: Baking: The due date was changed']));
    const [{ dueAt }] = app.server.graphQlRequests('updateFeedbackDueDate');
    // At the offset of -07:00 the old day is March 15, so the new one is March 22. Counting from
    // the UTC date would start a day too late.
    expect(dayOfInstant(dueAt as string)).toBe(isoDay(addDays(new Date(oldDueAt), 7)));
  });
});

describe('a nudge', () => {
  it('goes to everybody who has not answered, with the default note if the user has cleared it', async () => {
    const app = await openDetails([1, 1]);
    await startNudge(app, 'Nudge (2)', 'Nudge 2 people');
    // An empty note must not go out as it is: the page falls back to the default, which the
    // expected note below contains.
    await app.fill('.alert-input', '');
    await app.press('Nudge');
    await vi.waitFor(() => expect(app.toasts).toEqual(['You nudged 2 people']));
    // One request goes to each person, in the order of the round. The `${host}` in the link is
    // escaped and has to reach the gateway literally.
    expect(app.server.graphQlRequests('createN10nRequest')).toMatchObject(
      ['cy', 'di'].map(recipientId => ({
        recipientId,
        emailParams: {
          senderFullName: 'Ida Berg',
          note: expect.stringContaining('on my Baking by March 15'),
          buttonURL: `\${host}/performance/feedback-response/r-${recipientId}?t=business-1`,
        },
      })),
    );
  });

  it('leaves out people who have left', async () => {
    // The first open request has no author and so nobody to send to. The button therefore counts
    // 1, and the dialog names Di.
    const requests = [null, COLLEAGUES[3]].map((author, index) => ({
      requestId: `r${index}`,
      status: 'OPEN',
      updatedAt: '2020-03-02T12:00:00',
      author,
    }));
    const app = await openDetails([], false, { requests });
    await startNudge(app, 'Nudge (1)', 'Nudge Di');
    await app.press('Nudge');
    await vi.waitFor(() => expect(app.toasts).toEqual(['You nudged Di Lee']));
  });

  // Both cases must be treated alike: an answer without data confirms a reminder as little as an
  // error does.
  it.each([
    ['refused', refusal(500)],
    ['answered without data', null],
  ])('that couldn’t be confirmed because it was %s is sent again with its note, and no other', async (_how, answer) => {
    const app = await openDetails([1, 1]);
    // Cy's reminder succeeds and Di's doesn't, so from here on only Di's is unconfirmed.
    app.server.onGraphQl('createN10nRequest', ({ recipientId }: { recipientId: string }) =>
      recipientId === 'di' ? answer : { createN10nRequest: { id: 'n' } },
    );
    await startNudge(app, 'Nudge (2)', 'Nudge 2 people');
    await app.fill('.alert-input', 'I need it by Monday.');
    await app.press('Nudge');
    await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringContaining('couldn’t confirm all nudges')]));
    // The old dialog has to be gone first, or the next lookups could find its text and buttons.
    await vi.waitUntil(() => !document.querySelector('ion-alert'));
    app.server.onGraphQl('createN10nRequest', { createN10nRequest: { id: 'n' } });
    // A nudge to somebody else in between has its own note.
    (await app.find('[slot=right] > zuv-button.hydrated')).click();
    await app.shows('Nudge Cy');
    // Cy's reminder was confirmed, so the dialog starts with the default note again, not with the
    // one kept for Di.
    expect((await app.find<HTMLTextAreaElement>('.alert-input')).value).toContain('March 15');
    await app.press('Nudge');
    await vi.waitFor(() => expect(app.toasts[1]).toMatch('You nudged Cy'));
    await vi.waitUntil(() => !document.querySelector('ion-alert'));
    // The button still counts 2, because neither has answered, but the dialog is for Di alone: the
    // kept reminder goes first.
    await startNudge(app, 'Nudge (2)', 'Nudge Di');
    expect((await app.find<HTMLTextAreaElement>('.alert-input')).value).toBe('I need it by Monday.');
    await app.press('Nudge');
    await vi.waitFor(() => expect(app.toasts[2]).toMatch('You nudged Di'));
    const recipients = app.server.graphQlRequests('createN10nRequest').map(({ recipientId }) => recipientId);
    // The first pair is the shared try, the second the one to Cy alone and the repeat to Di. A
    // third "cy" would mean that somebody was reminded again by the repeat.
    expect(recipients).toEqual(['cy', 'di', 'cy', 'di']);
  });

  it('is sent once after a double tap', async () => {
    const app = await openDetails([1, 1]);
    await app.press('People');
    const button = await app.find('[slot=right] > zuv-button.hydrated');
    // Both clicks happen in the same task, before a dialog can cover the button.
    button.click();
    button.click();
    await app.shows('Nudge Cy');
    await app.press('Nudge');
    // A second dialog would stay open after the first is confirmed, and this wait would then time
    // out.
    await vi.waitUntil(() => !document.querySelector('ion-alert'));
  });

  it('has no note and names nobody if the feedback is anonymous', async () => {
    // Three of four have answered. The open request has no author, yet it counts here, unlike that
    // of a person who has left a named round.
    const app = await openDetails([1, 1, 1], true);
    await app.shows('Anonymous');
    expect(app.text()).not.toContain('Answered');
    await startNudge(app, 'Nudge (1)', 'Nudge 1 person');
    expect(app.page.querySelector('.alert-input')).toBeNull();
    await app.press('Nudge');
    await vi.waitFor(() => expect(app.toasts).toEqual(['You nudged 1 person']));
    // One request for the whole round, with nothing but its id: no recipient and no note.
    expect(app.server.graphQlRequests('anonymousNudge')).toEqual([{ feedbackId: 'f1' }]);
  });

  it('that is anonymous goes to everybody again, so they may get it twice after a lost response', async () => {
    const app = await openDetails([1, 1], true);
    app.server.onGraphQl('anonymousNudge', refusal(0));
    await startNudge(app, 'Nudge (2)', 'Nudge 2 people');
    await app.press('Nudge');
    // There is a single result for everybody, so the page can't tell who was reached and can only
    // warn of duplicates.
    await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringContaining('it may arrive twice')]));
  });
});

describe('past requests', () => {
  // Makes one row of the list with one request per given status. By default it starts on the day
  // it was created, so it counts as sent.
  const entry = (id: string, ...statuses: string[]) => ({
    id,
    createdAt: '2020-03-01T12:00:00',
    startAt: '2020-03-01T12:00:00',
    dueAt: '2020-03-15T12:00:00',
    authors: [] as { id: string }[],
    requests: statuses.map(status => ({ status })),
  });
  // The people search is answered as well, because the wizard can be opened from this list.
  const openList = (answer: object) =>
    openFeedback('/topic/skills/context/Baking', server =>
      server.onGraphQl('requestedFeedback', answer).onGraphQl('searchPeople', { searchPeople: COLLEAGUES }),
    );

  it('are listed below the latest one', async () => {
    // The first row is the latest one. Of the statuses in the second, only COMPLETED counts as a
    // response, which makes 1 of 2.
    const app = await openList({
      requestedFeedback: onePage([entry('f2', 'OPEN'), entry('f1', 'COMPLETED', 'CANCELLED')]),
    });
    await app.shows(/Baking · Skill.*Latest request.*0 of 1 responses.*Earlier requests.*1 of 2 responses/);
  });

  it('say when they will be sent', async () => {
    const later = { ...entry('f3', 'OPEN'), startAt: '2099-03-15T12:00:00' };
    const app = await openList({ requestedFeedback: onePage([later]) });
    await app.shows('Will be sent on 03/15/2099');
  });

  it('are not shown as an empty list when they fail to load', async () => {
    const app = await openList(refusal(500));
    // The retry offer shows that the failure is told apart from a topic without requests.
    await app.shows('Try again');
  });

  it('lead to the wizard, which keeps the user’s choices on the way back and after a refusal', async () => {
    const app = await openList({ requestedFeedback: onePage([]) });
    // The first try to send is refused outright, so nothing has been created when the wizard shows
    // the error.
    app.server.onGraphQl('createFeedback', refusal(500));
    await app.press('Ask for feedback');
    await app.press('Add people');
    await app.fill('zuv-searchbar', 'lee');
    await app.press('Bo Lee');
    (await app.find('pla-drawer [role=search] > zuv-button')).click();
    await vi.waitFor(() => expect(app.text('pla-form:not([inert])')).toContain('Bo Lee'));
    await app.press('Next');
    // A function and not a kept element, so that the check after going back reads the button that
    // is on the page then.
    const inAWeek = () => app.find<HTMLZuvRadioButtonElement>('pla-form-row:nth-of-type(2) zuv-radio-button.hydrated');
    (await inAWeek()).click();
    await app.press('Next');
    await app.shows(/2 questions.*Bo Lee/);
    await app.press('Back');
    await vi.waitFor(async () => expect((await inAWeek()).checked).toBe(true));
    await app.press('Next');
    await app.shows('2 questions');
    await app.press('Send');
    await app.shows(/Something went wrong.*Bo Lee/);
    const [{ input }] = app.server.graphQlRequests('createFeedback') as { input: Record<string, string> }[];
    expect(input).toMatchObject({ topicId: 'skills', context: 'Baking', authorIds: ['bo'] });
    // Choosing to start in a week also moves the due date: the start is 7 days from today, and the
    // due date 14 days after it.
    expect([input['startAt'], input['dueAt']].map(dayOfInstant)).toEqual(
      [7, 21].map(days => isoDay(addDays(new Date(), days))),
    );

    // The same question to somebody else isn't this one.
    const asked = [{ ...entry('f8', 'OPEN'), ...input, authors: [{ id: 'cy' }] }];
    // Both answers are functions, so the list is read at the time of each request and includes
    // what the mutation below has added.
    app.server
      .onGraphQl('requestedFeedback', () => ({ requestedFeedback: onePage(asked) }))
      .onGraphQl('createFeedback', () => {
        // The new request is stored before the answer fails, as when the connection drops after
        // the gateway has done its work. Only its author tells it apart from the row for Cy.
        asked.push({ ...asked[0], id: 'f9', authors: [{ id: 'bo' }] });
        return refusal(0);
      });
    await app.press('Send');
    await vi.waitFor(() => expect(app.toasts).toHaveLength(1));
    // The first is the refused try and the second the one whose answer was lost. A third would ask
    // Bo twice.
    expect(app.server.graphQlRequests('createFeedback')).toHaveLength(2);
  });
});
