/*
 * Shows a progress bar item for one person, built from the user's own record and id, with sample
 * data filling in for whichever is absent.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MyselfDataService, extractIds } from '@tovira/core/people';
import { ListItemProgressBarComponent } from '@tovira/performance';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { TEST_PERSON } from './sample-data';

@Component({
  selector: 'pla-progress-list-item-page',
  imports: [ListItemProgressBarComponent, SampleFrameComponent],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Progress List Item">
      <div class="pla-surface pla-padded">
        <p>List Item With Progress Bar:</p>
        <p>
          Note the component below is tied with Talent models, it may not be a good idea to use outside of talent
          without refactoring.
        </p>
      </div>
      <div class="pla-surface">
        <pla-list-item-progress-bar
          [label]="person().fullName"
          [value]="60"
          [assignee]="person()"
          [canSeeAssigneeDetail]="false" />
      </div>
    </pla-sample-frame>
  `,
})
export class ProgressListItemPlaygroundPage {
  /**
   * Has to be declared before the two signals, whose initializers call it.
   */
  private readonly myself = inject(MyselfDataService);
  /**
   * Stays undefined until the source first emits, so the sample person can appear briefly and then
   * give way to the real record.
   */
  private readonly record = toSignal(this.myself.getMyself());
  /**
   * Falls back separately from the record. The extracted ids are spread after it, so they replace
   * fields of the same name.
   */
  private readonly id = toSignal(this.myself.getMyDefaultId());

  /** The signed-in user, or a made-up person if no user is signed in. */
  protected readonly person = computed(() => ({
    ...(this.record() ?? TEST_PERSON),
    ...extractIds(this.id() || TEST_PERSON.id),
    percentComplete: 60,
  }));
}
