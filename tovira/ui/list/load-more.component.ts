import { Component, ElementRef, computed, effect, input, output, signal, viewChild } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import type { InfiniteScrollCustomEvent } from '@ionic/core/components';
import { loadMoreWhileShort } from './load-more-while-short';
import { ListSpinnerComponent } from './list-spinner.component';
import { truthy } from './truthy';

/**
 * The end of a paged list: loads the next page when the user scrolls near it. After a failure it shows an error, and
 * loads again when the user asks for it, or by itself when the server may answer.
 */
@Component({
  selector: 'pla-load-more',
  imports: [IonInfiniteScroll, ListSpinnerComponent, TranslatePipe, ZuvButton],
  template: `
    @if (hasFailed()) {
      <div class="failed" role="alert">
        <span>{{ 'mobile.common.loadMoreFailed' | translate }}</span>
        <zuv-button emphasis="low" (zuvMenuTrigger)="ask()">{{ 'mobile.common.tryAgain' | translate }}</zuv-button>
      </div>
    }
    <ion-infinite-scroll threshold="300px" [disabled]="!hasMore() || hasFailed()" (ionInfinite)="loadPage($event)">
      @if (waiting()) {
        <pla-list-spinner />
      }
    </ion-infinite-scroll>
  `,
  styles: `
    /* Keeps the margin of the last row within the list, also while that has a minimum height. */
    :host {
      display: flow-root;
    }

    ion-infinite-scroll {
      --pla-spinner-padding: var(--zuv_ref_spacing_08);

      min-height: 64px;
    }

    .failed {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      column-gap: var(--zuv_ref_spacing_08);
      padding: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_16);
      color: var(--pla-quiet);
    }
  `,
})
export class LoadMoreComponent {
  readonly hasMore = input(false, { transform: truthy });
  readonly loading = input(false, { transform: truthy });
  readonly error = input(false, { transform: truthy });
  readonly loadMore = output<InfiniteScrollCustomEvent>();

  private readonly scroll = viewChild.required<unknown, ElementRef<HTMLElement>>(IonInfiniteScroll, {
    read: ElementRef,
  });
  /** The infinite scroll whose spinner is visible, until loading has finished. */
  protected readonly waiting = signal<HTMLIonInfiniteScrollElement | null>(null);
  protected readonly hasFailed = computed(() => this.hasMore() && this.error() && !this.loading());

  constructor() {
    keepCurrent(
      () => ({ loaded: false, loading: this.loading(), error: this.hasFailed() }),
      // After a lost change, it's the list that reloads, and there may be no further page.
      () => this.hasFailed() && this.ask(),
    );
    loadMoreWhileShort(this.scroll, () => this.hasMore() && !this.loading() && !this.error());
    // Also if the page was there before the list was redrawn: then `loading` seems not to have changed.
    effect(() => {
      if (this.loading()) return;
      void this.waiting()?.complete();
      this.waiting.set(null);
    });
  }

  protected ask(): void {
    this.scroll().nativeElement.dispatchEvent(new CustomEvent('ionInfinite'));
  }

  protected loadPage(event: InfiniteScrollCustomEvent): void {
    if (this.waiting()) return;
    this.waiting.set(event.target);
    // During a refresh, the infinite scroll is completed when the refresh ends.
    if (!this.loading()) this.loadMore.emit(event);
  }
}
