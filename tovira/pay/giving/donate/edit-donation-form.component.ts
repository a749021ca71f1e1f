import { Component, inject, input, output, viewChild } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { AlertController, oneAtATime } from '@frame/ui/overlays';
import { PlaForms, PlaSharedModule, toDate } from '@tovira/ui';
import type { Campaign, Donation, DonationCompany, DonationDetails } from '../giving-api';
import { GivingComponentsModule } from '../giving-components.module';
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
      [disableSubmit]="saving()">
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
        <div class="sections">
          <pla-processing-donations [processingDonations]="processingDonations()" />
          <pla-processed-donations [processedDonations]="processedDonations()" />
        </div>
      } @else {
        <pla-list-spinner [wrapInCard]="false" />
      }
      <zuv-button slot="actions" emphasis="mid" expand [disabled]="saving()" (zuvMenuTrigger)="confirmStop()">
        {{ 'mobile.giving.stopDonation' | translate }}
      </zuv-button>
    </pla-form>
  `,
  styleUrl: './donation-form.css',
})
export class EditDonationFormComponent {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly details = viewChild(DonationDetailsFormComponent);

  readonly donation = input.required<Donation>();
  readonly campaignDetail = input<Campaign>();
  readonly companies = input<DonationCompany[]>([]);
  readonly processedDonations = input<Donation[]>([]);
  readonly processingDonations = input<Donation[]>([]);
  readonly saving = input(false);
  /** The campaign could not be loaded. */
  readonly failed = input(false);
  readonly submitted = output<DonationDetails>();
  readonly stopDonation = output();
  readonly retry = output();

  protected readonly form = new FormGroup({});

  protected readonly confirmStop = oneAtATime(async () => {
    const end = this.campaignDetail()?.campaignEndDate;
    const canDonateAgain = !end || toDate(end) > new Date();
    const alert = await this.alerts.create({
      header: this.translation.instant('mobile.giving.stopDonationMessageHeader'),
      message: this.translation.instant(
        canDonateAgain ? 'mobile.giving.stopAndDonateAgainMessage' : 'mobile.giving.stopDonationsMessage',
      ),
      buttons: [
        { text: this.translation.instant('pellora.Cancel'), role: 'cancel' },
        {
          text: this.translation.instant('mobile.giving.stopDonation'),
          role: 'destructive',
          handler: () => this.stopDonation.emit(),
        },
      ],
    });
    await alert.present();
  });

  protected submit(): void {
    const details = this.details()?.submit();
    if (details) this.submitted.emit(details);
  }
}
