/*
 * Searches for people as the user types and shows the matches in an endless list. The search bar
 * feeds `search`, which keeps the trimmed text in `query` and starts `PeopleSearch`. The list
 * draws its state from that same object and calls it again to load more or to reload.
 */
import { Component, signal } from '@angular/core';
import { PeopleSearch } from '@tovira/core/people';
import { EmployeeListItemComponent } from '@tovira/core/people/employee-list-item.component';
import { PlaSharedModule } from '@tovira/ui';

/** The search for people, on a page of its own. */
@Component({
  selector: 'pla-directory-page',
  imports: [EmployeeListItemComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'pellora.Directory' | translate" />
      <pla-search-bar
        placeHolderKey="mobile.people.directory.search"
        [filterEnabled]="false"
        [debounce]="0"
        (inputChanged)="search($event.detail.value)" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        [searched]="query()"
        [lblEmptyToken]="query() ? 'mobile.search.noResultsMessage' : 'mobile.people.directory.hint'"
        [emptyIcon]="query() ? 'search' : 'people'"
        [items]="people.results()"
        [loading]="people.loading()"
        [hasMore]="people.hasMore()"
        [error]="people.error()"
        (loadMore)="people.loadMore()"
        (reload)="people.search(query())">
        @for (employee of people.results(); track employee.id) {
          <pla-employee-list-item [employee]="employee" [showTerminated]="true" [highlight]="query()" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class DirectoryPage {
  protected readonly people = new PeopleSearch();
  /**
   * Trimmed text of the latest search. While it is empty, the list shows a hint and the people
   * icon instead of the message for no results.
   */
  protected readonly query = signal('');

  /**
   * With no debounce on the search bar, this comparison is what saves needless searches: `ann`
   * followed by `ann ` starts nothing new. Clearing the field does call `people.search` with an
   * empty text, as that differs from the last query.
   */
  protected search(text: string): void {
    if (text.trim() === this.query()) return;
    this.query.set(text.trim());
    this.people.search(this.query());
  }
}
