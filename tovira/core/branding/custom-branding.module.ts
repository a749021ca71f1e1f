/*
 * Registers the branding state and its effects in the root injector, and has two paths of the
 * state persisted for this tab and for all tabs. The app decides through `forRoot` how the
 * branding API and the access code event are provided, while this module supplies the tokens.
 */
import {
  NgModule,
  inject,
  type ClassProvider,
  type ExistingProvider,
  type FactoryProvider,
  type ModuleWithProviders,
  type ValueProvider,
} from '@angular/core';
import { persist } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { customBrandingApi } from './branding-api.service';
import { BrandingEffects, accessCodeChangeEvent } from './branding.effects';
import { brandingFeature } from './branding.slice';

/** A provider without its token. */
type Recipe =
  | Omit<ClassProvider, 'provide'>
  | Omit<ValueProvider, 'provide'>
  | Omit<ExistingProvider, 'provide'>
  | Omit<FactoryProvider, 'provide'>;

/**
 * Each recipe says only how to provide the value, such as `{ useClass: … }` or `{ useExisting: …
 * }`. The token is added in `forRoot`, so callers can't bind a recipe to the wrong one.
 */
interface CustomBrandingOptions {
  customBrandingApi: Recipe;
  accessCodeChangeEvent: Recipe;
}

const BRANDING_PATHS = ['customBranding.colors', 'customBranding.logo'];

/** The company's own colours and logo. Import it once, with `importProvidersFrom`. */
@NgModule({
  providers: [
    provideState(brandingFeature),
    provideEffects(BrandingEffects),
    // Stored, so that the next start shows the company's colours from the first frame.
    persist({ persist: BRANDING_PATHS, persistForAllTabs: BRANDING_PATHS }),
  ],
})
export class CustomBrandingModule {
  constructor() {
    // `skipSelf` starts the search in the parent injector. Without it, the module would ask for
    // itself while it's being created.
    if (inject(CustomBrandingModule, { optional: true, skipSelf: true })) {
      throw new Error(
        'Imported CustomBrandingModule multiple times, it should only be imported once for root in the app module',
      );
    }
  }

  static forRoot(options: CustomBrandingOptions): ModuleWithProviders<CustomBrandingModule> {
    return {
      ngModule: CustomBrandingModule,
      providers: [
        { provide: customBrandingApi, ...options.customBrandingApi } as ClassProvider,
        { provide: accessCodeChangeEvent, ...options.accessCodeChangeEvent } as ClassProvider,
      ],
    };
  }
}
