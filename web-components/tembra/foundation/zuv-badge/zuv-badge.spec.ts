/*
 * Checks the colours and the size of the badge as the browser computes them, mainly for "parent",
 * where they depend on the surface behind the badge.
 */
import { mount } from '../../testing';

/**
 * The top border stands for all four sides.
 */
const look = (badge: Element) => {
  const { backgroundColor, borderTopColor, color } = getComputedStyle(badge);
  return { fill: backgroundColor, border: borderTopColor, text: color };
};

test('the "parent" colour takes the surface under the badge and fills it with the opposite one', async () => {
  // The first badge sits in a paragraph without a background, so the search has to go on to the
  // element around it.
  const page = await mount(`
    <div>
      <div style="background: rgb(0, 81, 81)"><p><zuv-badge value="1" color="parent"></zuv-badge></p></div>
      <div style="background: rgb(250, 250, 250)"><zuv-badge value="2" color="parent"></zuv-badge></div>
    </div>`);
  const [onDark, onLight] = page.querySelectorAll('zuv-badge');
  const brand = 'rgb(0, 81, 81)';
  expect(look(onDark)).toEqual({ fill: 'rgb(255, 255, 255)', border: brand, text: brand });
  const paper = 'rgb(250, 250, 250)';
  expect(look(onLight)).toEqual({ fill: 'rgb(74, 74, 74)', border: paper, text: paper });
});

test('a given surface colour counts as light unless the page says otherwise', async () => {
  // The surface is black, but `is-on-dark` is missing, so the badge gets the dark fill meant for
  // light surfaces: the colour itself isn't examined.
  const badge = await mount('<zuv-badge value="1" color="parent" context-background-color="rgb(0, 0, 0)"></zuv-badge>');
  expect(look(badge)).toEqual({ fill: 'rgb(74, 74, 74)', border: 'rgb(0, 0, 0)', text: 'rgb(0, 0, 0)' });
});

test('without a value there is no pill, and with an unknown colour it has no fill', async () => {
  const badges = await mount('<div><zuv-badge></zuv-badge><zuv-badge value="1" color="secondary"></zuv-badge></div>');
  const [empty, unknown] = badges.children;
  expect(empty.getBoundingClientRect().width).toBe(0);
  // Zero alpha means fully transparent.
  expect(look(unknown)).toMatchObject({ fill: 'rgba(0, 0, 0, 0)', border: 'rgba(0, 0, 0, 0)' });
});
