/*
 * Shows the status of a time off request as a coloured label. The status is looked up by name in
 * REQUEST_STATUSES, which gives a translation key and a tone; the template falls back to the plain
 * text if there is no entry.
 */
import { Component, computed, input } from '@angular/core';
import { memberOf } from '@frame/http/lenient-reading';
import { TranslatePipe } from '@frame/language';
import { STATUS_TONES, StatusComponent, type StatusTone } from '@tovira/ui/display/status.component';

/**
 * The three statuses that wait for a decision share the pending tone. The type admits undefined
 * because a server may send a name that has no entry.
 */
export const REQUEST_STATUSES: Record<string, { key: string; tone: StatusTone } | undefined> = {
  Pending: { key: 'mobile.time.timeoff.status.pending', tone: STATUS_TONES.pending },
  Modified: { key: 'mobile.time.timeoff.status.modified', tone: STATUS_TONES.pending },
  'Cancellation pending': { key: 'mobile.time.timeoff.status.cancellationPending', tone: STATUS_TONES.pending },
  Approved: { key: 'pellora.Approved', tone: STATUS_TONES.approved },
  Denied: { key: 'pellora.Denied', tone: STATUS_TONES.denied },
  Cancelled: { key: 'pellora.Cancelled', tone: STATUS_TONES.cancelled },
};

/** The status of a request. A status that the app doesn't know is shown as the server sent it. */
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

  /**
   * Asks memberOf about one name at a time, so that its way of comparing decides what matches, and
   * then uses the table's own spelling for the lookup. A direct lookup would need the exact
   * spelling.
   */
  protected readonly known = computed(() => {
    const name = Object.keys(REQUEST_STATUSES).find(name => memberOf({ name }, this.status()));
    return name === undefined ? undefined : REQUEST_STATUSES[name];
  });
}
