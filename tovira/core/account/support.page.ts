import { Component } from '@angular/core';
import { SupportDetailsComponent } from '@frame/ui';
import { TranslatePipe } from '@frame/language';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { BackToShellDirective } from '../../ui/app-bar/back-to-shell.directive';

/** The code under which support finds what the app has logged. */
@Component({
  selector: 'pla-support-page',
  host: { class: 'no-auth-page' },
  imports: [
    BackToShellDirective,
    IonBackButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    SupportDetailsComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start"><ion-back-button defaultHref="/home" /></ion-buttons>
        <ion-title data-page-title>{{ 'mobile.support.support' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content><pla-support-details /></ion-content>
  `,
})
export class SupportPage {}
