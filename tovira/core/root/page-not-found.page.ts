import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { ListPlaceholderComponent } from '../../ui/list/list-placeholder.component';

/** Shown for URLs and page ids that the app doesn't have. */
@Component({
  selector: 'pla-page-not-found',
  host: { class: 'no-auth-page' },
  imports: [AppBarComponent, IonContent, IonHeader, ListPlaceholderComponent, TranslatePipe],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.error.somethingAwry' | translate" />
    </ion-header>
    <ion-content>
      <pla-list-placeholder icon="help" showAction lblActionButton="pellora.HomePageShort" (action)="navigation.home()">
        {{ 'mobile.common.serverError.404' | translate }}
      </pla-list-placeholder>
    </ion-content>
  `,
})
export class PageNotFoundPage {
  protected readonly navigation = inject(NavigationDataService);
}
