import { readFileSync, readdirSync } from 'node:fs';

type Table = Record<string, Record<string, Record<string, string>>>;

const folder = new URL('../web-components/tembra/foundation/texts/tables/', import.meta.url);
const read = (file: string): Table => JSON.parse(readFileSync(new URL(file, folder), 'utf8'));

/** Every text of a table with its placeholders: "DATE_PICKER.DONE_DATE_SELECTED_LABEL.message date". */
function outline(table: Table): string[] {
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
