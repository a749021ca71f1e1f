/*
 * Shows the submitted form data and lets the developer choose between success and error. Either
 * choice first takes this page off the IonNav and then calls the matching callback; closing the
 * form only takes the page off.
 */
import { Component, Input } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import type { IonNav } from '@ionic/angular/ion-nav';
import { FormComponent } from '@tovira/ui';
import { JsonViewerComponent } from './json-viewer.component';

/** Stands in for the server: the developer says how the submission ends. */
@Component({
  selector: 'pla-form-submission-page',
  imports: [FormComponent, JsonViewerComponent, ZuvButton],
  template: `
    <pla-form
      title="Form Submission"
      subtitle="Simulate Success & Error Responses"
      hideSubmitButton
      (dismissed)="dismiss()">
      <div class="pla-buttons">
        <zuv-button emphasis="mid" (zuvMenuTrigger)="submitError()">Simulate error</zuv-button>
        <zuv-button (zuvMenuTrigger)="submitSuccess()">Simulate success</zuv-button>
      </div>
      <pla-json-viewer title="Form data" [object]="formData" />
    </pla-form>
  `,
})
export class FormSubmissionPage {
  @Input() formData: unknown;
  @Input({ required: true }) nav!: IonNav;
  @Input({ required: true }) onSuccess!: () => void;
  @Input({ required: true }) onError!: () => void;

  /**
   * The callback runs after the page has gone, and only if this call removed it, so one submission
   * cannot report twice.
   */
  async submitSuccess(): Promise<void> {
    if (await this.dismiss()) this.onSuccess();
  }

  async submitError(): Promise<void> {
    if (await this.dismiss()) this.onError();
  }

  /** False after a second tap, which finds the form on top already. */
  async dismiss(): Promise<boolean> {
    // canGoBack is asked first: with no page underneath, the result is false and pop is not
    // called. Otherwise pop's own result decides.
    return (await this.nav.canGoBack()) && this.nav.pop();
  }
}
