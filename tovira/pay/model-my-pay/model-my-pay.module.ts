/*
 * Registers the store slice and the effects of the model and lets the host supply its own API and
 * configuration providers. The host calls forRoot once in its root module, which adds the
 * aggregator and the given providers to those of the module itself.
 */
import { inject, NgModule, type ModuleWithProviders, type Provider } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { PaySettingsAggregatorService } from './pay-settings-aggregator.service';
import { LocalTaxEffects } from './store/local-tax.effects';
import { ModelMyPayEffects } from './store/model-my-pay.effects';
import { ModelMyPayStore } from './store/model-my-pay.slice';

/** The host's providers for the classes of "contracts.ts". */
interface ModelMyPayModuleConfig {
  modelMyPayApi?: Provider;
  taxCalculationApi?: Provider;
  config?: Provider;
  companyDataApi?: Provider;
}

@NgModule({
  providers: [
    provideState(ModelMyPayStore),
    holdsUserData(ModelMyPayStore.name),
    provideEffects(ModelMyPayEffects, LocalTaxEffects),
  ],
})
export class ModelMyPayModule {
  constructor() {
    // The search starts at the parent injector, so it finds something only when the module is
    // loaded a second time further down. On the first load it yields null instead of throwing,
    // because it is optional.
    if (inject(ModelMyPayModule, { optional: true, skipSelf: true }))
      throw new Error('ModelMyPayModule is already loaded. Import it in the AppModule only');
  }

  static forRoot({
    modelMyPayApi,
    taxCalculationApi,
    config,
    companyDataApi,
  }: ModelMyPayModuleConfig = {}): ModuleWithProviders<ModelMyPayModule> {
    // Providers that the host left out are dropped, since undefined is no valid entry in a
    // provider list.
    const bound = [modelMyPayApi, taxCalculationApi, config, companyDataApi].filter(provider => !!provider);
    return { ngModule: ModelMyPayModule, providers: [PaySettingsAggregatorService, ...bound] };
  }
}
