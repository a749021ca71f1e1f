import { enableProdMode } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { shellBridge } from '@frame/contracts/injection-tokens';
import { takeSignInReturn } from '@session/auth';
import { eventBusRequests } from '@shell/common/event-bus-requests';
import '@shell/common/page';
import 'tembra/first-icons';
import 'tembra/first-screen';
import { defineCustomElements } from 'tembra/start-loader';
import { timer } from 'rxjs';
import { appConfig } from './app.config';
import { environment } from './core/environment';
import { AppComponent } from './core/root/app.component';
import { moveRedirectIntoRoute } from './core/root/in-page-redirect';
import { defineLaterElements } from './core/start/later-elements';
import { reportStartFailure } from './core/start/start-failure';

// The sign-in shares these with later screens, so each would be a small file of its own. Here they weigh far less.
export {
  ZuvAssistiveMessage,
  ZuvCarousel,
  ZuvInput,
  ZuvInputContainer,
  ZuvLabel,
  ZuvSlide,
} from '@bindings/generated/elements';

/** After the app's start, in milliseconds. */
const PRELOAD_DELAY = 2000;

async function start(): Promise<void> {
  if (!takeSignInReturn(window)) return;
  const bridge = { provide: shellBridge, useValue: eventBusRequests.zuvReady(window) };
  if (environment.production) enableProdMode();
  await defineCustomElements();
  moveRedirectIntoRoute(window);
  // For dialogs that open above the first screen; a failure is tried again with the next area.
  for (const type of ['pointerdown', 'keydown']) {
    addEventListener(type, () => void defineLaterElements().catch(() => undefined), { once: true, capture: true });
  }
  const { injector } = await bootstrapApplication(AppComponent, { providers: [...appConfig.providers, bridge] });
  document.documentElement.classList.add('hydrated');
  timer(PRELOAD_DELAY).subscribe(() => {
    import('./preload-pages').then(({ preloadPages }) => preloadPages(injector)).catch(() => undefined);
  });
}

start().catch((error: unknown) => reportStartFailure(error));
