/*
 * Checks in a real browser that clicking an inner link scrolls to and focuses its target, found by
 * `id` or by `name`, without changing the page's address.
 */
import { userEvent } from 'vitest/browser';
import { markupWithPictures } from './markup-pictures';

test('links to places in a text scroll there and leave the page alone', async () => {
  const element = Object.assign(document.createElement('article'), { style: 'height: 200px; overflow: auto' });
  document.body.append(element);
  // Forty paragraphs of 9px make at least 360px, more than the 200px box, so both targets start
  // out of sight.
  const space = '<p style="height: 9px">A long text.</p>'.repeat(40);
  const markup = `<a href="#résumé">Summary</a> <a href="#old">Old</a>${space}<h2 id="résumé">In short</h2>${space}<a name="old">Before</a>`;
  const shown = markupWithPictures(markup, element, () => null).subscribe(html => (element.innerHTML = html));
  const [summary, old] = element.querySelectorAll('a');
  const { href } = location;
  for (const [link, place] of [
    [summary, element.querySelector('h2')],
    [old, element.querySelector('[name]')],
  ] as const) {
    element.scrollTop = 0;
    await userEvent.click(link);
    expect([document.activeElement, location.href]).toEqual([place, href]);
    expect(element.scrollTop).toBeGreaterThan(200);
  }
  shown.unsubscribe();
  element.remove();
});
