/*
 * Mounts the shell and checks what it gives to the rest of the page: visibility after loading,
 * component texts, and brand colours as custom properties on the root element. Several tests make
 * a source fail or send bad values, as the shell must still show its content. Theme and language
 * are changed after loading too, to see that the new values replace the old ones.
 */
import { inner, mount, recordEvents, settled } from '../../testing';

test('shows its content once texts and theme are there, and leaves the content where it was', async () => {
  // Listens on the document before mounting, as the shell sends this event while it loads.
  const events = recordEvents(document, 'zuvTembraShellLoaded');
  const shell = await mount('<zuv-tembra-shell language="fr-FR"><main>Bonjour</main></zuv-tembra-shell>');
  expect(events).toHaveLength(1);
  expect(shell.classList.contains('zuv-theme-loading')).toBe(false);
  expect(getComputedStyle(shell).visibility).toBe('visible');
  expect(shell.querySelector('main')!.parentElement).toBe(shell);
});

test('becomes visible even if its texts cannot be loaded', async () => {
  const shell = await mount('<zuv-tembra-shell asset-base-url="/nowhere"></zuv-tembra-shell>');
  expect(getComputedStyle(shell).visibility).toBe('visible');
});

test('a language without overrides keeps the texts of the library', async () => {
  const shell = await mount(
    '<zuv-tembra-shell language="fr-FR" load-overrides><zuv-skip-to-main></zuv-skip-to-main></zuv-tembra-shell>',
  );
  expect(shell.textContent).toContain('Aller au contenu principal');
});

test('a theme replaces the previous one; values that are not colours are ignored', async () => {
  const shell = await mount<HTMLZuvTembraShellElement>('<zuv-tembra-shell></zuv-tembra-shell>');
  const brand = () => getComputedStyle(document.documentElement).getPropertyValue('--zuv_sys_color_brand');
  shell.theme = { brand: { background: '#123456' } };
  await settled();
  expect(brand()).toBe('#123456');
  // Written out as it is, this value would close the rule and hide the body. `isColor` drops it,
  // and the earlier colour goes with its style element.
  shell.theme = { brand: { background: 'red; } body { display: none' } };
  await settled();
  expect(brand()).not.toContain('red');
  expect(getComputedStyle(document.body).display).toBe('block');
  expect(document.querySelectorAll('#tembra-theming')).toHaveLength(1);
});

// The first colour is the background, the second the contrast. The background serves for text
// where it is dark enough for a light page, otherwise the contrast does.
test.each([
  ['#123456', '#ffffff', '#123456'],
  ['white', '#222222', '#222222'],
  ['#ffd54f', '#222222', '#222222'],
  // None: the library's own.
  ['white', '#dddddd', ''],
])('in a company with %s and %s, text in the brand colour is "%s"', async (background, contrast, expected) => {
  const shell = await mount<HTMLZuvTembraShellElement>('<zuv-tembra-shell></zuv-tembra-shell>');
  shell.theme = { brand: { background, contrast } };
  await settled();
  // "#123456" splits into 12, 34 and 56, which gives "18, 52, 86". An empty expectation stays
  // empty.
  const channels =
    expected &&
    expected
      .match(/\w\w/g)!
      .map(pair => parseInt(pair, 16))
      .join(', ');
  const page = getComputedStyle(document.documentElement);
  const properties = ['--zuv_sys_color_brand', '--zuv_sys_color_brand_rgb'];
  expect(properties.map(name => page.getPropertyValue(name))).toEqual([expected, channels]);
});

test('a new language also reaches the elements inside other elements', async () => {
  const shell = await mount<HTMLZuvTembraShellElement>(
    '<zuv-tembra-shell><zuv-critical-banner>Aktualisieren</zuv-critical-banner></zuv-tembra-shell>',
  );
  // The banner sits inside another element, so the new texts reach it only if the shell also goes
  // through nested shadow roots.
  const banner = inner(inner(shell, 'zuv-critical-banner'), 'zuv-banner');
  shell.languageJson = { BANNER: { IMPORTANT: { message: 'Wichtig' } } };
  await vi.waitFor(() => expect(inner<HTMLZuvIconElement>(banner, 'zuv-icon').iconAriaLabel).toBe('Wichtig'));
});

test('a server that does not answer is asked once, and again when the network is back', async () => {
  const asked: string[] = [];
  const { fetch } = window;
  onTestFinished(() => void (window.fetch = fetch));
  window.fetch = address => {
    asked.push(String(address));
    // A timeout is no `MissingTable`, so `loadTable` does not go on to ask for the default table.
    return Promise.reject(new DOMException('signal timed out', 'TimeoutError'));
  };
  const shell = await mount(
    '<zuv-tembra-shell language="fr-FR"><zuv-skip-to-main></zuv-skip-to-main></zuv-tembra-shell>',
  );
  expect(shell.textContent).toContain('Skip to main content');
  // Other requests may pass through the same `fetch`, so only those for texts count.
  expect(asked.filter(address => address.includes('/localization/'))).toHaveLength(1);
  window.fetch = fetch;
  // The failed load left a listener for this event, which requests the texts again.
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => shell.textContent).toContain('Aller au contenu principal');
});
