export type PageSession = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

/** What can't be stored lasts as long as the page: some browsers block a site's data, and a full phone refuses writes. */
export function openPageSession(page: Window): PageSession {
  const unsaved = new Map<string, string>();
  let storage: Storage | undefined;
  try {
    storage = page.sessionStorage;
  } catch {
    // Blocked.
  }
  return {
    getItem: key => unsaved.get(key) ?? storage?.getItem(key) ?? null,
    setItem: (key, value) => {
      unsaved.delete(key);
      try {
        storage!.setItem(key, value);
      } catch {
        unsaved.set(key, value);
      }
    },
    removeItem: key => {
      unsaved.delete(key);
      storage?.removeItem(key);
    },
  };
}
