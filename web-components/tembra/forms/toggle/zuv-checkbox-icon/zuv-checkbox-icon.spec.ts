/*
 * Mounts boxes in real markup and compares what forms send, which events come out and which ARIA
 * attributes appear. State is read from the outside, through `FormData` and event details. Form
 * contents change with a render, so the tests wait for `settled()` after a property change, while
 * events can be read at once.
 */
import { inner, mount, recordEvents, settled } from '../../../testing';

test('only a checked and enabled box is sent with its form', async () => {
  const form = await mount<HTMLFormElement>(`
    <form>
      <zuv-checkbox-icon name="plain" checked></zuv-checkbox-icon>
      <zuv-checkbox-icon name="valued" value="7" checked="true"></zuv-checkbox-icon>
      <zuv-checkbox-icon name="off" checked="false"></zuv-checkbox-icon>
      <zuv-checkbox-icon name="some" checked="mixed"></zuv-checkbox-icon>
      <zuv-checkbox-icon name="fixed" checked disabled></zuv-checkbox-icon>
      <zuv-checkbox-icon checked></zuv-checkbox-icon>
    </form>`);
  const sent = () => Object.fromEntries(new FormData(form));
  expect(sent()).toEqual({ plain: 'on', valued: '7' });

  const box = form.querySelector('zuv-checkbox-icon')!;
  box.click();
  await settled();
  expect(sent()).toEqual({ valued: '7' });
  box.checked = true;
  await settled();
  // The hidden input sits in the form, not in the box, so it has to leave when the box is
  // disconnected.
  box.remove();
  expect(sent()).toEqual({ valued: '7' });
});

test('the box finds a form elsewhere by its id', async () => {
  const page = await mount(
    '<div><form id="far"></form><form id="near"><zuv-checkbox-icon name="a" form="far" checked></zuv-checkbox-icon></form></div>',
  );
  const [far, near] = page.querySelectorAll('form');
  const names = () => [far, near].map(form => [...new FormData(form).keys()].join());
  expect(names()).toEqual(['a', '']);
  // There is one hidden input, and appending it to another form takes it out of the first.
  page.querySelector('zuv-checkbox-icon')!.form = 'near';
  await settled();
  expect(names()).toEqual(['', 'a']);
});

test('a click and a change by the page are reported apart, and not at all with stop-emission', async () => {
  const box = await mount<HTMLZuvCheckboxIconElement>('<zuv-checkbox-icon checked="mixed"></zuv-checkbox-icon>');
  const clicks = recordEvents<{ checked: unknown }>(box, 'zuvCheckboxChanged');
  const changes = recordEvents<{ checked: unknown }>(box, 'zuvCheckboxCheckedChanged');
  const reported = () => [clicks, changes].map(events => events.map(({ detail }) => detail.checked));
  expect(box.getAttribute('aria-checked')).toBe('mixed');
  // "mixed" is truthy, so the click negates it to false and both events report that. Setting
  // `checked` to true then adds to `changes` alone.
  box.click();
  box.checked = true;
  expect(reported()).toEqual([[false], [false, true]]);
  box.parent = true;
  // With `parent` the click leaves `checked` at true, so `clicks` gains a true and `changes` gains
  // nothing.
  box.click();
  expect(reported()).toEqual([
    [false, true],
    [false, true],
  ]);
  box.parent = false;
  box.stopEmission = true;
  box.click();
  expect(reported()).toEqual([
    [false, true],
    [false, true],
  ]);
});

test('a decorative box exposes neither name nor state', async () => {
  const box = await mount('<zuv-checkbox-icon role="presentation" checked></zuv-checkbox-icon>');
  expect(['aria-label', 'aria-checked'].filter(name => box.hasAttribute(name))).toEqual([]);
  expect(inner(box, 'path')).toBeDefined();
});
