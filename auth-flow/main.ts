import { bootstrapApplication } from '@angular/platform-browser';
import '@shell/common/auth-flow-page';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { takeSignInReturn } from './auth';

if (takeSignInReturn(window)) {
  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
}
