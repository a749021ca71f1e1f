/*
 * Shows one unified inbox item inside the shared frame, with a ShownInboxItem as the source of its
 * data and the target of its reloads.
 */
import { Component } from '@angular/core';
import { InboxComponentsModule } from './inbox-components.module';
import { ShownInboxItem } from './shown-item';

@Component({
  selector: 'pell-unified-inbox-details',
  imports: [InboxComponentsModule],
  template: `
    <pla-inbox-item-frame [shown]="shown">
      <pla-unified-inbox-detail
        [itemDetails]="shown.item()"
        [isLoading]="shown.isLoading()"
        [isError]="shown.error()"
        (reload)="shown.reload()" />
    </pla-inbox-item-frame>
  `,
})
export class UnifiedInboxDetailsPage {
  /**
   * The kind decides which API the effects load the item from.
   */
  protected readonly shown = new ShownInboxItem('unifiedInboxDetails');
}
