/*
 * Translates paging and criteria into the body of the search request and returns the rows of one
 * page. It keeps no results; the effects pass them to the store.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { injectPageSize } from '@tovira/core/page-size';
import { map, type Observable } from 'rxjs';
import { OPPORTUNITIES_SEARCH_PATH, type Opportunity, type OpportunitySearch } from './opportunities-api';
import { ALL_OPPORTUNITIES } from './opportunities.slice';

@Injectable({ providedIn: 'root' })
export class OpportunitiesService {
  private readonly gateway = inject(GatewayClient);
  readonly pageSize = injectPageSize();

  getOpportunities(
    top: number,
    skip = this.pageSize,
    { status, query, filters } = ALL_OPPORTUNITIES,
  ): Observable<Opportunity[]> {
    // Offsets and sizes travel as text: the second page of 30 has `top` "30" and `skip` "30".
    const search: OpportunitySearch = {
      search_locale: 'en_US',
      top: String(top),
      skip: String(skip),
      'opportunity-search': query,
      'sharing-filter': status,
      filters,
    };
    // An answer of null becomes an empty list, since the effect reads its `length`.
    return this.gateway
      .post<Opportunity[] | null>(OPPORTUNITIES_SEARCH_PATH, search)
      .pipe(map(opportunities => opportunities ?? []));
  }
}
