/*
 * Shows a request's summary and its days, and turns ticks into a record of day ids that it shares
 * with its parent. Each day item reports a change, this component writes a new record to the
 * two-way model, and the items and the action to select everything follow from it. Which days
 * count as selectable depends on the statuses that the parent passes in.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PtaTimeOffPageEntered } from '../../pta';
import { PtaTimeOffRequestStatus } from './pta-request-status';
import { typesOf, type PtaTimeOffRequest, type PtaTimeOffStatus } from './pta-time-off-api';
import { injectPermissionsFailed } from './pta-time-off-balances';
import { PtaTimeOffRequestDayItemComponent } from './pta-time-off-request-day-item.component';

/** What a request is for, and its days, which can be ticked. Its content begins the first card. */
@Component({
  selector: 'pta-time-off-request-details',
  imports: [PlaSharedModule, PtaTimeOffRequestDayItemComponent],
  template: `
    @let shown = request();
    <div class="pla-surface pla-divided">
      <ng-content />
      <pla-detail inline [label]="typesOf(shown)">{{ status.dateFromTo(shown) | plaDateRange }}</pla-detail>
      @if (shown.days[0].reason?.locName; as reason) {
        <pla-detail inline [label]="'pta.pto.reason' | translate">{{ reason }}</pla-detail>
      }
      <pla-detail inline [label]="'pta.pto.submitted' | translate">{{ status.submitDate(shown) | plaDate }}</pla-detail>
    </div>
    <pla-section-heading [label]="'pta.pto.days_requested' | translate" [actions]="actions()" />
    <div class="pla-surface pla-divided" role="list">
      @for (day of shown.days; track day.id) {
        <pta-time-off-request-day-item
          [readOnly]="readOnly()"
          [day]="day"
          [selected]="checkBoxes()[day.id]"
          [selectableStatus]="selectableStatus()"
          [isLast]="$last"
          [showConclusionInfo]="true"
          [showType]="typesOf(shown) !== day.type.locName"
          (isChecked)="tick(day.id, $event)" />
      }
    </div>
    @if (hasFailed()) {
      <pla-list-placeholder showRetry (retry)="loadPermissions()">{{
        'mobile.core.error' | translate
      }}</pla-list-placeholder>
    }
  `,
  styles: ':host { display: block; }',
})
export class PtaTimeOffRequestDetailsComponent {
  private readonly store = inject(Store);

  /**
   * The reason in the summary is taken from the first day, so `days` must not be empty.
   */
  readonly request = input.required<PtaTimeOffRequest>();
  readonly readOnly = input(false);
  readonly selectableStatus = input<readonly PtaTimeOffStatus[]>([]);
  /** Whether a day is ticked, by its id. */
  readonly checkBoxes = model.required<Record<number, boolean | undefined>>();

  protected readonly status = PtaTimeOffRequestStatus;
  /**
   * Also decides whether the days show their type. With one type the joined text "Vacation" equals
   * the day's own name and the line is left out; with "Vacation, Unpaid Leave" it equals neither,
   * so each day shows its type.
   */
  protected readonly typesOf = typesOf;
  /** Then the page has no buttons, and has to say why. */
  protected readonly hasFailed = injectPermissionsFailed();
  private readonly selectableDays = computed(() =>
    this.request().days.filter(({ status }) => this.selectableStatus().includes(status)),
  );
  /**
   * With days 11 and 12 selectable and only 11 ticked, the action is offered; once both are
   * ticked, it disappears. It is also absent if no day is selectable, because `every` is true for
   * an empty list.
   */
  protected readonly actions = computed((): AppBarAction[] =>
    this.readOnly() || this.selectableDays().every(({ id }) => this.checkBoxes()[id])
      ? []
      : [{ label: { translationKey: 'pta.mob_selectall' }, isPrimary: true, handler: () => this.tickAll() }],
  );

  protected loadPermissions(): void {
    this.store.dispatch(PtaTimeOffPageEntered());
  }

  protected tick(id: number, isChecked: boolean): void {
    // Makes a new object, because a signal compares by identity and would not report a change made
    // inside the old one.
    this.checkBoxes.update(boxes => ({ ...boxes, [id]: isChecked }));
  }

  private tickAll(): void {
    // Replaces the record, so it holds the selectable days and nothing else.
    this.checkBoxes.set(Object.fromEntries(this.selectableDays().map(({ id }) => [id, true])));
  }
}
