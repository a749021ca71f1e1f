/*
 * Checks that texts and controls still fit on a phone when the root font size is doubled. The font
 * size and a 390 by 844 window are set before each test, and the font size is taken back
 * afterwards. The tests mount markup, wait for it to render and measure the layout: rectangles of
 * words and elements, or scroll sizes against visible sizes.
 */
import { mount, page, settled } from '.';

beforeEach(async () => {
  document.documentElement.style.fontSize = '200%';
  await page.viewport(390, 844);
});
// The style sits on the root element, which unmounting leaves alone, so it would leak into later
// tests.
afterEach(() => void document.documentElement.style.removeProperty('font-size'));

/** The lines that a word of the text is drawn on. */
function linesOf(word: string, inside: Element): number {
  const texts = document.createTreeWalker(inside, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const start = texts.currentNode.textContent!.indexOf(word);
    // Index 0 is a match too, as for Northern at the start of its text.
    if (start < 0) continue;
    const range = document.createRange();
    range.setStart(texts.currentNode, start);
    range.setEnd(texts.currentNode, start + word.length);
    // A range gives a rectangle for each line it touches; equal tops count once, so a word split
    // over two lines gives 2.
    return new Set(Array.from(range.getClientRects(), ({ top }) => top)).size;
  }
  throw new Error(`No "${word}" in <${inside.localName}>.`);
}

const branch = (content: string) => `<zuv-tree-branch slot="branch" expandable expanded>${content}</zuv-tree-branch>`;
const leaf = '<zuv-tree-item selectable value="north"><div slot="item">Northern</div></zuv-tree-item>';
/**
 * Used twice around the leaf below, which puts it two branches deep.
 */
const group = (content: string) =>
  `<zuv-tree-item selectable-group><div slot="item">Sales</div>${branch(content)}</zuv-tree-item>`;

test.each([
  ['certificate', '<zuv-critical-banner action-label="Renew">Your certificate expires.</zuv-critical-banner>'],
  ['Northern', `<zuv-tree aria-label="Places" multi-selectable>${group(group(leaf))}</zuv-tree>`],
  ['account', '<zuv-process><zuv-process-item step="1" label="Bank account"></zuv-process-item></zuv-process>'],
  ['colleague', '<zuv-image-button horizontal>Find a colleague</zuv-image-button>'],
])('with text at 200 %% on a phone "%s" stays whole', async (word, markup) => {
  const place = await mount(`<div style="width: 300px">${markup}</div>`);
  await settled();
  expect(linesOf(word, place)).toBe(1);
});

test('the asterisk of a required field never stands alone on a line', async () => {
  const label = await mount<HTMLElement>(
    '<zuv-label is-required style="display: inline-block">Renewal <b>date</b></zuv-label>',
  );
  await settled();
  // A little less than the text needs forces a break: 120 pixels become 116, and the asterisk must
  // take the last word along.
  label.style.width = `${label.offsetWidth - 4}px`;
  const topOf = (part: string) => Array.from(label.querySelector(part)!.getClientRects()).at(-1)!.top;
  expect(topOf('.asterisk')).toBe(topOf('b'));
});

test('a process menu stays in the window', async () => {
  const place = await mount(`<div style="width: 300px"><zuv-process-menu header="Joining"><zuv-process>
    <zuv-process-item step="10" label="Pay" is-selected></zuv-process-item>
    <zuv-process-item step="12" label="Sign"></zuv-process-item></zuv-process></zuv-process-menu></div>`);
  const icon = place.querySelector('zuv-process-menu .menu-icon')!;
  expect(icon.getBoundingClientRect().right).toBeLessThanOrEqual(place.getBoundingClientRect().right);
});

test('a select shows a long choice to its end', async () => {
  const place = await mount(`<div style="width: 300px"><zuv-input-container><zuv-label>Team</zuv-label><zuv-select>
    <zuv-select-option label="Customer service in the north" selected></zuv-select-option>
    </zuv-select></zuv-input-container></div>`);
  const text = place.querySelector<HTMLElement>('.select-text')!;
  expect(text.textContent).toBe('Customer service in the north');
  // Cut-off text keeps its full textContent, but its scroll size then exceeds the client size.
  expect([text.scrollWidth, text.scrollHeight]).toEqual([text.clientWidth, text.clientHeight]);
});
