import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { ShownInboxItem } from './shown-item';

/** What the detail pages share: the app bar with the item's actions, and a message when no item is named. */
@Component({
  selector: 'pla-inbox-item-frame',
  imports: [PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/inbox" [pageTitle]="'mobile.tabs.inbox' | translate" [actions]="shown().actions()" />
    </ion-header>
    <ion-content>
      @if (shown().selfHref()) {
        <ng-content />
      } @else {
        <pla-list-placeholder>{{ 'mobile.inbox.noItem' | translate }}</pla-list-placeholder>
      }
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class InboxItemFrameComponent {
  readonly shown = input.required<ShownInboxItem>();
}
