import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';
import type { AppVersion, WebViewPackageInfo } from './log-record';

/** Whether everything is logged and sent. */
export const appIsInDiagnosticMode$ = new InjectionToken<Observable<boolean>>('appIsInDiagnosticMode$');
/** Emits true when records may be sent to the log service. Until then they are collected. */
export const appIsReadyToSendLogsToLoggerBackend$ = new InjectionToken<Observable<boolean>>(
  'appIsReadyToSendLogsToLoggerBackend$',
);
/** Address of the log service. */
export const loggerBackendServiceUrl$ = new InjectionToken<Observable<string | null>>('loggerBackendServiceUrl$');
/** The code that users tell support. */
export const supportCode$ = new InjectionToken<Observable<string | null>>('supportCode$');
export const appVersion$ = new InjectionToken<Observable<AppVersion | null>>('appVersion$');
export const webViewPackageInfo$ = new InjectionToken<Observable<WebViewPackageInfo | null>>('webViewPackageInfo$');
