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
import { initialize, type IonicConfig } from '@ionic/core/components';
import { fromEvent, merge, take } from 'rxjs';
import { loadOverlays } from './overlays';

/**
 * What `provideIonicAngular` does, without its controllers: they would bring the code of all overlays along with the
 * app's start. Ours are in "overlays.ts".
 */
export function providePageKit(config: IonicConfig = {}): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideComponentInputBinding(),
    AngularDelegate,
    // A page opened from one of its own kind is a page of its own: it reads the parameters in its address once.
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    // Else the end of each spinner takes its styles out of the page, and all of the page is matched against the rest.
    { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
    provideAppInitializer(() => {
      const document = inject(DOCUMENT);
      document.documentElement.classList.add('ion-ce');
      initialize(config);
      // Whoever begins to use the app may lose the network later, and must still be told so.
      merge(...['pointerdown', 'keydown'].map(name => fromEvent(document, name, { capture: true, passive: true })))
        .pipe(take(1))
        .subscribe(() => void loadOverlays());
    }),
  ]);
}
