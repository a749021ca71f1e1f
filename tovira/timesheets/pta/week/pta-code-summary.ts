/*
 * Shows in a modal how the minutes of a period divide over hour types and time codes. The modal
 * requests the summary when it opens and again on a reload, reads the result from the store, and
 * hands it to the tabs, which load nothing themselves. The tabs draw each group with one shared
 * template, whichever way it was grouped.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, inject, input, signal, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  LoadPtaCodeSummary,
  selectPtaCodeSummary,
  type PtaCodeSummary,
  type PtaTimesheetParams,
} from '@tovira/time/pta';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { injectEmployeeName } from '../forms/employee-name';
import { PtaMinToHoursPipe } from '../pta-timesheets.pipes';

/** The minutes of a period by hour type, by time code, and both. */
@Component({
  selector: 'pta-code-summary-tabs',
  imports: [NgTemplateOutlet, PlaSharedModule, PtaMinToHoursPipe],
  template: `
    <pla-tabs idPrefix="timesheet" [label]="'pta.timesheets.code_summary' | translate" [(selectedIndex)]="activeIndex">
      @for (tab of tabs; track tab.label; let index = $index) {
        <pla-tab [label]="tab.label | translate">
          @if (activeIndex() === index) {
            @for (group of index === 1 ? [] : codeSummary().hourType.details; track group.hourType) {
              <ng-container *ngTemplateOutlet="list; context: { name: group.hourType, group }" />
            }
            @for (group of index === 0 ? [] : codeSummary().timeCode.details; track group.timeCode) {
              <ng-container *ngTemplateOutlet="list; context: { name: group.timeCode, group }" />
            }
          }
        </pla-tab>
      }
    </pla-tabs>
    <ng-template #list let-name="name" let-group="group">
      <pla-section-heading [label]="name + ' - ' + (group.minutes | ptaMinToHours)" />
      <div class="pla-surface pla-divided" role="list">
        @for (row of group.details; track $index) {
          <zuv-list-item tabindex="-1">
            <p class="zuv-line-primary">{{ row.minutes | ptaMinToHours }}</p>
            <p class="zuv-line-tertiary">{{ row.timeCode ?? row.hourType }}</p>
          </zuv-list-item>
        }
      </div>
    </ng-template>
  `,
})
export class PtaCodeSummaryTabsComponent {
  /**
   * Both breakdowns have to be present, since the template reads the `details` of each without a
   * check.
   */
  readonly codeSummary = input.required<PtaCodeSummary>();

  /**
   * Only the tab with this index gets content. Index 0 leaves out the time codes, 1 leaves out the
   * hour types, and 2 leaves out neither, so it shows the hour types followed by the time codes.
   */
  protected readonly activeIndex = signal(0);
  /**
   * The order is tied to the 0 and 1 that the template compares with; moving an entry means
   * changing those too.
   */
  protected readonly tabs = [
    { label: 'pta.timesheets.by_hour_type' },
    { label: 'pta.timesheets.by_time_code' },
    { label: 'pta.timesheets.all' },
  ];
}

/**
 * A form without a submit button or actions, as it only displays. The groups by time code stand
 * for the list's items, even though the tabs draw the content.
 */
@Component({
  selector: 'pta-code-summary-modal',
  imports: [PlaForms, PlaSharedModule, PtaCodeSummaryTabsComponent],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'pta.timesheets.code_summary' | translate"
      [subtitle]="[employeeName(), params | plaDateRange]">
      @let summary = state().value;
      <pla-infinite-list
        lblEmptyToken="pta.timesheets.no_time_in_week"
        emptyIcon="time-outline"
        [wrapInCard]="false"
        [items]="summary?.timeCode?.details"
        [state]="state()"
        (reload)="load()">
        @if (summary) {
          <pta-code-summary-tabs [codeSummary]="summary" />
        }
      </pla-infinite-list>
    </pla-form>
  `,
})
export class PtaCodeSummaryModalComponent implements OnInit {
  private readonly store = inject(Store);

  /**
   * Has no default, so whoever opens the modal must pass it: the first load and the subtitle both
   * use it.
   */
  @Input() params!: PtaTimesheetParams;

  protected readonly state = this.store.selectSignal(selectPtaCodeSummary);
  protected readonly employeeName = injectEmployeeName();

  /**
   * Inputs are set only after the constructor has run, so a load from there would find `params`
   * undefined.
   */
  ngOnInit(): void {
    this.load();
  }

  /**
   * Returns nothing: the answer arrives through `state`. The list's reload repeats the request
   * with the same `params`.
   */
  protected load(): void {
    this.store.dispatch(LoadPtaCodeSummary(this.params));
  }
}
