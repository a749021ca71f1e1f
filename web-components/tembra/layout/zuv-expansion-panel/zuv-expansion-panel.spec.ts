/*
 * Mounts a panel with its real trigger and content and checks the state after keys, quick toggles
 * and overlapping animations. A test that waits for a change calls finished before it acts and
 * awaits the promise afterwards.
 */
import { inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

async function setup(attributes = '', body = '<p>Body</p>') {
  const panel = await mount<HTMLZuvExpansionPanelElement>(`
    <zuv-expansion-panel ${attributes}>
      <zuv-expansion-trigger trigger-element="button"><button>Open</button><b tabindex="0">Other</b></zuv-expansion-trigger>
      <zuv-expansion-content>${body}</zuv-expansion-content>
    </zuv-expansion-panel>`);
  const content = inner<HTMLZuvExpansionContentElement>(panel, 'zuv-expansion-content');
  // Listens from the moment of the call, so an event that came earlier would be missed.
  const finished = async () => (await nextEvent<{ open: boolean }>(panel, 'zuvExpansionPanelActivated')).detail.open;
  // Without this option, checkVisibility ignores visibility: hidden.
  const isShown = () => inner(panel, 'p').checkVisibility({ visibilityProperty: true });
  return { panel, content, finished, isShown };
}

test.each(['{Enter}', ' '])('"%s" on a button toggles once, although the key also causes a click', async key => {
  const { finished, isShown } = await setup();
  expect(isShown()).toBe(false);
  const result = finished();
  await userEvent.keyboard(`{Tab}${key}`);
  // A second toggle from the click would reverse the running expansion, and the event would report
  // false.
  expect([await result, isShown()]).toEqual([true, true]);
});

test('only the element that the current selector names is the trigger', async () => {
  const { panel } = await setup();
  const trigger = inner<HTMLZuvExpansionTriggerElement>(panel, 'zuv-expansion-trigger');
  const presses = recordEvents(trigger, 'zuvExpansionTriggered');
  trigger.triggerElement = 'b';
  await settled();
  // Enter is pressed on the button first and then on the b element. Only the second may count, as
  // the selector has changed.
  await userEvent.keyboard('{Tab}{Enter}{Tab}{Enter}');
  expect(presses).toHaveLength(1);
});

test.each([2, 3])('after %i quick toggles it ends in the state of the last one', async count => {
  const { panel, content, finished, isShown } = await setup();
  const result = finished();
  // No toggle waits for the animation: the second reverses the expansion, the third reverses that
  // collapse.
  for (let toggles = 0; toggles < count; toggles++) await panel.toggle();
  await result;
  await expect.poll(() => content.isOpen()).toBe(count === 3);
  expect(isShown()).toBe(count === 3);
});

test('opening at once overtakes a running collapse', async () => {
  const { content, isShown } = await setup('expanded');
  await content.collapse();
  expect(content.getAnimations({ subtree: true })).toHaveLength(1);
  await content.expand(false, false);
  // A cancelled animation rejects its finished promise, which Promise.all would pass on as a
  // failure.
  await Promise.allSettled(content.getAnimations({ subtree: true }).map(({ finished }) => finished));
  await settled();
  expect([await content.isOpen(), isShown()]).toEqual([true, true]);
});

test('another expansion content in the body is not mistaken for its own', async () => {
  // The inner content sends the same events as the outer one, and they bubble through the same
  // panel.
  const { panel, content, finished } = await setup('', '<zuv-expansion-content><p>Inner</p></zuv-expansion-content>');
  const result = finished();
  panel.expanded = true;
  await result;
  expect(await content.isOpen()).toBe(true);
});
