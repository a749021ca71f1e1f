/*
 * Hooks the embedded workforce product into the app's start, navigation and banner.
 * `PzrEmbeddedSessionService` is initialized while the app starts, and the same service supplies
 * the dynamic pages and the offline banner.
 */
import { NgModule, inject, provideAppInitializer, type ModuleWithProviders } from '@angular/core';
import { provideDynamicPages } from '@frame/navigation';
import { PzrUrlProvider } from '@session/workforce/pzr-url-provider';
import { DYNAMIC_BANNER_CONTENT_HANDLER } from '@tovira/core/root/app-shell.component';
import { PzrEmbeddedSessionService } from './pzr-embedded-session.service';

/** The bridge to the embedded workforce product. Import it once, with `importProvidersFrom`. */
@NgModule({
  providers: [
    PzrUrlProvider,
    provideAppInitializer(() => inject(PzrEmbeddedSessionService).initialize()),
    provideDynamicPages(() => inject(PzrEmbeddedSessionService).pages$),
    { provide: DYNAMIC_BANNER_CONTENT_HANDLER, useFactory: () => inject(PzrEmbeddedSessionService).offlineBanner },
  ],
})
export class VelquistEmbeddedAppModule {
  /**
   * Adds no providers: they are all in the decorator, so importing the class itself has the same
   * effect.
   */
  static forRoot(): ModuleWithProviders<VelquistEmbeddedAppModule> {
    return { ngModule: VelquistEmbeddedAppModule };
  }

  constructor() {
    // `skipSelf` starts the search in the parent injector, because this one is still creating the
    // module. `optional` turns the normal case, nothing found, into null instead of an error.
    if (inject(VelquistEmbeddedAppModule, { optional: true, skipSelf: true })) {
      throw new Error('VelquistEmbeddedAppModule is already loaded. Import it only once in the root AppModule.');
    }
  }
}
