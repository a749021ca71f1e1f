import { enableProdMode } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { environment } from './environment';
import { provideHandler } from './provide-handler';
import { ToviraHandler } from './tovira-handler';

/** The main product's handler: an app without a screen, which starts itself in the drawer's page. */
async function start(): Promise<void> {
  if (environment.production) enableProdMode();
  const app = await createApplication({ providers: [provideHandler()] });
  await app.injector.get(ToviraHandler).start();
}

start().catch((error: unknown) => console.error('The main product’s handler could not start.', error));
