import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { AppBarComponent } from '@tovira/ui/app-bar/app-bar.component';
import { NoPermissionMessageComponent } from '@tovira/ui/list/no-permission-message.component';

/** A complete page, including its header, for users without permission to open the one they requested. */
@Component({
  selector: 'pla-no-permission',
  imports: [AppBarComponent, IonContent, IonHeader, NoPermissionMessageComponent, TranslatePipe],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.error.somethingAwry' | translate" />
    </ion-header>
    <ion-content>
      <pla-no-permission-message />
    </ion-content>
  `,
  styles: ':host(:not(.ion-page)) { display: contents; }',
})
export class NoPermissionComponent {}
