/*
 * Mounts a page of three rows, puts the focus on the button in the second and removes the rows one
 * at a time. After each removal it polls, because `keepFocus` moves the focus from a
 * `MutationObserver`.
 */
import { Component, signal } from '@angular/core';
import { mountKit } from '../testing/mount-kit';
import { InfiniteListComponent } from '../list/infinite-list.component';
import { keepFocus } from './keep-focus';

@Component({
  imports: [InfiniteListComponent],
  host: { class: 'ion-page' },
  template: `
    <pla-infinite-list lblEmptyToken="Nothing yet" lines="full" [items]="names()" [loading]="false">
      @for (name of names(); track name) {
        <div role="listitem">
          <div role="group">
            <button type="button">{{ name }}</button>
          </div>
        </div>
      }
    </pla-infinite-list>
  `,
})
class NamesPage {
  readonly names = signal(['Ada', 'Ben', 'Cleo']);
}

test('after the deletion of a row, the focus is on the one in its place, and at last on the empty list', async () => {
  const page = await mountKit(NamesPage);
  keepFocus(document);
  const focused = () => document.activeElement?.textContent.trim();
  document.querySelectorAll<HTMLElement>('[role=listitem] button')[1].focus();
  // Ben's row was child 1 of the list, so Cleo, now child 1, follows. When Cleo goes, child 1 is
  // missing and child 0, Ada, is taken.
  for (const [names, next] of [
    [['Ada', 'Cleo'], 'Cleo'],
    [['Ada'], 'Ada'],
    [[], 'Nothing yet'],
  ] as const) {
    page.names.set([...names]);
    await expect.poll(focused).toBe(next);
  }
});
