/*
 * Fills the tokens for the enrollment page and the support view with functions that import their
 * components on demand, so that neither is loaded with the sign-in itself.
 */
import { inject, makeEnvironmentProviders } from '@angular/core';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { localAuthEnrollmentPage } from '@session/auth/auth.effects';
import { showSupportModal } from './login-inputs';

/** The overlays of the sign-in. Each is loaded when it is first used. */
export const provideLoginOverlays = () =>
  makeEnvironmentProviders([
    {
      provide: localAuthEnrollmentPage,
      // Gives the class, not an instance; the token's user has to open it.
      useValue: () => import('./local-auth-enrollment.page').then(file => file.LocalAuthEnrollmentPage),
    },
    {
      provide: showSupportModal,
      useFactory: () => {
        // Injected here because the function below runs later, outside an injection context.
        const modalController = inject(ModalController);
        return oneAtATime(async () => {
          const { SupportModalComponent } = await import('@frame/ui/support-modal.component');
          const modal = await modalController.create({ component: SupportModalComponent });
          await modal.present();
        });
      },
    },
  ]);
