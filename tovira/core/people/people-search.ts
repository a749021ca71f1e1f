import { DestroyRef, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import * as Select from './employee-data.selectors';
import { SearchPeople, SearchPeopleLoadMore } from './people.actions';

let instances = 0;

/**
 * One screen's search for people. Create it in a field of the component: it is cleared when the component is destroyed.
 */
export class PeopleSearch {
  private readonly store = inject(Store);

  readonly instanceId = `people-search-${++instances}`;
  readonly results = this.store.selectSignal(Select.selectSearchResults(this.instanceId));
  readonly loading = this.store.selectSignal(Select.selectSearchLoading(this.instanceId));
  readonly hasMore = this.store.selectSignal(Select.selectSearchHasMore(this.instanceId));
  readonly error = this.store.selectSignal(Select.selectSearchError(this.instanceId));

  constructor() {
    inject(DestroyRef).onDestroy(() => this.search(''));
  }

  /** Debounced: sends the request once the user has stopped typing. */
  search(query: string): void {
    this.store.dispatch(SearchPeople({ instanceId: this.instanceId, query }));
  }

  loadMore(): void {
    this.store.dispatch(SearchPeopleLoadMore({ instanceId: this.instanceId }));
  }
}
