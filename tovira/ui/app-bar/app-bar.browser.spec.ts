/*
 * Browser tests that mount `pla-app-bar` in a small host component and check the back button's
 * accessible name and the layout on a narrow screen with enlarged text.
 */
import { Component, signal } from '@angular/core';
import { appSenderName, runningInLumeno } from '@frame/contracts';
import { page } from 'vitest/browser';
import { PlaSharedModule } from '../index';
import { mountKit } from '../testing/mount-kit';
import type { AppBarActions } from './app-bar-action';

@Component({
  imports: [PlaSharedModule],
  providers: [
    { provide: appSenderName, useValue: 'content' },
    { provide: runningInLumeno, useValue: false },
  ],
  template: '<pla-app-bar defaultHref="/pay" pageTitle="Statements" [actions]="actions()" />',
})
class Statements {
  /**
   * A signal, so that a test can set the actions after mounting.
   */
  readonly actions = signal<AppBarActions>(null);
}

test('the back button is labelled in the user’s language', async () => {
  await mountKit(Statements);
  await expect.element(page.getByRole('button', { name: 'Back', exact: true })).toBeInTheDocument();
});

test('on a phone with text at 200 % the title stays beside its actions', async () => {
  await page.viewport(390, 844);
  document.documentElement.style.fontSize = '200%';
  // Registered before anything can fail, so the larger font never leaks into later tests.
  onTestFinished(() => void (document.documentElement.style.fontSize = ''));
  const bar = await mountKit(Statements);
  const action = (value: string) => ({ label: { value }, isPrimary: true, handler: () => undefined });
  bar.actions.set([action('Approve'), action('Deny')]);
  // Waits until the last button is drawn and completely visible; only then are the measurements
  // below meaningful.
  await expect.element(page.getByRole('button', { name: 'Deny' })).toBeInViewport({ ratio: 1 });
  const { clientHeight, scrollWidth, clientWidth } = page.getByText('Statements').element();
  // A `scrollWidth` equal to `clientWidth` means that no text is cut off at the side.
  expect([clientHeight < 80, scrollWidth], 'one whole line').toEqual([true, clientWidth]);
});
