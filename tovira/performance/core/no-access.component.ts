import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** The whole page for a user without the right to a feature. */
@Component({
  selector: 'pla-performance-no-access',
  imports: [PlaSharedModule],
  host: { class: 'ion-page' },
  template: `
    <ion-header><pla-app-bar defaultHref="/home" [pageTitle]="pageTitle()" /></ion-header>
    <ion-content>
      <pla-list-placeholder icon="lock">
        <p>{{ 'mobile.perf.noAccess' | translate }}</p>
      </pla-list-placeholder>
    </ion-content>
  `,
})
export class PerformanceNoAccessComponent {
  readonly pageTitle = input.required<string>();
}
