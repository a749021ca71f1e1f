import { inject, type ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { signInAppIsReady$ } from '@auth-flow/app/app-is-ready';
import { localAuthEnrollmentPage, provideAuth } from '@auth-flow/auth';
import { showSupportModal } from '@auth-flow/login/login-inputs';
import { provideTenant } from '@auth-flow/tenant/provide-tenant';
import { SenderName, onAppIsReady$ } from '@frame/contracts';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { ModalController } from '@frame/ui/overlays';
import { providePageKit } from '@frame/ui/provide-page-kit';
import { routes } from './app.routes';
import { environment } from './core/environment';
import { provideCore } from './core/provide-core';
import { loggerStreams } from './core/state/logger-streams';
import { pages } from './pages';
import { texts } from './start-texts';

// Files of the sign-in, not its doors: through a door its screens would come along with the app's start.
export const appConfig: ApplicationConfig = {
  providers: [
    provideFrame(environment, { senderName: SenderName.ZUV_TOV, texts, logger: loggerStreams }),
    providePageKit(),
    provideRouter(routes, withHashLocation()),
    provideNavigation(pages),
    provideTenant(),
    provideAuth(),
    provideCore(),
    { provide: onAppIsReady$, useFactory: signInAppIsReady$ },
    {
      provide: localAuthEnrollmentPage,
      useValue: () => import('@auth-flow/login/local-auth-enrollment.page').then(file => file.LocalAuthEnrollmentPage),
    },
    {
      provide: showSupportModal,
      useFactory: () => {
        const modalController = inject(ModalController);
        return async () => {
          const { SupportModalComponent } = await import('@frame/ui/support-modal.component');
          const modal = await modalController.create({ component: SupportModalComponent });
          await modal.present();
        };
      },
    },
  ],
};
