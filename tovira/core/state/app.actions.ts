import { withPayload } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';

export { AppStateRestored } from '@frame/state';

/** An Android package that provides a web view. */
export interface WebViewPackage {
  packageName: string;
  versionName: string;
}

// Start and device
/** Dispatched once, when the app is ready to use. */
export const AppReady = createAction('[App] Ready');
export const AppPlatformReady = createAction('[App] Platform Ready', withPayload<{ isCordova: boolean }>());
/** Switches the detailed log on or off. Nothing in this repository dispatches it. */
export const AppSetDiagnosticMode = createAction(
  '[App] Set Diagnostic Mode',
  withPayload<{ isDiagnosticMode: boolean }>(),
);
export const AppSetOffline = createAction('[App] Set Offline', withPayload<{ isOffline: boolean }>());
export const AppSetVersion = createAction('[App] Set Version', withPayload<{ version: string }>());
export const AppSetWebViewVersion = createAction('[App] Set Web View Version', withPayload<WebViewPackage>());
export const AppVisitToHomePageSuccess = createAction('[App] Visit to Home Page Success');

/** Asks whether the user likes the app. @public */
export const AppRateShowEnjoyingPrompt = createAction('[App] Show Enjoying Pellora Prompt');
/** Asks the user to rate the app. @public */
export const AppRateShowPrompt = createAction('[App] Show App Rate Prompt');
/** The user doesn't want to rate the app. @public */
export const AppRateChoseDoNotRate = createAction('[User] App Rate Chose Do Not Rate');
/** The user wants to be asked for a rating again. @public */
export const AppRateChoseRemindMeLater = createAction('[User] App Rate Chose Remind Me Later');
/** The user goes on to rate the app. @public */
export const AppRateChoseRateNow = createAction('[User] App Rate Chose Rate Now');

// The frame around the pages
export { AppShellMenuOpened } from '@frame/contracts';
export const AppShellMenuClosed = createAction('[App Shell] Menu Closed');
export const AppShellModalDetected = createAction('[App Shell] Modal Detected', (isLightColored = false) => ({
  isLightColored,
}));
export const AppShellModalsClosed = createAction('[App Shell] Modals Closed');
export const PageWithToolbarEntered = createAction('[App Shell] Page with toolbar entered');
export const PageWithoutToolbarEntered = createAction('[App Shell] Page without toolbar entered');

// Feedback
export type Feedback = Record<string, unknown>;
export const FeedbackDisplayModal = createAction('[Feedback API] Display Feedback Modal');
export const FeedbackSubmit = createAction('[Feedback User] Submit Feedback', withPayload<Feedback>());
export const FeedbackSubmitSuccess = createAction(
  '[Feedback API] Submit Feedback Success',
  withPayload<{ write: Action }>(),
);
export const FeedbackSubmitFail = createAction(
  '[Feedback API] Submit Feedback Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

// Analytics
export interface TimeProducts {
  core?: boolean;
  vaq?: boolean;
  ptm?: boolean;
  pta?: boolean;
}
export const AnalyticsNavPushPage = createAction('[Analytics] Nav push page', withPayload<Record<string, unknown>>());
/** Adds the time product that the page shows to its URL. */
export const PendoAddTimeProductsTrackingUrlParams = createAction(
  '[Pendo] Add Time Products Tracking URL Params',
  withPayload<TimeProducts>(),
);
export { PendoAddTimeProductsTrackingUrlParams as AddTimeProductsTrackingUrlParams };
export { PendoAddTimeProductsTrackingUrlParams as SetTimeProductFlags };
