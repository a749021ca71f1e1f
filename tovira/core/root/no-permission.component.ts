import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { AppBarComponent } from '@tovira/ui/app-bar/app-bar.component';
import { ListPlaceholderComponent } from '@tovira/ui/list/list-placeholder.component';

/** A complete page, including its header, for users without permission to open the one they requested. */
@Component({
  selector: 'pla-no-permission',
  imports: [AppBarComponent, IonContent, IonHeader, ListPlaceholderComponent, TranslatePipe],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.error.somethingAwry' | translate" />
    </ion-header>
    <ion-content>
      <pla-list-placeholder icon="lock" showAction lblActionButton="pellora.HomePageShort" (action)="navigation.home()">
        {{ 'mobile.http.noPermission' | translate }}
      </pla-list-placeholder>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class NoPermissionComponent {
  protected readonly navigation = inject(NavigationDataService);
}
