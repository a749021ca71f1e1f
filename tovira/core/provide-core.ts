import { HTTP_INTERCEPTORS } from '@angular/common/http';
import {
  importProvidersFrom,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { AuthDataService } from '@session/auth';
import { trackHttpError } from '@frame/http';
import { isSplitViewSupported$ } from '@frame/navigation';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { availableQuicklinks$, isLumenoShortcut } from '@frame/navigation/shortcuts.service';
import { holdsUserData, persist } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { ResponsiveService } from '../ui/responsive/responsive.service';
import { AnalyticsEffects } from './analytics/analytics.effects';
import { PendoService } from './analytics/pendo.service';
import { BrandingApiService, CustomBrandingModule } from './branding';
import { QuickLinksService, isQuickLink } from './home/quick-links.service';
import { SessionExpiryInterceptor } from './http/session-expiry.interceptor';
import { providePeopleStore } from './people/provide-people-store';
import { ChannelEffects } from './push/channel.effects';
import { DeviceRegistrationEffects } from './push/device-registration.effects';
import { NotificationEffects } from './push/notification.effects';
import { PermissionAsksEffects, permissionAsksFeature, persistedAsksPaths } from './push/permission-asks';
import { ShellNavigationService } from './root/shell-navigation.service';
import { AppConfigModule } from './start/app-config.module';
import { AppEffects } from './state/app.effects';
import { appFeature } from './state/app.reducer';
import { coreFeature } from './state/core.slice';
import { employeePreferencesFeature } from './state/employee-preferences.slice';

/** The product app's own store features and effects, which run from startup. */
export function provideCore(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(appFeature),
    provideState(coreFeature),
    provideState(employeePreferencesFeature),
    holdsUserData('core', 'employeePreferences'),
    persist({ persist: ['employeePreferences.userPreferencesByEmployee'] }),
    provideState(permissionAsksFeature),
    persist({ persistForAllTabs: persistedAsksPaths }),
    provideEffects(AppEffects, AnalyticsEffects),
    provideEffects(NotificationEffects, DeviceRegistrationEffects, ChannelEffects, PermissionAsksEffects),
    providePeopleStore(),

    importProvidersFrom(
      AppConfigModule.forRoot(),
      CustomBrandingModule.forRoot({
        customBrandingApi: { useExisting: BrandingApiService },
        accessCodeChangeEvent: { useFactory: () => inject(AuthDataService).onTenantLoadSuccess() },
      }),
    ),

    { provide: isSplitViewSupported$, useFactory: () => inject(ResponsiveService).isSplitViewSupported },
    {
      provide: trackHttpError,
      useFactory: () => {
        const analytics = inject(PendoService);
        return (error: unknown) => analytics.trackError(error);
      },
    },
    { provide: HTTP_INTERCEPTORS, multi: true, useClass: SessionExpiryInterceptor },
    { provide: availableQuicklinks$, useFactory: () => inject(QuickLinksService).available$ },
    { provide: isLumenoShortcut, useValue: isQuickLink },
    // Created here because it must listen to the shell at once: the user may choose a page while the app is starting.
    provideAppInitializer(() => void inject(ShellNavigationService)),
    provideAppInitializer(() => inject(OpenUrlWindowService).followLinksOutside()),
  ]);
}
