/*
 * Mounts a content area around a collapsible text in a browser and checks what the user sees. The
 * `Notes` host turns one `state` string into the content area's inputs, so a test moves between
 * failed, empty and loaded by setting that signal, and changes the length of the text through
 * `height`.
 */
import { Component, signal } from '@angular/core';
import { page } from 'vitest/browser';
import { PlaSharedModule } from '../index';
import { mountKit } from '../testing/mount-kit';

@Component({
  imports: [PlaSharedModule],
  template: `
    <wr2-content-area
      noContentMessage="No notes yet"
      errorMessage="The notes did not load"
      [contentLoaded]="state() === 'content' || state() === 'empty'"
      [hasNoContent]="state() !== 'content'"
      [hasError]="state() === 'failed'"
      (errorRetry)="state.set('empty')">
      <pla-read-more><div [style.height.px]="height()">A note</div></pla-read-more>
    </wr2-content-area>
  `,
})
class Notes {
  readonly state = signal('failed');
  readonly height = signal(400);
}

const boxOf = (selector: string) => document.querySelector(selector)!.getBoundingClientRect();

test('a page that fails to load lets the user try again and does not look empty', async () => {
  await mountKit(Notes);
  await expect.element(page.getByText('The notes did not load')).toBeVisible();
  await expect.element(page.getByText('No notes yet')).not.toBeInTheDocument();
  // The host answers `errorRetry` by setting 'empty', so the empty message proves that the event
  // arrived.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('No notes yet')).toBeVisible();
});

test('a long text can be expanded; when it becomes short, it has no button', async () => {
  const notes = await mountKit(Notes);
  notes.state.set('content');
  await page.getByRole('button', { expanded: false }).click();
  await expect.poll(() => boxOf('pla-read-more section').height).toBe(400);
  await page.getByRole('button', { expanded: true }).click();
  // Collapsed, the section cuts the 400 px note to 144 px. At 50 px the note fits within that, so
  // the button goes.
  await expect.poll(() => boxOf('pla-read-more section').height).toBe(144);
  notes.height.set(50);
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});
