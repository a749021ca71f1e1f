import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** The frame of a request's detail. Each product opens its requests on a page of its own. */
@Component({
  selector: 'pla-requests-detail-page',
  imports: [PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/time-off" [pageTitle]="'pellora.Requests' | translate" />
    </ion-header>
    <ion-content>
      <pla-content-area>
        <p class="pla-note">{{ 'mobile.time.timeoff.content' | translate }}</p>
      </pla-content-area>
    </ion-content>
  `,
})
export class RequestsDetailPage {}
