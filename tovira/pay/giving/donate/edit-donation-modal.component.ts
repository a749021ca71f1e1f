/*
 * Connects the edit form to the store for one donation. On init, and again on a retry, it requests
 * the donation choices of the campaign, which reach the form through signals. The history lists
 * are read from the store but not requested here, so they are empty if nothing has loaded them. A
 * change and a stop go out through one submission and share the same pair of outcome actions.
 */
import { Component, Input, computed, inject, type OnInit } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { selectAllCompanies } from '@tovira/core/people';
import { FormSubmission } from '@tovira/ui';
import type { Donation, DonationCompany, DonationDetails } from '../giving-api';
import { isEditNotAllowed } from '../edit-not-allowed';
import { ChangeDonation, DonationRefused, DonationSaved, LoadDonationChoices, StopDonation } from '../giving.actions';
import { givingFeature } from '../giving.slice';
import { EditDonationFormComponent } from './edit-donation-form.component';

/** Opens over the history page of the donation's campaign, whose lists it repeats. */
@Component({
  selector: 'pla-edit-donation-modal',
  imports: [EditDonationFormComponent],
  template: `
    <pla-edit-donation-form
      [donation]="donation"
      [campaignDetail]="choices().value?.campaign"
      [companies]="companies()"
      [processedDonations]="history().value?.donations?.processed ?? []"
      [processingDonations]="history().value?.donations?.processing ?? []"
      [submission]="submission"
      [failed]="!!choices().error"
      (submitted)="onSubmit($event)"
      (stopDonation)="stopDonation()"
      (retry)="load()" />
  `,
})
export class EditDonationModalComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);

  @Input({ required: true }) donation!: Donation;

  /**
   * Gives one kind of error a text of its own, and null for the others.
   */
  protected readonly submission = new FormSubmission(error =>
    isEditNotAllowed(error) ? this.translation.instant('mobile.giving.editDonationNotAllowed') : null,
  );

  protected readonly choices = this.store.selectSignal(givingFeature.selectChoices);
  private readonly employers = this.store.selectSignal(selectAllCompanies);
  /** Also the one from whose pay the donation is taken, if it isn't offered any more. */
  protected readonly companies = computed((): DonationCompany[] => {
    const offered = this.choices().value?.companies ?? [];
    const { companyId, currencyCode } = this.donation;
    const own = this.employers().find(({ id }) => id === companyId);
    // With A and B offered and a donation from C, the list becomes A, B, C. C gets no dates here;
    // the details form adds the donation's current date for it, so the user can keep that date. If
    // no employer has the donation's company id, the offered list is used as it is.
    return !own || offered.some(company => company.companyId === own.id)
      ? offered
      : [...offered, { companyId: own.id, companyName: own.name, currencyCode, possibleDeductionDates: [] }];
  });
  protected readonly history = this.store.selectSignal(givingFeature.selectHistory);

  ngOnInit(): void {
    this.load();
  }

  protected load(): void {
    this.store.dispatch(LoadDonationChoices({ campaignId: this.donation.campaignId }));
  }

  protected onSubmit(details: DonationDetails): void {
    // Carries the donation as it was opened beside the full new details.
    const change = ChangeDonation({ donation: this.donation, details });
    void this.submission.send(change, DonationSaved, DonationRefused);
  }

  protected stopDonation(): void {
    // A stop names the campaign, not the single donation.
    const stop = StopDonation({ campaignId: this.donation.campaignId });
    void this.submission.send(stop, DonationSaved, DonationRefused);
  }
}
