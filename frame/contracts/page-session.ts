export type PageSession = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

/** Browsers that block a site's data throw when its storage is read. */
export function openPageSession(page: Window): PageSession {
  try {
    return page.sessionStorage;
  } catch {
    const values = new Map<string, string>();
    return {
      getItem: key => values.get(key) ?? null,
      setItem: (key, value) => void values.set(key, value),
      removeItem: key => void values.delete(key),
    };
  }
}
