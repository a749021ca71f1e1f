import { openObjectStore, settled } from './key-value-drivers';

const DATABASE = 'tov-session-key';
const TABLE = 'keys';
const KEY_NAME = 'session-storage';
const IV_LENGTH = 12;
const PROBE = 'tov.storageProbe';
const TAB_ID = 'tov.tabId';
/** Session storage key that is set while no page is open in the tab, as during a reload. */
const TAB_IS_FREE = 'tov.tabIsFree';
/** How long to wait for the lock of a page that ended without `pagehide`, as in a crash, in milliseconds. */
const LOCK_TIMEOUT = 1500;

/**
 * Encrypted values in session storage. The key is in IndexedDB and can't be exported.
 *
 * Values can be read only in the tab that stored them. A duplicated tab gets a copy of the storage, and if both used
 * the same refresh token, both would lose their session.
 */
export class SealedSessionStorage {
  private key?: Promise<CryptoKey>;
  private isKeyStored = false;
  private tabId?: Promise<string>;

  constructor(private readonly page: Window) {}

  /** `crypto.subtle` needs a secure context (https), and browsers may block the storage. */
  static isOffered(page: Window): boolean {
    try {
      return Boolean(page.crypto?.subtle && page.sessionStorage);
    } catch {
      return false;
    }
  }

  /** Whether the page finds its values again after a reload. Not if the browser refuses to store them or their key. */
  async outlivesPage(): Promise<boolean> {
    try {
      await this.set(PROBE, '');
      this.remove(PROBE);
      return this.isKeyStored;
    } catch {
      return false;
    }
  }

  /** The value, or null. If the browser has deleted its key, the value is lost, but new ones can be stored. */
  async get(name: string): Promise<string | null> {
    const sealed = this.page.sessionStorage.getItem(name);
    if (sealed === null) return null;
    const bytes = Uint8Array.from(atob(sealed), letter => letter.charCodeAt(0));
    const iv = bytes.slice(0, IV_LENGTH);
    const key = await this.openKey();
    try {
      const text = await this.page.crypto.subtle.decrypt(
        { name: 'AES-GCM', iv, additionalData: await this.labelOf(name) },
        key,
        bytes.slice(IV_LENGTH),
      );
      return new TextDecoder().decode(text);
    } catch {
      return null;
    }
  }

  async set(name: string, text: string): Promise<void> {
    const iv = this.page.crypto.getRandomValues(new Uint8Array(IV_LENGTH));
    const sealed = await this.page.crypto.subtle.encrypt(
      { name: 'AES-GCM', iv, additionalData: await this.labelOf(name) },
      await this.openKey(),
      new TextEncoder().encode(text),
    );
    const bytes = [...iv, ...new Uint8Array(sealed)];
    this.page.sessionStorage.setItem(name, btoa(bytes.map(byte => String.fromCharCode(byte)).join('')));
  }

  remove(name: string): void {
    this.page.sessionStorage.removeItem(name);
  }

  private async labelOf(name: string): Promise<BufferSource> {
    return new TextEncoder().encode(`${await (this.tabId ??= this.claimTab())} ${name}`);
  }

  /** The tab's stored id. If another tab has the same one, this tab is a duplicate and gets a new id. */
  private async claimTab(): Promise<string> {
    const { sessionStorage } = this.page;
    const known = sessionStorage.getItem(TAB_ID);
    // True after a reload. The lock alone can't tell: on a busy device, the previous page may release it late.
    const isFree = sessionStorage.getItem(TAB_IS_FREE) !== null;
    sessionStorage.removeItem(TAB_IS_FREE);
    this.page.addEventListener('pagehide', () => sessionStorage.setItem(TAB_IS_FREE, 'true'));
    // The browser may restore the same page from its cache.
    this.page.addEventListener('pageshow', () => sessionStorage.removeItem(TAB_IS_FREE));
    if (known) {
      const isOwn = this.holdLock(known, isFree ? undefined : AbortSignal.timeout(LOCK_TIMEOUT));
      if (isFree || (await isOwn)) return known;
    }
    const fresh = this.page.crypto.randomUUID();
    sessionStorage.setItem(TAB_ID, fresh);
    await this.holdLock(fresh);
    return fresh;
  }

  /** Holds a Web Lock until the page is closed. False if another page has it until the signal is aborted. */
  private holdLock(tabId: string, signal?: AbortSignal): Promise<boolean> {
    const locks = this.page.navigator?.locks;
    if (!locks) return Promise.resolve(true);
    return new Promise(resolve => {
      const hold = () => {
        resolve(true);
        return new Promise<never>(() => undefined);
      };
      locks
        .request(`${TAB_ID} ${tabId}`, { signal }, hold)
        // If the browser blocks all locks, assume that there is no other tab. Otherwise every reload ends the session.
        .catch((error: unknown) => resolve((error as Error).name === 'SecurityError'));
    });
  }

  private openKey(): Promise<CryptoKey> {
    return (this.key ??= this.findOrMakeKey());
  }

  private async findOrMakeKey(): Promise<CryptoKey> {
    const fresh = await this.page.crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ]);
    try {
      const database = await openObjectStore(this.page.indexedDB, DATABASE, TABLE);
      const keys = database.transaction(TABLE, 'readwrite').objectStore(TABLE);
      const known = (await settled(keys.get(KEY_NAME))) as CryptoKey | undefined;
      // In the same transaction, so that two tabs that start together use the same key.
      if (!known) await settled(keys.put(fresh, KEY_NAME));
      this.isKeyStored = true;
      return known ?? fresh;
    } catch {
      // Without IndexedDB, the values can be read only until the page is reloaded.
    }
    return fresh;
  }
}
