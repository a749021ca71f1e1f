import { Component, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';

/**
 * Announces the number of search results to screen readers. It must be in the DOM before the results arrive, because
 * only changes to its text are read out.
 */
@Component({
  selector: 'pla-result-count',
  imports: [TranslatePipe],
  template: `
    @if (count()) {
      {{ 'mobile.search.resultCount' | translate: { count: hasMore() ? count() + '+' : count() } }}
    } @else if (count() === 0) {
      {{ emptyToken() || 'mobile.search.noResultsMessage' | translate }}
    }
  `,
  host: { class: 'pla-sr-only', role: 'status' },
})
export class ResultCountComponent {
  /** Undefined until the results are known, or if there is no search. */
  readonly count = input<number>();
  /** Whether there are more results on further pages. */
  readonly hasMore = input(false);
  /** What the page shows if there are no results. */
  readonly emptyToken = input<string | null>();
}
