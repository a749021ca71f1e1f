import { InjectionToken, type Injector, type Provider, type ProviderToken } from '@angular/core';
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

/** Sources of pages that come and change while the app runs; see `provideDynamicPages`. */
export const dynamicPages$ = new InjectionToken<readonly Observable<DynamicPage[]>[]>('dynamicPages$');

/** Adds a source of dynamic pages. The function may `inject()`, but nothing that needs the `PagesService`. */
export const provideDynamicPages = (source: () => Observable<DynamicPage[]>): Provider => ({
  provide: dynamicPages$,
  multi: true,
  useFactory: source,
});

export const searchableServices = new InjectionToken<readonly [string, ProviderToken<SearchableService>][]>(
  'searchableServices',
);

/** Adds a service under the name that a page's `remoteKeywords` gives. It is made when its words are first needed. */
export const provideSearchableService = (name: string, service: ProviderToken<SearchableService>): Provider => ({
  provide: searchableServices,
  multi: true,
  useValue: [name, service],
});
