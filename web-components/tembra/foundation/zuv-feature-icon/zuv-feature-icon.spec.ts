/*
 * Replaces fetch and follows an icon from its name to the picture in its shadow root. Together the
 * tests cover the address requested, the reload after a change of asset folder, the attributes a
 * page may set, and the two ways a request can go wrong.
 */
import { inner, mount, settled } from '../../testing';

// Gives the window its real fetch back after each test.
afterEach(() => vi.restoreAllMocks());

test('shows the picture for its name, and loads it again when the shell sets another folder', async () => {
  const fetch = vi.spyOn(window, 'fetch');
  fetch.mockImplementation(async address => new Response(/svg$/.test(String(address)) ? '<svg><path/></svg>' : '{}'));
  // Counts just the addresses containing "-40", the suffix this icon adds to file names, so other
  // requests on the page don't disturb the comparison.
  const requested = () => fetch.mock.calls.map(([address]) => String(address)).filter(address => /-40/.test(address));
  const icon = await mount('<zuv-feature-icon name="pay"></zuv-feature-icon>');
  await vi.waitFor(() => inner(icon, 'svg'));
  expect(icon.getAttribute('aria-label')).toBe('pay');

  // Mounting the shell changes the shared asset prefix, which makes the icon already on the page
  // request its picture a second time.
  const shell = await mount<HTMLZuvTembraShellElement>(
    '<zuv-tembra-shell asset-prefix="/pictures"></zuv-tembra-shell>',
  );
  await vi.waitFor(() =>
    expect(requested()).toEqual([expect.stringMatching(/\/svg\/pay-40\.svg$/), '/pictures/svg/pay-40.svg']),
  );
  // The prefix outlives this test unless it is reset, and would change the addresses in later
  // ones.
  shell.assetPrefix = undefined;
  await settled();
});

test('the page can name the picture and give it another role', async () => {
  const icon = await mount<HTMLZuvFeatureIconElement>(
    '<zuv-feature-icon name="pay" aria-label="Your pay" role="presentation"></zuv-feature-icon>',
  );
  icon.name = 'people';
  await settled();
  expect([icon.getAttribute('aria-label'), icon.getAttribute('role')]).toEqual(['Your pay', 'presentation']);
});

test('a response that is not a picture empties the icon; without a response it keeps its picture', async () => {
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('<svg><path/></svg>'));
  const icon = await mount<HTMLZuvFeatureIconElement>('<zuv-feature-icon name="pay"></zuv-feature-icon>');
  await vi.waitFor(() => inner(icon, 'svg'));
  // A rejected request leaves the old content in place, so the picture for "pay" is still there
  // after the name changes.
  fetch.mockRejectedValue(new TypeError('offline'));
  icon.name = 'people';
  await settled();
  inner(icon, 'svg');
  // This response has status 200, so it is the content and not the status that empties the icon.
  fetch.mockImplementation(async () => new Response('<html><body>Not found</body></html>'));
  icon.name = 'schedule';
  await vi.waitFor(() => expect(icon.shadowRoot?.querySelector('svg')).toBeNull());
});
