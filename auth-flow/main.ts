/*
 * Starts the Angular app only when `takeSignInReturn` returns a truthy value for this window;
 * otherwise the imports are all that runs.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { shellBridge } from '@frame/contracts/injection-tokens';
import '@shell/common/auth-flow-page';
import { eventBusRequests } from '@shell/common/event-bus-requests';
import { defineCustomElements } from 'tembra/loader';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { takeSignInReturn } from '@session/auth';

if (takeSignInReturn(window)) {
  const bridge = { provide: shellBridge, useValue: eventBusRequests.zuvReady(window) };
  void defineCustomElements();
  // `bridge` comes last, so it wins if `appConfig` provides `shellBridge` too.
  bootstrapApplication(AppComponent, { providers: [...appConfig.providers, bridge] }).catch((error: unknown) =>
    console.error(error),
  );
}
