/*
 * Sends synthetic taps through the capture listeners of `ignoreSecondTaps` and records which
 * clicks reach the pages. The table cases tap "Delete Ada" at time 0 and then a second target,
 * with a different delay, place, `detail` or page.
 */
import { ignoreSecondTaps } from './second-taps';

const pages = document.createElement('div');
let start = 0;
let pressed: (string | null)[];

beforeAll(() => {
  ignoreSecondTaps(document);
  pages.innerHTML = `
    <div class="ion-page"><zuv-button>Delete Ada</zuv-button><zuv-button>Delete Ben</zuv-button></div>
    <div class="ion-page">
      <ion-buttons slot="start"><ion-button>Close</ion-button></ion-buttons>
      <zuv-list-item>Ada</zuv-list-item>
      <zuv-button><span>Approve</span></zuv-button>
    </div>`;
  pages.addEventListener('click', ({ target }) => pressed.push((target as Element).textContent));
  document.body.append(pages);
});
afterAll(() => pages.remove());

beforeEach(() => {
  // `ignoreSecondTaps` remembers the last tap across tests, so the clock moves on by far more than
  // 600 ms. Otherwise a test's first tap could count as the second of the previous one.
  start += 10_000;
  pressed = [];
});

/** Returns whether the button may get the focus. */
function tap(name: string, { after = 0, x = 50, detail = 1 } = {}): boolean {
  // The last match is the innermost element: for "Approve" it is the span, so the button has to be
  // found along the event's path.
  const target = [...pages.querySelectorAll('*')].filter(element => element.textContent === name).at(-1)!;
  const [mayFocus] = ['mousedown', 'click'].map(type => {
    const event = new MouseEvent(type, { bubbles: true, cancelable: true, clientX: x, clientY: 50, detail });
    Object.defineProperty(event, 'timeStamp', { value: start + after });
    return target.dispatchEvent(event);
  });
  return mayFocus;
}

test.each([
  ['a button of the next page', 'Approve', { after: 590 }, false],
  ['it, but later', 'Approve', { after: 600 }, true],
  ['it, but in another place', 'Approve', { after: 300, x: 90 }, true],
  ['it, but by a key or a screen reader', 'Approve', { after: 300, detail: 0 }, true],
  ['a row of the next page', 'Ada', { after: 300 }, true],
  ['the way out of the next page', 'Close', { after: 300 }, true],
  ['a button of the same page', 'Delete Ben', { after: 300 }, true],
])('a second tap on the same spot hits %s', (_, name, second, counts) => {
  tap('Delete Ada');
  expect(tap(name, second)).toBe(counts);
  expect(pressed).toEqual(['Delete Ada', ...(counts ? [name] : [])]);
});

test('whoever goes on tapping presses the new button 0.6 s after the first tap', () => {
  tap('Delete Ada');
  // A swallowed tap isn't stored as the last one: the third is still measured from 0, and 600 <
  // 600 is false.
  for (const after of [200, 400, 600]) tap('Approve', { after });
  expect(pressed).toEqual(['Delete Ada', 'Approve']);
});
