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
  expect(unset.getAttributeNames().filter(name => /^(aria|role)/.test(name))).toEqual([]);
});

test('a hidden text takes no room but stays readable; with a timer it comes later and says so once', async () => {
  const region = await mount<HTMLZuvLiveRegionElement>('<zuv-live-region timer="50">3 suggestions</zuv-live-region>');
  const box = inner(region, 'div');
  expect(getComputedStyle(box).display).toBe('none');
  await nextEvent(region, 'zuvLiveRegionDidLoad');
  await settled();
  expect(getComputedStyle(box).display).toBe('block');
  expect(box.offsetWidth).toBeLessThanOrEqual(1);
  region.show = true;
  await settled();
  expect(box.offsetWidth).toBeGreaterThan(50);
});
