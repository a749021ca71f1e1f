/*
 * Checks which element the logo renders for its attributes, and that a scripted click reaches its
 * link.
 */
import { inner, mount, recordEvents } from '../../testing';

// The last two rows test precedence: background wins over is-on-dark, and href over interactive.
test.each([
  ['', 'DIV', null, 'zuv-logo-light'],
  ['is-on-dark', 'DIV', null, 'zuv-logo-dark'],
  ['is-on-dark background="light" interactive', 'BUTTON', 'Home', 'zuv-logo-light'],
  ['href="#home" interactive', 'A', 'Home', 'zuv-logo-light'],
])('<zuv-logo %s> is a %s named %s with the icon %s', async (attributes, tag, name, icon) => {
  const logo = await mount(`<zuv-logo tooltip="Home" alt="ZUV" ${attributes}></zuv-logo>`);
  const box = inner(logo, '.zuv-logo-container');
  expect([box.tagName, box.getAttribute('aria-label')]).toEqual([tag, name]);
  expect(inner<HTMLZuvIconElement>(logo, 'zuv-icon').name).toBe(icon);
  // Every row sets a tooltip, but a plain picture must not show it.
  expect(!!logo.shadowRoot!.querySelector('zuv-tooltip')).toBe(name !== null);
});

test('a click by a script on the logo arrives once, as a click on its link', async () => {
  const logo = await mount('<zuv-logo href="#from-logo"></zuv-logo>');
  const clicks = recordEvents(logo.parentElement!, 'click');
  // This click starts on the host, outside the inner link, so it has to be passed on without being
  // counted twice.
  logo.click();
  expect(clicks).toHaveLength(1);
  expect(location.hash).toBe('#from-logo');
});
