import { enableProdMode } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { takeSignInReturn } from '@auth-flow/auth';
import '@shell/common/page';
import 'tembra/first-screen';
import { defineCustomElements } from 'tembra/loader';
import { appConfig } from './app.config';
import { environment } from './core/environment';
import { AppComponent } from './core/root/app.component';
import { moveRedirectIntoRoute } from './core/root/in-page-redirect';
import { reportStartFailure } from './core/start/start-failure';

async function start(): Promise<void> {
  if (!takeSignInReturn(window)) return;
  moveRedirectIntoRoute(window);
  if (environment.production) enableProdMode();
  await defineCustomElements();
  await bootstrapApplication(AppComponent, appConfig);
  document.documentElement.classList.add('hydrated');
}

start().catch((error: unknown) => reportStartFailure(error));
