/*
 * Reads and writes campaigns and donations through the gateway and fills gaps in its answers, so
 * that callers get lists instead of null. Requests about the user pass through asEmployee, which
 * first waits for the employee id. Reads by year go through getOfYear, which adds next year's
 * upcoming donations to those of the current year. The writes rely on the same reads: donate,
 * change and stop compare their effect with the campaign's current donations.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, type GatewayPath } from '@frame/http';
import { contentsOf, haveSameContents } from '@tovira/core/http/contents-of';
import { isRefusal, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { isoDay } from '@tovira/ui/formats/local-days';
import { catchError, forkJoin, map, of, switchMap, take, throwError, type Observable } from 'rxjs';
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

/**
 * The lists that getOfYear merges. The answers for a year and for a campaign's year both have
 * them.
 */
type Coming = Partial<Pick<CampaignDonations, 'scheduled' | 'processing'>>;

/** Together with those of the next year, which the server may have listed already. */
const withNext = (donations: Donation[] | null | undefined, next: Donation[] | null | undefined): Donation[] => [
  ...(donations ?? []),
  ...(next ?? []).filter(one => !donations?.some(known => haveSameContents(known, one))),
];

/** Without donations, the total may be missing. */
const readCampaign = (campaign: Campaign): Campaign => ({
  ...campaign,
  totalEmployeesPledged: campaign.totalEmployeesPledged ?? 0,
});

@Injectable({ providedIn: 'root' })
export class GivingService {
  private readonly gateway = inject(GatewayClient);
  private readonly preferences = inject(GivingPreferences);
  private readonly tries = new SecondTries<CampaignDonations>();

  /** @param page from 1 */
  getCampaigns(page: number): Observable<CampaignsAnswer> {
    // An empty answer becomes an empty list of campaigns.
    return this.gateway
      .get<Partial<CampaignsAnswer> | null>(GivingPath.campaigns, { query: { page }, mayBeEmpty: true })
      .pipe(map(answer => ({ ...answer, campaigns: (answer?.campaigns ?? []).map(readCampaign) })));
  }

  getCampaign(campaignId: string): Observable<Campaign> {
    return this.gateway.get<Campaign>(GivingPath.campaign, { params: { campaignId } }).pipe(map(readCampaign));
  }

  /**
   * What a donation to this campaign can be. Its pay dates end with the campaign's deductions. The gateway may refuse the
   * companies to users who can't donate.
   */
  getChoices(campaignId: string): Observable<{ campaign: Campaign; companies: DonationCompany[] }> {
    const getCompanies = (eeid: string) =>
      this.gateway.getList<DonationCompany>(GivingPath.companies, { params: { eeid } });
    // take(1) ends the stream of rights, because forkJoin below emits only once its sources
    // complete. Users who can't donate get no companies rather than an error that would also cost
    // them the campaign.
    const companies = this.preferences.canEditGiving().pipe(
      take(1),
      switchMap(canDonate => (canDonate ? this.asEmployee(getCompanies) : of([]))),
    );
    // The last day is included: with an end of 2025-03-31, the pay date 2025-03-31 stays and
    // 2025-04-04 goes. ISO days sort as text in order of time. A company without any date left
    // stays in the list.
    return forkJoin({ campaign: this.getCampaign(campaignId), companies }).pipe(
      map(({ campaign, companies }) => ({
        campaign,
        companies: companies.map(company => ({
          ...company,
          possibleDeductionDates: (company.possibleDeductionDates ?? []).filter(
            date => !campaign.deductionEndDate || isoDay(date) <= isoDay(campaign.deductionEndDate),
          ),
        })),
      })),
    );
  }

  getYearTotals(): Observable<DonationYearTotal[]> {
    // Turns a year sent as text into a number, "2024" into 2024, because the display compares
    // years strictly.
    return this.asEmployee(eeid =>
      this.gateway.getList<DonationYearTotal>(GivingPath.years, { params: { eeid } }),
    ).pipe(map(totals => totals.map(total => ({ ...total, year: Number(total.year) }))));
  }

  getYear(year: number): Observable<YearDonations> {
    // The summary takes the requested year, which decides whether it is labelled as year to date.
    return this.getOfYear<YearDonations>(GivingPath.year, year).pipe(
      map(({ scheduled, processing, summary }) => ({
        scheduled: scheduled ?? [],
        processing: processing ?? [],
        summary: { year, campaigns: summary?.campaigns ?? [] },
      })),
    );
  }

  getCampaignDonations(campaignId: string, year: number): Observable<CampaignDonations> {
    // If the server sends no total, the processed donations are added up: two of 25 make 50, none
    // makes 0.
    return this.getOfYear<CampaignDonations>(GivingPath.campaignYear, year, { campaignId }).pipe(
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
    // The last two arguments serve to recognize the donation among those already listed. If two
    // equal donations without ids exist, donationsLike numbers them 0 and 1. A further one gets 2,
    // and so an id that wasn't there before.
    return this.tries.make(donation, donate$, donationsLike(donation), this.getThisYear(donation.campaignId));
  }

  /** A changed donation may have become a new one, after which the old one can't be changed. */
  change({ donationId = '', campaignId, isRecurring }: Donation, details: DonationDetails): Observable<unknown> {
    const change$ = this.asEmployee(eeid =>
      this.gateway.put(GivingPath.donation, details, { params: { eeid, donationId } }),
    );
    // The details lack the campaign and the recurrence, which a change leaves as they are. With
    // them added, donationsLike can look for the changed donation as it does for a new one.
    const changed = { ...details, campaignId, isRecurring };
    return this.tries.make({ donationId, changed }, change$, donationsLike(changed), this.getThisYear(campaignId));
  }

  /** Stops all scheduled donations to a campaign. */
  stop(campaignId: string): Observable<unknown> {
    // The stop counts as done once nothing is scheduled any more. Donations in processing don't
    // matter here.
    return unlessDone(
      this.asEmployee(eeid => this.gateway.post(GivingPath.stop, {}, { params: { eeid, campaignId } })),
      this.getThisYear(campaignId).pipe(map(({ scheduled }) => !scheduled.length)),
    );
  }

  private getThisYear(campaignId: string): Observable<CampaignDonations> {
    // The current year is enough even for a deduction that starts next January, since getOfYear
    // adds the next year's.
    return this.getCampaignDonations(campaignId, new Date().getFullYear());
  }

  /** In the current year, this includes what is scheduled for the next: servers may list it only there. */
  private getOfYear<Answer extends Coming>(
    path: GatewayPath,
    year: number,
    params?: { campaignId: string },
  ): Observable<Partial<Answer>> {
    // An empty answer becomes an empty object, so that callers can destructure it.
    const get = (wanted: number): Observable<Partial<Answer>> =>
      this.asEmployee(eeid =>
        this.gateway.get<Partial<Answer> | null>(path, { params: { ...params, eeid, year: wanted }, mayBeEmpty: true }),
      ).pipe(map(answer => answer ?? {}));
    if (year !== new Date().getFullYear()) return get(year);
    // If the server refuses the next year, there is nothing to add. Other errors fail the whole
    // read, so that a list with missing donations doesn't pass for a complete one.
    const next$ = get(year + 1).pipe(
      catchError((error: unknown) => (isRefusal(error) ? of<Partial<Answer>>({}) : throwError(() => error))),
    );
    // In 2025, this adds what is scheduled or processing in 2026 and drops entries that 2025
    // already lists. Summaries, totals and processed donations stay those of 2025.
    return forkJoin([get(year), next$]).pipe(
      map(([donations, next]) => ({
        ...donations,
        scheduled: withNext(donations.scheduled, next.scheduled),
        processing: withNext(donations.processing, next.processing),
      })),
    );
  }

  private asEmployee<T>(request: (eeid: string) => Observable<T>): Observable<T> {
    // take(1) uses one id per request: a later emission would cancel a running request and send it
    // again, which must not happen to a write. It also lets the result complete, as forkJoin
    // needs.
    return this.preferences.getCurrentEmployeeId().pipe(take(1), switchMap(request));
  }
}
