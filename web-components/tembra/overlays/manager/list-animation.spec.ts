/*
 * Checks where `fitSelectPopover` puts a list, as measured in the browser's own layout. One list
 * element serves both tables, so a size set by one case stays until the next one overwrites it.
 * The first table moves the field and resizes the content; the second swaps the field for a
 * mounted button.
 */
import { mount } from '../../testing';
import { fitSelectPopover } from './list-animation';

const list = document.createElement('div');
list.innerHTML = '<div class="popover-content"><div></div></div>';
const box = list.querySelector<HTMLElement>('.popover-content')!;
const field = document.createElement('div');

beforeAll(() => document.body.append(list, field));
afterAll(() => [list, field].forEach(element => element.remove()));

const WIDTH = 390;
const HEIGHT = 844;

// The window is 390 px wide and 844 px high, the field 200 by 40.
test.each([
  ['below the field and as wide', { left: 20, top: 100 }, { width: 100, height: 200 }, [20, 140, 200, 200]],
  ['inside the right edge', { left: 180, top: 100 }, { width: 300, height: 200 }, [WIDTH - 16 - 300, 140, 300, 200]],
  [
    'over the field where little room is missing',
    { left: 20, top: 600 },
    { width: 200, height: 200 },
    [20, 600, 200, 200],
  ],
  ['up from the bottom', { left: 20, top: 780 }, { width: 200, height: 200 }, [20, HEIGHT - 16 - 200, 200, 200]],
  ['over the whole height', { left: 20, top: 400 }, { width: 200, height: 2000 }, [20, 16, 200, HEIGHT - 32]],
])('a list stands %s', (_, place, content, expected) => {
  Object.assign(field.style, { position: 'fixed', width: '200px', height: '40px' });
  Object.assign(field.style, { left: `${place.left}px`, top: `${place.top}px` });
  // The content gets the size, as `placeList` clears the height of the box. In the third row the
  // field ends at 640, and 844 - 640 - 200 - 16 is -12: moved up by 12 the list would begin at
  // 628, still over the field, so it begins at the field's top, 600.
  const inside = box.firstElementChild as HTMLElement;
  Object.assign(inside.style, { width: `${content.width}px`, height: `${content.height}px` });
  fitSelectPopover(list, field);
  const { left, top, width, height } = box.getBoundingClientRect();
  expect([left, top, width, height]).toEqual(expected);
});

test.each([
  ['high', 0],
  ['mid', 0],
  ['low', -4],
])('below a button of %s emphasis a list begins at %i px from its edge', async (emphasis, distance) => {
  const button = await mount(`<zuv-button emphasis="${emphasis}">Actions</zuv-button>`);
  // Replaces the 2000 px that the last row above has left, with which the list wouldn't stay below
  // the button.
  (box.firstElementChild as HTMLElement).style.height = '100px';
  fitSelectPopover(list, button);
  expect(box.getBoundingClientRect().top - button.getBoundingClientRect().bottom).toBe(distance);
});
