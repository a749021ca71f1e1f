/*
 * Connects the logger to the app: it provides `AppLogger` as the `LoggerService`, adds the
 * meta-reducer that logs actions, and turns the configuration into providers for the logger's
 * input streams. Creating the module also hands its injector to `injectorHolder`, from which the
 * meta-reducer gets its logger.
 */
import {
  DestroyRef,
  Injector,
  NgModule,
  inject,
  type FactoryProvider,
  type InjectionToken,
  type ModuleWithProviders,
  type Provider,
} from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { META_REDUCERS } from '@ngrx/store';
import { of } from 'rxjs';
import { actionLogMetaReducer, injectorHolder } from './action-log';
import {
  appIsInDiagnosticMode$,
  appIsReadyToSendLogsToLoggerBackend$,
  loggerBackendServiceUrl$,
  supportCode$,
  webViewPackageInfo$,
} from './log-inputs';
import { AppLogger } from './logger.service';

type Recipe = Pick<FactoryProvider, 'useFactory' | 'deps'>;

/** Factories for the streams that control the logger. */
export interface LoggerModuleConfiguration {
  /**
   * Without this recipe, diagnostic mode is off. For the others, the token stays without a
   * provider.
   */
  appInDiagnosticModeFactoryProvider?: Recipe;
  appIsReadyToSendLogsToBackendFactoryProvider?: Recipe;
  loggerBackendServiceUrlFactoryProvider?: Recipe;
  supportCodeFactoryProvider?: Recipe;
  webViewPackageInfoFactoryProvider?: Recipe;
}

@NgModule({
  providers: [
    { provide: LoggerService, useExisting: AppLogger },
    { provide: META_REDUCERS, multi: true, useValue: actionLogMetaReducer },
  ],
})
export class LoggerModule {
  constructor() {
    const injector = inject(Injector);
    injectorHolder.injector = injector;
    inject(DestroyRef).onDestroy(() => {
      // Clears the holder only if it still has this module's injector. If another app has started
      // in the meantime, its injector stays.
      if (injectorHolder.injector === injector) injectorHolder.injector = undefined;
    });
  }

  static forRoot(configuration: LoggerModuleConfiguration): ModuleWithProviders<LoggerModule> {
    return { ngModule: LoggerModule, providers: getLoggerProviders(configuration) };
  }
}

export function getLoggerProviders(configuration: LoggerModuleConfiguration): Provider[] {
  // Gives an empty list without a recipe, so that `LoggerPersistService`, which injects these
  // tokens as optional, uses its own defaults. It requires `appIsInDiagnosticMode$`, which is why
  // that one always gets a provider below.
  const supply = (provide: InjectionToken<unknown>, recipe?: Recipe) => (recipe ? [{ provide, ...recipe }] : []);
  return [
    {
      provide: appIsInDiagnosticMode$,
      ...(configuration.appInDiagnosticModeFactoryProvider ?? { useFactory: () => of(false) }),
    },
    ...supply(appIsReadyToSendLogsToLoggerBackend$, configuration.appIsReadyToSendLogsToBackendFactoryProvider),
    ...supply(loggerBackendServiceUrl$, configuration.loggerBackendServiceUrlFactoryProvider),
    ...supply(supportCode$, configuration.supportCodeFactoryProvider),
    ...supply(webViewPackageInfo$, configuration.webViewPackageInfoFactoryProvider),
  ];
}
