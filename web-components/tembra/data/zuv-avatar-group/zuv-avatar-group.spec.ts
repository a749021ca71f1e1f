/*
 * Mounts groups of avatars in a page and checks how many stay visible, what the counter says and
 * how avatars added later are treated.
 */
import { inner, mount, settled } from '../../testing';

const avatars = (count: number) => '<zuv-avatar initials="a" href="#a"></zuv-avatar>'.repeat(count);

// The counter holds what exceeds the limit of 5, or of 3 when compact. 104 - 5 = 99 still shows as
// "+99", but 105 - 5 = 100 becomes "99+".
test.each([
  [5, '', undefined],
  [6, '', '+1'],
  [6, 'compact', '+3'],
  [104, '', '+99'],
  [105, '', '99+'],
])('%i avatars %s are counted', async (count, attributes, text) => {
  const group = await mount(`<zuv-avatar-group ${attributes}>${avatars(count)}</zuv-avatar-group>`);
  expect(group.shadowRoot!.querySelector('.zuv-avatar-group-counter')?.textContent).toBe(text);
  // Surplus avatars stay in the DOM, so only their width tells whether they show.
  const shown = Array.from(group.children).filter(avatar => avatar.getBoundingClientRect().width > 0);
  expect(shown).toHaveLength(Math.min(count, attributes ? 3 : 5));
});

test('avatars that are added later are aligned and counted, too', async () => {
  const group = await mount(`<zuv-avatar-group href="" aria-label="Team">${avatars(5)}</zuv-avatar-group>`);
  // The span counts as one child, and the avatar nested in it must still be aligned.
  group.insertAdjacentHTML('beforeend', `<span>${avatars(1)}</span>`);
  await settled();
  const added = group.querySelector<HTMLZuvAvatarElement>('span zuv-avatar')!;
  expect([added.href, added.size, added.getAttribute('aria-hidden')]).toEqual([null, 's', 'true']);
  expect(inner(group, '.zuv-avatar-group-counter').textContent).toBe('+1');
  expect(inner(group, 'a').getAttribute('aria-label')).toBe('Team');
});
