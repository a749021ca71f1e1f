/*
 * Takes one mounted list through keys, mouse events and its own methods, and reads each result
 * from the document's focused element. The steps share that focus, so their order matters.
 */
import { expectAccessible, mount, userEvent } from '../../../testing';

const focused = () => (document.activeElement as HTMLZuvSelectItemElement).label;

test('arrow keys and the pointer move the focus between usable rows', async () => {
  const list = await mount<HTMLZuvSelectItemGroupElement>(
    `<zuv-select-item-group aria-label="Months" single-select>
      ${['May', 'June', 'July', 'August']
        .map(
          (month, index) =>
            `<zuv-select-item label="${month}" tabindex="${index ? -1 : 0}" ${month === 'June' ? 'disabled' : ''}></zuv-select-item>`,
        )
        .join('')}
    </zuv-select-item-group>`,
  );
  await expectAccessible(list);
  await list.focusOnChild();
  expect(focused()).toBe('May');
  // ArrowUp on the first row looks up index -1, finds no row and leaves the focus on May.
  // ArrowDown then skips the disabled June.
  await userEvent.keyboard('{ArrowUp}{ArrowDown}');
  expect(focused()).toBe('July');
  expect(document.activeElement!.classList).toContain('focus-visible');
  const august = list.querySelector('[label=August]')!;
  // The list has opened or scrolled under a resting mouse.
  august.dispatchEvent(new MouseEvent('mouseover', { bubbles: true, clientY: 9 }));
  expect(focused()).toBe('July');
  // The list follows the pointer only after a mousemove with real movement, so the mouse travels
  // from May to August.
  await userEvent.hover(list.querySelector('[label=May]')!);
  await userEvent.hover(august);
  expect(focused()).toBe('August');
  expect(document.activeElement!.classList).toContain('zuv-select-item-focus-hidden');
  await userEvent.keyboard('{ArrowUp}');
  expect(document.activeElement!.classList).not.toContain('zuv-select-item-focus-hidden');
  await list.blurChild();
  expect(document.activeElement).toBe(document.body);
});
