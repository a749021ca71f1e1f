/*
 * Reads benefit summaries, the enrollment address and search keywords from the gateway. Both
 * summary calls pass their answers through `readSummary`, so a company has the same shape in the
 * store whichever call delivered it.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { RemoteKeywords, SearchableService } from '@frame/navigation';
import { map, type Observable } from 'rxjs';
import { withDays } from '@tovira/ui/formats/with-days';
import { BenefitsPath, type BenefitCompanySummary, type BenefitsEnrollment } from './benefits-api';

/**
 * Applies `withDays` to the seniority date and to the four dates of each benefit, copying the
 * objects on the way. A summary without `benefits` keeps it undefined.
 */
const readSummary = (summary: BenefitCompanySummary): BenefitCompanySummary => ({
  ...withDays(summary, 'seniorityDate'),
  benefits: summary.benefits?.map(benefit =>
    withDays(benefit, 'coverageStart', 'coverageStop', 'deductionStart', 'deductionStop'),
  ),
});

@Injectable({ providedIn: 'root' })
export class BenefitsService implements SearchableService {
  private readonly gateway = inject(GatewayClient);

  getSummaries(): Observable<BenefitCompanySummary[]> {
    return this.gateway.getList<BenefitCompanySummary>(BenefitsPath.summaries).pipe(map(all => all.map(readSummary)));
  }

  getCompanyBenefits(companyId: string): Observable<BenefitCompanySummary> {
    return this.gateway
      .get<BenefitCompanySummary>(BenefitsPath.company, { params: { companyId } })
      .pipe(map(readSummary));
  }

  /**
   * The answer is passed on as it came; `BenefitsPage` checks its `url` before use.
   */
  getEnrollment(): Observable<BenefitsEnrollment> {
    return this.gateway.get(BenefitsPath.enrollment);
  }

  /** The names of the user's own benefits and plans, by which the page search finds the page. */
  getSearchableKeywords(pageId: string): Observable<RemoteKeywords> {
    // Files the words under the page that asked: `['Dental']` for page `P` becomes `{ P: [{ value:
    // 'Dental' }] }`.
    return this.gateway
      .getList<string>(BenefitsPath.keywords)
      .pipe(map(words => ({ [pageId]: words.map(value => ({ value })) })));
  }
}
