/*
 * Shows a day's status as lines, with the comments and replies below them as buttons cut to one
 * line. `getStatus` picks the branch: with errors, only their count is shown, and the
 * authorization, answer and replies are left out. A click on a button opens its whole text in a
 * popover that all of them share. The host is hidden by CSS as long as it contains no status line,
 * so a new kind of content without such a line would stay invisible.
 */
import { Component, computed, input, signal, viewChild } from '@angular/core';
import { ZuvPopover } from '@bindings/generated/elements';
import { countStatuses, type PtaWorkSummary } from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { injectEmployeeName } from '../forms/employee-name';
import { PtaStatusLineComponent } from '../pta-status-line.component';
import { getStatus, type DayStatus } from './day-status';

/**
 * Statuses without an entry, such as `STATUS_PENDING`, give undefined, and the template then skips
 * the answer and its comment.
 */
const ANSWERS: Partial<Record<DayStatus, string>> = {
  STATUS_REJECTED: 'pta.timesheets.emp_status_rejected',
  STATUS_APPROVED: 'pta.timesheets.emp_status_approved',
  STATUS_RESOLVED: 'pta.timesheets.emp_status_resolved',
};

/**
 * A day's errors, or its authorization, the employee's answer and the manager's replies. Empty for a day that is just
 * pending.
 */
@Component({
  selector: 'pta-day-status',
  imports: [PlaSharedModule, PtaStatusLineComponent, ZuvPopover],
  host: { class: 'pla-row' },
  template: `
    @let day = workSummary(); @let status = currentStatus();
    @if (status === 'STATUS_ERROR') {
      <pta-status-line kind="error">{{ 'pta.timesheets.status_error' | translate: counts() }}</pta-status-line>
    } @else if (status === 'STATUS_ERROR_PLURAL') {
      <pta-status-line kind="error">{{ 'pta.timesheets.status_error_plural' | translate: counts() }}</pta-status-line>
    } @else {
      @if (day.authorized) {
        <pta-status-line kind="done">{{ 'pta.mob_authorize' | translate }}</pta-status-line>
      }
      @if (answers[status]; as answer) {
        <pta-status-line [kind]="status === 'STATUS_REJECTED' ? 'rejected' : 'done'"
          >{{ day.timeAttestation?.lastUpdated | plaDate: 'MMM d' }} -
          {{ answer | translate: { name: employeeName() ?? ('pta.timesheets.you' | translate) } }}</pta-status-line
        >
        @if (status !== 'STATUS_APPROVED' && day.timeAttestation?.comment; as comment) {
          <button type="button" aria-haspopup="dialog" (click)="openPopover($event, comment)">{{ comment }}</button>
        }
      }
      @for (reply of day.attestMessage; track $index) {
        <pta-status-line kind="rejected"
          >{{ reply.replyDate | plaDate: 'MMM d' }} - {{ 'pta.timesheets.manager_reply' | translate }}</pta-status-line
        >
        @if (reply.message; as message) {
          <button type="button" aria-haspopup="dialog" (click)="openPopover($event, message)">{{ message }}</button>
        }
      }
    }
    <zuv-popover disableFullScreenOnBreakpoint positionStrategy="fixed"
      ><div class="whole">{{ popoverText() }}</div></zuv-popover
    >
  `,
  styles: `
    :host {
      display: block;
    }

    :host:not(:has(pta-status-line)) {
      display: none;
    }

    button {
      display: block;
      overflow: hidden;
      width: 100%;
      padding: var(--zuv_ref_spacing_04) 1.625rem;
      background: none;
      color: var(--pla-quiet);
      font: inherit;
      font-size: 0.875rem;
      text-align: start;
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    .whole {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class PtaDayStatusComponent {
  readonly workSummary = input.required<PtaWorkSummary>();

  /**
   * Without a name, the template says "you" in the user's language instead.
   */
  protected readonly employeeName = injectEmployeeName();
  /**
   * The popover stands outside the template's conditions, so it exists for every status. A
   * required query throws if it is read before the view has been created, so it is read only on a
   * click.
   */
  private readonly popover = viewChild.required(ZuvPopover);
  /**
   * Templates can only reach members of the class, not constants of the module.
   */
  protected readonly answers = ANSWERS;
  protected readonly currentStatus = computed(() => getStatus(this.workSummary()));
  /**
   * Passed to the translations as parameters, so that the error texts can include the number.
   */
  protected readonly counts = computed(() => countStatuses([this.workSummary()]));
  protected readonly popoverText = signal('');

  /**
   * The text is set before the popover opens, because it replaces that of the button clicked
   * before. `currentTarget` is the button that has the listener, and the browser clears it after
   * the event has been dispatched, so it has to be read right away and not after an `await`.
   */
  protected openPopover({ currentTarget }: Event, text: string): void {
    this.popoverText.set(text);
    void this.popover().present(currentTarget as HTMLElement);
  }
}
