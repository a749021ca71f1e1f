import { HTTP_INTERCEPTORS } from '@angular/common/http';
import { ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { SenderName } from '@frame/contracts';
import { PkceMockResponseInterceptor } from '@frame/http';
import { authNCallbackPage, pageRegistry } from '@frame/navigation';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { provideIonicAngular } from '@ionic/angular';
import { provideAuth } from '../auth';
import { provideTenant } from '../tenant';
import { routes } from './app.routes';
import texts from '../texts.en.json';
import { environment } from './environment';

export const appConfig: ApplicationConfig = {
  providers: [
    provideFrame(environment, { senderName: SenderName.ZUV_AUTH_FLOW, texts }),
    { provide: HTTP_INTERCEPTORS, multi: true, useClass: PkceMockResponseInterceptor },
    provideIonicAngular(),
    provideRouter(routes, withHashLocation()),
    provideNavigation([...pageRegistry, authNCallbackPage]),
    provideTenant(),
    provideAuth(),
  ],
};
