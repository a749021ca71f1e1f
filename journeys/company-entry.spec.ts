/*
 * Takes a first-time user through the slides and the access code on a new phone page. The sign-in
 * lives in an iframe, but the keys go to the page as a whole, so typed text lands wherever the
 * focus is at that moment.
 */
import type { Page } from 'playwright-core';
import { startSystem } from './system';

const system = await startSystem();

let phone: Page;

beforeEach(async () => {
  phone = await system.newPage();
});

test('a new user of the phone mistypes the access code, corrects it, finds the company and can continue at once', async () => {
  await phone.goto(system.url);
  const signIn = phone.frameLocator('iframe[name=authflow]');
  await signIn.getByRole('button', { name: 'Next' }).first().click();
  const secondSlide = signIn.getByRole('group', { name: 'Keep tabs on your pay' });
  await secondSlide.getByRole('button', { name: 'Skip' }).click();

  // Tapping the label focuses the field, too.
  await signIn.getByText('Access Code or URL').click();
  // Typing before the field has the focus would lose the first letters.
  await signIn.locator('input:focus').waitFor();
  await phone.keyboard.type('BRAC');
  await signIn.getByRole('button', { name: 'Continue' }).click();
  await signIn.getByText('Please enter a valid Access Code or URL.').waitFor();

  // End puts the cursor behind BRAC, so that KEN completes it to BRACKEN.
  await signIn.getByRole('textbox', { name: 'Access Code or URL' }).press('End');
  await phone.keyboard.type('KEN');
  await signIn.getByRole('button', { name: 'Continue', disabled: false }).waitFor();
  await phone.keyboard.press('Enter');
  await signIn.locator('zuv-button:focus', { hasText: 'Sign in' }).waitFor();
});
