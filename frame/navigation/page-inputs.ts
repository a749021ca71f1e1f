import { InjectionToken, type Injector, type Provider, type ProviderToken } from '@angular/core';
import type { LocalizedString } from '@frame/contracts/localized-string';
import type { PageRegistryEntry } from '@frame/contracts/page-registry-entry';
import type { Observable } from 'rxjs';

/** A page that the app adds while it runs. */
export interface DynamicPage extends PageRegistryEntry {
  /** Decides for a page without feature flags. */
  isEnabled$Fn?: (injector: Injector) => Observable<boolean>;
  /** Opens the page. */
  navAction?: (injector: Injector) => void;
}

/** A service that loads more search words for its pages: {page id: words}. */
export interface SearchableService {
  getSearchableKeywords(pageId: string): Observable<RemoteKeywords>;
}

export type RemoteKeywords = Record<string, LocalizedString[]>;

/** The app's fixed list of pages. */
export const staticPages = new InjectionToken<readonly PageRegistryEntry[]>('staticPages');

/** Pages that are added and changed while the app runs. See `provideDynamicPages`. */
export const dynamicPages$ = new InjectionToken<readonly Observable<DynamicPage[]>[]>('dynamicPages$');

/** Adds a source of dynamic pages. The function can use `inject()`, except for what needs the `PagesService`. */
export const provideDynamicPages = (source: () => Observable<DynamicPage[]>): Provider => ({
  provide: dynamicPages$,
  multi: true,
  useFactory: source,
});

export const searchableServices = new InjectionToken<readonly [string, ProviderToken<SearchableService>][]>(
  'searchableServices',
);

/** Adds a service for pages with its name in `remoteKeywords`. It is created when it is first needed. */
export const provideSearchableService = (name: string, service: ProviderToken<SearchableService>): Provider => ({
  provide: searchableServices,
  multi: true,
  useValue: [name, service],
});
