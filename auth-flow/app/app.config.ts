/*
 * Puts the sign-in app together from its providers: the shared frame, its routes and pages, the
 * session's tenant and auth parts, and the effects that run at the start and after logon. The
 * spread order of the texts counts: where both files have the same top-level key, the one from
 * `signInTexts` wins.
 */
import { HTTP_INTERCEPTORS } from '@angular/common/http';
import { ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { SenderName, onAppIsReady$ } from '@frame/contracts';
import { PkceMockResponseInterceptor } from '@frame/http';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { provideIonic } from '@frame/ui/provide-ionic';
import { provideEffects } from '@ngrx/effects';
import { provideAuth } from '@session/auth';
import { provideTenant } from '@session/tenant';
import sessionTexts from '@session/texts.en.json';
import { authFlowRoutes } from '../login/auth-flow.routes';
import { provideLoginOverlays } from '../login/provide-login-overlays';
import { PostLogonEffects } from '../post-logon/post-logon.effects';
import signInTexts from '../texts.en.json';
import { signInAppIsReady$ } from './app-is-ready';
import { environment } from './environment';
import { signInPages } from './pages';
import { StartEffects } from './start.effects';

/**
 * `signInAppIsReady$` is given as a factory because it calls `inject()`, which works only while
 * Angular is creating the provider. `multi: true` adds the interceptor to the list under that
 * token.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideFrame(environment, { senderName: SenderName.ZUV_AUTH_FLOW, texts: { ...sessionTexts, ...signInTexts } }),
    { provide: HTTP_INTERCEPTORS, multi: true, useClass: PkceMockResponseInterceptor },
    provideIonic(),
    provideRouter(authFlowRoutes, withHashLocation()),
    provideNavigation(signInPages),
    provideTenant(),
    provideAuth(),
    provideLoginOverlays(),
    provideEffects(StartEffects, PostLogonEffects),

    { provide: onAppIsReady$, useFactory: signInAppIsReady$ },
  ],
};
