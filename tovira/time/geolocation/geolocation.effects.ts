/*
 * Turns a PresentSoftPermissionAsk into an alert that explains why the feature needs the location,
 * then leads on to the permission prompt or the app's settings. The reducer marks the prompt as
 * open as soon as the ask is dispatched, so a finished, declined or failed `enroll` has to end in
 * EnrollmentModalClosed; otherwise whatever waits for the prompt would go on waiting.
 */
import { Injectable, inject, makeEnvironmentProviders } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { holdsUserData } from '@frame/state';
import { AlertController } from '@frame/ui/overlays';
import { Actions, createEffect, ofType, provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { exhaustMap, map } from 'rxjs';
import { EnrollmentModalClosed, PresentSoftPermissionAsk, geolocationFeature } from './geolocation.slice';
import { GeolocationService } from './geolocation.service';

@Injectable()
export class GeolocationEffects {
  private readonly actions = inject(Actions);
  private readonly geolocation = inject(GeolocationService);
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);

  /** Stays open in the store until the user has also answered the phone's own permission prompt. */
  readonly presentSoftPermissionAsk$ = createEffect(() =>
    this.actions.pipe(
      ofType(PresentSoftPermissionAsk),
      exhaustMap(({ payload }) =>
        this.enroll(payload.forFeatureToken).catch((error: unknown) =>
          this.logger.warn('GeolocationEffects: could not ask for the location', { error }),
        ),
      ),
      map(() => EnrollmentModalClosed()),
    ),
  );

  /**
   * While this promise is pending, exhaustMap drops further asks, so two quick ones open one alert
   * and end in one closing action. A rejection is caught and logged in the effect, which keeps the
   * stream alive.
   */
  private async enroll(forFeatureToken: string): Promise<void> {
    const text = (key: string) => this.translation.instant(key, { feature: this.translation.instant(forFeatureToken) });
    // The phone asks only once. After a refusal only its settings can change the answer.
    const wasRefused = (await this.geolocation.readSettings()).permission === 'denied';
    // The refusal is read before the alert exists, so that the label of the confirm button and the
    // step taken after it agree.
    const alert = await this.alerts.create({
      header: text('mobile.location.permissions.title'),
      message: `${text('mobile.location.permissions.requiredForFeature')} ${text('mobile.location.permissions.usageDetails')}`,
      buttons: [
        { text: text('mobile.location.permissions.action.notNow'), role: 'cancel' },
        {
          text: text(wasRefused ? 'mobile.punch.settings.button' : 'mobile.location.permissions.action.shareLocation'),
          role: 'confirm',
        },
      ],
    });
    await alert.present();
    // Closing the alert without the confirm button counts as "not now": nothing is requested.
    if ((await alert.onDidDismiss()).role !== 'confirm') return;
    await (wasRefused ? this.geolocation.openSettings('application_details') : this.geolocation.requestPermission());
  }
}

export const provideGeolocation = () =>
  makeEnvironmentProviders([
    provideState(geolocationFeature),
    holdsUserData(geolocationFeature.name),
    provideEffects(GeolocationEffects),
  ]);
