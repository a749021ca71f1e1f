import { Component, Input, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { ClipboardService } from '@frame/device/clipboard.service';
import { successToast } from '@tovira/time';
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
  private readonly store = inject(Store);
  private readonly clipboard = inject(ClipboardService);

  @Input({ required: true }) url!: string;

  protected readonly submission = ptaSubmission('pta.schedule.share_not_copied');

  protected async copy(event: Event): Promise<void> {
    event.preventDefault();
    const isCopied = await this.submission.run(async () => {
      if (!(await this.clipboard.copyText(this.url))) throw new Error('The link was not copied.');
    });
    if (isCopied) this.store.dispatch(successToast('pta.schedule.share_copied'));
  }
}
