/*
 * Searches the sources as plain text for literal icon and picture names, and looks each one up in
 * the tables of icons.json. Names that are bound or put together at runtime go unnoticed, because
 * the patterns need a quoted literal. The glob is relative, so the tests must run from the
 * top-level folder.
 */
import { globSync, readFileSync } from 'node:fs';
import { features, icons } from '../web-components/tembra/foundation/icons/icons.json';

const SOURCES = '{shell,handlers,frame,session,auth-flow,tovira,web-components/tembra,dev}/**/*.{ts,tsx,html}';

/**
 * Matches literal icon names: attributes of icons, icons of buttons and other elements, and `icon` fields of objects,
 * also as a file name.
 */
const NAMES = [
  /<zuv-icon\b[^>]*?\s(?:name|icon)="([^"{]+)"/g,
  /<pla-list-placeholder\b[^>]*?\sicon="([^"{]+)"/g,
  /\b(?:parent-?icon|child-?icon|emptyIcon)="([^"{]+)"/gi,
  /\b(?:icon|parentIcon|childIcon): '(?:svg\/)?([^']+?)(?:\.svg)?'/g,
];

test('every icon that the pages and elements use exists', () => {
  const files = globSync(SOURCES, { exclude: name => /(^|\/)(node_modules|dist)$|\.spec\.tsx?$/.test(name) });
  const used = files.flatMap(file => {
    const text = readFileSync(file, 'utf8');
    return NAMES.flatMap(pattern => Array.from(text.matchAll(pattern), ([, name]) => ({ file, name })));
  });
  // An empty list would pass the next check, so this notices patterns or folders that no longer
  // match.
  expect(used.length).toBeGreaterThan(50);
  // Icon names are compared in lower case: `icon: 'svg/Home.svg'` gives `Home`, which is looked up
  // as `home`.
  expect(used.filter(({ name }) => !Object.hasOwn(icons, name.toLowerCase()))).toEqual([]);
});

test('every feature picture in use exists', () => {
  const text = globSync(SOURCES, { exclude: name => /(^|\/)(node_modules|dist)$/.test(name) })
    .map(file => readFileSync(file, 'utf8'))
    .join('');
  const used = Array.from(text.matchAll(/<zuv-feature-icon\b[^>]*?\sname="([^"{]+)"/g), ([, name]) => name);
  // Unlike icons, these names must match in upper and lower case too.
  expect(used.filter(name => !Object.hasOwn(features, name))).toEqual([]);
});
