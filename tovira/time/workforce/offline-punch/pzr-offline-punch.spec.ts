import { TestBed } from '@angular/core/testing';
import { LoggerService, ShowToastLocalized } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { ModalController } from '@frame/ui/overlays';
import { Actions, EffectsModule, ofType } from '@ngrx/effects';
import { Store, StoreModule } from '@ngrx/store';
import { AuthDataService } from '@tovira/core/session';
import { NEVER, firstValueFrom } from 'rxjs';
import { GeolocationService } from '../../geolocation/geolocation.service';
import { PzrConnectionService } from '../frame/pzr-connection.service';
import { PzrPluginService } from '../pzr-plugin.service';
import { OfflinePersonService } from './offline-person.service';
import { PresentOfflinePunchModal, offlinePunchFeature } from './offline-punch.slice';
import { PzrOfflinePunchEffects } from './pzr-offline-punch.effects';

test('the user is told when the form for an offline punch does not open', async () => {
  const unused = [DialogService, GeolocationService, OfflinePersonService, PzrPluginService, TranslationService];
  TestBed.configureTestingModule({
    imports: [
      StoreModule.forRoot({ [offlinePunchFeature.name]: offlinePunchFeature.reducer }),
      EffectsModule.forRoot([PzrOfflinePunchEffects]),
    ],
    providers: [
      ...unused.map(provide => ({ provide, useValue: {} })),
      { provide: AuthDataService, useValue: { getIsLoggedIn: () => NEVER, onLogoutOrTenantCleared: () => NEVER } },
      { provide: PzrConnectionService, useValue: { connected$: NEVER, connect: () => new Promise(() => undefined) } },
      { provide: ModalController, useValue: { create: () => Promise.reject(new Error('no files')) } },
      { provide: LoggerService, useValue: { error: vi.fn() } },
    ],
  });
  const told = firstValueFrom(TestBed.inject(Actions).pipe(ofType(ShowToastLocalized)));
  TestBed.inject(Store).dispatch(PresentOfflinePunchModal());
  expect((await told).payload.translationKey).toBe('mobile.core.error');
});
