import { inject } from '@angular/core';
import type { LoggerModuleConfiguration } from '@frame/logging';
import { Store } from '@ngrx/store';
import type { AppState } from './app.reducer';

/** Not the feature's selectors: the logger is older than the feature. */
const appStore = () => inject<Store<{ app?: AppState }>>(Store);

/** What the logger follows in the app's state. */
export const loggerStreams: LoggerModuleConfiguration = {
  appInDiagnosticModeFactoryProvider: {
    useFactory: () => appStore().select(({ app }) => app?.isDiagnosticMode ?? false),
  },
  webViewPackageInfoFactoryProvider: {
    useFactory: () => appStore().select(({ app }) => app?.webViewVersion ?? null),
  },
};
