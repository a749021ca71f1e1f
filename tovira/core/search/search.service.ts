import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  CONTENT_SEARCH_PATH,
  EMPLOYEES_PATH,
  EMPLOYEES_WITH_TERMINATED_PATH,
  apiBaseUrl$,
  type ContentHit,
  type EmployeePage,
} from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { joinUrl, query as queryOf, retryStrategy } from '@frame/http';
import { PagesService, type IndexedPage } from '@frame/navigation';
import { combineLatest, filter, switchMap, take, type Observable } from 'rxjs';
import { defaultRetryOptions } from '@frame/http/default-retry-options';

const PAGE_SIZE = 30;

/** Finds pages, people and articles. */
@Injectable({ providedIn: 'root' })
export class SearchService {
  private readonly pages = inject(PagesService);
  private readonly http = inject(HttpClient);
  private readonly flags = inject(FeatureFlagsService);
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean), take(1));

  searchPages(query: string): Observable<IndexedPage[]> {
    return this.pages.searchIndex(query);
  }

  /** @param page from 1 */
  searchPeople(query: string, page: number): Observable<EmployeePage | null> {
    return combineLatest([this.gatewayUrl$, this.flags.isOn('ENABLE_TERMINATION_FILER')]).pipe(
      take(1),
      switchMap(([gateway, withTerminated]) => {
        const employees = withTerminated ? EMPLOYEES_WITH_TERMINATED_PATH : EMPLOYEES_PATH;
        const address = joinUrl(gateway, employees, 'search') + queryOf({ query, page, limit: PAGE_SIZE });
        return this.http.get<EmployeePage | null>(address);
      }),
      retryStrategy(defaultRetryOptions),
    );
  }

  searchContent(query: string): Observable<ContentHit[] | null> {
    return this.gatewayUrl$.pipe(
      switchMap(gateway =>
        this.http.get<ContentHit[] | null>(joinUrl(gateway, CONTENT_SEARCH_PATH) + queryOf({ query })),
      ),
      retryStrategy(defaultRetryOptions),
    );
  }
}
