/*
 * Renders 400 rows in a page 600 px high and checks the two ways to draw them late: the
 * `plaInSteps` directive, whose rows wait as plain text, and `injectIsDrawn`, for a row that is a
 * component itself. The signals are filled after mounting and rendered with a synchronous tick, so
 * the first assertions see the state before any later step. Afterwards the tests scroll or change
 * the names and wait for the result.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonContent } from '@ionic/angular/ion-content';
import { mountKit } from '../testing/mount-kit';
import { InStepsDirective, injectIsDrawn } from './draw-in-steps';

@Component({
  selector: 'test-table-row',
  template: ` {{ isDrawn() ? 'Complete' : 'Short' }} `,
})
class TableRowComponent {
  protected readonly isDrawn = injectIsDrawn();
}

@Component({
  imports: [InStepsDirective, IonContent, TableRowComponent],
  template: `
    <ion-content>
      <div role="list">
        @for (name of names(); track $index) {
          <!-- Higher than a waiting row would be by itself. -->
          <div
            *plaInSteps="name"
            role="listitem"
            class="row"
            [class.selected]="selected() === name"
            [style.height.px]="100"
            (click)="selected.set(name)">
            <button type="button">{{ name }}</button>
          </div>
        }
      </div>
      @for (number of numbers(); track $index) {
        <test-table-row />
      }
    </ion-content>
  `,
  styles: ':host { display: block; height: 600px; }',
})
class LongListPage {
  readonly names = signal<string[]>([]);
  readonly numbers = signal<number[]>([]);
  readonly selected = signal('');
}

const ROWS = 400;
const names = (prefix = 'Person') => Array.from({ length: ROWS }, (_, index) => `${prefix} ${index}.`);
const rows = () => Array.from(document.querySelector('[role=list]')!.children) as HTMLElement[];
const drawn = () => rows().filter(row => row.matches('.row'));
const isDrawn = (index: number) => rows()[index].matches('.row');

async function showList() {
  const page = await mountKit(LongListPage);
  page.names.set(names());
  TestBed.tick();
  return page;
}

test('a long list begins with a few rows and the texts of all others, which are drawn near the screen', async () => {
  await showList();
  // `mayDrawNow` counts down from 30 within one task: the 30th row brings the count to 0 and is
  // still drawn, the 31st brings it to -1 and waits.
  expect(drawn()).toHaveLength(30);
  expect(rows().map(({ textContent }) => textContent.trim())).toEqual(names());
  const selected = rows()[3];
  selected.click();
  // Row 29 is among the first 30, so its wait ends at once; the later targets have to be drawn as
  // the scrolling comes near them.
  for (let last = 29; last < 100; last += 10) {
    rows()[last].scrollIntoView();
    await vi.waitUntil(() => isDrawn(last));
  }
  expect(isDrawn(ROWS - 1)).toBe(false);
  expect([...document.querySelectorAll('.selected')]).toEqual([selected]);
  expect(rows().map(({ textContent }) => textContent.trim())).toEqual(names());
});

test('rows to which the page jumps are drawn, and stay where they are while those around them are drawn', async () => {
  await showList();
  rows()[300].scrollIntoView();
  // The next one above the screen, which the user reaches with the Tab key, is drawn after those on it.
  await vi.waitUntil(() => isDrawn(299));
  // Rows 300 to 305 fill the 600 px screen. Row 200 is about 100 rows above, far beyond the one
  // screen by which the observer looks ahead.
  expect([isDrawn(300), isDrawn(305), isDrawn(200)]).toEqual([true, true, false]);
  const content = document.querySelector('ion-content')!;
  await vi.waitFor(() =>
    expect(rows()[300].getBoundingClientRect().top).toBeCloseTo(content.getBoundingClientRect().top, -1),
  );
});

test('waiting rows are items of their list, and follow their text', async () => {
  const page = await showList();
  // Rows are tracked by index, so the same directives get the new names, and `ngOnChanges`
  // rewrites the waiting text.
  page.names.set(names('Employee'));
  TestBed.tick();
  expect(rows().at(-1)!.textContent.trim()).toBe('Employee 399.');
  // `fitIn` sets the role only after the next paint, hence the wait.
  await vi.waitFor(() => expect(new Set(rows().map(({ role }) => role))).toEqual(new Set(['listitem'])));
});

test('a row that is a component of its own adds its expensive parts when the user comes near', async () => {
  const page = await mountKit(LongListPage);
  const texts = () => [...document.querySelectorAll('test-table-row')].map(({ textContent }) => textContent.trim());
  page.numbers.set(Array.from({ length: ROWS }, (_, index) => index));
  TestBed.tick();
  // Row components draw on the same count of 30 as the directive, so the first is complete and the
  // last waits.
  expect([texts()[0], texts()[ROWS - 1]]).toEqual(['Complete', 'Short']);
  document.querySelector('test-table-row:last-of-type')!.scrollIntoView();
  await vi.waitUntil(() => texts().at(-1) === 'Complete');
});
