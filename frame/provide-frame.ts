import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import {
  DOCUMENT,
  ErrorHandler,
  Injector,
  importProvidersFrom,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import {
  LoggerService,
  accessToken$,
  apiBaseUrl$,
  appSenderName,
  assetBaseUrl$,
  environment as environmentToken,
  onAppIsReady$,
  pageWindow,
  runningInLumeno,
  shellBridge,
  tenantId$,
  userLocaleCode$,
  type AppEnvironment,
} from '@frame/contracts';
import { FeatureFlagsModule } from '@frame/feature-flags';
import {
  AccessTokenInterceptor,
  AppVersionInterceptor,
  NoCacheInterceptor,
  RequestTimeoutInterceptor,
  UnauthorizedInterceptor,
} from '@frame/http';
import {
  I18nModule,
  LocalizationEffects,
  WebTranslateLoader,
  englishTexts,
  type TranslationTable,
} from '@frame/language';
import { LoggerModule, appVersion$, type LoggerModuleConfiguration } from '@frame/logging';
import { UncaughtErrorHandler } from '@frame/logging/uncaught-error-handler';
import {
  PersistedState,
  StateSyncService,
  UserDataFeatures,
  clearUserData,
  failUnusableResponses,
  forgetPersistedState,
  persistedStateMetaReducer,
  reducerErrorsMetaReducer,
  signOutMetaReducer,
} from '@frame/state';
import { forceUseSessionStorage$ } from '@frame/storage';
import { nameModalsByTitle } from '@frame/ui/name-modals';
import { giveBackRootAfterOverlays } from '@frame/ui/root-after-overlays';
import { provideEffects } from '@ngrx/effects';
import { META_REDUCERS, provideStore } from '@ngrx/store';
import { EventBusService, LumenoCommonHelperService, LumenoPersistenceService } from '@shell/common/client';
import { FireEvents, PAGE_MESSAGES } from '@shell/common/constants';
import { NEVER, first, map, of, startWith } from 'rxjs';
import frameTexts from './language/texts.en.json';
import pageTexts from './navigation/texts.en.json';

interface FrameOptions {
  /** The app's name on the shell's event bus. */
  senderName: string;
  /** The English texts of the app's own screens. */
  texts?: TranslationTable;
  /** The app's own streams for the logger. */
  logger?: LoggerModuleConfiguration;
}

/**
 * Everything that our apps share: the store with its persistence, requests, logging, storage and the connection to the
 * shell. An app that knows the company and the user provides `apiBaseUrl$`, `tenantId$`, `accessToken$` and the other
 * streams of the contracts after it.
 */
export function provideFrame(environment: AppEnvironment, options: FrameOptions): EnvironmentProviders {
  const nothingYet = { useFactory: () => NEVER.pipe(startWith(null)) };
  return makeEnvironmentProviders([
    { provide: environmentToken, useValue: environment },
    { provide: appSenderName, useValue: options.senderName },
    { provide: runningInLumeno, useFactory: () => isShellPage(inject(pageWindow)) },
    { provide: apiBaseUrl$, ...nothingYet },
    { provide: tenantId$, ...nothingYet },
    { provide: accessToken$, ...nothingYet },
    { provide: userLocaleCode$, ...nothingYet },
    { provide: assetBaseUrl$, useValue: of('.') },
    {
      provide: onAppIsReady$,
      useFactory: () => inject(StateSyncService).stateRestored$.pipe(map(() => true)),
    },

    provideStore(),
    provideEffects({ clearUserData, failUnusableResponses, forgetPersistedState }),
    {
      provide: META_REDUCERS,
      multi: true,
      useFactory: () => {
        const injector = inject(Injector);
        // Not injected earlier, because the logger uses the store.
        return reducerErrorsMetaReducer(() => injector.get(LoggerService));
      },
    },
    { provide: META_REDUCERS, multi: true, useFactory: () => signOutMetaReducer(inject(UserDataFeatures)) },
    { provide: META_REDUCERS, multi: true, useFactory: () => persistedStateMetaReducer(inject(PersistedState)) },
    // Stores encrypted values until the tab is closed, so that a reload doesn't sign the user out.
    { provide: forceUseSessionStorage$, useValue: of(true) },

    provideHttpClient(withInterceptorsFromDi()),
    ...[
      AppVersionInterceptor,
      NoCacheInterceptor,
      AccessTokenInterceptor,
      UnauthorizedInterceptor,
      RequestTimeoutInterceptor,
    ].map(useClass => ({ provide: HTTP_INTERCEPTORS, multi: true, useClass })),

    importProvidersFrom(
      LoggerModule.forRoot({
        loggerBackendServiceUrlFactoryProvider: { useFactory: () => of(environment.logging.defaultUrl || null) },
        ...options.logger,
      }),
    ),
    { provide: ErrorHandler, useClass: UncaughtErrorHandler },
    { provide: appVersion$, useValue: of({ version: environment.version, build: '' }) },

    importProvidersFrom(FeatureFlagsModule, I18nModule.forRoot({ loader: WebTranslateLoader })),
    provideEffects(LocalizationEffects),
    { provide: englishTexts, useValue: { ...frameTexts, ...pageTexts, ...options.texts } },

    {
      provide: EventBusService,
      useFactory: () => {
        const bridge = inject(shellBridge, { optional: true }) ?? undefined;
        return new EventBusService(inject(pageWindow), inject(LoggerService), inject(appSenderName), false, bridge);
      },
    },
    {
      provide: LumenoPersistenceService,
      useFactory: () => new LumenoPersistenceService(inject(EventBusService), inject(LoggerService)),
    },
    {
      provide: LumenoCommonHelperService,
      useFactory: () =>
        new LumenoCommonHelperService(
          inject(pageWindow),
          inject(EventBusService),
          inject(LumenoPersistenceService),
          inject(LoggerService),
        ),
    },

    provideAppInitializer(() => {
      giveBackRootAfterOverlays(inject(DOCUMENT));
      nameModalsByTitle(inject(DOCUMENT));
      joinShell(inject(EventBusService), inject(pageWindow), inject(runningInLumeno));
      // Don't wait: the first screen uses `onAppIsReady$`.
      void inject(StateSyncService).restore();
    }),
  ]);
}

/** Set on the device if an app has started before anything told it that it is inside the shell. */
const IN_SHELL = 'lumeno.inShell';

/** The shell's bridge may arrive after the app has started, but its plug-ins are there: the page's own script loads them. */
function isShellPage(page: Window): boolean {
  const hasBridge = 'ZUVIdProvider' in page || 'ZuvPlatform' in page || !!page.webkit?.messageHandlers?.ZUVEvent;
  return hasBridge || 'cordova' in page || isMarked(page);
}

function isMarked(page: Window): boolean {
  try {
    return page.localStorage.getItem(IN_SHELL) !== null;
  } catch {
    return false;
  }
}

/** Once the bridge is there, subscribes to the messages of the other web views. */
function joinShell(eventBus: EventBusService, page: Window, isInShell: boolean): void {
  eventBus.init();
  eventBus.isReady.pipe(first(Boolean)).subscribe(() => {
    if (isInShell) {
      const data = { messages: PAGE_MESSAGES };
      return eventBus.postMessageWithoutResponse(FireEvents.SUBSCRIBE, undefined, data);
    }
    // The app has started as in a browser: it must start again, but not on the login page that it has opened.
    page.localStorage.setItem(IN_SHELL, 'true');
    const { pathname, search } = page.location;
    page.location.replace(pathname + search);
  });
}
