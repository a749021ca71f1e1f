/*
 * Chooses one view from the page's inputs and passes the user's gestures back as events. `state`
 * decides what is drawn; retrying, loading more and pulling to refresh go to the page, which does
 * the work and reports back by changing the inputs. Refreshers that have been pulled wait in
 * `refreshing` until `isLoading` turns false.
 */
import { Component, EventEmitter, Output, computed, input, type OnChanges, type SimpleChanges } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import type { InfiniteScrollCustomEvent, RefresherCustomEvent } from '@ionic/core/components';
import { ListPlaceholderComponent } from '../list/list-placeholder.component';
import { ListSpinnerComponent } from '../list/list-spinner.component';
import { LoadMoreComponent } from '../list/load-more.component';
import { NotFoundMessageComponent } from '../list/not-found-message.component';
import { pullToRefresh } from '../list/pull-to-refresh';
import { truthy } from '../list/truthy';

/**
 * The content of a `wr2-page` in one of four states: loading, error, empty or loaded. The spinners for pull-to-refresh
 * and for loading more stop when `isLoading` changes to false, or when the page calls `event.target.complete()`.
 */
@Component({
  selector: 'wr2-content-area',
  imports: [ListPlaceholderComponent, ListSpinnerComponent, LoadMoreComponent, NotFoundMessageComponent, TranslatePipe],
  template: `
    @switch (state()) {
      @case ('content') {
        <ng-content />
        @if (infiniteScroll.observed) {
          <pla-load-more
            [hasMore]="hasMoreContent()"
            [loading]="isLoading()"
            [error]="hasError()"
            (loadMore)="infiniteScroll.emit($event)" />
        }
      }
      @case ('empty') {
        <div class="illustration"><ng-content select="[slot=illustration]" /></div>
        <pla-list-placeholder>{{ noContentMessage() }}</pla-list-placeholder>
      }
      @case ('missing') {
        <pla-not-found-message />
      }
      @case ('failed') {
        <pla-list-placeholder failed [showRetry]="errorRetry.observed" (retry)="errorRetry.emit()">
          {{ errorMessage() || ('mobile.common.error.somethingWentWrong' | translate) }}
        </pla-list-placeholder>
      }
      @default {
        <pla-list-spinner />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .illustration:not(:empty) {
      display: grid;
      place-items: center;
      margin-block: var(--zuv_ref_spacing_40) calc(-1 * var(--zuv_ref_spacing_24));

      + pla-list-placeholder {
        --pla-placeholder-sign: none;
      }
    }
  `,
})
export class Wr2ContentAreaComponent implements OnChanges {
  readonly contentLoaded = input(false, { transform: truthy });
  readonly hasMoreContent = input(false, { transform: truthy });
  readonly hasNoContent = input(false, { transform: truthy });
  readonly isLoading = input(false, { transform: truthy });
  /** Anything truthy is a failure. Given the request's error, the user is told after HTTP 404 that there is no such page. */
  readonly hasError = input<unknown>(false);
  readonly noContentMessage = input<string | null>();
  readonly errorMessage = input<string | null>();
  @Output() readonly infiniteScroll = new EventEmitter<InfiniteScrollCustomEvent>();
  @Output() readonly pullToRefresh = new EventEmitter<RefresherCustomEvent>();
  @Output() readonly errorRetry = new EventEmitter<void>();

  private readonly refreshing: HTMLIonRefresherElement[] = [];

  /**
   * The order of the checks matters. Loaded content wins over loading and errors, so it stays on
   * screen while more is fetched, and an error then reaches `pla-load-more` instead. Loading wins
   * over an error, so a retry shows the spinner even if the old error is still set. With nothing
   * set, the state is 'loading', not 'empty'.
   */
  protected readonly state = computed(() => {
    if (this.contentLoaded() && !this.hasNoContent()) return 'content';
    if (this.isLoading()) return 'loading';
    const error = this.hasError();
    // `true` has no `status`, so it gives 'failed', as does `{ status: 500 }`; `{ status: 404 }`
    // gives 'missing', which offers no retry.
    if (error) return (error as { status?: number }).status === 404 ? 'missing' : 'failed';
    return this.contentLoaded() ? 'empty' : 'loading';
  });

  constructor() {
    // The check is passed as a function, since the page's listener isn't attached yet while the
    // constructor runs.
    pullToRefresh(
      () => this.pullToRefresh.observed,
      event => {
        this.refreshing.push(event.target);
        this.pullToRefresh.emit(event);
      },
    );
  }

  ngOnChanges(changes: SimpleChanges): void {
    // `splice(0)` empties the list while returning its elements, so a later change doesn't
    // complete the same refresher again. Before the first pull the list is empty and nothing
    // happens.
    if (changes['isLoading'] && !this.isLoading())
      for (const spinner of this.refreshing.splice(0)) void spinner.complete();
  }
}
