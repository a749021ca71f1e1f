/**
 * Draws a simple SVG portrait whose colors depend only on the employee's number, so nothing needs
 * to be stored.
 */
const BACKGROUNDS = ['#cfe3dc', '#f3d9b8', '#cdd8f2', '#ecd3dc'];
const SKINS = ['#8d5a3b', '#e8b995', '#c98d63', '#5f3d2a'];
const HAIR = ['#2b1d14', '#a2652c', '#4a4a52'];
const CLOTHES = ['#1f4d3a', '#7a4b93', '#0b5c8a', '#a33b00', '#5a5a5a'];

/** Generates an employee's picture, which is always the same for the same employee. */
export function drawPortrait(eeid: string): string {
  const number = Number(eeid);
  // The remainder keeps the index within each list: 10 picks index 2 of 4 backgrounds, 1 of 3 hair
  // colors and 0 of 5 clothes. An `eeid` that isn't numeric would yield no color.
  const pick = (colors: string[]) => colors[number % colors.length];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="192" height="192" viewBox="0 0 48 48">
  <path fill="${pick(BACKGROUNDS)}" d="M0 0h48v48H0z"/>
  <path fill="${pick(HAIR)}" d="M15 25v-6a9 9 0 0 1 18 0v6z"/>
  <path fill="${pick(SKINS)}" d="M20 26h8v10h-8z"/>
  <ellipse fill="${pick(SKINS)}" cx="24" cy="21" rx="7.5" ry="9"/>
  <path fill="${pick(HAIR)}" d="M16 19c0-10 16-10 16 0-5 0-9-2-10-4-1 2-3 4-6 4z"/>
  <path fill="${pick(CLOTHES)}" d="M6 48c0-9 8-13 14-13 2 3 6 3 8 0 6 0 14 4 14 13z"/>
</svg>`;
}
