/*
 * Lets the user change or stop an existing donation without touching the store: data and loading
 * state come in as inputs, and the user's decisions leave as outputs. A failed load shows a retry
 * and a missing campaign a spinner; otherwise the details form appears, with the processing and
 * processed deductions below it. Submitting emits details that are valid and changed, and stopping
 * emits after a confirmation.
 */
import { Component, inject, input, output, viewChild } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import type { Campaign, Donation, DonationCompany, DonationDetails } from '../giving-api';
import { GivingComponentsModule } from '../giving-components.module';
import { closingTimeOf } from '../giving-formats';
import { DonationDetailsFormComponent } from './donation-details-form.component';

@Component({
  selector: 'pla-edit-donation-form',
  imports: [DonationDetailsFormComponent, GivingComponentsModule, PlaForms, PlaSharedModule],
  host: { class: 'ion-page' },
  template: `
    <pla-form
      [title]="'mobile.giving.editDonation' | translate"
      [subtitle]="donation().campaignName"
      [submitLabel]="'mobile.giving.authorize' | translate"
      [displayFormActions]="!!campaignDetail()"
      [hideSubmitButton]="!campaignDetail()"
      [submission]="submission()">
      @if (failed()) {
        <pla-list-placeholder showRetry (retry)="retry.emit()">{{
          'mobile.common.communicationHiccup' | translate
        }}</pla-list-placeholder>
      } @else if (campaignDetail()) {
        @if (donation().isRecurring) {
          <p>
            <pla-status>{{ 'mobile.giving.recurringDonationTag' | translate }}</pla-status>
          </p>
          <pla-warning [label]="'mobile.giving.recurringDonationWarning' | translate" />
        }
        <form [formGroup]="form" (ngSubmit)="submit()">
          <pla-donation-details-form formName="details" [companies]="companies()" [donation]="donation()" />
        </form>
        <pla-processing-donations [processingDonations]="processingDonations()" />
        <pla-processed-donations [processedDonations]="processedDonations()" />
      } @else {
        <pla-list-spinner [wrapInCard]="false" />
      }
      <zuv-button
        slot="actions"
        emphasis="mid"
        expand
        [disabled]="submission().busy()"
        (zuvMenuTrigger)="confirmStop()">
        {{ 'mobile.giving.stopDonation' | translate }}
      </zuv-button>
    </pla-form>
  `,
})
export class EditDonationFormComponent {
  private readonly dialogs = inject(DialogService);
  private readonly details = viewChild(DonationDetailsFormComponent);

  readonly donation = input.required<Donation>();
  /**
   * Decides whether the form is rendered. The companies must be there by the same time, since the
   * details form picks its starting values once.
   */
  readonly campaignDetail = input<Campaign>();
  readonly companies = input<DonationCompany[]>([]);
  readonly processedDonations = input<Donation[]>([]);
  readonly processingDonations = input<Donation[]>([]);
  /**
   * Passed in, so that the parent can send a change and a stop through the same one. While it is
   * busy, the stop button is disabled.
   */
  readonly submission = input.required<FormSubmission>();
  /** The campaign could not be loaded. */
  readonly failed = input(false);
  readonly submitted = output<DonationDetails>();
  readonly stopDonation = output();
  readonly retry = output();

  /**
   * Starts empty; the details form joins it under its formName.
   */
  protected readonly form = new FormGroup({});

  protected readonly confirmStop = oneAtATime(async () => {
    const end = this.campaignDetail()?.campaignEndDate;
    // A campaign without an end date counts as open, and so does one that isn't loaded. This
    // affects just the wording of the dialog, not whether the donation can be stopped.
    const canDonateAgain = !end || closingTimeOf(end) > new Date();
    const isConfirmed = await this.dialogs.confirm({
      header: 'mobile.giving.stopDonationMessageHeader',
      message: canDonateAgain ? 'mobile.giving.stopAndDonateAgainMessage' : 'mobile.giving.stopDonationsMessage',
      confirm: 'mobile.giving.stopDonation',
    });
    if (isConfirmed) this.stopDonation.emit();
  });

  protected submit(): void {
    const details = this.details()?.submit();
    // Invalid details stop here, before the comparison. If the amount went from 10 to 25,
    // changes() holds the amount alone, but the full details are emitted. The details form must
    // exist at this point, as it has just returned them.
    if (!details || this.submission().closeIfUnchanged(this.details()!.changes())) return;
    this.submitted.emit(details);
  }
}
