import { randomUuid } from '@frame/device';
import { createFeature, createReducer, on } from '@ngrx/store';
import * as App from './app.actions';

export interface AppState {
  /** Whether the app has finished starting. */
  isReady: boolean;
  /** Whether the web view and its plug-ins are ready. */
  isPlatformReady: boolean;
  /** Whether the phone's native plug-ins are available. */
  isCordova: boolean;
  isDiagnosticMode: boolean;
  /** Whether the device has no network connection. */
  isOffline: boolean;
  /** Whether the stored state has been restored. */
  stateRestored: boolean;
  webViewVersion: App.WebViewPackage | null;
  version: { version: string } | null;
  /** The code that users give to support. Null inside the shell, which shows its own. */
  supportCode: string | null;
}

export const initialAppState = (page: Document = document): AppState => ({
  isReady: false,
  isPlatformReady: false,
  isCordova: false,
  isDiagnosticMode: false,
  isOffline: false,
  stateRestored: false,
  webViewVersion: null,
  version: null,
  supportCode: page.head.getAttribute('data-native-host') === 'lumeno' ? null : randomUuid().toLowerCase(),
});

export const appFeature = createFeature({
  name: 'app',
  reducer: createReducer(
    initialAppState(),
    on(App.AppReady, state => ({ ...state, isReady: true })),
    on(App.AppPlatformReady, (state, { payload }) => ({ ...state, isPlatformReady: true, ...payload })),
    on(App.AppSetDiagnosticMode, App.AppSetOffline, (state, { payload }) => ({ ...state, ...payload })),
    on(App.AppStateRestored, state => ({ ...state, stateRestored: true })),
    on(App.AppSetVersion, (state, { payload }) => ({ ...state, version: payload })),
    on(App.AppSetWebViewVersion, (state, { payload }) => ({ ...state, webViewVersion: payload })),
  ),
});

/** Some of these have no caller in this repository. */
export const {
  selectAppState,
  selectIsReady: getIsReady,
  selectIsPlatformReady: getIsPlatformReady,
  selectIsCordova: getIsCordova,
  selectIsDiagnosticMode: getIsDiagnosticMode,
  selectIsOffline: getIsOffline,
  selectStateRestored: getStateRestored,
  selectWebViewVersion: getWebViewVersion,
  selectVersion: getAppVersion,
  selectSupportCode: getSupportCode,
} = appFeature;
