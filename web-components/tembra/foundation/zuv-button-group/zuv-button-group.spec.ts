/*
 * Checks the margins that the attributes give a button group, and when its buttons wrap.
 */
import { expectAccessible, mount } from '../../testing';

// Each row adds an attribute that overrides part of the one before: `form-spacing` raises the
// space above from 24px to 32px, and `no-margin` beats both.
test.each([
  ['', '16px', '16px'],
  ['inline-spacing no-bottom-margin', '24px', '0px'],
  ['inline-spacing form-spacing', '32px', '0px'],
  ['inline-spacing form-spacing no-margin', '0px', '0px'],
])('with "%s" there are %s above and %s below', async (attributes, above, below) => {
  const group = await mount(`<zuv-button-group ${attributes}></zuv-button-group>`);
  const { marginTop, marginBottom } = getComputedStyle(group);
  expect([marginTop, marginBottom]).toEqual([above, below]);
});

test('wide buttons wrap, but not in a toolbar', async () => {
  // Five of these don't fit side by side in 300px, so they must either wrap or overflow.
  const buttons = '<zuv-button>Save and continue</zuv-button>'.repeat(5);
  const page = await mount(`
    <div style="width: 300px">
      <zuv-button-group>${buttons}</zuv-button-group>
      <zuv-toolbar><div><zuv-button-group>${buttons}</zuv-button-group></div></zuv-toolbar>
    </div>`);
  // Buttons in one row share the same top edge, so the number of different edges is the number of
  // rows.
  const rows = Array.from(page.querySelectorAll('zuv-button-group')).map(
    group => new Set(Array.from(group.children).map(button => button.getBoundingClientRect().top)).size,
  );
  expect(rows[0]).toBeGreaterThan(1);
  expect(rows[1]).toBe(1);
  await expectAccessible(page);
});
