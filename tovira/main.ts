import { bootstrapApplication } from '@angular/platform-browser';
import '@shell/common/page';
import { AppComponent } from './core/root/app.component';
import { appConfig } from './app.config';

bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
