import { Component, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { ZuvFormControls } from '@bindings/forms';
import {
  ZuvAssistiveMessage,
  ZuvButton,
  ZuvInput,
  ZuvInputContainer,
  ZuvLabel,
  ZuvProgressCircular,
  ZuvTextarea,
} from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { composeNames } from '../people/employee-records';
import { MyselfDataService } from '../people/myself-data.service';
import { FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';

/** Asks the user what he thinks of the app, and how to reach him. */
@Component({
  selector: 'pla-feedback-modal',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    ReactiveFormsModule,
    TranslatePipe,
    ZuvAssistiveMessage,
    ZuvButton,
    ZuvFormControls,
    ZuvInput,
    ZuvInputContainer,
    ZuvLabel,
    ZuvProgressCircular,
    ZuvTextarea,
  ],
  templateUrl: './feedback-modal.component.html',
  styles: `
    form {
      display: flex;
      flex-direction: column;
      gap: 8px;
    }

    form > zuv-button {
      align-self: start;
    }
  `,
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
    this.form.markAllAsTouched();
    if (this.form.invalid || this.isSending()) return;
    this.isSending.set(true);
    this.store.dispatch(FeedbackSubmit(this.form.getRawValue()));
  }
}
