import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { ListPlaceholderComponent } from './list-placeholder.component';

/** Says that the user has no permission to view the page, and leads home. */
@Component({
  selector: 'pla-no-permission-message',
  imports: [ListPlaceholderComponent, TranslatePipe],
  template: `
    <pla-list-placeholder icon="lock" showAction lblActionButton="pellora.HomePageShort" (action)="navigation.home()">
      {{ 'mobile.http.noPermission' | translate }}
    </pla-list-placeholder>
  `,
})
export class NoPermissionMessageComponent {
  protected readonly navigation = inject(NavigationDataService);
}
