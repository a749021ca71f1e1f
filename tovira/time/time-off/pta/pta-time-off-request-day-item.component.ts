/*
 * Renders one day of a time-off request with its status and, if allowed, a checkbox. The parent
 * owns the ticks: it passes the current one in, and a change goes back out as an event without
 * being stored here. The day's status decides whether its box can be used, and also whose comment
 * is shown.
 */
import { Component, input, output } from '@angular/core';
import { ZuvCheckbox } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { PtaDayTimeRangePipe, PtaTimeOffRequestStatus } from './pta-request-status';
import type { PtaTimeOffDay, PtaTimeOffStatus } from './pta-time-off-api';

/** One day of a request, which can be ticked for a decision or a cancellation. */
@Component({
  selector: 'pta-time-off-request-day-item',
  imports: [PlaSharedModule, PtaDayTimeRangePipe, ZuvCheckbox],
  host: { role: 'listitem', '[class.is-last]': 'isLast()' },
  template: `
    @let shown = day();
    @if (!readOnly()) {
      <zuv-checkbox
        [checked]="!!selected()"
        [disabled]="!isSelectable(shown.status)"
        (zuvCheckboxChanged)="onChange($event.detail.checked === true)">
        <span class="pla-sr-only">{{ shown.date | plaDate: 'materialDate' }}</span>
      </zuv-checkbox>
    }
    <zuv-list-item tabindex="-1">
      <p class="zuv-line-primary">{{ shown.date | plaDate: 'materialDate' }}</p>
      @if (showType()) {
        <p class="zuv-line-tertiary">{{ shown.type.locName }}</p>
      }
      <p class="zuv-line-tertiary">
        {{ shown | ptaDayTimeRange: ('pta.pto.partial_day' | translate) : ('pta.pto.full_day' | translate) }}
      </p>
      @if (shown.payInAdv) {
        <p class="zuv-line-tertiary">
          {{ 'pta.form.mob_time_off_calendar.field_timeoff_details_pay_in_advance' | translate }}
        </p>
      }
      @if (showConclusionInfo()) {
        @if (shown.conclusionEmployeeApprover; as approver) {
          <p class="zuv-line-tertiary">{{ 'pta.pto.approver' | translate | plaLabelled: approver.fullname }}</p>
        }
        @if (getComment(); as comment) {
          <p class="zuv-line-tertiary">{{ 'pta.mob_comment' | translate | plaLabelled: comment }}</p>
        }
      }
      <pla-status slot="right" [tone]="status.STATUS_TONES[shown.status] ?? 'neutral'">{{
        status.STATUS_LABELS[shown.status] ?? shown.status | translate
      }}</pla-status>
    </zuv-list-item>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }

    zuv-checkbox {
      flex: none;
      width: auto;
      margin-inline-start: var(--zuv_ref_spacing_08);
    }

    zuv-list-item {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class PtaTimeOffRequestDayItemComponent {
  readonly day = input.required<PtaTimeOffDay>();
  /**
   * Removes the checkbox altogether, whereas a day whose status is not selectable keeps a disabled
   * one.
   */
  readonly readOnly = input(false);
  /**
   * Undefined counts as not ticked, so the parent need not hold an entry for each day.
   */
  readonly selected = input<boolean>();
  /**
   * The default is empty, which disables the box: a parent that wants ticks has to name the
   * statuses.
   */
  readonly selectableStatus = input<readonly PtaTimeOffStatus[]>([]);
  readonly isLast = input(false);
  /**
   * Shows the approver and the comment, each only if there is one.
   */
  readonly showConclusionInfo = input(false);
  /** If the days of the request are of several types. */
  readonly showType = input(false);
  readonly isChecked = output<boolean>();

  /**
   * In the template, a status without a label is shown as its raw value in a neutral tone.
   */
  protected readonly status = PtaTimeOffRequestStatus;

  protected isSelectable(status: PtaTimeOffStatus): boolean {
    return this.selectableStatus().includes(status);
  }

  protected onChange(isChecked: boolean): void {
    this.isChecked.emit(isChecked);
  }

  protected getComment(): string | undefined {
    // While the day is pending there is no decision to explain, so the employee's own comment is
    // shown. Any other status, including `CANCEL_PENDING`, shows the comment of the conclusion. An
    // empty comment leaves out the line.
    const { status, empComment, conclusionComment } = this.day();
    return status === 'PENDING' ? empComment : conclusionComment;
  }
}
