import { Component, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, Validators } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { PlaForms } from '@tovira/ui/forms';
import { ListSpinnerComponent } from '@tovira/ui/list/list-spinner.component';
import { composeNames } from '../people/employee-records';
import { MyselfDataService } from '../people/myself-data.service';
import { FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';

/** Asks the user what they think of the app, and how to reach them. */
@Component({
  selector: 'pla-feedback-modal',
  imports: [ListSpinnerComponent, PlaForms, TranslatePipe],
  templateUrl: './feedback-modal.component.html',
})
export class FeedbackModalComponent {
  private readonly store = inject(Store);
  private readonly modalController = inject(ModalController);

  protected readonly myProfile = toSignal(inject(MyselfDataService).getMyProfile());
  protected readonly isSending = signal(false);
  protected readonly form = inject(FormBuilder).nonNullable.group({
    name: '',
    email: ['', [Validators.required, Validators.email]],
    comments: ['', Validators.required],
  });

  constructor() {
    effect(() => {
      const profile = this.myProfile();
      if (!profile) return;
      untracked(() => {
        // The profile may come anew while the user writes.
        const { name, email } = this.form.controls;
        if (name.pristine) name.setValue(composeNames(profile).fullName);
        if (email.pristine) email.setValue(profile.emails?.[0]?.address ?? '');
      });
    });
    inject(Actions)
      .pipe(ofType(FeedbackSubmitSuccess, FeedbackSubmitFail), takeUntilDestroyed())
      .subscribe(({ type }) => {
        this.isSending.set(false);
        // What could not be sent stays here for another try.
        if (type === FeedbackSubmitSuccess.type) this.close();
      });
  }

  protected close(): void {
    void this.modalController.dismiss();
  }

  protected send(): void {
    if (this.form.invalid || this.isSending()) return;
    this.isSending.set(true);
    this.store.dispatch(FeedbackSubmit(this.form.getRawValue()));
  }
}
