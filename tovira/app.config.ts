/*
 * Assembles the providers with which the app starts, from the frame, router and session to the
 * root providers of the product's areas. In Angular, the last provider of a token wins unless it
 * is `multi`, so moving an entry can change which one is used. The factories at the end connect
 * parts that don't import each other here: the sign-in's readiness goes to the frame's token, and
 * the logo from the branding facade to the inputs of the login. They run when their token is first
 * injected, in an injection context, which is why `inject` works in them.
 */
import { LocationStrategy } from '@angular/common';
import { HTTP_INTERCEPTORS } from '@angular/common/http';
import { inject, type ApplicationConfig } from '@angular/core';
import { provideRouter } from '@angular/router';
import { signInAppIsReady$ } from '@auth-flow/app/app-is-ready';
import { customBrandingLogo, customBrandingLogoAvailable } from '@auth-flow/login/login-inputs';
import { provideLoginOverlays } from '@auth-flow/login/provide-login-overlays';
import { SenderName, onAppIsReady$ } from '@frame/contracts';
import { WriteInterceptor } from '@frame/http/write.interceptor';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { provideIonic } from '@frame/ui/provide-ionic';
import { provideAuth } from '@session/auth';
import { provideTenant } from '@session/tenant/provide-tenant';
import { map } from 'rxjs';
import { routes } from './app.routes';
import { provideCommunicationRoot } from './communication/communication.root';
import { CustomBrandingFacade } from './core/branding/custom-branding.facade';
import { environment } from './core/environment';
import { provideCore } from './core/provide-core';
import { PageKeepingLocationStrategy } from './core/root/page-keeping-location';
import { loggerStreams } from './core/state/logger-streams';
import { pages } from './pages';
import { providePayRoot } from './pay/pay.root';
import { providePerformanceRoot } from './performance/performance.root';
import { texts } from './start-texts';
import { provideTimeRoot } from './time/time.root';
import { provideTimesheetsRoot } from './timesheets/timesheets.root';

// Files of the sign-in, not its doors: through a door its screens would come along with the app's start.
export const appConfig: ApplicationConfig = {
  providers: [
    // Before all other interceptors.
    { provide: HTTP_INTERCEPTORS, multi: true, useClass: WriteInterceptor },
    provideFrame(environment, { senderName: SenderName.ZUV_TOV, texts, logger: loggerStreams }),
    provideIonic(),
    provideRouter(routes),
    { provide: LocationStrategy, useClass: PageKeepingLocationStrategy },
    provideNavigation(pages),
    provideTenant(),
    provideAuth(),
    provideLoginOverlays(),
    provideCore(),
    provideCommunicationRoot(),
    providePayRoot(),
    providePerformanceRoot(),
    provideTimeRoot(),
    provideTimesheetsRoot(),
    { provide: onAppIsReady$, useFactory: signInAppIsReady$ },
    { provide: customBrandingLogo, useFactory: () => inject(CustomBrandingFacade).getCustomBrandingLogo },
    {
      provide: customBrandingLogoAvailable,
      // This comes from the same stream as the logo above, so the two can't contradict each other:
      // an empty or missing logo gives false, any other true. The token holds the stream and not a
      // boolean, so its users have to subscribe.
      useFactory: () => inject(CustomBrandingFacade).getCustomBrandingLogo.pipe(map(Boolean)),
    },
  ],
};
