/*
 * Drives a mounted viewer through its methods, its toolbar and real keys, and checks what ends up
 * on screen. Each test calls mountViewer for a fresh viewer with three pages, and uses the lookups
 * it returns for buttons, the page field and the list. Scrolling, zooming and loading images end
 * later than the call that starts them, so results are polled rather than read once.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';

const uri = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="200" height="300"/>';
/**
 * The markup in the first caption serves the first test, which expects no element with an onerror
 * attribute inside a figcaption.
 */
const PAGES = [{ uri, caption: '<b>A form</b><img src="x" onerror="window.hasRun = true">' }, { uri }, { uri }].map(
  record => ({ ...record, width: 200, height: 300 }),
);

/**
 * The sizes matter to the full screen test: the viewer is 500 high in its place and 700 high when
 * it covers the window.
 */
async function mountViewer(attributes = '') {
  await page.viewport(900, 700);
  const viewer = await mount<HTMLZuvDocumentViewerElement>(
    `<zuv-document-viewer style="width: 800px; height: 500px" ${attributes}></zuv-document-viewer>`,
  );
  viewer.pages = PAGES;
  await settled();
  // The start of an id is generated for each viewer, so a part is found by the ending alone.
  const part = (ending: string) => inner<HTMLZuvButtonElement>(viewer, `[id$="${ending}"]`);
  const field = inner<HTMLInputElement>(viewer, '.zuv-document-viewer-page-selector input');
  const list = inner(viewer, 'ol.zuv-document-viewer-display');
  // Number, from 1, of the first page that reaches more than 20 pixels below the top of the list.
  // A page with only a thin strip left counts as passed. If no page qualifies, findIndex gives -1
  // and the result is 0.
  const shown = () => {
    const { top } = list.getBoundingClientRect();
    return Array.from(list.children).findIndex(item => item.getBoundingClientRect().bottom > top + 20) + 1;
  };
  return { viewer, part, field, list, shown };
}

// The viewport belongs to the browser page and not to the mounted element, so its size would carry
// over into the next test.
afterEach(() => page.viewport(390, 844));

test('pages are turned by button, by number and by scrolling; a number beyond the last page is rejected', async () => {
  const { viewer, part, field, list } = await mountViewer();
  await expectAccessible(inner(viewer, '.zuv-document-viewer-toolbar'));
  expect(viewer.querySelector('figcaption [onerror]')).toBeNull();
  expect(part('_prev_page').disabled).toBe(true);

  const hasReachedEnd = () => {
    // On a busy machine, the list still grows while its pages are being drawn.
    list.scrollTop = list.scrollHeight;
    return part('_next_page').disabled;
  };
  await expect.poll(hasReachedEnd).toBe(true);
  await userEvent.click(part('_prev_page'));
  // A precision of -1 accepts a difference of less than 5 pixels.
  await expect.poll(() => list.scrollTop).toBeCloseTo(inner(list, 'li:nth-child(2)').offsetTop, -1);
  await expect.poll(() => field.value).toBe('2');
  // With three pages, 7 is refused: Enter puts the current number 2 back.
  await userEvent.fill(field, '7');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => field.value).toBe('2');
  await userEvent.fill(field, '1');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => list.scrollTop).toBeLessThan(20);
  await expect.poll(() => part('_prev_page').disabled).toBe(true);
});

test('a placed element keeps its place on the page after a zoom, and drops are reported in page units', async () => {
  const { viewer, part, list } = await mountViewer();
  const added = recordEvents(viewer, 'zuvElementAddedToPage');
  const mark = document.createElement('div');
  mark.style.height = '100%';
  // There is no page 4 here, so this call must neither place the mark nor send an event. The
  // comparison at the end of the test would show a second one.
  await viewer.addElementToPage(mark, 4);
  await viewer.addElementToPage(mark, 1, 50, 30, 10, 10);
  const width = inner(list, 'li').offsetWidth;
  // From 100% the steps lead to 125, 175 and 200%. The fourth finds no further level and changes
  // nothing, so the page ends twice as wide.
  for (let step = 0; step < 4; step++) await viewer.zoomIn();
  expect(inner(list, 'li').offsetWidth).toBeCloseTo(2 * width, -1);
  await settled();
  expect(part('_zoom_in').disabled).toBe(true);
  expect(part('_zoom_level').textContent).toContain('200%');

  const dragged = await mount('<p draggable="true">Signature</p>');
  const dropped = nextEvent<{ x: number; y: number }>(viewer, 'zuvDropOnPage');
  // The drop hits the top left corner of the mark, so it must report the 50 and 30 at which the
  // mark was placed, although the page is now drawn larger.
  await userEvent.dragAndDrop(dragged, mark, { targetPosition: { x: 0, y: 0 } });
  const { x, y } = (await dropped).detail;
  expect([x, y].map(Math.round)).toEqual([50, 30]);

  const removed = nextEvent(viewer, 'zuvElementRemovedFromPage');
  await viewer.removeElement(mark);
  const detail = { el: mark, pageIndex: 0, pageNumber: 1, x: 50, y: 30 };
  expect([...added, await removed].map(event => event.detail)).toEqual([detail, detail]);
});

test('an element that is placed again, on a page that is new, leaves nothing behind', async () => {
  const { viewer, list } = await mountViewer();
  const mark = document.createElement('div');
  await viewer.addElementToPage(mark, 1);
  // No wait follows on purpose: page 4 must be usable before a render has passed the new pages on.
  viewer.pages = [...PAGES, PAGES[1]];
  await viewer.addElementToPage(mark, 4);
  expect(Array.from(list.querySelectorAll('svg'), layer => layer.childElementCount)).toEqual([0, 0, 0, 1]);
});

test('number and page agree for a new document, also while its images are slow', async () => {
  const { viewer, field, list, shown } = await mountViewer();
  await viewer.goToPage(3);
  await expect.poll(() => [field.value, shown()]).toEqual(['3', 3]);
  viewer.pages = PAGES.slice(0, 2);
  await expect.poll(() => [field.value, shown()]).toEqual(['2', 2]);

  // Every image reports itself as unfinished until the getter is restored. The sources are set
  // after that, so the images load when the viewer has already gone to page 4.
  const isComplete = vi.spyOn(HTMLImageElement.prototype, 'complete', 'get').mockReturnValue(false);
  viewer.pages = Array.from({ length: 4 }, () => ({ uri: '' }));
  await viewer.goToPage(4);
  await expect.poll(() => field.value).toBe('4');
  isComplete.mockRestore();
  for (const image of list.querySelectorAll('img')) image.src = uri;
  await expect.poll(() => [field.value, shown()]).toEqual(['4', 4]);
});

test('the page stays the same while the sidebar opens, in full screen and after a zoom', async () => {
  const { viewer, part, field, list, shown } = await mountViewer();
  viewer.pages = Array.from({ length: 20 }, () => PAGES[1]);
  await viewer.goToPage(10);
  await expect.poll(() => [field.value, shown()]).toEqual(['10', 10]);
  // The order counts, as each change starts from the state that the one before it left: the second
  // toggleFullscreen returns the viewer to its place.
  const changes = [
    () => viewer.toggleSidebar(),
    () => viewer.toggleFullscreen(),
    () => viewer.zoomIn(),
    () => viewer.toggleFullscreen(),
  ];
  for (const change of changes) {
    const { width } = inner(list, 'li').getBoundingClientRect();
    await change();
    // Waiting for another width proves that the new layout is there. Without it, the next check
    // could pass on the old one.
    await expect.poll(() => inner(list, 'li').getBoundingClientRect().width).not.toBe(width);
    await expect.poll(() => [field.value, shown()]).toEqual(['10', 10]);
  }
  expect(part('_sidebar').selected).toBe(true);
});

test('the sidebar follows every toggle, also quick ones, and keys move through its thumbnails', async () => {
  const { viewer, part, field } = await mountViewer();
  await Promise.all([viewer.toggleSidebar(), viewer.toggleSidebar(), viewer.toggleSidebar()]);
  expect(await inner<HTMLZuvDrawerElement>(viewer, 'zuv-drawer').isDrawerOpen()).toBe(true);
  expect(part('_sidebar').selected).toBe(true);
  inner(viewer, '.is-selected').focus();
  // The focus starts on page 1 and goes 2, 3, 3, 2: the third ArrowDown stays on the last
  // thumbnail. Starting again at the top would not end on 2.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}{Enter}');
  await expect.poll(() => field.value).toBe('2');
});

test('the right side shows the actions that the host has not removed, and only reports them', async () => {
  const { viewer, part } = await mountViewer('remove-print');
  const asked = recordEvents(viewer, 'zuvDownloadButtonClicked');
  expect(page.getByRole('button', { name: 'Print' }).query()).toBeNull();
  await page.getByRole('button', { name: 'Download' }).click();
  expect(asked).toHaveLength(1);
  await userEvent.click(part('-fullscreen-button'));
  await expect.poll(() => viewer.offsetHeight).toBe(700);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => viewer.offsetHeight).toBe(500);
});

test('a number of three digits is completely visible', async () => {
  const { viewer, field } = await mountViewer();
  viewer.pages = Array.from({ length: 300 }, () => PAGES[1]);
  await viewer.goToPage(288);
  await expect.poll(() => field.value).toBe('288');
  // Text that is cut off makes scrollWidth larger than clientWidth.
  expect(field.scrollWidth).toBeLessThanOrEqual(field.clientWidth);
});
