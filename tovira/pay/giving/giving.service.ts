import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { contentsOf } from '@tovira/core/http/contents-of';
import { SecondTries } from '@tovira/core/http/second-tries';
import { map, switchMap, take, type Observable } from 'rxjs';
import {
  GivingPath,
  type Campaign,
  type CampaignDonations,
  type CampaignsAnswer,
  type Donation,
  type DonationCompany,
  type DonationDetails,
  type DonationYearTotal,
  type NewDonation,
  type YearDonations,
} from './giving-api';
import { isSameDay } from './giving-formats';
import { GivingPreferences } from './giving-preferences';

/** The list may lack ids and companies. Without ids, it is the number of equal donations that tells a new one. */
const donationsLike =
  ({ companyId, amount, isRecurring, deductionStartDate }: NewDonation) =>
  ({ scheduled, processing }: CampaignDonations) =>
    [...scheduled, ...processing]
      .filter(one => one.amount === amount && one.isRecurring === isRecurring)
      .filter(one => isSameDay(one.donationDate, deductionStartDate) && (one.companyId ?? companyId) === companyId)
      .map(({ donationId }, index) => ({
        id: donationId ?? contentsOf([amount, isRecurring, deductionStartDate, index]),
      }));

@Injectable({ providedIn: 'root' })
export class GivingService {
  private readonly gateway = inject(GatewayClient);
  private readonly preferences = inject(GivingPreferences);
  private readonly tries = new SecondTries<CampaignDonations>();

  /** @param page from 1 */
  getCampaigns(page: number): Observable<CampaignsAnswer> {
    return this.gateway
      .get<Partial<CampaignsAnswer>>(GivingPath.campaigns, { query: { page } })
      .pipe(map(answer => ({ ...answer, campaigns: answer.campaigns ?? [] })));
  }

  getCampaign(campaignId: string): Observable<Campaign> {
    return this.gateway.get(GivingPath.campaign, { params: { campaignId } });
  }

  getCompanies(): Observable<DonationCompany[]> {
    return this.asEmployee(eeid =>
      this.gateway.getList<DonationCompany>(GivingPath.companies, { params: { eeid } }),
    ).pipe(
      map(companies =>
        companies.map(company => ({ ...company, possibleDeductionDates: company.possibleDeductionDates ?? [] })),
      ),
    );
  }

  getYearTotals(): Observable<DonationYearTotal[]> {
    return this.asEmployee(eeid => this.gateway.getList(GivingPath.years, { params: { eeid } }));
  }

  getYear(year: number): Observable<YearDonations> {
    return this.asEmployee(eeid =>
      this.gateway.get<Partial<YearDonations>>(GivingPath.year, { params: { eeid, year } }),
    ).pipe(
      map(({ scheduled, processing, summary }) => ({
        scheduled: scheduled ?? [],
        processing: processing ?? [],
        summary: { year, campaigns: summary?.campaigns ?? [] },
      })),
    );
  }

  getCampaignDonations(campaignId: string, year: number): Observable<CampaignDonations> {
    return this.asEmployee(eeid =>
      this.gateway.get<Partial<CampaignDonations>>(GivingPath.campaignYear, { params: { eeid, year, campaignId } }),
    ).pipe(
      map(({ scheduled, processing, processed, yearTotal, donationsHaveEnded }) => ({
        scheduled: scheduled ?? [],
        processing: processing ?? [],
        processed: processed ?? [],
        yearTotal: yearTotal ?? { year, total: (processed ?? []).reduce((sum, { amount }) => sum + amount, 0) },
        donationsHaveEnded: !!donationsHaveEnded,
      })),
    );
  }

  donate(donation: NewDonation): Observable<unknown> {
    const donate$ = this.asEmployee(eeid => this.gateway.post(GivingPath.donations, donation, { params: { eeid } }));
    return this.tries.make(donation, donate$, donationsLike(donation), this.getThisYear(donation.campaignId));
  }

  /** A changed donation may have become a new one, after which the old one can't be changed. */
  change({ donationId = '', campaignId, isRecurring }: Donation, details: DonationDetails): Observable<unknown> {
    const change$ = this.asEmployee(eeid =>
      this.gateway.put(GivingPath.donation, details, { params: { eeid, donationId } }),
    );
    const changed = { ...details, campaignId, isRecurring };
    return this.tries.make({ donationId, changed }, change$, donationsLike(changed), this.getThisYear(campaignId));
  }

  /** Stops all scheduled donations to a campaign. */
  stop(campaignId: string): Observable<unknown> {
    return this.asEmployee(eeid => this.gateway.post(GivingPath.stop, {}, { params: { eeid, campaignId } }));
  }

  private getThisYear(campaignId: string): Observable<CampaignDonations> {
    return this.getCampaignDonations(campaignId, new Date().getFullYear());
  }

  private asEmployee<T>(request: (eeid: string) => Observable<T>): Observable<T> {
    return this.preferences.getCurrentEmployeeId().pipe(take(1), switchMap(request));
  }
}
