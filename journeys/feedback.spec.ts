/*
 * Follows feedback and goals through the pages as their users see them. In the first test two
 * people are signed in side by side on the same system: one asks, the other answers, and the first
 * finds the response after going back. The second test changes one person's progress and expects
 * the team's figure to follow. Both wait for modals to open and close between steps, because a
 * modal in motion can cover the next button.
 */
import type { Locator, Page } from 'playwright-core';
import { modalOpened, modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/**
 * Pages further back may stay in the document with the same text, so hidden matches are dropped.
 * Two visible ones still fail, as the wait accepts a single element.
 */
const seen = (within: Page | Locator, text: string | RegExp) =>
  within.getByText(text).filter({ visible: true }).waitFor();
const press = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).filter({ visible: true }).click();

async function answerAlert(page: Page, name: string): Promise<void> {
  const alert = page.locator('ion-alert');
  await press(alert, name);
  // While the alert is fading out it still lies over the page, so the next press has to wait for
  // it to go.
  await alert.waitFor({ state: 'detached' });
}

test('an employee asks three colleagues about a skill, reminds one and reads the answer', async () => {
  const zoe = await system.signIn('zoe.marchetti');
  await open(zoe, 'feedback-about-me');
  await modalOpened(zoe);
  await press(zoe, 'I agree');
  await modalsClosed(zoe);
  await press(zoe, /^Skills .* Feedback on 2 skills/);
  await seen(zoe, 'Presenting');
  await zoe.getByRole('searchbox', { name: 'Type a skill to ask about' }).fill('Planning');
  await press(zoe, 'Ask about the skill “Planning”');
  await modalOpened(zoe);
  await press(zoe.locator('pla-ask-for-feedback'), 'Ask for feedback');

  const wizard = zoe.locator('pla-feedback-request-wizard');
  // Waits until the focus has moved into the wizard's modal, by which time it is shown and ready
  // for input.
  await zoe.locator('ion-modal.show-modal:focus-within', { has: wizard }).waitFor();
  await press(wizard, 'Add people');
  const search = wizard.locator('pla-drawer');
  for (const name of ['Álvarez', 'Bellamy', 'Fontaine']) {
    await search.getByRole('searchbox').fill(name);
    await search.locator('zuv-list-item', { hasText: name }).click();
    // The chip confirms the choice. Filling in the next name earlier could replace the results
    // before the tap has counted.
    await search.locator('zuv-chip', { hasText: name }).waitFor();
  }
  await press(search, 'Back');
  await press(wizard, 'Next');
  await seen(wizard, 'When are the answers due?');
  await press(wizard, 'Next');
  await seen(wizard, '2 questions');
  await press(wizard, 'Send');
  await modalsClosed(zoe);

  await press(zoe, /0 of 3 responses/);
  await seen(zoe, 'No answers yet');
  await zoe.getByRole('tab', { name: 'People (0/3)' }).click();
  await press(zoe, /^Nudge .*Álvarez/);
  await answerAlert(zoe, 'Nudge');
  await seen(zoe, /You nudged .*Álvarez/);

  const jose = await system.signIn('jose.alvarez');
  await open(jose, 'feedback-about-me');
  await press(jose, /Skills: Planning/);
  await modalOpened(jose);
  const form = jose.locator('pla-give-feedback-form');
  await form.getByRole('radio', { name: 'Very good' }).check();
  // Two degrees of wording are tried. The first word blocks sending until it is removed, while
  // "sloppy" further down merely leads to a question that can be answered with "Send anyway".
  await form.getByRole('textbox').fill('Only an idiot plans alone.');
  await seen(form, 'Not allowed in feedback: idiot');
  await press(form, 'Send');
  await seen(form.locator('zuv-banner'), /Remove the words/);
  await form.getByRole('textbox').fill('Your plans are never sloppy.');
  await seen(form, 'This may come across as hurtful: sloppy');
  await press(form, 'Send');
  await answerAlert(jose, 'Send anyway');
  await modalsClosed(jose);
  // An answered request leaves the list of the person who was asked.
  await jose.getByText('Skills: Planning').waitFor({ state: 'detached' });

  // The first user's page was open all the while. Going back and opening the request again has to
  // show 1 of 3 instead of 0 of 3.
  await zoe.goBack();
  await press(zoe, /1 of 3 responses/);
  await seen(zoe, '“Your plans are never sloppy.”');
  await zoe.getByRole('img', { name: 'Very good' }).waitFor();
});

test('a manager updates a report’s progress on a team goal in a note', async () => {
  const page = await system.signIn('jose.alvarez');
  await open(page, 'team-goals');
  await press(page, /^Complete the safety refresher 50%/);
  await press(page, /Marchetti 75%/);
  await press(page, 'Update progress');
  await modalOpened(page);
  await page.getByRole('textbox', { name: 'Goal progress' }).fill('100');
  await page.getByRole('textbox', { name: 'Note' }).fill('Passed the practical test.');
  await press(page, 'Save');
  await modalsClosed(page);
  await seen(page, 'Progress set to 100%');

  await page.goBack();
  await page.getByRole('button', { name: /Marchetti 100%/ }).waitFor();
  // The rise from 75% to 100% for one person lifts the team's figure from 50% to 55%.
  await seen(page.locator('pla-team-goal-detail'), '55%');
});
