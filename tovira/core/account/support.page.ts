import { Component } from '@angular/core';
import { SupportDetailsComponent } from '@frame/ui';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';

/** Shows the code that support needs to find this device's log entries. */
@Component({
  selector: 'pla-support-page',
  host: { class: 'no-auth-page' },
  imports: [AppBarComponent, IonContent, IonHeader, SupportDetailsComponent, TranslatePipe],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.support.support' | translate" />
    </ion-header>
    <ion-content><pla-support-details /></ion-content>
  `,
})
export class SupportPage {}
