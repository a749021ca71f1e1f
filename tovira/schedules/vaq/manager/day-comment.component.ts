/*
 * Edits the comment on one day of the selected team's schedule. The form takes its text from the
 * day's note when it opens, and saving hands the trimmed text, with the ids of schedule and day,
 * to the submission together with the success and failure actions that can end it.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  AddNoteToScheduleDayFailure,
  AddNoteToScheduleDaySuccess,
  AddNoteToScheduleDayWithoutPLS,
  injectVaqSubmission,
  SCHEDULE_COMMENT_LIMIT,
  type VaqScheduleDay,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { selectCurrentTeamSchedule, selectWeekOfWrites } from './team-schedule.selectors';

/** The form for the comment on a day of a team's schedule. */
@Component({
  selector: 'vaq-day-comment',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.sched.page.request.scheduleChange.comment' | translate"
      [subtitle]="day?.date | plaDate: 'materialDate'"
      [submission]="submission"
      [submitLabel]="'pellora.Save' | translate">
      <form [formGroup]="form" (ngSubmit)="submitComment()">
        <pla-form-item>
          <zuv-label>{{ 'vaq.sched.page.request.scheduleChange.comment' | translate }}</zuv-label>
          <zuv-textarea formControlName="comment" required />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqDayCommentComponent implements OnInit {
  private readonly store = inject(Store);
  /**
   * The signals are called right away, so schedule and week stay as they were at opening, even if
   * the store moves to another week.
   */
  private readonly schedule = this.store.selectSignal(selectCurrentTeamSchedule)();
  private readonly week = this.store.selectSignal(selectWeekOfWrites)();

  @Input({ required: true }) dayId!: string;

  protected day?: VaqScheduleDay;
  protected readonly submission = injectVaqSubmission('sched');
  /**
   * A text of two spaces passes the required check but fails the pattern, which needs one
   * character that isn't white space.
   */
  protected readonly form = new FormGroup({
    comment: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.pattern(/\S/), Validators.maxLength(SCHEDULE_COMMENT_LIMIT)],
    }),
  });

  /**
   * The day is looked up here because its id isn't set any earlier. An unknown day, or one without
   * a note, leaves the text empty.
   */
  ngOnInit(): void {
    this.day = this.schedule?.days.find(({ id }) => id === this.dayId);
    this.form.setValue({ comment: this.day?.note ?? '' });
  }

  protected submitComment(): void {
    const comment = this.form.getRawValue().comment.trim();
    if (this.form.invalid || !this.schedule) return;
    // The day and week in "shown" go along only if both are known.
    void this.submission.send(
      AddNoteToScheduleDayWithoutPLS({
        scheduleId: this.schedule.id,
        dayId: this.dayId,
        comment,
        shown: this.day && this.week && { day: this.day, week: this.week },
      }),
      AddNoteToScheduleDaySuccess,
      AddNoteToScheduleDayFailure,
    );
  }
}
