/*
 * Tests the live editor in a real page: what runs in the preview, what the editors complete, and
 * how texts are exported and imported. Most tests start with mountLiveCode, whose short debounce
 * keeps the wait for a rebuild small; results inside the iframe are polled because they appear
 * some time after a change. The export format and the preview's addresses are also checked
 * directly, without an element.
 */
import { inner, mount, nextEvent, userEvent } from '../../testing';
import { type LiveContent, fromDrovaneData, toDrovaneData } from './drovane-data';
import { previewDocument } from './preview';
import { TAGS } from './tags';

const FENCE = '```';

/**
 * The editors come in the order HTML, CSS, JS, so index 1 is CSS. The preview's document is looked
 * up at each call, which lets a test poll it.
 */
async function mountLiveCode(attributes = '') {
  const place = await mount(
    `<div style="height: 30rem"><zuv-live-code debounce-time="20" ${attributes}></zuv-live-code></div>`,
  );
  const element = place.querySelector('zuv-live-code')!;
  const editors = Array.from(element.shadowRoot!.querySelectorAll<HTMLElement>('.cm-content'));
  const preview = () => inner<HTMLIFrameElement>(element, '#live-content').contentDocument!;
  return { element, editors, preview };
}

test('what the host sets runs in the preview, also with the editors hidden, and stays padded', async () => {
  const { element, preview } = await mountLiveCode('hide-editors padded-live-content');
  const updated = nextEvent<LiveContent>(element, 'zuvLiveContentUpdated');
  const content = {
    liveHtml: '<p>Before</p>',
    liveCss: 'p { color: rgb(1, 2, 3) }',
    liveJs: 'document.querySelector("p").textContent = "After"',
  };
  // All three are set without a pause, so even a rebuild still pending from loading reports them
  // together.
  Object.assign(element, content);
  expect((await updated).detail).toEqual(content);
  await expect.poll(() => preview().querySelector('p')?.textContent).toBe('After');
  expect(getComputedStyle(preview().querySelector('p')!).color).toBe('rgb(1, 2, 3)');
  // The padding is set again once the new body exists, hence another poll.
  await expect.poll(() => preview().body.style.padding).toBe('1.5rem');
});

// The third row types the opening bracket, which the editor closes by itself; the accepted
// completion must still end in a single bracket.
test.each([
  [0, 'zuv-carou', 'liveHtml', '<zuv-carousel></zuv-carousel>'],
  [1, 'color_cvd_blue', 'liveCss', 'var(--zuv_sys_color_cvd_blue, #0072B2)'],
  [1, 'var(--zuv_sys_color_cvd_blue', 'liveCss', 'var(--zuv_sys_color_cvd_blue, #0072B2)'],
] as const)('editor %i completes "%s"', async (index, typed, name, text) => {
  const { element, editors } = await mountLiveCode();
  editors[index].focus();
  await userEvent.keyboard(typed);
  // CodeMirror marks a list as disabled while its results are out of date, so such a list is
  // passed over.
  const option = () =>
    element.shadowRoot!.querySelector('.cm-tooltip-autocomplete:not(.cm-tooltip-autocomplete-disabled) li');
  await expect.poll(() => option()?.textContent).toContain(typed.replace('var(--', ''));
  // CodeMirror accepts an option on mousedown, not on click.
  option()!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  expect(element[name]).toBe(text);
});

test('"var(" opens the list of all tokens', async () => {
  const { element, editors } = await mountLiveCode();
  editors[1].focus();
  await userEvent.keyboard('var(');
  await expect
    .poll(() => element.shadowRoot!.querySelectorAll('.cm-tooltip-autocomplete li').length)
    .toBeGreaterThan(9);
});

test('a new list of packages replaces the script with its comments', async () => {
  const { element, editors } = await mountLiveCode('live-js="let typed;"');
  element.packages = [{ imports: '{ a }', src: 'data:text/javascript,export let a' }];
  // The comment's final line feed is missing here, since the editor shows lines as separate
  // elements.
  expect(editors[2].textContent).toBe('// Imported package { a } from data:text/javascript,export let a');
  element.packages = undefined;
  expect(element.liveJs).toBe('');
});

test('an export can be imported, with one more line feed; any other text is rejected and changes nothing', async () => {
  const { element } = await mountLiveCode('live-html="a" live-css="b"');
  const data = await element.getDrovaneData();
  // The address before "/live." depends on where the test runs, so it is cut off.
  expect(data.slice(data.indexOf('/live.'))).toBe(
    `/live.\n\n${FENCE}HTML \na\n${FENCE}\n\n${FENCE}CSS \nb\n${FENCE}\n\n${FENCE}JavaScript \n\n${FENCE}}`,
  );
  // This changes the name after the first fence, and the check of names is case-sensitive.
  await expect(element.importDrovaneData(data.replace('HTML', 'html'))).rejects.toThrow('not DrovaneData');
  expect(element.liveHtml).toBe('a');
  await element.importDrovaneData(data);
  // The piece between the first two fences is "HTML ", a line feed, "a" and a line feed. Import
  // cuts the first six characters and keeps the last line feed.
  expect([element.liveHtml, element.liveCss, element.liveJs]).toEqual(['a\n', 'b\n', '\n']);
});

test('a text with the three names but too few fences is not an export', () => {
  const data = toDrovaneData({ liveHtml: '', liveCss: '', liveJs: '' }, '');
  // The closing fences of HTML and CSS go, but the last one stays because a brace follows it. Four
  // fences give five pieces, one fewer than required.
  expect(() => fromDrovaneData(data.replaceAll(`\n${FENCE}\n`, ''))).toThrow(TypeError);
});

test('a given folder, even an empty one, replaces that of the version', () => {
  // An empty folder counts as given, so the font addresses start with the slash.
  const markup = previewDocument({ liveHtml: '', liveCss: '', liveJs: '' }, { base: '/v1', fonts: '' });
  expect(Array.from(markup.matchAll(/(?:href|src)="([^"]*)"/g), ([, address]) => address)).toEqual([
    '/tembra-fonts-noto-hinted-cdn.css',
    '/tembra-fonts-volte-cdn.css',
    '/v1/tokens/css/tembra-tokens.css',
    '/v1/tokens/css/tembra-tokens.html-base-styles.css',
    '/v1/web-components/tembra/tembra.esm.js',
    '/v1/web-components/tembra/tembra.js',
  ]);
});

test('every tag that is offered is an element', async () => {
  await mountLiveCode();
  // Comparing with an empty list makes a failure name the unknown tags.
  expect(TAGS.filter(tag => !customElements.get(tag))).toEqual([]);
});
