/*
 * Shows a campaign and lets the user authorize a donation to it. The campaign id starts a load
 * through the store, and the template follows the resulting choices: an error with a retry, the
 * campaign, or a spinner until one of them arrives. The form appears when the user may edit giving
 * and a company has dates to offer; otherwise a warning takes its place. On submit, the nested
 * details form checks and returns its values, which are joined with the campaign id and the
 * recurring flag and sent as one action.
 */
import { Component, Input, computed, inject, viewChild, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { FormSubmission, MarkupAlertService, PlaDatePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { GivingComponentsModule } from '../giving-components.module';
import { DEDUCTION_END_FORMAT } from '../giving-formats';
import { GivingPreferences } from '../giving-preferences';
import { DonationRefused, DonationSaved, LoadDonationChoices, SubmitDonation } from '../giving.actions';
import { givingFeature } from '../giving.slice';
import { DonationDetailsFormComponent } from './donation-details-form.component';

/** A campaign, and the form for a donation to it where the user may make one. */
@Component({
  selector: 'pla-donate-form',
  imports: [DonationDetailsFormComponent, GivingComponentsModule, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.giving.donate' | translate"
      [subtitle]="campaign()?.name"
      [submitLabel]="'mobile.giving.authorizeDonation' | translate"
      [displayFormActions]="canDonate()"
      [hideSubmitButton]="!canDonate()"
      [submission]="submission">
      @if (choices().error) {
        <pla-list-placeholder failed [actions]="[errorAction]">{{
          'mobile.common.communicationHiccup' | translate
        }}</pla-list-placeholder>
      } @else if (campaign(); as campaign) {
        <pla-campaign-progress [campaign]="campaign" />
        @if (canDonate()) {
          <form [formGroup]="form" (ngSubmit)="submit()">
            <pla-donation-details-form formName="details" [companies]="companies()" />
            <div class="recurring">
              <pla-form-item>
                <zuv-checkbox formControlName="isRecurring">{{
                  'mobile.giving.EnableRecurringDonation' | translate
                }}</zuv-checkbox>
                <p [hidden]="!deductionEndDateDisplay()">
                  {{ 'mobile.giving.campaignEnds' | translate: { date: deductionEndDateDisplay() } }}
                </p>
              </pla-form-item>
              <zuv-button
                iconOnly
                parentIcon="info"
                emphasis="low"
                [attr.aria-label]="'mobile.giving.aboutRecurringDonations' | translate"
                (zuvMenuTrigger)="showRecurringInfo()" />
            </div>
          </form>
        } @else {
          <pla-warning [label]="'mobile.giving.cannotDonate' | translate" />
        }
        @if (campaign.companyMatch; as match) {
          <pla-warning
            [label]="
              'mobile.giving.companyMatchDescription'
                | translate: { match: match / 100 | plaNumber: '1.0-0' : { style: 'percent' } }
            " />
        }
        <pla-campaign-details [campaign]="campaign" />
      } @else {
        <pla-list-spinner [wrapInCard]="false" />
      }
    </pla-form>
  `,
  styleUrl: './donation-form.css',
})
export class DonateFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly alerts = inject(MarkupAlertService);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  /**
   * False until the preference arrives, so the form can't flash up for a user who may not donate.
   */
  private readonly canEdit = toSignal(inject(GivingPreferences).canEditGiving(), { initialValue: false });
  /**
   * Undefined until the template renders the form, so submit() must allow for its absence. By then
   * the companies have arrived, which the child needs because it picks its defaults once, in its
   * ngOnInit.
   */
  private readonly details = viewChild(DonationDetailsFormComponent);

  @Input({ required: true }) campaignId!: string;

  protected readonly submission = new FormSubmission();
  protected readonly choices = this.store.selectSignal(givingFeature.selectChoices);
  protected readonly campaign = computed(() => this.choices().value?.campaign);
  /**
   * A company without a pay date can't take a donation: the date is required and there would be
   * nothing to choose. Of two companies with 0 and 3 dates, the second is kept; if both had 0,
   * canDonate would be false.
   */
  protected readonly companies = computed(
    () => this.choices().value?.companies.filter(company => company.possibleDeductionDates.length) ?? [],
  );
  protected readonly canDonate = computed(() => this.canEdit() && this.companies().length > 0);
  /**
   * Used under the checkbox and in the recurring info. An empty result hides the line in the first
   * and picks the message without an end date in the second.
   */
  protected readonly deductionEndDateDisplay = computed(() =>
    this.dates.transform(this.campaign()?.deductionEndDate, DEDUCTION_END_FORMAT),
  );
  protected readonly form = new FormGroup({ isRecurring: new FormControl(false, { nonNullable: true }) });
  protected readonly errorAction = { label: { translationKey: 'mobile.common.tryAgain' }, handler: () => this.load() };

  protected readonly showRecurringInfo = oneAtATime(async () => {
    // Read once, so that the check and the text use the same date.
    const deductionEndDate = this.deductionEndDateDisplay();
    await this.alerts.show({
      header: this.translation.instant('mobile.giving.recurringDonationTag'),
      message: deductionEndDate
        ? this.translation.instant('mobile.giving.recurringDonationWithEndDate', { deductionEndDate })
        : this.translation.instant('mobile.giving.recurringDonation'),
    });
  });

  ngOnInit(): void {
    this.load();
  }

  protected submit(): void {
    const details = this.details()?.submit();
    // Null means that a value is missing or wrong, undefined that no details form is rendered.
    // Nothing is sent in either case.
    if (!details) return;
    const isRecurring = this.form.controls.isRecurring.value;
    // The details form returns just the amount, company and date. The checkbox belongs to this
    // form, so its value is added here.
    const donation = { campaignId: this.campaignId, ...details, isRecurring };
    void this.submission.send(SubmitDonation({ donation }), DonationSaved, DonationRefused);
  }

  private load(): void {
    this.store.dispatch(LoadDonationChoices({ campaignId: this.campaignId }));
  }
}
