/*
 * Draws history entries as a list with a track beside them and reports clicks. timelineRows
 * decides which entries appear and where the line runs; the template only draws the result, with
 * one mark for an entry and three for the omitted ones. Nothing is opened here: the parent acts on
 * the two outputs.
 */
import { Component, computed, input, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { ChangeIndicatorComponent } from '../job/change-indicator.component';
import { HistoryPayComponent } from './history-pay.component';
import { timelineRows, type EmploymentHistoryItem } from './history-items';

/**
 * Rows are tracked by index, as an entry may lack an id and the row for omitted entries has no
 * item. A subtitle takes the place of the new pay, and a deltaSalary of 0 shows no indicator.
 */
@Component({
  selector: 'pla-employment-timeline',
  imports: [ChangeIndicatorComponent, HistoryPayComponent, PlaSharedModule],
  template: `
    <ul [attr.aria-label]="'mobile.people.employmentHistory' | translate">
      @for (row of rows(); track $index) {
        <li>
          <span
            class="track"
            aria-hidden="true"
            [class.line-above]="showHistoryLines() && row.hasLineAbove"
            [class.line-below]="showHistoryLines() && row.hasLineBelow">
            @if (row.item) {
              <i></i>
            } @else {
              <b></b><b></b><b></b>
            }
          </span>
          @if (row.item; as item) {
            <zuv-list-item
              [attr.tabindex]="item.id ? null : -1"
              (zuvListItemClicked)="timeLineItemSelected(item, !item.id)">
              <p class="zuv-line-primary">{{ item.title }}</p>
              @if (item.subtitle) {
                <p class="zuv-line-secondary">{{ item.subtitle }}</p>
              } @else if (item.newSalary) {
                <p class="zuv-line-secondary">
                  <pla-history-pay [rates]="item.newSalary" [currencyCode]="item.newSalaryCurrency" />
                </p>
              }
              <p class="zuv-line-tertiary">{{ item.effectiveDate | plaDate }}</p>
              @if (item.deltaSalary) {
                <pla-change-indicator slot="right" [percent]="item.deltaSalary" />
              }
              @if (item.id) {
                <zuv-icon slot="right" name="menu-caret-right" flipRtl />
              }
            </zuv-list-item>
          } @else {
            <zuv-list-item (zuvListItemClicked)="timeLineItemSelected()">
              <p class="zuv-line-primary">{{ 'mobile.common.more' | translate }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </li>
      }
    </ul>
  `,
  styleUrl: './employment-timeline.component.css',
})
export class EmploymentTimelineComponent {
  /**
   * May be undefined, as a signal from follow is before its first value; the timeline is then
   * empty.
   */
  readonly employmentHistory = input<readonly EmploymentHistoryItem[] | undefined>();
  /** Of more than three entries, only the first two and the last. */
  readonly isSummaryView = input(false);
  readonly showHistoryLines = input(true);
  readonly viewAllClicked = output();
  readonly empHistoryItemClicked = output<EmploymentHistoryItem>();

  protected readonly rows = computed(() => timelineRows(this.employmentHistory() ?? [], this.isSummaryView()));

  /**
   * Without an item, the click came from the row for omitted entries and asks for the full list.
   * The template sets ignore for entries without an id, so the parent never gets an entry that has
   * no details to open.
   */
  timeLineItemSelected(item?: EmploymentHistoryItem, ignore = false): void {
    if (ignore) return;
    if (item) this.empHistoryItemClicked.emit(item);
    else this.viewAllClicked.emit();
  }
}
