/*
 * Runs the process, its steps and the menu around it in a browser page, from markup to events.
 * Small builders turn step names into markup, and `those` reads a flag back as a list of names, so
 * a whole state fits in one comparison. Linear processes come first, then non-linear ones, then
 * the menu at two widths. The moves are made through public methods, clicks and keys.
 */
import { inner, mount, nextEvent, page, recordEvents, userEvent } from '../../testing';

const step = (name: string, attributes = '') =>
  `<zuv-process-item step="${name}" label="Step ${name}" ${attributes}></zuv-process-item>`;
/**
 * Has to stand right after the step it belongs to, because the process finds a group's header as
 * the neighbour of the content.
 */
const subSteps = (...names: string[]) =>
  `<zuv-expansion-content>${names.map(name => step(name, 'is-sub-step')).join('')}</zuv-expansion-content>`;
const item = (name: string) => document.querySelector<HTMLZuvProcessItemElement>(`zuv-process-item[step="${name}"]`)!;
/**
 * Names come in document order, including hidden sub-steps and group headers. If no step has the
 * flag, the result is an empty string.
 */
const those = (flag: 'isSelected' | 'isActive' | 'isFinal' | 'isCompleted' | 'isInProgress') =>
  Array.from(document.querySelectorAll('zuv-process-item'))
    .filter(one => one[flag])
    .map(one => one.step)
    .join();
const focused = () => document.activeElement?.getAttribute('step');

afterEach(() => page.viewport(390, 844));

test('a linear process continues only from a completed step, and can be sent back', async () => {
  const process = await mount<HTMLZuvProcessElement>(
    `<zuv-process>${step('1')}${step('2')}${subSteps('2a')}<zuv-label>Last</zuv-label>${step('3')}</zuv-process>`,
  );
  const selections = recordEvents<{ step: string }>(process, 'zuvProcessItemSelected');
  // 2 ends its run because a heading follows its closed content, 2a because no step follows that
  // content, and 3 because nothing follows it.
  expect(those('isFinal')).toBe('2,2a,3');
  // Step 1 isn't completed, so `next` stays there. The hidden 2a isn't counted, so index 2 is step
  // 3, which isn't active yet.
  await process.next();
  await process.goToItem(2);
  item('2').click();
  expect([those('isSelected'), selections]).toEqual(['1', []]);

  // The third pass completes step 3 and finds nothing after it, so three passes give two
  // selections.
  for (let steps = 0; steps < 3; steps++) {
    await process.setCurrentItemComplete();
    await process.next();
  }
  expect(selections.map(({ detail }) => detail.step)).toEqual(['2', '3']);
  expect(await process.isCompleted()).toBe(true);

  // Step 3 is reset, and step 2 only loses its completion. The current step is still 3 but no
  // longer selected, so the `next` below falls back to the last active step, 2.
  await process.resetSucceedingSteps(1);
  expect([those('isActive'), those('isCompleted')]).toEqual(['1,2', '1']);
  await process.next();
  expect(those('isSelected')).toBe('2');
  await process.resetItems();
  await expect.poll(() => [those('isActive'), those('isSelected')]).toEqual(['1', '1']);
});

test('a linear process continues from a sub-step that has been hidden, and resets it with the others', async () => {
  const process = await mount<HTMLZuvProcessElement>(
    `<zuv-process>${step('1')}${subSteps('1a')}${step('2')}</zuv-process>`,
  );
  const content = process.querySelector('zuv-expansion-content')!;
  // Once expanded, 1a is counted and follows 1. Once collapsed, it is still the current step but
  // no longer counted, so the search for the next one starts from its place in the whole tree and
  // finds 2.
  for (const [move, reached] of [
    ['expand', '1a'],
    ['collapse', '2'],
  ] as const) {
    const moved = nextEvent(process, 'zuvExpansionContentWasTriggered');
    await content[move]();
    await moved;
    await process.setCurrentItemComplete();
    await process.next();
    expect(those('isSelected')).toBe(reached);
  }
  await process.resetItems();
  expect([those('isActive'), those('isCompleted')]).toEqual(['1', '']);
});

test('in a non-linear process a header opens its group and shows its state; keys choose the focused step', async () => {
  const process = await mount<HTMLZuvProcessElement>(
    `<zuv-process is-non-linear>${step('1')}${step('2')}${subSteps('2a', '2b')}${step('3')}</zuv-process>`,
  );
  item('1').focus();
  // The first Up wraps from step 1 to 3; the second passes over the closed group and lands on its
  // header.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  expect(focused()).toBe('2');
  const opened = nextEvent(process, 'zuvExpansionContentWasTriggered');
  await userEvent.keyboard('{Enter}');
  await opened;
  expect(those('isSelected')).toBe('1');
  await userEvent.keyboard('{ArrowDown}{Tab} ');
  await expect.poll(() => those('isSelected')).toBe('2,2b');
  // 2b isn't final, because step 3 follows its group, so Down leaves the group instead of
  // stopping.
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('3');

  await process.setCurrentItemComplete();
  expect([those('isInProgress'), those('isCompleted')]).toEqual(['2', '2b']);
  // Headers aren't counted here: the steps are 1, 2a, 2b and 3, so index 1 is 2a.
  await process.setItemState(1, true, false, Promise.resolve(true));
  expect([those('isInProgress'), those('isCompleted')]).toEqual(['', '2,2a,2b']);
  await process.next();
  expect(those('isSelected')).toBe('3');
});

test('a group header includes sub-steps that the page has marked as completed', async () => {
  const subStep = step('2a', 'is-sub-step is-completed');
  await mount(
    `<zuv-process is-non-linear>${step('1')}${step('2')}<zuv-expansion-content>${subStep}</zuv-expansion-content></zuv-process>`,
  );
  await expect.poll(() => those('isCompleted')).toBe('2,2a');
});

// The widths lie on either side of the limit below which the menu takes the dialog.
test.each([
  [599, 'zuv-dialog'],
  [600, 'zuv-popover'],
])('at %i px the menu shows its process in a %s, and closes before it reports a choice', async (width, overlay) => {
  await page.viewport(width, 700);
  const menu = await mount<HTMLZuvProcessMenuElement>(
    `<zuv-process-menu header="Joining"><zuv-process>${step('1', 'is-active')}${step('2', 'is-selected')}${step('3')}</zuv-process></zuv-process-menu>`,
  );
  const label = () => inner(menu, '.label').textContent;
  await expect.poll(label).toBe('Step 2 of 3');

  menu.focus();
  const opened = nextEvent(menu, 'zuvProcessOpened');
  await userEvent.keyboard('{Enter}');
  await opened;
  expect(item('2').closest(overlay)).not.toBeNull();
  await expect.poll(focused).toBe('2');
  const chosen = nextEvent(menu, 'zuvProcessMenuItemSelected');
  await userEvent.keyboard('{ArrowUp}{Enter}');
  expect((await chosen).detail).toEqual({ step: '1', index: 0, processItem: item('1') });
  // The menu awaits the overlay's dismissal before it sends the choice, so the process is already
  // hidden here.
  expect(item('1').checkVisibility()).toBe(false);
  await expect.poll(label).toBe('Step 1 of 3');
  await expect.poll(() => document.activeElement).toBe(menu);

  await menu.setCurrentItemComplete();
  await menu.next();
  await expect.poll(label).toBe('Step 2 of 3');
  await userEvent.click(menu);
  await expect.poll(() => item('1').checkVisibility()).toBe(true);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => item('1').checkVisibility()).toBe(false);
});
