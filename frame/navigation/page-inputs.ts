import { InjectionToken, type Injector, type ProviderToken } from '@angular/core';
import type { LocalizedString } from '@frame/contracts/localized-string';
import type { PageRegistryEntry } from '@frame/contracts/page-registry-entry';
import type { Observable } from 'rxjs';

/** A page that the app adds while it runs. */
export interface DynamicPage extends PageRegistryEntry {
  /** Decides for a page whose flag rule is empty. */
  isEnabled$Fn?: (injector: Injector) => Observable<boolean>;
  /** Opens the page. */
  navAction?: (injector: Injector) => void;
}

/** A feature service that knows more search words for its page: {page id: words}. */
export interface SearchableService {
  getSearchableKeywords(pageId: string): Observable<RemoteKeywords>;
}

export type RemoteKeywords = Record<string, LocalizedString[]>;

/** The app's fixed list of pages. */
export const staticPages = new InjectionToken<readonly PageRegistryEntry[]>('staticPages');

/** Lists of pages that come and change while the app runs. */
export const dynamicPages$ = new InjectionToken<Observable<DynamicPage[]>>('dynamicPages$');

/** Services by the name that a page's `remoteKeywords` gives. */
export const searchableServices = new InjectionToken<Record<string, ProviderToken<SearchableService>>>(
  'searchableServices',
  { providedIn: 'root', factory: () => ({}) },
);
