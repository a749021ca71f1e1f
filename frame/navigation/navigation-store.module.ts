/*
 * Sets up the store's navigation state, its effects and the router store, and links readiness in
 * the store to the subject that code outside the injector uses. `forRoot` adds the app's pages and
 * the other inputs.
 */
import { inject, NgModule, type ModuleWithProviders, type Provider } from '@angular/core';
import type { PageRegistryEntry } from '@frame/contracts/page-registry-entry';
import { provideEffects } from '@ngrx/effects';
import { provideRouterStore } from '@ngrx/router-store';
import { provideState } from '@ngrx/store';
import { navIsReady$ } from './nav-is-ready';
import { NavigationDataService } from './navigation-data.service';
import { NavigationEffects } from './navigation.effects';
import { navigationFeature } from './navigation.slice';
import { PageLoadingEffects } from './page-loading.effects';
import { staticPages } from './page-inputs';
import { AppRouterStateSerializer } from './router-state';

/** Navigation by store actions. Import it once, with `importProvidersFrom` and the app's pages. */
@NgModule({
  providers: [
    provideState(navigationFeature),
    provideEffects(NavigationEffects, PageLoadingEffects),
    provideRouterStore({ serializer: AppRouterStateSerializer }),
  ],
})
export class NavigationStoreModule {
  constructor() {
    // `skipSelf` looks only in the parent injectors, so an instance found there means a second
    // import. Without this check, the effects could be set up again.
    if (inject(NavigationStoreModule, { optional: true, skipSelf: true })) {
      throw new Error('NavigationStoreModule is already loaded. Import it in the AppModule only');
    }
    // By default this token gives the same subject as `appNavIsReady`. Operators such as
    // `navigatedToPage`, which have no access to the store, thus see when the app becomes ready.
    const signal = inject(navIsReady$);
    inject(NavigationDataService)
      .isReady()
      .subscribe(isReady => signal.next(isReady));
  }

  /** `providers` are the other inputs of `PagesService`: whether a user is signed in, and dynamic pages. */
  static forRoot(
    pages: readonly PageRegistryEntry[],
    provider: Provider,
    secondProvider: Provider = [],
  ): ModuleWithProviders<NavigationStoreModule> {
    // Angular flattens nested provider arrays, so the empty default of `secondProvider` adds
    // nothing.
    return {
      ngModule: NavigationStoreModule,
      providers: [{ provide: staticPages, useValue: pages }, provider, secondProvider],
    };
  }
}
