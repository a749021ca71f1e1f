/*
 * Operates a switch by pointer, keys and properties, and checks that its state, the native check
 * box and the reported changes agree. Where key presses matter, the focus decides which element
 * gets them, so the tests set it up first.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

interface Detail {
  checked: boolean;
  name: string;
  value: string;
}

const nativeOf = (element: Element) => inner<HTMLInputElement>(element, 'input');

test('a click, Space and Enter each toggle the switch once, and what is drawn follows', async () => {
  const form = await mount<HTMLFormElement>(
    '<form><span id="a">Alerts</span><zuv-switch labelled-by="a"></zuv-switch></form>',
  );
  const element = form.querySelector('zuv-switch')!;
  const changes = recordEvents<Detail>(element, 'zuvChange');
  const submissions = recordEvents(form, 'submit');
  const states: boolean[] = [];
  const use = async (action: () => Promise<void>) => {
    await action();
    await settled();
    // Each action adds two entries, the component's state and the native one, so three actions
    // give six.
    states.push(element.checked, nativeOf(element).checked);
  };
  await use(() => userEvent.click(element));
  await use(() => userEvent.keyboard(' '));
  await use(() => userEvent.keyboard('{Enter}'));
  expect(states).toEqual([true, true, false, false, true, true]);
  expect(changes.map(({ detail }) => detail.checked)).toEqual([true, false, true]);
  // Without a name of its own, the switch reports the id of its native input.
  expect(changes[0].detail).toEqual({ checked: true, name: nativeOf(element).id, value: 'on' });
  expect(submissions).toHaveLength(0);
});

test('releasing a key that closed a dialog does not toggle the switch', async () => {
  const place = await mount('<div><button>Ok</button><zuv-switch labelled-by="a"></zuv-switch></div>');
  const element = inner<HTMLZuvSwitchElement>(place, 'zuv-switch');
  const button = inner(place, 'button');
  // Focus moves while the key is still down, so its release arrives at the switch although the
  // press began on the button.
  button.addEventListener('keydown', () => void element.setFocus());
  for (const key of ['{Enter}', ' ']) {
    button.focus();
    await userEvent.keyboard(key);
    expect([document.activeElement, element.checked]).toEqual([nativeOf(element), false]);
  }
  await userEvent.keyboard(' ');
  expect(element.checked).toBe(true);
});

test('a change by the page is reported, the first state is not', async () => {
  const element = document.createElement('zuv-switch');
  const changes = recordEvents<Detail>(element, 'zuvChange');
  const place = await mount('<div></div>');
  place.append(element);
  // Set before the switch has loaded, so this counts as its first state.
  element.checked = true;
  await settled();
  expect(changes).toHaveLength(0);
  // An equal value is no change; only the next line is reported, and at once, without waiting for
  // a render.
  element.checked = true;
  element.checked = false;
  expect(changes.map(({ detail }) => detail.checked)).toEqual([false]);
});

test('a disabled switch stays as it is and looks off', async () => {
  const element = await mount<HTMLZuvSwitchElement>('<zuv-switch checked disabled></zuv-switch>');
  element.click();
  expect(element.checked).toBe(true);
  const colorOf = () => inner(element, '.zuv-track').style.backgroundColor;
  // The switch is still checked here; being disabled alone gives the track its off colour.
  expect(colorOf()).toBe('rgba(0, 0, 0, 0.4)');
  element.disabled = false;
  await settled();
  expect(colorOf()).not.toBe('rgba(0, 0, 0, 0.4)');
});
