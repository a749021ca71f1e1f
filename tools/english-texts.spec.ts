import { existsSync, globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import signIn from '../auth-flow/texts.en.json';
import shared from '../frame/language/texts.en.json';
import pages from '../frame/navigation/texts.en.json';
import { texts as areas } from '../tovira/area-texts';
import { texts as start } from '../tovira/start-texts';

const signInTexts = { ...shared, ...pages, ...signIn };
const productStartTexts = { ...shared, ...pages, ...start };
const productTexts = { ...productStartTexts, ...areas };

const root = new URL('../', import.meta.url);
const read = (path: string) => readFileSync(new URL(path, root), 'utf8');

/** A quoted translation key. One that ends in a dot is the beginning of keys that are put together. */
const KEY = /(['"`])((?:benefits|bss|cm|cxhr|dmp|eb|hrsd|mobile|pellora|pta|ptm|vaq)\.[\w.-]*[\w-])\1/g;
/** Codes of services and inbox sources that look like keys. */
const SERVICE_CODES = /^(mobile\.app\.gateway|pta\.shift-swap$)/;

/** "file: key" for every key in the sources that the texts lack. */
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
  expect(withoutText('{frame/!(navigation),auth-flow}/**/*.{ts,html}', signInTexts)).toEqual([]);
  expect(withoutText('{frame/navigation,tovira,handlers/tov}/**/*.{ts,html}', productTexts)).toEqual([]);
});

test('screens that open before any area is loaded find their texts', () => {
  expect(withoutText('{frame/navigation,tovira/core}/**/*.{ts,html}', productStartTexts)).toEqual([]);
});

test('the parts of the kit that those screens use find their texts too', () => {
  const reached = new Set(globSync('tovira/core/**/*.ts', { cwd: root, exclude: ['**/*.spec.ts'] }));
  for (const file of reached) {
    for (const [, name] of read(file).matchAll(/(?:from|import\(|templateUrl:) ?'((?:\.|@tovira\/)[^']+)'/g)) {
      const path = name.startsWith('.') ? posix.join(file, '..', name) : name.slice(1);
      const found = path.endsWith('.html') ? path : `${path}.ts`;
      if (path.startsWith('tovira/ui/') && existsSync(new URL(found, root))) reached.add(found);
    }
  }
  const kit = [...reached].filter(file => file.startsWith('tovira/ui/'));
  expect(kit).toContain('tovira/ui/app-bar/app-bar.component.ts');
  expect(kit.flatMap(file => withoutText(file, productStartTexts))).toEqual([]);
});

test('each key has one text, in one sorted table that the product app joins', () => {
  const seen = new Map<string, string>();
  for (const file of globSync('{frame,auth-flow,tovira}/**/texts.en.json', { cwd: root })) {
    const table: Record<string, string> = JSON.parse(read(file));
    expect(Object.keys(table), file).toEqual(Object.keys(table).sort());
    for (const [key, text] of Object.entries(table)) {
      expect(seen.get(key), `${key} stands in ${file} and in another table`).toBeUndefined();
      expect(text.trim(), `${key} in ${file}`).not.toBe('');
      expect(Object.hasOwn(productTexts, key), `${file} is not joined`).toBe(true);
      seen.set(key, file);
    }
  }
});
