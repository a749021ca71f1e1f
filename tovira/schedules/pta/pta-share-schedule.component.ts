/*
 * Explains the calendar link and copies it when the form is submitted. Nothing is sent to the
 * server: the form's submission serves to report whether the copying worked.
 */
import { Component, Input, inject } from '@angular/core';
import { ClipboardService } from '@frame/device/clipboard.service';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ptaSubmission } from './pta-submission';

/** Copies the link for showing the user's schedule in another calendar. */
@Component({
  selector: 'pta-share-schedule',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'pta.schedule.share_title' | translate"
      [submission]="submission"
      [submitLabel]="'pta.mob_schedule_share_copy_btn' | translate">
      <form (submit)="copy($event)">
        <p>{{ 'pta.mob_schedule_share_text' | translate }}</p>
        <p>{{ 'pta.mob_schedule_share_add_disclaimer' | translate }}</p>
      </form>
    </pla-form>
  `,
})
export class PtaShareScheduleComponent {
  private readonly clipboard = inject(ClipboardService);

  @Input({ required: true }) url!: string;

  /**
   * `ptaSubmission` calls `inject`, so it has to run while the component is being constructed, as
   * it does here, and not in `copy`.
   */
  protected readonly submission = ptaSubmission('pta.schedule.share_not_copied');

  protected copy(event: Event): void {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault();
    const copy = async () => {
      // `copyText` reports a failure by its result. Throwing turns that into a failed submission,
      // which shows the text given to `ptaSubmission`, not this message.
      if (!(await this.clipboard.copyText(this.url))) throw new Error('The link was not copied.');
    };
    void this.submission.run(copy, { saved: { translationKey: 'pta.schedule.share_copied' } });
  }
}
