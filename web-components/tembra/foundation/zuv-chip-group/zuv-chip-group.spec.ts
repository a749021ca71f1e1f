/*
 * Mounts chip groups in a real page and checks the rendered result: the role on the host, and the
 * measured widths of the pills and their texts. The fitted cases depend on layout, so each group
 * gets a fixed width in its markup.
 */
import { mount } from '../../testing';

test('the group is a list unless the page says otherwise', async () => {
  const groups = await mount(
    '<div><zuv-chip-group></zuv-chip-group><zuv-chip-group role="group"></zuv-chip-group></div>',
  );
  expect([...groups.children].map(group => group.getAttribute('role'))).toEqual(['list', 'group']);
});

test('fitted chips share the row equally, whatever their texts', async () => {
  const group = await mount(`
    <zuv-chip-group fitted-type="spaced" style="width: 330px">
      <zuv-chip>A</zuv-chip><zuv-chip>A longer text</zuv-chip><zuv-chip>B</zuv-chip>
    </zuv-chip-group>`);
  const widths = [...group.querySelectorAll('.zuv_sys_color_chipBg_enabled')].map(pill =>
    Math.round(pill.getBoundingClientRect().width),
  );
  // Three pills of 102 pixels fill 306 of the 330; the other 24 are spacing, and the long text
  // takes no extra share.
  expect(widths).toEqual([102, 102, 102]);
});

test.each(['100%', '200%'])('fitted chips show their whole texts on a phone with text at %s', async size => {
  const { style } = document.documentElement;
  style.fontSize = size;
  // The root font size belongs to the whole document, so it is removed even when the test fails;
  // otherwise later tests would measure enlarged text.
  onTestFinished(() => void style.removeProperty('font-size'));
  const group = await mount(`
    <zuv-chip-group fitted-type="centered" style="width: 358px">
      ${['5 $US', '10 $US', '25 $US', '50 $US', 'Autre'].map(text => `<zuv-chip>${text}</zuv-chip>`).join('')}
    </zuv-chip-group>`);
  // A cut-off text has a scrollWidth above its clientWidth, so equality means nothing is hidden.
  for (const text of group.querySelectorAll('.text-content')) expect(text.scrollWidth).toBe(text.clientWidth);
});
