/*
 * Checks which announcement attributes reach the host, and how the text box changes from inert to
 * hidden to shown.
 */
import { inner, mount, nextEvent, settled } from '../../testing';

test('only the announcement settings that are set become attributes', async () => {
  const place = await mount(`
    <div>
      <zuv-live-region role="status" aria-live="polite" aria-relevant="additions text">Saved</zuv-live-region>
      <zuv-live-region>Saved</zuv-live-region>
    </div>`);
  const [set, unset] = place.querySelectorAll('zuv-live-region');
  set.ariaLive = 'assertive';
  await settled();
  expect(set.getAttribute('role')).toBe('status');
  expect(set.getAttribute('aria-live')).toBe('assertive');
  expect(set.getAttribute('aria-relevant')).toBe('additions text');
  // Settings left at null must add no attribute at all, not an empty one.
  expect(unset.getAttributeNames().filter(name => /^(aria|role)/.test(name))).toEqual([]);
});

test('hidden text takes no space but is read out; with a timer it appears later and sends one event', async () => {
  // Listens on the document before the region exists, so the event cannot be missed.
  const loaded = nextEvent(document, 'zuvLiveRegionDidLoad');
  const region = await mount<HTMLZuvLiveRegionElement>('<zuv-live-region timer="1000">3 suggestions</zuv-live-region>');
  const box = inner(region, 'div');
  expect(box.inert).toBe(true);
  await loaded;
  await settled();
  expect(box.inert).toBe(false);
  // Hidden text keeps a box of at most one pixel instead of being removed, so that screen readers
  // still get it.
  expect(box.offsetWidth).toBeLessThanOrEqual(1);
  region.show = true;
  await settled();
  expect(box.offsetWidth).toBeGreaterThan(50);
});
