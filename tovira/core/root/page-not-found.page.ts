import { Component, inject } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

/** Where addresses and pages lead that the app does not have. */
@Component({
  selector: 'pla-page-not-found',
  host: { class: 'no-auth-page' },
  imports: [IonBackButton, IonButtons, IonContent, IonHeader, IonTitle, IonToolbar, TranslatePipe, ZuvButton],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start"><ion-back-button defaultHref="/home" /></ion-buttons>
        <ion-title data-page-title>{{ 'mobile.error.somethingAwry' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding">
      <p>{{ 'mobile.common.serverError.404' | translate }}</p>
      <zuv-button (zuvMenuTrigger)="navigation.home()">{{ 'pellora.HomePageShort' | translate }}</zuv-button>
    </ion-content>
  `,
})
export class PageNotFoundPage {
  protected readonly navigation = inject(NavigationDataService);
}
