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
const allDrawn = () => vi.waitUntil(() => drawn().length === ROWS);

async function showList() {
  const page = await mountKit(LongListPage);
  page.names.set(names());
  TestBed.tick();
  return page;
}

test('a long list begins with a few rows and the texts of all others, which are drawn in steps', async () => {
  await showList();
  expect(drawn()).toHaveLength(30);
  expect(rows().map(({ textContent }) => textContent.trim())).toEqual(names());
  const selected = rows()[3];
  selected.click();
  await allDrawn();
  expect([...document.querySelectorAll('.selected')]).toEqual([selected]);
  expect(rows().map(({ textContent }) => textContent.trim())).toEqual(names());
});

test('rows to which the page jumps are drawn first, and stay where they are while the rest is drawn', async () => {
  await showList();
  const order: string[] = [];
  const changes = new MutationObserver(records => {
    for (const { addedNodes } of records)
      order.push(...Array.from(addedNodes, ({ textContent }) => textContent!.trim()));
  });
  changes.observe(document.querySelector('[role=list]')!, { childList: true });
  rows()[300].scrollIntoView();
  await allDrawn();
  changes.disconnect();
  expect(order.indexOf('Person 300.')).toBeLessThan(order.indexOf('Person 200.'));
  const content = document.querySelector('ion-content')!;
  await vi.waitFor(() =>
    expect(rows()[300].getBoundingClientRect().top).toBeCloseTo(content.getBoundingClientRect().top, -1),
  );
});

test('waiting rows are items of their list, and follow their text', async () => {
  const page = await showList();
  page.names.set(names('Employee'));
  TestBed.tick();
  expect(rows().at(-1)!.textContent.trim()).toBe('Employee 399.');
  await vi.waitFor(() => expect(new Set(rows().map(({ role }) => role))).toEqual(new Set(['listitem'])));
});

test('a row that is a component of its own adds its expensive parts when it is its turn', async () => {
  const page = await mountKit(LongListPage);
  const texts = () => [...document.querySelectorAll('test-table-row')].map(({ textContent }) => textContent.trim());
  page.numbers.set(Array.from({ length: ROWS }, (_, index) => index));
  TestBed.tick();
  expect([texts()[0], texts()[ROWS - 1]]).toEqual(['Complete', 'Short']);
  await vi.waitUntil(() => !texts().includes('Short'));
});
