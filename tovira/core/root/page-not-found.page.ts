import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { NotFoundMessageComponent } from '../../ui/list/not-found-message.component';

/** Shown for URLs and page ids that the app doesn't have. */
@Component({
  selector: 'pla-page-not-found',
  host: { class: 'no-auth-page' },
  imports: [AppBarComponent, IonContent, IonHeader, NotFoundMessageComponent, TranslatePipe],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.error.somethingAwry' | translate" />
    </ion-header>
    <ion-content>
      <pla-not-found-message />
    </ion-content>
  `,
})
export class PageNotFoundPage {}
