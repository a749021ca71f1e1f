/*
 * Three presentational components for the donation history: a list of single donations, the total
 * of a year, and the processed donations summed up by campaign. They get their data through inputs
 * and report a click by emitting the clicked record, so that the parent decides where it leads.
 * None of them loads anything or touches the store.
 */
import { Component, computed, input, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../../shared/pay-money.pipe';
import {
  DonationStatus,
  type CampaignTotal,
  type Donation,
  type DonationYearTotal,
  type DonationYtdSummary,
} from '../giving-api';
import { GivingDateFormat } from '../giving-formats';

/**
 * Rows are tracked by index because a donationId is no unique key: the deductions of a recurring
 * donation share it, and it may be missing. Dates are formatted in UTC, or a pay date at midnight
 * UTC would show as the day before in zones west of it.
 */
@Component({
  selector: 'pla-donations-list',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <pla-section-heading [label]="header()" />
    <div class="pla-surface pla-divided" role="list">
      @for (donation of donations(); track $index) {
        <zuv-list-item (zuvListItemClicked)="donationClicked.emit(donation)">
          <p class="zuv-line-primary">{{ donation.campaignName }}</p>
          <p class="zuv-line-tertiary">
            {{ donation.donationDate | plaDate: dateFormat : 'UTC' }}
            @if (donation.isRecurring && donation.status === pending) {
              · {{ 'mobile.giving.recurring' | translate }}
            }
          </p>
          <span slot="right" class="pla-number">{{ donation.amount | payMoney: donation | async }}</span>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </div>
  `,
})
export class DonationsListComponent {
  readonly header = input.required<string>();
  readonly donations = input.required<Donation[]>();
  readonly donationClicked = output<Donation>();

  /**
   * Templates reach members of their class but not imported names, so the enum value and the
   * format are exposed as fields.
   */
  protected readonly pending = DonationStatus.PENDING;
  protected readonly dateFormat = GivingDateFormat.ShortMonthWithDayAndYear;
}

@Component({
  selector: 'pla-donation-year-total',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <pla-figure [label]="'mobile.giving.displayedYearDonation' | translate: { year: selectedYear() }">{{
      total()?.total ?? 0 | payMoney: total() ?? {} | async
    }}</pla-figure>
  `,
})
export class DonationYearTotalComponent {
  readonly donationYearTotals = input<DonationYearTotal[]>([]);
  readonly selectedYear = input<number | null>();

  /** Of several totals of a year, the last one counts. */
  protected readonly total = computed(() =>
    this.donationYearTotals()
      .filter(({ year }) => year === this.selectedYear())
      .at(-1),
  );
}

@Component({
  selector: 'pla-donation-ytd-summary',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'pellora.Processed' | translate" />
    <div class="pla-surface pla-divided" role="list">
      @for (campaign of donationYtdSummary().campaigns; track campaign.campaignId) {
        <zuv-list-item (zuvListItemClicked)="summarySelected.emit(campaign)">
          <p class="zuv-line-primary">{{ campaign.campaignName }}</p>
          <p class="zuv-line-tertiary">
            {{
              (isCurrentYearSummary() ? 'mobile.pay.ytd' : 'mobile.pay.total')
                | translate
                | plaLabelled: (campaign.total | payMoney: campaign | async)
            }}
          </p>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </div>
  `,
})
export class DonationYtdSummaryComponent {
  /**
   * Read once, when the component is created. In 2025, a summary of 2025 is labelled as year to
   * date and one of 2024 as a total.
   */
  private readonly currentYear = new Date().getFullYear();

  readonly donationYtdSummary = input.required<DonationYtdSummary>();
  readonly summarySelected = output<CampaignTotal>();

  protected readonly isCurrentYearSummary = computed(() => this.donationYtdSummary().year === this.currentYear);
}
