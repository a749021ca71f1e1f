import { inject } from '@angular/core';
import type { LoggerModuleConfiguration } from '@frame/logging';
import { Store } from '@ngrx/store';
import type { AppState } from './app.reducer';

/** Reads the state directly, because the logger is created before the feature is registered. */
const appStore = () => inject<Store<{ app?: AppState }>>(Store);

/** The app state that the logger subscribes to. */
export const loggerStreams: LoggerModuleConfiguration = {
  appInDiagnosticModeFactoryProvider: {
    useFactory: () => appStore().select(({ app }) => app?.isDiagnosticMode ?? false),
  },
  webViewPackageInfoFactoryProvider: {
    useFactory: () => appStore().select(({ app }) => app?.webViewVersion ?? null),
  },
};
