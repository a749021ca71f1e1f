/*
 * Sets up the frame, Ionic and the router for the application; with hash locations, the route
 * follows the `#`, so the web server doesn't receive it.
 */
import { ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { SenderName } from '@frame/contracts';
import { provideFrame } from '@frame/provide-frame';
import { provideIonicAngular } from '@ionic/angular';
import { routes } from './app.routes';
import { environment } from './environment';

export const appConfig: ApplicationConfig = {
  providers: [
    provideFrame(environment, { senderName: SenderName.ZUV_TOV }),
    provideIonicAngular(),
    provideRouter(routes, withHashLocation()),
  ],
};
