import {
  DOCUMENT,
  DestroyRef,
  Directive,
  Injectable,
  Injector,
  computed,
  inject,
  signal,
  type Signal,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { keepCurrent } from '@frame/state/shown-data';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { filter, first, fromEvent, merge } from 'rxjs';

interface Load {
  start: () => void;
  isRunning?: Signal<unknown>;
}

/**
 * Collects what the components of a page load, so that the page can reload it all whichever products they belong to.
 */
@Injectable()
export class PageLoads {
  private readonly injector = inject(Injector);
  private readonly loads = new Set<Load>();

  /** False while another page covers this one, which Ionic keeps alive. */
  readonly inView = signal(true);

  add(load: Load): () => void {
    this.loads.add(load);
    return () => this.loads.delete(load);
  }

  reload(): void {
    this.loads.forEach(({ start }) => start());
  }

  /**
   * For a clock: the user may just have punched at a terminal, so it reloads each time they come back, while other pages do
   * so only after more than a minute (`keepCurrent`).
   */
  reloadOnResume(): void {
    const document = inject(DOCUMENT);
    merge(fromEvent(document, 'resume'), fromEvent(document, 'visibilitychange'))
      .pipe(
        filter(() => !document.hidden && this.inView()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.reload());
  }

  /** Reloads everything, and completes the refresher when all of it has loaded or failed. */
  refresh({ target }: RefresherCustomEvent): void {
    this.reload();
    const isRunning = computed(() => [...this.loads].some(load => load.isRunning?.()));
    toObservable(isRunning, { injector: this.injector })
      .pipe(first(running => !running, false))
      .subscribe(() => void target.complete());
  }
}

/**
 * For a component's constructor: loads now, each time its page comes back into view, on a pull to refresh, and after a
 * change whose response was lost.
 */
export function loadWithPage(start: () => void, isRunning?: Signal<unknown>): void {
  const page = inject(PageLoads, { optional: true });
  if (page) inject(DestroyRef).onDestroy(page.add({ start, isRunning }));
  const isLoading = () => !!isRunning?.();
  // Only the lists on the page know whether they have anything that may be out of date.
  keepCurrent(() => ({ loaded: !isLoading(), loading: isLoading(), error: null }), start, { isNew: true });
  start();
}

/**
 * A page whose components use `loadWithPage`. It lists `PageLoads` among its providers. The components load again each
 * time the page comes back into view.
 */
@Directive()
export abstract class LoadingPage {
  protected readonly loads = inject(PageLoads);
  private wasEntered = false;

  ionViewWillEnter(): void {
    if (this.wasEntered) this.loads.reload();
    this.wasEntered = true;
    this.loads.inView.set(true);
  }

  ionViewDidLeave(): void {
    this.loads.inView.set(false);
  }
}
