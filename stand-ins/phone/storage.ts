/**
 * A phone's web views always have storage, but browsers that block third-party data may deny it to iframes. The page
 * then gets storage that lasts until it is closed, and no IndexedDB, so that libraries fall back to that storage.
 */
export function ensureStorage(): void {
  try {
    void window.localStorage;
  } catch {
    const replace = (name: string, value: unknown) =>
      Object.defineProperty(window, name, { value, configurable: true, writable: true });
    replace('localStorage', createStorage());
    replace('sessionStorage', createStorage());
    replace('indexedDB', undefined);
  }
}

function createStorage(): Storage {
  const values = new Map<string, string>();
  return {
    get length() {
      return values.size;
    },
    key: index => [...values.keys()][index] ?? null,
    getItem: key => values.get(String(key)) ?? null,
    setItem: (key, value) => void values.set(String(key), String(value)),
    removeItem: key => void values.delete(String(key)),
    clear: () => values.clear(),
  };
}

export async function emptyStorage(): Promise<void> {
  localStorage.clear();
  sessionStorage.clear();
  const databases = (await (window.indexedDB as IDBFactory | undefined)?.databases()) ?? [];
  for (const { name } of databases) if (name) indexedDB.deleteDatabase(name);
}
