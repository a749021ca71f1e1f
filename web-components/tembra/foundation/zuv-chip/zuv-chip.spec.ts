/*
 * Drives a chip by mouse, keyboard and property changes, then reads focus, events and attributes
 * from its inner pill. Focus and the accessible role sit on that pill and not on the host, so most
 * checks go through the pill helper. Property changes are followed by settled, because the new
 * state shows after the next render.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../testing';

const pill = (chip: Element) => inner(chip, '.zuv_sys_color_chipBg_enabled');

test('a mouse press leaves no focus on the chip, Tab does', async () => {
  const chip = await mount('<zuv-chip>Ada</zuv-chip>');
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(pill(chip));
  // Clears the focus that Tab gave, so the check after the click can't pass or fail because of it.
  pill(chip).blur();
  await userEvent.click(pill(chip));
  // The body is the active element when nothing else has focus.
  expect(document.activeElement).toBe(document.body);
});

test('the close icon reports by event, then by handler, and the chip sees no click', async () => {
  const chip = await mount<HTMLZuvChipElement>(
    '<zuv-chip is-dismissible non-actionable dismiss-aria-label="Remove">Ada</zuv-chip>',
  );
  const calls: string[] = [];
  chip.addEventListener('zuvOnDismiss', () => calls.push('event'));
  chip.dismissHandler = () => calls.push('handler');
  const clicks = recordEvents(chip, 'click');
  // The body cannot be focused, so the first stop is the close icon.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(calls).toEqual(['event', 'handler']);
  await userEvent.click(inner(chip, '.close-icon'));
  // The mouse press adds a second event and handler pair to the two calls made by Enter.
  expect(calls).toHaveLength(4);
  // The icon's click handler stops propagation, so a click listener on the chip hears neither
  // press.
  expect(clicks).toHaveLength(0);
  expect(chip.isConnected).toBe(true);
});

test('Tab passes a disabled chip and the chips of a chip input', async () => {
  const page = await mount(`
    <div>
      <zuv-chip disabled is-dismissible>Ada</zuv-chip>
      <zuv-chip-input><zuv-chip is-dismissible>Ben</zuv-chip></zuv-chip-input>
    </div>`);
  const stops = page.querySelectorAll('zuv-chip [tabindex="0"]');
  // Covers the pills and the close icons alike: both get tabindex -1 when the chip is disabled or
  // sits in a chip input.
  expect(stops).toHaveLength(0);
  const [, inInput] = page.querySelectorAll('zuv-chip');
  // A tabindex of -1 takes the pill out of the Tab order but still lets script focus it.
  await inInput.setFocus();
  expect(document.activeElement).toBe(pill(inInput));
});

test('an avatar needs a picture or properties, and keeps the last properties', async () => {
  const chip = await mount<HTMLZuvChipElement>('<zuv-chip>Ada</zuv-chip>');
  const hasAvatar = () => chip.classList.contains('zuv-has-icon') && chip.querySelector('zuv-avatar') !== null;
  // An empty object is truthy, so the chip has to count its keys to see that there is nothing to
  // show.
  chip.avatarProps = {};
  await settled();
  expect(hasAvatar()).toBe(false);
  chip.avatarProps = { id: 'ada' };
  await settled();
  expect(hasAvatar()).toBe(true);
  // Clearing avatarProps doesn't clear the copy the chip took earlier, so the avatar drawn for the
  // picture still carries the id from before.
  Object.assign(chip, { avatarProps: undefined, avatarSrc: 'data:,' });
  await settled();
  expect(chip.querySelector('zuv-avatar')?.id).toBe('ada');
});

// An unselected chip has no pressed state at all, hence null and not "false". A dismissible chip
// loses the button role because its close icon is a button itself.
test.each([
  ['<zuv-chip>$25</zuv-chip>', 'button', null],
  ['<zuv-chip selected>$25</zuv-chip>', 'button', 'true'],
  ['<zuv-chip non-actionable>$25</zuv-chip>', null, null],
  ['<zuv-chip is-dismissible>$25</zuv-chip>', null, null],
])('for screen readers, %s has the role %s, pressed: %s', async (markup, role, pressed) => {
  const { role: shownRole, ariaPressed } = pill(await mount(markup));
  expect([shownRole, ariaPressed]).toEqual([role, pressed]);
});
