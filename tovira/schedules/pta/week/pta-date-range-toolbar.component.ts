/*
 * Shows a date range with arrows and reports the clicks to the parent, which owns the range.
 * Nothing here moves it: a new range arrives only through the input. If the store has a calendar
 * link, a button opens the form for sharing it.
 */
import { Component, booleanAttribute, inject, input, output } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectPtaCalendarLink, type PtaDateRange } from '@tovira/time/pta';
import { FormOpener, PlaSharedModule } from '@tovira/ui';

/** The week with its arrows, and the link for showing the schedule in another calendar. */
@Component({
  selector: 'pta-date-range-toolbar',
  imports: [PlaSharedModule],
  template: `
    <pla-date-range-toolbar
      [dateRange]="dateRange()"
      [disablePreviousArrow]="disablePreviousArrow()"
      [disableNextArrow]="disableNextArrow()"
      (moveBack)="back()"
      (moveForward)="forward()">
      @if (calendarLink(); as link) {
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="'pta.schedule.share_title' | translate"
          (zuvMenuTrigger)="presentSyncCalenderDialog(link.url)">
          <zuv-icon slot="icon-only" name="share-social-sharp" />
        </zuv-button>
      }
    </pla-date-range-toolbar>
  `,
})
export class PtaDateRangeToolbarComponent {
  private readonly forms = inject(FormOpener);

  readonly dateRange = input<PtaDateRange>();
  /**
   * The transform lets a template write the bare attribute: its empty text counts as true, and the
   * text "false" as false.
   */
  readonly disablePreviousArrow = input(false, { transform: booleanAttribute });
  readonly disableNextArrow = input(false, { transform: booleanAttribute });
  readonly moveBack = output();
  readonly moveForward = output();

  /**
   * The button is rendered only while this has a value, so its click handler gets the `url` of an
   * existing link.
   */
  protected readonly calendarLink = inject(Store).selectSignal(selectPtaCalendarLink);

  protected back(): void {
    this.moveBack.emit();
  }

  protected forward(): void {
    this.moveForward.emit();
  }

  protected presentSyncCalenderDialog(url: string): void {
    // Imported on the click, so that the form's code isn't loaded with the toolbar.
    const load = () => import('../pta-share-schedule.component').then(file => file.PtaShareScheduleComponent);
    void this.forms.open(load, { url });
  }
}
