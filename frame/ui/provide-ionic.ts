import {
  DOCUMENT,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import { RouteReuseStrategy } from '@angular/router';
import { AngularDelegate, ConfigToken, IonicRouteStrategy, provideComponentInputBinding } from '@ionic/angular/common';
import {
  initialize,
  iosTransitionAnimation,
  mdTransitionAnimation,
  type AnimationBuilder,
  type IonicConfig,
} from '@ionic/core/components';

/**
 * Ionic loads its page transition when the first page changes. On a slow line, users would see the old page until then,
 * such as the sign-in button after they have signed in.
 */
const navAnimation: AnimationBuilder = (outlet, options) =>
  (options.mode === 'ios' ? iosTransitionAnimation : mdTransitionAnimation)(outlet, options);

/**
 * Like `provideIonicAngular`, but without its controllers, which would load the code of all overlays at the app's
 * start. Ours are in `overlays.ts`.
 */
export function provideIonic(config: IonicConfig = {}): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideComponentInputBinding(),
    AngularDelegate,
    // With other parameters, a route gets a new page, so pages read their parameters only once.
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    // Otherwise every removed component removes its styles, and the browser recalculates those of the whole page.
    { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
    provideAppInitializer(() => {
      const document = inject(DOCUMENT);
      document.documentElement.classList.add('ion-ce');
      // Elsewhere, style sheets follow the device's setting. Ionic animates by script.
      const wantsLessMotion = document.defaultView?.matchMedia?.('(prefers-reduced-motion: reduce)').matches;
      initialize({ navAnimation, ...config, ...(wantsLessMotion && { animated: false }) });
    }),
  ]);
}
