/*
 * Checks that the service behaves the same on a phone's database and on local storage, and what it
 * does when the page offers neither. The database is a small fake that keeps its rows in a map.
 */
import { TestBed } from '@angular/core/testing';
import { pageWindow } from '@frame/contracts';
import { StorageService } from './storage.service';

/** The part of the phone's database that the storage uses. */
function fakeSqlite() {
  const rows = new Map<string, string>();
  const executeSql = (
    sql: string,
    [key, value]: string[],
    done: (result: { rows: { length: number; item(index: number): Record<string, string> } }) => void,
  ) => {
    if (sql.startsWith('INSERT')) rows.set(key!, value!);
    if (sql.startsWith('DELETE')) rows.delete(key!);
    // Runs for each statement, whatever its kind: with WHERE it finds the row of the given key,
    // without it all rows.
    const found = [...rows].filter(([name]) => !sql.includes('WHERE') || name === key);
    done({ rows: { length: found.length, item: index => ({ key: found[index]![0], value: found[index]![1] }) } });
  };
  return { rows, sqlitePlugin: { openDatabase: () => ({ executeSql }) } };
}

function setup(page: object): StorageService {
  TestBed.configureTestingModule({ providers: [{ provide: pageWindow, useValue: page }] });
  return TestBed.inject(StorageService);
}

beforeEach(() => localStorage.clear());

test.each([
  ['the phone’s database', { ...fakeSqlite(), localStorage }],
  ['the local storage, when the device has no other', { localStorage }],
])('values are kept in %s', async (_, page) => {
  const storage = setup(page);
  await storage.init();
  expect(await storage.keys()).toEqual([]);
  expect(await storage.get('missing')).toBeNull();

  await storage.set('logs', [{ msg: 'A' }]);
  await storage.set('flag', false);
  expect(await storage.get('logs')).toEqual([{ msg: 'A' }]);
  // A stored false must not be mistaken for a missing value.
  expect(await storage.get('flag')).toBe(false);
  expect(await storage.keys()).toEqual(['logs', 'flag']);

  await storage.remove('logs');
  expect(await storage.keys()).toEqual(['flag']);
  // "flag" is still stored. Both pages offer local storage, so 0 entries there prove that the
  // database was preferred.
  expect(localStorage).toHaveLength('sqlitePlugin' in page ? 0 : 1);
});

test('without any store, it never becomes ready and reading fails', async () => {
  const storage = setup({});
  await expect(storage.get('key')).rejects.toThrow();
  const ready = vi.fn();
  storage.storageReady.subscribe(ready);
  // The failed read came first, so opening is over by now and false is still the only value.
  expect(ready.mock.calls).toEqual([[false]]);
});
