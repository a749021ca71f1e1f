import {
  DOCUMENT,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize, type IonicConfig } from '@ionic/core/components';
import { fromEvent, merge, take } from 'rxjs';
import { AlertController, LoadingController, ModalController, ToastController } from './overlays';

/**
 * What `provideIonicAngular` does, without its controllers: they would bring every overlay's code along with the app's
 * start. Ours are in `overlays.ts`.
 */
export function providePageKit(config: IonicConfig = {}): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideComponentInputBinding(),
    AngularDelegate,
    provideAppInitializer(() => {
      const document = inject(DOCUMENT);
      document.documentElement.classList.add('ion-ce');
      initialize(config);
      loadOverlaysOnFirstUse(document);
    }),
  ]);
}

/** A message that the network is gone can't be fetched then: whoever begins to use the app gets the overlays too. */
function loadOverlaysOnFirstUse(document: Document): void {
  const overlays = [
    inject(AlertController),
    inject(LoadingController),
    inject(ModalController),
    inject(ToastController),
  ];
  merge(...['pointerdown', 'keydown'].map(name => fromEvent(document, name, { capture: true, passive: true })))
    .pipe(take(1))
    // Without an answer the overlay itself asks again.
    .subscribe(() => void Promise.allSettled(overlays.map(overlay => overlay.load())));
}
