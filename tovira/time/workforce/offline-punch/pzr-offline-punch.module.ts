/*
 * Brings together the state, the effects, geolocation and the modal controller that offline
 * punches need. `forRoot` adds the stream that says whether the network is gone, which the form
 * can't do without, so the module has to be set up through it or together with
 * `getPzrOfflinePunchProviders`.
 */
import { NgModule, type FactorySansProvider, type ModuleWithProviders, type Provider } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { ModalController } from '@frame/ui/overlays';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { of } from 'rxjs';
import { provideGeolocation } from '../../geolocation/geolocation.effects';
import { offlinePunchFeature } from './offline-punch.slice';
import { isAppOffline$ } from './offline-punch.service';
import { PzrOfflinePunchEffects } from './pzr-offline-punch.effects';

interface PzrOfflinePunchConfiguration {
  isAppOfflineFactoryProvider?: FactorySansProvider;
}

export function getPzrOfflinePunchProviders(configuration: PzrOfflinePunchConfiguration = {}): Provider[] {
  // A given factory replaces the fallback as a whole. Without one, the stream is a constant false:
  // the app counts as online and uploads aren't held back.
  return [{ provide: isAppOffline$, ...(configuration.isAppOfflineFactoryProvider ?? { useValue: of(false) }) }];
}

@NgModule({
  providers: [
    // Provided here so that its modals can inject `isAppOffline$`.
    ModalController,
    provideGeolocation(),
    provideState(offlinePunchFeature),
    holdsUserData(offlinePunchFeature.name),
    provideEffects(PzrOfflinePunchEffects),
  ],
})
export class PzrOfflinePunchModule {
  static forRoot(configuration?: PzrOfflinePunchConfiguration): ModuleWithProviders<PzrOfflinePunchModule> {
    return { ngModule: PzrOfflinePunchModule, providers: getPzrOfflinePunchProviders(configuration) };
  }
}
