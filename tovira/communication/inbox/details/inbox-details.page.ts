/*
 * Shows one inbox item inside the shared frame: data flows down from a ShownInboxItem through its
 * signals, while reload and person clicks go back up to it.
 */
import { Component } from '@angular/core';
import { InboxComponentsModule } from './inbox-components.module';
import { ShownInboxItem } from './shown-item';

@Component({
  selector: 'pell-inbox-details',
  imports: [InboxComponentsModule],
  template: `
    <pla-inbox-item-frame [shown]="shown">
      <pla-inbox-detail
        [itemDetails]="shown.item()"
        [isLoading]="shown.isLoading()"
        [isError]="shown.error()"
        (personClicked)="shown.goToProfile($event)"
        (reload)="shown.reload()" />
    </pla-inbox-item-frame>
  `,
})
export class InboxDetailsPage {
  /**
   * Has to be created in a field initializer or constructor, because ShownInboxItem calls inject()
   * itself.
   */
  protected readonly shown = new ShownInboxItem('details');
}
