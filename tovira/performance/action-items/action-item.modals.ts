import { Component, input } from '@angular/core';
import type { PerformanceUser } from '../core';
import { ActionItemFormComponent } from './action-item-form.component';
import type { ActionItem } from './action-items-api';

@Component({
  selector: 'pla-action-item-add-modal',
  imports: [ActionItemFormComponent],
  template: '<pla-action-item-form [currentPersonId]="currentPersonId()" [participant]="participant()" />',
})
export class ActionItemAddModal {
  readonly currentPersonId = input.required<string>();
  readonly participant = input.required<PerformanceUser>();
}

@Component({
  selector: 'pla-action-item-edit-modal',
  imports: [ActionItemFormComponent],
  template: `
    <pla-action-item-form
      [currentPersonId]="currentPersonId()"
      [participant]="participant()"
      [actionItem]="actionItem()"
      [namesParticipant]="!fromMyActionItemsPage()" />
  `,
})
export class ActionItemEditModal {
  readonly currentPersonId = input.required<string>();
  readonly participant = input.required<PerformanceUser>();
  readonly actionItem = input.required<ActionItem>();
  /** Opened from the items with one person, whom that page has named already. */
  readonly fromMyActionItemsPage = input(false);
}
