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
  expect(widths).toEqual([102, 102, 102]);
});
