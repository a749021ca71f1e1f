/*
 * Fills the shared placeholder with a fixed icon and text, and its button calls the navigation
 * service. As neither `showRetry` nor `failed` is set, the message is a status, not an alert.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { ListPlaceholderComponent } from './list-placeholder.component';

/** Says that there is no such page or record, and leads home. */
@Component({
  selector: 'pla-not-found-message',
  imports: [ListPlaceholderComponent, TranslatePipe],
  template: `
    <pla-list-placeholder icon="help" showAction lblActionButton="pellora.HomePageShort" (action)="navigation.home()">
      {{ 'mobile.common.serverError.404' | translate }}
    </pla-list-placeholder>
  `,
})
export class NotFoundMessageComponent {
  /**
   * Not private, because the template calls `home()` on it.
   */
  protected readonly navigation = inject(NavigationDataService);
}
