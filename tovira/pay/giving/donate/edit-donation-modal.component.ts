import { Component, Input, inject, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import type { Donation, DonationDetails } from '../giving-api';
import { ChangeDonation, LoadDonationChoices, StopDonation } from '../giving.actions';
import { givingFeature } from '../giving.feature';
import { GivingService } from '../giving.service';
import { EditDonationFormComponent } from './edit-donation-form.component';

/** Opens over the history page of the donation's campaign, whose lists it repeats. */
@Component({
  selector: 'pla-edit-donation-modal',
  imports: [EditDonationFormComponent],
  template: `
    <pla-edit-donation-form
      [donation]="donation"
      [campaignDetail]="choices().value?.campaign"
      [companies]="choices().value?.companies ?? []"
      [processedDonations]="history().value?.donations?.processed ?? []"
      [processingDonations]="history().value?.donations?.processing ?? []"
      [saving]="saving()"
      [failed]="!!choices().error"
      (submitted)="onSubmit($event)"
      (stopDonation)="stopDonation()"
      (retry)="load()" />
  `,
})
export class EditDonationModalComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly giving = inject(GivingService);

  @Input({ required: true }) donation!: Donation;

  protected readonly choices = this.store.selectSignal(givingFeature.selectChoices);
  protected readonly history = this.store.selectSignal(givingFeature.selectHistory);
  protected readonly saving = this.store.selectSignal(givingFeature.selectSaving);

  ngOnInit(): void {
    this.giving.beginToDonate(this.donation.campaignId);
    this.load();
  }

  protected load(): void {
    this.store.dispatch(LoadDonationChoices({ campaignId: this.donation.campaignId }));
  }

  protected onSubmit(details: DonationDetails): void {
    this.store.dispatch(ChangeDonation({ donationId: this.donation.donationId, details }));
  }

  protected stopDonation(): void {
    this.store.dispatch(StopDonation({ campaignId: this.donation.campaignId }));
  }
}
