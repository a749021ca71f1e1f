/*
 * Hosts a recipe's form in a navigation of its own and plays through a submission. The form is the
 * root page and reports back through `onSubmit`; after a simulated wait, a second page receives
 * the form's value and the callbacks for success and error. Success shows a toast and dismisses
 * the surrounding modal, whereas an error shows a dialog and leaves the modal open.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  Input,
  inject,
  viewChild,
  type AfterViewInit,
  type Type,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { FormGroup } from '@angular/forms';
import { AppLoadingService, DialogService } from '@frame/ui';
import { IonNav } from '@ionic/angular/ion-nav';
import { ToastService } from '@tovira/ui';
import { timer } from 'rxjs';
import { FormSubmissionPage } from './form-submission.page';
import type { RecipeForm } from './forms/recipe-form';

const SUBMISSION_TIME = 2000;

/** Shows a recipe's form, and what goes with its submission. */
@Component({ selector: 'pla-recipe-form-viewer', imports: [IonNav], template: '<ion-nav swipeGesture="false" />' })
export class RecipeFormViewerModal implements AfterViewInit {
  private readonly dialog = inject(DialogService);
  private readonly loading = inject(AppLoadingService);
  private readonly toasts = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly nav = viewChild.required(IonNav);

  @Input({ required: true }) formRecipe!: Type<RecipeForm>;

  ngAfterViewInit(): void {
    // Has to wait for the view, as the required query for the navigation throws before that.
    void this.nav().setRoot(this.formRecipe, { onSubmit: (form: FormGroup) => this.onSubmitCallback(form) });
  }

  onSubmitCallback(form?: FormGroup): void {
    // Besides invalid forms, this stops those that are disabled or still being validated: `valid`
    // is false for them too.
    if (!form?.valid) return;
    this.loading
      .watchObservable(timer(SUBMISSION_TIME), 'RecipeFormViewerModal.onSubmitCallback')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        // `value` leaves out disabled controls.
        void this.nav().push(FormSubmissionPage, {
          formData: form.value as unknown,
          nav: this.nav(),
          onSuccess: () => this.handleSuccessfulSubmission(),
          onError: () => this.handleSubmissionError(),
        });
      });
  }

  handleSuccessfulSubmission(): void {
    this.toasts.showToast({
      message: 'Tip: Close form and use a toast to let the user know the submission was successful.',
    });
    // Does nothing if no modal surrounds this component.
    void this.host.closest('ion-modal')?.dismiss();
  }

  handleSubmissionError(): void {
    this.dialog.show('Tip: Use a dialog to describe what went wrong.', 'Submission Error');
  }
}
