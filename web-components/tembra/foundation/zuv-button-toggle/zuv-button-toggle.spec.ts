/*
 * Checks what each type of toggle selects and reports on a click, and that the marks for the round
 * ends survive a new render.
 */
import { mount, recordEvents, settled, userEvent } from '../../testing';

/**
 * B starts selected. The first button has no `is-toggle`, so it must not count as an end of the
 * control.
 */
async function mountToggle(type: string) {
  const toggle = await mount(`
    <zuv-button-toggle type="${type}">
      <zuv-button value="other">Other</zuv-button>
      <zuv-button is-toggle value="a">A</zuv-button>
      <zuv-button is-toggle value="b" selected>B</zuv-button>
      <zuv-button is-toggle value="c">C</zuv-button>
    </zuv-button-toggle>`);
  const events = recordEvents(toggle, 'zuvButtonToggled');
  const buttons = Array.from(toggle.querySelectorAll('zuv-button'));
  return {
    toggle,
    buttons,
    sent: () => events.map(({ detail }) => detail),
    selected: () => buttons.filter(button => button.selected).map(button => button.value),
    press: (value: string) => userEvent.click(buttons.find(button => button.value === value)!),
  };
}

// A single toggle reports C again on the second click and keeps it selected. A multiple one,
// written here in capitals, adds C and then removes it. A custom one leaves the selection alone
// and so reports B each time, and an unknown type reports nothing.
test.each([
  ['single', 'radiogroup', ['c', 'c'], ['c']],
  ['MULTIPLE', 'group', [['b', 'c'], ['b']], ['b']],
  ['custom', 'group', ['b', 'b'], ['b']],
  ['other', 'group', [], ['b']],
])('type "%s" is a %s and after two clicks on C has sent %j', async (type, role, sent, selected) => {
  const toggle = await mountToggle(type);
  await toggle.press('c');
  await toggle.press('c');
  expect(toggle.toggle.getAttribute('role')).toBe(role);
  expect(toggle.sent()).toEqual(sent);
  expect(toggle.selected()).toEqual(selected);
});

test('the first and the last toggle button keep their round ends when they render again', async () => {
  const { buttons } = await mountToggle('single');
  // Selecting A makes its button render again, which must not drop the class that the toggle added
  // from outside.
  buttons[1].selected = true;
  await settled();
  const ends = ['zuv-first-toggle-btn', 'zuv-last-toggle-btn'].map(name =>
    buttons.filter(button => button.classList.contains(name)).map(button => button.value),
  );
  expect(ends).toEqual([['a'], ['c']]);
});
