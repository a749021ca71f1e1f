/*
 * Runs the markup of each example through the accessibility check, then mounts the listed elements
 * together, empty and hidden.
 */
import examples from '../../dist/examples.json';
import { expectAccessible, mount } from '.';

test.each(examples)('the examples of $element are accessible', async ({ markup }) => {
  const place = await mount(`<div>${markup}</div>`);
  await expectAccessible(place);
});

test('a page can hide every element', async () => {
  const place = await mount(`<div>${examples.map(({ element }) => `<${element} hidden></${element}>`).join('')}</div>`);
  // A display rule of an element's own would override the hidden attribute.
  const shown = Array.from(place.children).filter(element => getComputedStyle(element).display !== 'none');
  expect(shown.map(({ localName }) => localName)).toEqual([]);
});
