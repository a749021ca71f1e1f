/*
 * Drives a mounted accordion by clicks, keys, properties and nested content and checks what its
 * panels then show. `setup` builds three panels: A open, B closed with a slotted heading, C open
 * but disabled. Tests wait for an event or `settled` before they read `expanded`, because panels
 * open and close asynchronously.
 */
import { inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

async function setup(attributes = '', body = '<p>A</p>') {
  const accordion = await mount<HTMLZuvAccordionElement>(`
    <zuv-accordion ${attributes}>
      <zuv-accordion-panel header="A" active role="region">${body}</zuv-accordion-panel>
      <zuv-accordion-panel><span slot="header">B</span><p>B</p></zuv-accordion-panel>
      <zuv-accordion-panel header="C" disabled active><p>C</p></zuv-accordion-panel>
    </zuv-accordion>`);
  const panels = Array.from(accordion.querySelectorAll<HTMLZuvAccordionPanelElement>(':scope > *'));
  const buttons = panels.map(panel => inner(panel, 'button'));
  return { accordion, panels, buttons, expanded: () => buttons.map(button => button.ariaExpanded) };
}

// With `single`, opening B closes A, but C stays open because `keepSingle` closes just the enabled
// panels: false, true, true.
test.each([
  ['single', ['false', 'true', 'true']],
  ['', ['true', 'true', 'true']],
])('opening a panel of <zuv-accordion %s>', async (attributes, expected) => {
  const { panels, buttons, expanded } = await setup(attributes);
  const opened = nextEvent(panels[1], 'zuvAccordionPanelDidOpen');
  await userEvent.click(buttons[1]);
  await opened;
  await settled();
  expect(expanded()).toEqual(expected);
});

test('keys toggle panels, wrap around, and leave a disabled panel as it is', async () => {
  const { buttons, expanded } = await setup();
  // Enter closes A, and ArrowUp wraps from the first button to C, which takes the focus although
  // it is disabled.
  await userEvent.keyboard('{Tab}{Enter}{ArrowUp}');
  expect(document.activeElement).toBe(buttons[2]);
  // The first Space hits C and changes nothing; Home and ArrowDown lead to B, which the second
  // Space opens.
  await userEvent.keyboard(' {Home}{ArrowDown} ');
  await settled();
  expect(expanded()).toEqual(['false', 'true', 'true']);
});

test('the look reaches the panels, also later, and the slotted heading stays', async () => {
  const { accordion, panels } = await setup('heading-level="3" gray-bg');
  expect([inner(panels[1], 'h3').innerText, accordion.querySelector('zuv-divider')]).toEqual(['B', null]);
  // Grey panels without full width drop their dividers by default; an explicit false overrides
  // that, and `componentWillUpdate` hands the new look on.
  Object.assign(accordion, { headingLevel: '4', removeDivider: false });
  await expect.poll(() => panels.map(panel => panel.querySelector('h4')?.innerText)).toEqual(['A', 'B', 'C']);
  expect(accordion.querySelectorAll('zuv-divider')).toHaveLength(3);
  expect([panels[0].role, inner(panels[0], '[role=region]').hasAttribute('aria-labelledby')]).toEqual([null, true]);
});

test('an expansion panel in the body does not affect the panel around it', async () => {
  const { panels, expanded } = await setup('', '<zuv-expansion-content id="own" open><p>A</p></zuv-expansion-content>');
  const own = inner<HTMLZuvExpansionContentElement>(panels[0], '#own');
  // Listening starts before the collapse, so an inner event mistaken for the panel's own would end
  // up in these lists.
  const events = ['WillClose', 'DidOpen', 'DidClose'].map(name => recordEvents(panels[0], `zuvAccordionPanel${name}`));
  const closed = nextEvent(own, 'zuvExpansionContentWasTriggered');
  await own.collapse();
  await closed;
  expect([events.flat(), expanded()[0]]).toEqual([[], 'true']);
});

test('what a page adds later lands in the body, in order', async () => {
  const { panels } = await setup('', '<p>1</p><!--rows--><p>4</p>');
  const anchor = document.createTreeWalker(inner(panels[0], '[role=region]'), NodeFilter.SHOW_COMMENT);
  // The empty loop stops with `currentNode` on the comment; inserting 2 and then 3 before that
  // same node gives 1, 2, 3, 4.
  while (anchor.nextNode() && anchor.currentNode.nodeValue !== 'rows');
  for (const textContent of ['2', '3']) {
    anchor.currentNode.parentNode!.insertBefore(
      Object.assign(document.createElement('p'), { textContent }),
      anchor.currentNode,
    );
  }
  await settled();
  expect(inner(panels[0], '[role=region]').innerText.replace(/\s/g, '')).toBe('1234');
});
