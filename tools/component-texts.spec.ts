/*
 * Compares the elements' text tables with the English one, and the English one with the keys in
 * the elements' sources. Tables are reduced to lists of keys and placeholders, so wording may
 * differ. The lists are compared in order, so entries must also follow the English order.
 */
import { globSync, readFileSync, readdirSync } from 'node:fs';

type Table = Record<string, Record<string, Record<string, string>>>;

const folder = new URL('../web-components/tembra/foundation/texts/tables/', import.meta.url);
const read = (file: string): Table => JSON.parse(readFileSync(new URL(file, folder), 'utf8'));

/** Each text of a table with its placeholders: "DATE_PICKER.DONE_DATE_SELECTED_LABEL.message date". */
function outline(table: Table): string[] {
  // Placeholders are sorted, because translations may reorder them.
  return Object.entries(table).flatMap(([component, texts]) =>
    Object.entries(texts).flatMap(([name, { description: _, ...variants }]) =>
      Object.entries(variants).map(([variant, text]) =>
        text.trim()
          ? [`${component}.${name}.${variant}`, ...(text.match(/\w+(?=}})/g) ?? []).sort()].join(' ')
          : `${component}.${name}.${variant} is empty`,
      ),
    ),
  );
}

const english = outline(read('zuv.en-US.json'));

test.each(readdirSync(folder))('%s has the English table’s texts, variants and placeholders', file => {
  expect(outline(read(file))).toEqual(english);
});

test('the tables contain every text that the elements use', () => {
  const sources = globSync('web-components/tembra/**/*.{ts,tsx}', {
    exclude: name => /\.spec\.ts$|\.d\.ts$/.test(name),
  });
  const keys = sources.flatMap(
    file => readFileSync(file, 'utf8').match(/(?<=')[A-Z]\w*\.[A-Z]\w+\.(message|a11y)(?=')/g) ?? [],
  );
  // Sources name the key without its plural or abbreviation ending: "A.DAYS.message_one" counts as
  // "A.DAYS.message".
  const known = english.map(text => text.split(' ')[0].replace(/_(zero|one|other|abbr)$/, ''));
  // Without this, a pattern that finds no keys would let the next check pass.
  expect(keys.length).toBeGreaterThan(50);
  expect(keys.filter(key => !known.includes(key))).toEqual([]);
});
