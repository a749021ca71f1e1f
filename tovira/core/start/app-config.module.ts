import { NgModule, inject, provideAppInitializer, type ModuleWithProviders } from '@angular/core';
import { APP_CONFIG_PATH, AppConfigService } from './app-config.service';

/** Loads the configuration file before the first screen. Import it once, with `importProvidersFrom`. */
@NgModule({ providers: [AppConfigService, provideAppInitializer(() => inject(AppConfigService).loadConfig())] })
export class AppConfigModule {
  static forRoot(path = 'assets/config/app.config.json'): ModuleWithProviders<AppConfigModule> {
    return { ngModule: AppConfigModule, providers: [{ provide: APP_CONFIG_PATH, useValue: path }] };
  }
}
