/*
 * Drives the continuity form in a browser against a fake server. The tests cover questions that
 * depend on other answers, the warning before answers are lost, a retry after a lost response, and
 * what is told to a user who has left while the form was being sent. Each opens the page with the
 * form's GET already answered and has the POST handler in place before it presses Submit.
 */
import { Router } from '@angular/router';
import { openPage, refusal } from '@tovira/testing';
import * as area from '../people.area';
import { CONTACT_SUPERVISOR, ChoiceType, ContinuityPath, type ContinuityForm } from './continuity-api';

/**
 * The questions form a chain: `HELP` brings up `needs`, and `MED` there brings up `care`. All
 * three are required, so the form can be sent with `SAFE` only if questions that aren't asked
 * don't count as missing.
 */
const FORM: ContinuityForm['formData'] = {
  id: 'storm',
  steps: [
    {
      text: 'Your safety',
      questionGroups: [
        {
          id: 'status',
          text: 'Are you safe?',
          choiceType: ChoiceType.SINGLE,
          required: true,
          choices: [
            { code: 'SAFE', description: 'I am safe' },
            { code: 'HELP', description: 'I need help' },
          ],
        },
        {
          id: 'needs',
          text: 'What do you need?',
          choiceType: ChoiceType.MULTI,
          required: true,
          askedAfter: { questionId: 'status', choice: 'HELP' },
          choices: [{ code: 'MED', description: 'Medical care' }],
        },
        {
          id: 'care',
          text: 'What has happened?',
          choiceType: ChoiceType.FREE_TEXT,
          required: true,
          askedAfter: { questionId: 'needs', choice: 'MED' },
        },
      ],
    },
  ],
};

// Walks down the chain and back again. `HELP` and then `MED` are chosen, then the first answer is
// changed to `SAFE`. The body must be `{ status: 'SAFE' }` alone, so the `MED` ticked on the way
// has to be dropped along with its question.
test('a required question waits for an answer, unless the user changes the one that it depends on', async () => {
  const app = await openPage('workforce-continuity', {
    area,
    server: server => server.on('GET', ContinuityPath.form, { formData: FORM }),
  });
  app.server.on('POST', ContinuityPath.responses, { feedbackType: 'thanks' });
  await app.shows('I am safe');
  await app.press('Submit');
  await app.shows('Required');
  (await app.find('zuv-radio-button.hydrated:nth-of-type(2)')).click();
  await app.shows('Medical care');
  // `needs` is already asked, required and empty here, yet its message must wait for the next
  // press of Submit.
  expect(app.text()).not.toContain('Required');
  await app.press('Submit');
  await app.shows('Required');
  (await app.find('zuv-checkbox.hydrated')).click();
  await app.shows('What has happened?');
  // They are safe after all, so neither question is asked any longer.
  (await app.find('zuv-radio-button.hydrated')).click();
  await vi.waitFor(() => expect(app.text()).not.toContain('What has happened?'));
  await app.press('Submit');
  await vi.waitFor(() =>
    expect(app.server.requests('POST', ContinuityPath.responses).map(({ body }) => body)).toEqual([
      { answers: { status: 'SAFE' } },
    ]),
  );
});

// Back must leave the address alone until the user confirms. After Discard, the app lands on the
// app bar's default, `/home`.
test('the back button asks before answers are lost', async () => {
  const app = await openPage('workforce-continuity', {
    area,
    server: server => server.on('GET', ContinuityPath.form, { formData: FORM }),
  });
  const goBack = async () => (await app.find('ion-back-button')).click();
  await app.shows('I am safe');
  (await app.find('zuv-radio-button.hydrated')).click();
  await goBack();
  await app.shows('What you’ve entered will be lost.');
  expect(app.url).toBe('/workforce-continuity');
  await app.press('Discard');
  await vi.waitFor(() => expect(app.url).toBe('/home'));
});

// After a 504 nobody knows whether the server has stored the answers, so the second try must carry
// the same body as the first.
test('after a lost response, the answers stay as they were sent until another try is answered', async () => {
  const app = await openPage('workforce-continuity', {
    area,
    server: server => server.on('GET', ContinuityPath.form, { formData: FORM }),
  });
  app.server.on('POST', ContinuityPath.responses, refusal(504));
  (await app.find('zuv-radio-button.hydrated')).click();
  await app.press('Submit');
  await app.shows('We couldn’t confirm that your change was saved.');
  // Tries to change the answer by clicking each option in turn. If the form still accepted input,
  // the last click would choose `HELP` and the two bodies would differ.
  for (const option of app.page.querySelectorAll<HTMLElement>('zuv-radio-button')) option.click();
  // Replaces the 504 before the second try. The test then checks only what was sent, not what the
  // 410 leads to.
  app.server.on('POST', ContinuityPath.responses, refusal(410));
  await app.press('Try again');
  await vi.waitFor(() => expect(app.server.requests('POST', ContinuityPath.responses)).toHaveLength(2));
  const [first, second] = app.server.requests('POST', ContinuityPath.responses);
  expect(second.body).toEqual(first.body);
});

// Three outcomes for one situation: no answer, a refusal and a success. Each must reach the user
// as a toast, since the form is no longer in view to show it.
test.each([
  ['a lost answer', refusal(0), /couldn’t confirm that your change was saved/],
  ['a refusal', refusal(500), /answers were not sent/],
  [
    'the reply',
    { feedbackType: CONTACT_SUPERVISOR, line1Text: 'mobile.people.wfc.contactSupervisor' },
    /have been sent. Please call your manager now/,
  ],
])('whoever has left the form is told %s, and stays where they are', async (_, reply, told) => {
  // Starts as a function that does nothing. The POST handler swaps in the resolver of its promise,
  // so the test itself decides when the server replies.
  let answer = (_reply: unknown): void => undefined;
  const [step] = FORM.steps;
  // Keeps just the first question and makes it optional, so Submit goes through without any
  // answer.
  const formData = { ...FORM, steps: [{ ...step, questionGroups: [{ ...step.questionGroups[0], required: false }] }] };
  const app = await openPage('workforce-continuity', {
    area,
    server: server =>
      server
        .on('GET', ContinuityPath.form, { formData })
        .on('POST', ContinuityPath.responses, () => new Promise(resolve => (answer = resolve))),
  });
  await app.press('Submit');
  // The request has to be under way before the user leaves, or there would be no reply to tell
  // them about.
  await vi.waitFor(() => expect(app.server.requests('POST', ContinuityPath.responses)).toHaveLength(1));
  // Not `app.open`, which would wait for the response.
  await app.get(Router).navigateByUrl('/home');
  // Ionic may keep a page in the DOM after it has been left and marks it `ion-page-hidden`. A
  // hidden page therefore counts as gone, just like a removed one.
  const shownForm = () => document.querySelector('pla-workforce-continuity-form-page:not(.ion-page-hidden)');
  await vi.waitFor(() => expect(shownForm()).toBeNull());
  answer(reply);
  await vi.waitFor(() => expect(app.toasts.join()).toMatch(told));
  // Holds for the successful reply too: the thanks page must not open for someone who has moved
  // on.
  expect(app.url).toBe('/home');
});
