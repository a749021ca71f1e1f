import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { StatusComponent, type StatusTone } from '@tovira/ui/display/status.component';

export const REQUEST_STATUSES: Record<string, { key: string; tone: StatusTone } | undefined> = {
  Pending: { key: 'mobile.time.timeoff.status.pending', tone: 'warning' },
  Modified: { key: 'mobile.time.timeoff.status.modified', tone: 'warning' },
  'Cancellation pending': { key: 'mobile.time.timeoff.status.cancellationPending', tone: 'warning' },
  Approved: { key: 'pellora.Approved', tone: 'success' },
  Denied: { key: 'pellora.Denied', tone: 'danger' },
  Cancelled: { key: 'pellora.Cancelled', tone: 'neutral' },
};

/** How a request stands. A status that the app does not know shows as the server words it. */
@Component({
  selector: 'pla-time-off-status',
  imports: [StatusComponent, TranslatePipe],
  template: `
    @if (known(); as known) {
      <pla-status [tone]="known.tone">{{ known.key | translate }}</pla-status>
    } @else {
      <pla-status>{{ status() }}</pla-status>
    }
  `,
})
export class RequestStatusComponent {
  readonly status = input.required<string>();

  protected readonly known = computed(() => REQUEST_STATUSES[this.status()]);
}
