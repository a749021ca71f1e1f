import { Component, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';

/**
 * Tells screen readers how much a search has found. It must be there before the answer, as only a change of its text is
 * read out.
 */
@Component({
  selector: 'pla-result-count',
  imports: [TranslatePipe],
  template: `
    @if (count()) {
      {{ 'mobile.search.resultCount' | translate: { count: hasMore() ? count() + '+' : count() } }}
    } @else if (count() === 0) {
      {{ 'mobile.search.noResultsMessage' | translate }}
    }
  `,
  host: { class: 'pla-sr-only', role: 'status' },
})
export class ResultCountComponent {
  /** Undefined while there is no answer, and without a search. */
  readonly count = input<number>();
  /** Further pages have yet to be loaded. */
  readonly hasMore = input(false);
}
