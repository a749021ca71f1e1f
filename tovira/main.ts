import { bootstrapApplication } from '@angular/platform-browser';
import { takeSignInReturn } from '@auth-flow/auth';
import '@shell/common/page';
import { AppComponent } from './core/root/app.component';
import { appConfig } from './app.config';

if (takeSignInReturn(window)) {
  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
}
