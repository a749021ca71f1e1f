import type moment from 'moment';
import type { TranslateComponentText } from '../foundation/texts/component-texts';

export interface TembraBrand {
  /** The colour progress indicators draw with. */
  background?: string;
  contrast?: string;
  [setting: string]: unknown;
}

export interface TembraTheme {
  brand?: TembraBrand;
  [part: string]: unknown;
}

/** What a host hands to the library. Every value is missing until the application shell has written it. */
export interface TembraSettings {
  _t: TranslateComponentText;
  /** Loaded when an element first asks for it or for its changes: pages without dates do without it. */
  moment: typeof moment;
  /** Set once the date library speaks the host's language. */
  momentLocale: unknown;
  /** The same as `language`, under the name that `zuv-nav-menu` reads. */
  i18nextLocale: string;
  theme: TembraTheme;
  dateFormat: string;
  language: string;
  assetPrefix: string;
  /** Where the library's versions are delivered from; without it, from the page's own origin. */
  contentDeliveryUrl: string;
  /** Colour of the icons in buttons of low emphasis. */
  iconColor: string;
}

type Key = keyof TembraSettings;

const values: Partial<TembraSettings> = {};
const listeners = new Map<Key, Set<() => void>>();
const wanted = new Set<Key>();
const loaders = new Map<Key, () => void>();

function want(key: Key): void {
  wanted.add(key);
  const load = loaders.get(key);
  loaders.delete(key);
  load?.();
}

/** The settings that all elements of a page share. Only `zuv-tembra-shell` writes them. */
export const tembraConfig = {
  get<K extends Key>(key: K): TembraSettings[K] | undefined {
    want(key);
    return values[key];
  },

  set<K extends Key>(key: K, value: TembraSettings[K] | undefined): void {
    values[key] = value;
    for (const listener of [...(listeners.get(key) ?? [])]) listener();
  },

  /** Calls back after each write of the key, until the returned function is called. */
  onChange(key: Key, listener: () => void): () => void {
    want(key);
    const registered = listeners.get(key) ?? new Set();
    listeners.set(key, registered.add(listener));
    return () => registered.delete(listener);
  },

  /** For a large value that not every page needs: `load` is called only when the key is first used. */
  whenWanted(key: Key, load: () => void): void {
    if (wanted.has(key)) load();
    else loaders.set(key, load);
  },
};
