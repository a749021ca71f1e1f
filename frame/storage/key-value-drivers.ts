/** Stores texts by key on the device. */
export interface TextStore {
  /**
   * Null means that the key isn't there; an empty text is a value of its own.
   */
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
  keys(): Promise<string[]>;
}

/** The phone's SQLite plug-in, where the app is built with it. */
interface SqliteWindow {
  sqlitePlugin?: { openDatabase(options: { name: string; location: 'default' }): SqliteDatabase };
}
interface SqliteDatabase {
  executeSql(
    sql: string,
    values: unknown[],
    done: (result: { rows: { length: number; item(index: number): Record<string, string> } }) => void,
    failed: (error: unknown) => void,
  ): void;
}

/**
 * Part of the SQLite file name, the IndexedDB name and the local storage prefix. After a change,
 * values stored before would no longer be found.
 */
const DATABASE = 'tov-storage';
const TABLE = 'items';

/** Opens the first available store: SQLite, IndexedDB or the local storage. */
export async function openTextStore(page: Window): Promise<TextStore> {
  // The order is the preference. A store counts as available only if it opens without an error.
  for (const open of [openSqliteStore, openIndexedDbStore]) {
    try {
      // The `await` is needed: without it, a rejection would leave the function instead of
      // reaching the catch.
      return await open(page);
    } catch {
      // Not available: try the next one.
    }
  }
  // Outside the try, so the caller gets the error if this last store fails too.
  return openLocalStore(page);
}

async function openSqliteStore(page: Window): Promise<TextStore> {
  const plugin = (page as SqliteWindow).sqlitePlugin;
  if (!plugin) throw new Error('The phone has no SQLite plug-in.');
  const database = plugin.openDatabase({ name: `${DATABASE}.db`, location: 'default' });
  // Keys and texts go in as values for the question marks, so quotes in them can't change the
  // statement.
  const run = (sql: string, ...values: string[]) => runSql(database, sql, values);
  // Leaves an existing table alone. The primary key is what makes `INSERT OR REPLACE` overwrite a
  // value instead of adding a second row.
  await run(`CREATE TABLE IF NOT EXISTS ${TABLE} (key TEXT PRIMARY KEY, value TEXT NOT NULL)`);
  return {
    get: async key => (await run(`SELECT value FROM ${TABLE} WHERE key = ?`, key))[0]?.['value'] ?? null,
    set: async (key, text) => void (await run(`INSERT OR REPLACE INTO ${TABLE} (key, value) VALUES (?, ?)`, key, text)),
    remove: async key => void (await run(`DELETE FROM ${TABLE} WHERE key = ?`, key)),
    keys: async () => (await run(`SELECT key FROM ${TABLE}`)).flatMap(row => row['key'] ?? []),
  };
}

function runSql(database: SqliteDatabase, sql: string, values: string[]): Promise<Record<string, string>[]> {
  // The plug-in's rows aren't an array, so they are copied by index: a length of 2 gives
  // `[item(0), item(1)]`, and no rows give `[]`.
  return new Promise((resolve, reject) =>
    database.executeSql(
      sql,
      values,
      ({ rows }) => resolve(Array.from({ length: rows.length }, (_, index) => rows.item(index))),
      reject,
    ),
  );
}

async function openIndexedDbStore(page: Window): Promise<TextStore> {
  const database = await openObjectStore(page.indexedDB, DATABASE, TABLE);
  // Makes a new transaction for each call, because IndexedDB ends a transaction by itself once it
  // has no more requests.
  const items = (mode: IDBTransactionMode) => database.transaction(TABLE, mode).objectStore(TABLE);
  return {
    get: async key => ((await settled(items('readonly').get(key))) as string | undefined) ?? null,
    set: async (key, text) => written(items('readwrite').put(text, key)),
    remove: async key => written(items('readwrite').delete(key)),
    keys: async () => (await settled(items('readonly').getAllKeys())).map(String),
  };
}

/** Opens an IndexedDB database with one object store, whose keys are separate from the values. */
export function openObjectStore(factory: IDBFactory, database: string, store: string): Promise<IDBDatabase> {
  const opening = factory.open(database, 1);
  // Fires only if the database doesn't exist yet at this version, and before `onsuccess`, so the
  // store is there when the promise resolves. Another object store would need a higher version.
  opening.onupgradeneeded = () => opening.result.createObjectStore(store);
  return settled(opening);
}

export function settled<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    // IndexedDB sends its events after the current code has run, so handlers set right after the
    // request don't miss them.
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/** Waits for the transaction, because on a full device the request succeeds and only the transaction fails. */
function written({ transaction }: IDBRequest): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction!.oncomplete = () => resolve();
    // Covers failed requests as well, since a request's unhandled error aborts its transaction.
    transaction!.onabort = () => reject(transaction!.error);
  });
}

async function openLocalStore(page: Window): Promise<TextStore> {
  const storage = page.localStorage;
  if (!storage) throw new Error('The device offers no storage.');
  // Keeps these entries apart from others of the same origin. The key "logs" is stored as
  // "tov-storage/logs", and `keys` cuts the prefix off again.
  const prefix = `${DATABASE}/`;
  return {
    get: async key => storage.getItem(prefix + key),
    set: async (key, text) => storage.setItem(prefix + key, text),
    remove: async key => storage.removeItem(prefix + key),
    keys: async () =>
      Object.keys(storage)
        .filter(key => key.startsWith(prefix))
        .map(key => key.slice(prefix.length)),
  };
}
