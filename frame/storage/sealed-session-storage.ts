import { openObjectStore, settled } from './key-value-drivers';

const DATABASE = 'tov-session-key';
const TABLE = 'keys';
const KEY_NAME = 'session-storage';
const IV_LENGTH = 12;
const TAB_ID = 'tov.tabId';
/** Stands in the storage while no page lives in the tab. */
const TAB_IS_FREE = 'tov.tabIsFree';
/** How long to wait for the lock of a page that ended without a word, as in a crash, in milliseconds. */
const LOCK_PATIENCE = 1500;

/**
 * The web view's session storage for values that must not lie there readable. The key that opens them lives in
 * IndexedDB and cannot be taken out of the browser.
 *
 * Values open only in the tab that stored them. A duplicated tab gets a copy of the storage, and two tabs that spend
 * one refresh token would both lose their session.
 */
export class SealedSessionStorage {
  private key?: Promise<CryptoKey>;
  private tabId?: Promise<string>;

  constructor(private readonly page: Window) {}

  /** Browsers offer their cryptography only to pages from a secure address, and may refuse the storage. */
  static isOffered(page: Window): boolean {
    try {
      return Boolean(page.crypto?.subtle && page.sessionStorage);
    } catch {
      return false;
    }
  }

  /** The value, or null. One whose key the browser has dropped is lost, and must not block what is stored next. */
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

  /** The id that the storage names, unless another tab lives under it: then this one is the copy and gets a new one. */
  private async claimTab(): Promise<string> {
    const { sessionStorage } = this.page;
    const known = sessionStorage.getItem(TAB_ID);
    // After a reload. On a busy device the lock of the page before may come too late to tell this tab from a copy.
    const isFree = sessionStorage.getItem(TAB_IS_FREE) !== null;
    sessionStorage.removeItem(TAB_IS_FREE);
    this.page.addEventListener('pagehide', () => sessionStorage.setItem(TAB_IS_FREE, 'true'));
    // The browser may bring the same page back.
    this.page.addEventListener('pageshow', () => sessionStorage.removeItem(TAB_IS_FREE));
    if (known) {
      const isOwn = this.holdLock(known, isFree ? undefined : AbortSignal.timeout(LOCK_PATIENCE));
      if (isFree || (await isOwn)) return known;
    }
    const fresh = this.page.crypto.randomUUID();
    sessionStorage.setItem(TAB_ID, fresh);
    await this.holdLock(fresh);
    return fresh;
  }

  /** Takes a Web Lock for as long as the page lives; false when another page keeps it until the signal. */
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
        // A browser that refuses locks altogether must not cost its user the session at every reload.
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
      if (known) return known;
      // Still the same transaction, so that two tabs that start together end up with one key.
      await settled(keys.put(fresh, KEY_NAME));
    } catch {
      // Without IndexedDB the values can be read until the page is loaded anew.
    }
    return fresh;
  }
}
