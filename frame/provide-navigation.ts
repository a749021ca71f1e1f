/*
 * Registers an app's pages for navigation, initializes the index of their metadata when the app
 * starts, and tells the navigation service that it is ready once the stored state is restored.
 */
import {
  importProvidersFrom,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import type { PageRegistryEntry } from '@frame/contracts';
import { NavigationDataService, NavigationStoreModule, PagesService } from '@frame/navigation';
import { StateSyncService } from '@frame/state';

/** Navigation by page id and the page search, for apps with screens. Provide it after `provideFrame`. */
export function provideNavigation(pages: readonly PageRegistryEntry[]): EnvironmentProviders {
  return makeEnvironmentProviders([
    importProvidersFrom(NavigationStoreModule.forRoot(pages, [])),
    provideAppInitializer(() => {
      // Injected up front, because `inject` doesn't work in a callback that runs later.
      const navigation = inject(NavigationDataService);
      inject(PagesService).initializePagesMetadataIndex();
      inject(StateSyncService).stateRestored$.subscribe(() => navigation.ready());
    }),
  ]);
}
