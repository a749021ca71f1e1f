/*
 * Draws single rows for the lists of requests and accruals. Both components only display the
 * record they are given: they hold no state and dispatch nothing, so loading and paging stay with
 * the list around them.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { RequestStatusComponent } from '../request-status.component';
import { CoreAmountPipe } from './core-amount.pipe';
import type { CoreTimeOffAccrual, CoreTimeOffRequestRecord } from './core-time-off-api';

/**
 * The amount pipe gets no type here because requests are counted in hours, its default. The whole
 * record goes to the date range pipe, and the line for notes is left out when they are absent or
 * empty.
 */
@Component({
  selector: 'core-time-off-request-list-item',
  imports: [CoreAmountPipe, PlaSharedModule, RequestStatusComponent],
  template: `
    <zuv-list-item tabindex="-1">
      <p class="zuv-line-primary">{{ request() | plaDateRange }}</p>
      <p class="zuv-line-tertiary">{{ request().planName }} · {{ request().hoursRequested | coreAmount }}</p>
      @if (request().notes; as notes) {
        <p class="zuv-line-tertiary">{{ notes }}</p>
      }
      <pla-time-off-status slot="right" [status]="request().status" />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class CoreTimeOffRequestListItemComponent {
  readonly request = input.required<CoreTimeOffRequestRecord>();
}

/**
 * Accruals may be hours or money, so the plan type must be passed to the amount pipe; without it,
 * money would read as hours.
 */
@Component({
  selector: 'core-time-off-accrual-list-item',
  imports: [CoreAmountPipe, PlaSharedModule],
  template: `
    <zuv-list-item tabindex="-1">
      <p class="zuv-line-primary">{{ accrual().planName }}</p>
      <p class="zuv-line-tertiary">{{ accrual().date | plaDate }}</p>
      <span slot="right" class="pla-number">{{ accrual().amount | coreAmount: accrual().type }}</span>
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class CoreTimeOffAccrualListItemComponent {
  readonly accrual = input.required<CoreTimeOffAccrual>();
}
