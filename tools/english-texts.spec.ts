import { existsSync, globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import signIn from '../auth-flow/texts.en.json';
import shared from '../frame/language/texts.en.json';
import pages from '../frame/navigation/texts.en.json';
import session from '../session/texts.en.json';
import { texts as start } from '../tovira/start-texts';
import kit from '../tovira/ui/texts.en.json';

const signInTexts = { ...shared, ...pages, ...session, ...signIn };
const productStartTexts = { ...shared, ...pages, ...start };

const root = new URL('../', import.meta.url);
const read = (path: string) => readFileSync(new URL(path, root), 'utf8');
const table = (path: string): Record<string, string> => JSON.parse(read(path));

/** Their folders, such as "pay" and "core/account". */
const areas = globSync('tovira/**/*.area.ts', { cwd: root }).map(file => posix.dirname(file).slice('tovira/'.length));
const tablesOf = (area: string) => globSync(`tovira/${area}/**/texts.en.json`, { cwd: root }).map(table);
const productTexts = Object.assign({}, productStartTexts, kit, ...areas.flatMap(tablesOf));

/** Matches translation keys in quotes. Keys that end in a dot are prefixes, which are completed at runtime. */
const KEY = /(['"`])((?:benefits|bss|cm|cxhr|dmp|eb|hrsd|mobile|pellora|pta|ptm|vaq|velquist)\.[\w.-]*[\w-])\1/g;
/** Names of services, inbox sources and stored values that look like keys. */
const SERVICE_CODES = /^(mobile\.app\.gateway|pta\.shift-swap$|velquist\.(extendedAuthentication|signOn)$)/;

/** "file: key" for every key in the sources that has no text. */
function withoutText(sources: string, texts: Record<string, string>): string[] {
  return globSync(sources, { cwd: root, exclude: ['**/*.spec.ts'] }).flatMap(file =>
    [...read(file).matchAll(KEY)]
      .map(([, , key]) => key)
      .filter(key => !SERVICE_CODES.test(key) && !Object.hasOwn(texts, key))
      .map(key => `${file}: ${key}`),
  );
}

test('every translation key in use has an English text', () => {
  // The sign-in app shows no page titles.
  expect(withoutText('{frame/!(navigation),session,auth-flow}/**/*.{ts,html}', signInTexts)).toEqual([]);
  expect(withoutText('{frame/navigation,tovira,handlers/tov}/**/*.{ts,html}', productTexts)).toEqual([]);
});

/** The folders of core with texts that the app starts with. The pages in `account` bring their own. */
const START = 'core/!(account)';

test('screens that open before any area is loaded find their texts', () => {
  expect(withoutText(`{frame/navigation,tovira/${START}}/**/*.{ts,html}`, productStartTexts)).toEqual([]);
});

/**
 * The files in a folder of the product app, and all files that they import from other folders, directly or indirectly.
 */
function reachedFrom(folder: string, others: RegExp): string[] {
  const reached = new Set(globSync(`tovira/${folder}/**/*.{ts,html}`, { cwd: root, exclude: ['**/*.spec.ts'] }));
  for (const file of reached) {
    for (const [, name] of read(file).matchAll(/(?:from|import\(|templateUrl:) ?'((?:\.|@tovira\/)[^']+)'/g)) {
      const path = name.startsWith('.') ? posix.join(file, '..', name) : name.slice(1);
      const found = [path, `${path}.ts`, `${path}/index.ts`].find(
        one => /\.(ts|html)$/.test(one) && existsSync(new URL(one, root)),
      );
      if (found && others.test(found)) reached.add(found);
    }
  }
  return [...reached];
}

test('the parts of the kit that those screens use find their texts too', () => {
  // These areas bring the kit's texts.
  const folders = 'core/!(account|search|settings)';
  const parts = reachedFrom(folders, /^tovira\/ui\/.*(?<!index\.ts)$/).filter(file => file.startsWith('tovira/ui/'));
  expect(parts).toContain('tovira/ui/app-bar/app-bar.component.ts');
  // The core's forms import it through an index, which leads to fields that they don't have.
  parts.push(...globSync('tovira/ui/forms/form.component.{ts,html}', { cwd: root }));
  expect(parts.flatMap(file => withoutText(file, productStartTexts))).toEqual([]);
});

test.each(areas)('the area "%s" provides all texts that its screens show', area => {
  const sources = globSync(`tovira/${area}/**/*.ts`, { cwd: root }).map(read).join('');
  const brought = [...sources.matchAll(/ from '@tovira\/(\w+)\/texts\.en\.json'/g)].map(([, other]) => other);
  const tables = brought.map(one => table(`tovira/${one}/texts.en.json`));
  const texts = Object.assign({}, productStartTexts, kit, ...tablesOf(area), ...tables);
  expect(reachedFrom(area, /^tovira\//).flatMap(file => withoutText(file, texts))).toEqual([]);
});

test('no template adds a colon after a label, because French needs a space before it', () => {
  const files = globSync('{frame,session,auth-flow,tovira}/**/*.{ts,html}', { cwd: root, exclude: ['**/*.spec.ts'] });
  expect(files.filter(file => /\| translate\b[^{}]*\}\}\s*:/.test(read(file)))).toEqual([]);
});

test('each key has one text, in one of the sorted tables that the product app merges', () => {
  const seen = new Map<string, string>();
  for (const file of globSync('{frame,session,auth-flow,tovira}/**/texts.en.json', { cwd: root })) {
    const texts = table(file);
    expect(Object.keys(texts), `${file}, sorted by key`).toEqual(Object.keys(texts).sort());
    for (const [key, text] of Object.entries(texts)) {
      expect(seen.get(key), `${key} stands in ${file} and in another table`).toBeUndefined();
      expect(text.trim(), `${key} in ${file}`).not.toBe('');
      // The tests above would miss it in the sources.
      if (key.includes('.')) expect(`'${key}'`, `${key} must begin with one of the words in KEY`).toMatch(KEY);
      expect(Object.hasOwn(productTexts, key), `${file} is not joined`).toBe(true);
      seen.set(key, file);
    }
  }
});
