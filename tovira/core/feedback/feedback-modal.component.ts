/*
 * Shows a feedback form, fills in the user's name and address from their profile, and submits it
 * through the store. An effect copies each profile that arrives into the controls that the user
 * hasn't edited. `send` then dispatches the form's values, and names the two actions that report
 * success or failure.
 */
import { Component, effect, inject, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, Validators } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { FormSubmission, PlaForms } from '@tovira/ui/forms';
import { first, merge } from 'rxjs';
import { injectAnswer } from '../http/inject-answer';
import { EmployeeDataService } from '../people/employee-data.service';
import { MYSELF } from '../people/employee-id';
import { composeNames } from '../people/employee-records';
import { MyselfDataService } from '../people/myself-data.service';
import { FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';

/** Asks the user what they think of the app, and how to reach them. */
@Component({
  selector: 'pla-feedback-modal',
  imports: [PlaForms, TranslatePipe],
  templateUrl: './feedback-modal.component.html',
})
export class FeedbackModalComponent {
  private readonly myProfile$ = inject(MyselfDataService).getMyProfile();
  private readonly profileError$ = inject(EmployeeDataService).getEmployeeError(MYSELF);
  private readonly myProfile = toSignal(this.myProfile$);
  /** If the profile fails to load, users enter their name and address themselves. */
  protected readonly profileOrError = injectAnswer(() =>
    merge(this.myProfile$, this.profileError$).pipe(first(Boolean)),
  );
  protected readonly submission = new FormSubmission();
  protected readonly form = inject(FormBuilder).nonNullable.group({
    name: '',
    email: ['', [Validators.required, Validators.email]],
    comments: ['', Validators.required],
  });

  constructor() {
    effect(() => {
      const profile = this.myProfile();
      if (!profile) return;
      // Only `myProfile` should trigger the effect, not signals that are read while the controls
      // change.
      untracked(() => {
        // The profile may come, or come again, while the user is typing.
        const { name, email } = this.form.controls;
        // `setValue` leaves a control pristine, so a later profile can still replace the values of
        // an earlier one. Only the user's own input stops that.
        if (name.pristine) name.setValue(composeNames(profile).fullName);
        // Without an address in the profile, the control stays empty and therefore invalid until
        // the user enters one.
        if (email.pristine) email.setValue(profile.emails?.[0]?.address ?? '');
      });
    });
  }

  protected send(): void {
    // The name may stay empty; the address and the comments may not.
    if (this.form.invalid) return;
    void this.submission.send(FeedbackSubmit(this.form.getRawValue()), FeedbackSubmitSuccess, FeedbackSubmitFail);
  }
}
