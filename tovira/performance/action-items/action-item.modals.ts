/*
 * Wraps the action item form in two modals, one to add an item and one to edit it, which pass
 * their inputs on to the form.
 */
import { Component, Input } from '@angular/core';
import type { PerformanceUser } from '../core';
import { ActionItemFormComponent } from './action-item-form.component';
import type { ActionItem } from './action-items-api';

@Component({
  selector: 'pla-action-item-add-modal',
  imports: [ActionItemFormComponent],
  template: '<pla-action-item-form [currentPersonId]="currentPersonId" [participant]="participant" />',
})
export class ActionItemAddModal {
  /**
   * Whoever opens the modal sets the inputs, so they have no value in the constructor yet.
   */
  @Input({ required: true }) currentPersonId!: string;
  @Input({ required: true }) participant!: PerformanceUser;
}

/**
 * `namesParticipant` is the opposite of `fromMyActionItemsPage`, so it is true unless the opener
 * says otherwise.
 */
@Component({
  selector: 'pla-action-item-edit-modal',
  imports: [ActionItemFormComponent],
  template: `
    <pla-action-item-form
      [currentPersonId]="currentPersonId"
      [participant]="participant"
      [actionItem]="actionItem"
      [namesParticipant]="!fromMyActionItemsPage" />
  `,
})
export class ActionItemEditModal {
  @Input({ required: true }) currentPersonId!: string;
  @Input({ required: true }) participant!: PerformanceUser;
  /**
   * The add modal gives the form no item.
   */
  @Input({ required: true }) actionItem!: ActionItem;
  /** Set if the form is opened from the items with one person, whose name that page already shows. */
  @Input() fromMyActionItemsPage = false;
}
