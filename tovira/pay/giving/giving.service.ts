import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import { switchMap, take, type Observable } from 'rxjs';
import {
  GivingPath,
  type Campaign,
  type CampaignDonations,
  type CampaignsAnswer,
  type DonationCompany,
  type DonationDetails,
  type DonationYearTotal,
  type NewDonation,
  type YearDonations,
} from './giving-api';
import { GivingPreferences } from './giving-preferences';

@Injectable({ providedIn: 'root' })
export class GivingService {
  private readonly gateway = inject(GatewayClient);
  private readonly preferences = inject(GivingPreferences);
  private readonly tries = new SecondTries<CampaignDonations>();

  /** @param page from 1 */
  getCampaigns(page: number): Observable<CampaignsAnswer> {
    return this.gateway.get(GivingPath.campaigns, { query: { page } });
  }

  getCampaign(campaignId: string): Observable<Campaign> {
    return this.gateway.get(GivingPath.campaign, { params: { campaignId } });
  }

  getCompanies(): Observable<DonationCompany[]> {
    return this.asEmployee(eeid => this.gateway.get(GivingPath.companies, { params: { eeid } }));
  }

  getYearTotals(): Observable<DonationYearTotal[]> {
    return this.asEmployee(eeid => this.gateway.get(GivingPath.years, { params: { eeid } }));
  }

  getYear(year: number): Observable<YearDonations> {
    return this.asEmployee(eeid => this.gateway.get(GivingPath.year, { params: { eeid, year } }));
  }

  getCampaignDonations(campaignId: string, year: number): Observable<CampaignDonations> {
    return this.asEmployee(eeid => this.gateway.get(GivingPath.campaignYear, { params: { eeid, year, campaignId } }));
  }

  /** For the start of the form whose donation `donate` sends. */
  beginToDonate(campaignId: string): void {
    this.tries.begin(this.getCampaignDonations(campaignId, new Date().getFullYear()));
  }

  donate(donation: NewDonation): Observable<unknown> {
    const { companyId, amount } = donation;
    const donate$ = this.asEmployee(eeid => this.gateway.post(GivingPath.donations, donation, { params: { eeid } }));
    return this.tries.make(donation, donate$, ({ scheduled, processing }) =>
      [...scheduled, ...processing]
        .filter(one => one.companyId === companyId && one.amount === amount)
        .map(({ donationId }) => ({ id: donationId })),
    );
  }

  change(donationId: string, details: DonationDetails): Observable<unknown> {
    return this.asEmployee(eeid => this.gateway.put(GivingPath.donation, details, { params: { eeid, donationId } }));
  }

  /** Stops all scheduled donations to a campaign. */
  stop(campaignId: string): Observable<unknown> {
    return this.asEmployee(eeid => this.gateway.post(GivingPath.stop, {}, { params: { eeid, campaignId } }));
  }

  private asEmployee<T>(request: (eeid: string) => Observable<T>): Observable<T> {
    return this.preferences.getCurrentEmployeeId().pipe(take(1), switchMap(request));
  }
}
