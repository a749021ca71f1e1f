import { Injectable, inject } from '@angular/core';
import { CONTENT_SEARCH_PATH, type ContentHit } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { PagesService, type IndexedPage } from '@frame/navigation';
import type { Observable } from 'rxjs';

/** Finds pages and articles; people are found by the people store. */
@Injectable({ providedIn: 'root' })
export class SearchService {
  private readonly pages = inject(PagesService);
  private readonly gateway = inject(GatewayClient);

  searchPages(query: string): Observable<IndexedPage[]> {
    return this.pages.searchIndex(query);
  }

  searchContent(query: string): Observable<ContentHit[] | null> {
    return this.gateway.get(CONTENT_SEARCH_PATH, { query: { query } });
  }
}
