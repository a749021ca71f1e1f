import { bootstrapApplication } from '@angular/platform-browser';
import '@shell/common/auth-flow-page';
import { defineCustomElements } from 'tembra/loader';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { takeSignInReturn } from '@session/auth';

if (takeSignInReturn(window)) {
  void defineCustomElements();
  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
}
