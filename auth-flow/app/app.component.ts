import { Component, DOCUMENT, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { first } from 'rxjs';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet],
  template: '<ion-app><ion-router-outlet /></ion-app>',
})
export class AppComponent {
  constructor() {
    // `index.html` shows a splash screen until the app is ready. The post-logon page removes it by itself.
    const splash = inject(DOCUMENT).getElementById('splash');
    inject(Router)
      .events.pipe(first(event => event instanceof NavigationEnd && !/home|post-logon/.test(event.urlAfterRedirects)))
      .subscribe(() => splash?.remove());
  }
}
