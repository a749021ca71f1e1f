/*
 * Mounts elements directly under a shadow root, where they have no parent element and the dark
 * background belongs to the host outside.
 */
import { mount, settled } from '.';

test.each([
  ['zuv-button', 'zuv-on-dark'],
  ['zuv-divider', 'zuv_sys_color_text_highEmphasis_onDark'],
  ['zuv-badge color="parent" value="3"', 'zuv_sys_color_text_highEmphasis_onDark'],
  ['zuv-tab label="Pay"', 'zuv-is-dark'],
])('at the top of a shadow root on a dark surface, <%s> has its look for dark surfaces', async (tag, expected) => {
  const host = await mount('<div style="background: #222"></div>');
  host.attachShadow({ mode: 'open' }).innerHTML = `<${tag}></${tag.split(' ')[0]}>`;
  // The mount above settled before this content existed, so it needs its own wait.
  await settled(host.shadowRoot!);
  expect(host.shadowRoot!.firstElementChild!.classList).toContain(expected);
});
