/*
 * Displays the parts of a campaign's donation history: the yearly total, the scheduled donations,
 * and the deductions in process or done. The components get their data through inputs and load
 * nothing themselves. The scheduled section is the interactive one: it decides from its inputs
 * whether to offer editing or donating and emits the choice, leaving the work to its parent. The
 * processing and processed sections share one component for their rows.
 */
import { Component, computed, input, output } from '@angular/core';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PayMoneyPipe } from '../../shared/pay-money.pipe';
import type { Campaign, CampaignYearTotal, Donation } from '../giving-api';
import { GivingDateFormat } from '../giving-formats';

/**
 * The company match is a percentage in whole numbers: 50 is divided by 100 and formatted as 50%.
 */
@Component({
  selector: 'pla-campaign-history-header',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <div class="pla-surface pla-columns">
      <pla-figure
        [label]="('mobile.giving.myDonations' | translate) + ' ' + campaignDonationYearTotal().year"
        [caption]="
          match() === undefined
            ? null
            : ('mobile.giving.companyMatch'
              | translate
              | plaLabelled: (match()! / 100 | plaNumber: '1.0-0' : { style: 'percent' }))
        ">
        {{ campaignDonationYearTotal().total | payMoney: campaignDonationYearTotal() | async }}
      </pla-figure>
    </div>
  `,
})
export class CampaignHistoryHeaderComponent {
  readonly campaignDetail = input.required<Campaign>();
  readonly campaignDonationYearTotal = input.required<CampaignYearTotal>();

  /**
   * Turns null into undefined, so that the template needs one check for both. A match of 0 passes
   * it and is shown as 0%.
   */
  protected readonly match = computed(() => this.campaignDetail().companyMatch ?? undefined);
}

/**
 * A row can be edited if the user may edit and the donation has an id; otherwise it leaves the tab
 * order and a click emits nothing. Rows are tracked by index because several deductions can share
 * one id. The pay date is formatted in UTC, since a date at midnight UTC would show as the day
 * before in a time zone behind it.
 */
@Component({
  selector: 'pla-scheduled-donations',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'mobile.giving.scheduled' | translate" [actions]="actions()" />
    <div class="pla-surface pla-divided" role="list">
      @if (donationsHaveEnded()) {
        <p class="pla-note" role="listitem">{{ 'mobile.giving.donationsHaveEnded' | translate }}</p>
      } @else {
        @for (donation of scheduledDonations(); track $index) {
          @let canChange = canEdit() && donation.donationId;
          <zuv-list-item
            [attr.tabindex]="canChange ? null : -1"
            [disabled]="isChanging()"
            (zuvListItemClicked)="canChange && edit.emit(donation)">
            <p class="zuv-line-primary">{{ donation.amount | payMoney: donation | async }}</p>
            @if (donation.isRecurring) {
              <p class="zuv-line-secondary">{{ 'mobile.giving.recurringDonationTag' | translate }}</p>
              <p class="zuv-line-tertiary">
                @if (campaign().deductionEndDate; as end) {
                  {{
                    'mobile.giving.campaignEndsOn'
                      | translate: { date: end | plaDate: formats.ShortMonthWithDayAndYear }
                  }}
                } @else {
                  {{ 'mobile.giving.noEndDate' | translate }}
                }
              </p>
            } @else {
              <p class="zuv-line-secondary">{{ 'mobile.giving.oneTimeDonation' | translate }}</p>
            }
            <span slot="right">{{ donation.donationDate | plaDate: formats.ShortMonthWithDay : 'UTC' }}</span>
            @if (canChange) {
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            }
          </zuv-list-item>
        } @empty {
          <p class="pla-note" role="listitem">{{ 'mobile.giving.noScheduledDonations' | translate }}</p>
        }
      }
    </div>
  `,
})
export class ScheduledDonationsComponent {
  readonly campaign = input.required<Campaign>();
  readonly scheduledDonations = input.required<Donation[]>();
  readonly donationsHaveEnded = input(false);
  readonly canEdit = input(false);
  readonly isChanging = input(false);
  /**
   * Carries the donation of the clicked row, or the first in the list when it comes from the
   * heading's action.
   */
  readonly edit = output<Donation>();
  readonly donate = output();

  protected readonly formats = GivingDateFormat;
  /** With several donations, the user chooses the one to edit by its row. */
  protected readonly actions = computed((): AppBarAction[] => {
    const scheduled = this.scheduledDonations();
    // All coming deductions of a recurring donation may be listed.
    const isOne = scheduled.every(({ donationId }) => donationId === scheduled[0].donationId);
    // An empty list passes as one donation, because every() is true without entries, and so it
    // gets as far as the donate action. Ids 7, 7, 7 also pass and lead to a single edit action.
    // Ids 7 and 9 don't, and the heading shows no action.
    if (!this.canEdit() || this.donationsHaveEnded() || !isOne) return [];
    // Entries that all lack an id look equal to the check above, but can't be edited, just like
    // their rows.
    if (scheduled.length && !scheduled[0].donationId) return [];
    // The first entry is enough, even if it isn't the earliest: the history page looks up the
    // first deduction by the id.
    const [translationKey, handler] = scheduled.length
      ? ['pellora.Edit', () => this.edit.emit(scheduled[0])]
      : ['mobile.giving.donate', () => this.donate.emit()];
    return [{ label: { translationKey }, isPrimary: true, isBusy: this.isChanging(), handler }];
  });
}

/**
 * Content placed inside this element appears in place of the rows when the list is empty. As
 * above, the dates are formatted in UTC to keep their day.
 */
@Component({
  selector: 'pla-deduction-rows',
  imports: [PayMoneyPipe, PlaSharedModule],
  host: { class: 'pla-surface pla-divided' },
  template: `
    @for (donation of donations(); track $index) {
      <pla-detail inline [label]="donation.donationDate | plaDate: dateFormat : 'UTC'">{{
        donation.amount | payMoney: donation | async
      }}</pla-detail>
    } @empty {
      <ng-content />
    }
  `,
})
export class DeductionRowsComponent {
  readonly donations = input.required<Donation[]>();

  protected readonly dateFormat = GivingDateFormat.ShortMonthWithDay;
}

/**
 * Without entries the heading goes too, so no text for an empty list is passed to the rows.
 */
@Component({
  selector: 'pla-processing-donations',
  imports: [DeductionRowsComponent, PlaSharedModule],
  template: `
    @if (processingDonations().length) {
      <pla-section-heading [label]="'mobile.giving.processing' | translate" />
      <pla-deduction-rows [donations]="processingDonations()" />
    }
  `,
})
export class ProcessingDonationsComponent {
  readonly processingDonations = input.required<Donation[]>();
}

/**
 * Keeps its heading when the list is empty, and passes a note for the rows component to show
 * instead.
 */
@Component({
  selector: 'pla-processed-donations',
  imports: [DeductionRowsComponent, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'mobile.giving.processed' | translate" />
    <pla-deduction-rows [donations]="processedDonations()">
      <p class="pla-note">{{ 'mobile.giving.noProcessedDonations' | translate }}</p>
    </pla-deduction-rows>
  `,
})
export class ProcessedDonationsComponent {
  readonly processedDonations = input.required<Donation[]>();
}

/**
 * Has no condition of its own; the history page renders it when the donations have ended.
 */
@Component({
  selector: 'pla-donations-ended-message',
  imports: [PlaSharedModule],
  template: `
    <p class="pla-surface pla-padded">
      <zuv-icon name="heart" aria-hidden="true" />{{ 'mobile.giving.thankYouForMakingADifferenceWeb' | translate }}
    </p>
  `,
  styles: `
    p.pla-surface {
      display: flex;
      gap: var(--zuv_ref_spacing_16);
      align-items: center;
    }
    zuv-icon {
      flex-shrink: 0;
    }
  `,
})
export class DonationsEndedMessageComponent {}
