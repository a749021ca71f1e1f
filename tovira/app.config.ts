import { ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { SenderName } from '@frame/contracts';
import { authNCallbackPage, pageRegistry } from '@frame/navigation';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { provideIonicAngular } from '@ionic/angular';
import { routes } from './core/app.routes';
import { environment } from './core/environment';
import { texts } from './texts';

export const appConfig: ApplicationConfig = {
  providers: [
    provideFrame(environment, { senderName: SenderName.ZUV_TOV, texts }),
    provideIonicAngular(),
    provideRouter(routes, withHashLocation()),
    provideNavigation([...pageRegistry, authNCallbackPage]),
  ],
};
