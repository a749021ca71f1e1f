/*
 * Checks that a list rendered by custom elements shows its rows in the order an Angular template
 * gives them. A page component feeds the template from three signals, and one test changes them in
 * turn and reads the paragraphs back from the DOM. The steps build on each other: each begins with
 * the rows that the one before left.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { defineCustomElements } from 'tembra/loader';
import { ZuvList, ZuvListItem } from './generated/elements';

@Component({
  imports: [ZuvList, ZuvListItem],
  template: `
    <zuv-list [noTopPadding]="isTight()">
      @for (name of names(); track name) {
        <zuv-list-item>
          <p>{{ name }}</p>
          @if (isTight()) {
            <p>tight</p>
          }
        </zuv-list-item>
      } @empty {
        <p>Nobody</p>
      }
      @if (hasMore()) {
        <zuv-list-item><p>More</p></zuv-list-item>
      }
    </zuv-list>
  `,
})
class PeoplePage {
  readonly names = signal(['Ada', 'Ben']);
  readonly hasMore = signal(true);
  readonly isTight = signal(false);
}

test('the rows of a list keep the page’s order when rows are added, removed or moved', async () => {
  await defineCustomElements();
  const fixture = TestBed.createComponent(PeoplePage);
  const page = fixture.componentInstance;
  const host = fixture.nativeElement as HTMLElement;
  const list = host.querySelector<HTMLZuvListElement>('zuv-list')!;
  // Rows are looked up anew on each call, since a change may just have added some. The order
  // matters: Angular first has to create the rows before their own rendering can be awaited.
  const shown = async () => {
    await fixture.whenStable();
    await list.componentOnReady();
    await Promise.all(Array.from(host.querySelectorAll('zuv-list-item'), row => row.componentOnReady()));
    await new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)));
    return Array.from(host.querySelectorAll('zuv-list p'), text => text.textContent).join(' ');
  };
  expect(await shown()).toBe('Ada Ben More');
  page.names.set(['Ada', 'Ben', 'Cleo']);
  expect(await shown()).toBe('Ada Ben Cleo More');
  page.names.set(['Zoe', 'Ada', 'Ben', 'Cleo', 'Dan']);
  expect(await shown()).toBe('Zoe Ada Ben Cleo Dan More');
  page.isTight.set(true);
  expect(await shown()).toBe('Zoe tight Ada tight Ben tight Cleo tight Dan tight More');
  // Rows are tracked by name, so Dan and Ada keep their elements and swap places while the other
  // three names and the last row go.
  page.names.set(['Dan', 'Ada']);
  page.hasMore.set(false);
  expect(await shown()).toBe('Dan tight Ada tight');
  page.names.set([]);
  page.isTight.set(false);
  expect(await shown()).toBe('Nobody');
  page.names.set(['Eve']);
  page.hasMore.set(true);
  expect(await shown()).toBe('Eve More');
  page.isTight.set(true);
  page.names.set(['Fay', 'Eve']);
  expect(await shown()).toBe('Fay tight Eve tight More');
});
