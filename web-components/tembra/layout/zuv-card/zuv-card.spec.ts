/*
 * Checks when a card follows its link, which role and tab index it gets, and which addresses it
 * links. `setup` mounts a card with header, content and footer and collects in `followed` the
 * address of each click that reaches the link, without leaving the page.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../testing';

async function setup(attributes = 'href="#followed"') {
  const card = await mount<HTMLZuvCardElement>(`
    <zuv-card ${attributes}>
      <zuv-card-header card-title="Pay"><button id="action">More</button></zuv-card-header>
      <zuv-card-content><p>Text</p></zuv-card-content>
      <zuv-card-footer><button slot="left" id="footer">Open</button></zuv-card-footer>
    </zuv-card>`);
  const followed: string[] = [];
  card.querySelector('a')?.addEventListener('click', event => {
    event.preventDefault();
    followed.push(inner(card, 'a').getAttribute('href')!);
  });
  return { card, followed };
}

test('a click on the title and a released Enter follow the link; Space does not', async () => {
  const { card, followed } = await setup();
  // Enter is held down here: the card reacts to its keyup, so nothing may be followed yet.
  await userEvent.keyboard('{Tab} {Enter>}');
  expect(followed).toEqual([]);
  await userEvent.keyboard('{/Enter}');
  await userEvent.click(inner(inner(card, 'zuv-card-header'), 'zuv-card-title'));
  expect(followed).toEqual(['#followed', '#followed']);
});

test('elements in header, content and footer keep their clicks and keys', async () => {
  const { card, followed } = await setup();
  const clicks = recordEvents(card, 'click');
  for (const selector of ['#action', 'p', '#footer']) await userEvent.click(inner(card, selector));
  // The last click left the focus on the footer button, so the keyup's target is not the card.
  await userEvent.keyboard('{Enter}');
  expect([followed, clicks]).toEqual([[], []]);
});

test.each([
  ['href="#a"', 'link', 0],
  ['', 'region', 0],
  ['role="button" tabindex="3"', 'button', 3],
])('<zuv-card %s> is a %s and gets its tab index back', async (attributes, role, tabIndex) => {
  const { card } = await setup(`${attributes} non-actionable`);
  expect(card.tabIndex).toBe(-1);
  // For the page's 3, the card wrote -1 but kept "3" aside; finding its own -1 again, it restores
  // 3.
  card.nonActionable = false;
  await settled();
  expect([card.role, card.tabIndex]).toEqual([role, tabIndex]);
});

test('an address that would run code is not linked', async () => {
  const { card } = await setup('href="javascript:alert(1)"');
  expect(inner(card, 'a').hasAttribute('href')).toBe(false);
});
