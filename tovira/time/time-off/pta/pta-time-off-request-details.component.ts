import { Component, computed, input, model } from '@angular/core';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PtaTimeOffRequestStatus } from './pta-request-status';
import type { PtaTimeOffRequest, PtaTimeOffStatus } from './pta-time-off-api';
import { PtaTimeOffRequestDayItemComponent } from './pta-time-off-request-day-item.component';

/** What a request is for, and its days, which can be ticked. Its content begins the first card. */
@Component({
  selector: 'pta-time-off-request-details',
  imports: [PlaSharedModule, PtaTimeOffRequestDayItemComponent],
  template: `
    @let shown = request();
    <div class="pla-surface pla-divided">
      <ng-content />
      <pla-detail inline [label]="shown.days[0].type.locName">{{ status.dateFromTo(shown) | plaDateRange }}</pla-detail>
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
          (isChecked)="tick(day.id, $event)" />
      }
    </div>
  `,
  styles: ':host { display: block; }',
})
export class PtaTimeOffRequestDetailsComponent {
  readonly request = input.required<PtaTimeOffRequest>();
  readonly readOnly = input(false);
  readonly selectableStatus = input<readonly PtaTimeOffStatus[]>([]);
  /** Whether a day is ticked, by its id. */
  readonly checkBoxes = model.required<Record<number, boolean | undefined>>();

  protected readonly status = PtaTimeOffRequestStatus;
  protected readonly actions = computed((): AppBarAction[] =>
    this.readOnly()
      ? []
      : [{ label: { translationKey: 'pta.mob_selectall' }, isPrimary: true, handler: () => this.tickAll() }],
  );

  protected tick(id: number, isChecked: boolean): void {
    this.checkBoxes.update(boxes => ({ ...boxes, [id]: isChecked }));
  }

  private tickAll(): void {
    const days = this.request().days.filter(({ status }) => this.selectableStatus().includes(status));
    this.checkBoxes.set(Object.fromEntries(days.map(({ id }) => [id, true])));
  }
}
