import { Injectable, inject } from '@angular/core';
import { PagesService, type IndexedPage } from '@frame/navigation';
import type { Observable } from 'rxjs';

/** Searches the pages. People and articles are searched through their stores. */
@Injectable({ providedIn: 'root' })
export class SearchService {
  private readonly pages = inject(PagesService);

  searchPages(query: string): Observable<IndexedPage[]> {
    return this.pages.searchIndex(query);
  }
}
