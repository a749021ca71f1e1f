/*
 * Runs one table of written numbers, each with a country code or undefined, through callUrlOf and
 * compares the whole URL it returns with the expected text.
 */
import { callUrlOf } from './format-phone-number';

test.each([
  ['06 12 34 56 78', 'FRA', 'tel:+33612345678'],
  ['+33 1 99 00 12 34', 'FRA', 'tel:+33199001234'],
  ['+44 (0)20 7946 0018', 'GBR', 'tel:+442079460018'],
  ['0033 199001234', 'FRA', 'tel:0033199001234'],
  ['(202) 555-0199 x12', 'USA', 'tel:+12025550199;12'],
  ['1-202-555-0199', 'CAN', 'tel:+12025550199'],
  ['0612345678', 'USA', 'tel:0612345678'],
  ['612 34 56 78', 'ESP', 'tel:+34612345678'],
  ['020 7946 0018', 'XYZ', 'tel:02079460018'],
  ['2025550199 ; 7', undefined, 'tel:2025550199;7'],
])('%s in %s is called at %s', (number, country, url) => {
  expect(callUrlOf(number, country)).toBe(url);
});
