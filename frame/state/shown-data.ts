import { ApplicationRef, DestroyRef, Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isFormInUse, openOverlays } from '@bindings/open-overlays';
import { pageWindow } from '@frame/contracts';
import { RetriedReads, isTemporaryFailure } from '@frame/http/retry-strategy';
import { timeToRetry } from '@frame/http/time-to-retry';
import { Writes } from '@frame/http/writes';
import { injectPage } from '@frame/navigation/inject-page';
import { fromEvent, merge } from 'rxjs';
import { isGone, type Loadable } from './loadable';

/** What a screen shows: is there something, is it being loaded, has that failed? */
type LoadState = Pick<Loadable<unknown>, 'loaded' | 'loading' | 'error'>;

interface Shown {
  /** Whether the screen shows old data, because a reload has failed or is being tried again. */
  isOutdated(): boolean;
  /** Whether to load again as soon as possible. */
  isDue(): boolean;
  /** Whether there is something on the screen that an open form may be using. */
  isInUse(): boolean;
  /** Whether the screen has shown it since before this time. */
  isOlderThan(time: number): boolean;
  isLoading(): boolean;
  reload(): void;
}

interface Options {
  /** Whether the component has just requested the data. If not, it may come from the store, and be as old as the app. */
  isNew?: boolean;
  /**
   * Whether to wait longer after each failure of any such component. For error pages, which are new each time, and for the
   * rows of a list that each load something: together, they would flood a failing server. Nor do these load again just
   * because time has passed.
   */
  sharesFailures?: boolean;
  /** Whether a reload would lose the user's place in a list. It then waits until they come back after more than an hour. */
  losesPlace?: () => boolean;
}

/** After this time without a failure, an outage is over. In milliseconds. */
const CALM = 120_000;

/** Data that has been shown for longer may have been changed by others. In milliseconds. */
const MAX_AGE = 60_000;

/** After this time, users have forgotten where they were in a long list. In milliseconds. */
const LONG_ABSENCE = 3_600_000;

/** How long a form waits for the latest data at most, in milliseconds. */
const MAX_WAIT = 3000;

/** How often to look whether the latest data is there, in milliseconds. */
const WAIT_INTERVAL = 30;

/** How often to look whether the user has closed what is open above outdated data. In milliseconds. */
const LOOK_INTERVAL = 500;

/** What is only in modals with a form or a choice, or in one from which a change is being sent. */
const FORM_PARTS = 'form, [plaFormMessages], [role=radiogroup], [data-locked]';

/** Counts the failures of an outage. */
class Failures {
  private count = 0;
  private lastAt = -Infinity;

  /** Returns how many there have been before this one. */
  add(): number {
    this.count = Date.now() - this.lastAt > CALM ? 0 : this.count + 1;
    this.lastAt = Date.now();
    return this.count;
  }
}

/** What the open page shows of the servers' data. Whatever is outdated loads again by itself. */
@Injectable({ providedIn: 'root' })
export class ShownData {
  private readonly page = inject(pageWindow);
  private readonly writes = inject(Writes);
  private readonly all = signal<readonly Shown[]>([]);
  private readonly isAnyDue = computed(() => this.all().some(shown => shown.isDue()));

  /** Of the components with `sharesFailures`. */
  readonly failures = new Failures();

  readonly isOutdated = computed(() => this.all().some(shown => shown.isOutdated()));

  /** When the user came back to the app after more than a minute. */
  readonly returnedAt = signal(0);
  /** The same after more than an hour. */
  readonly returnedLateAt = signal(0);

  constructor() {
    this.followReturns();
    effect(onCleanup => {
      if (!this.isAnyDue()) return;
      const looks = setInterval(() => this.reload(shown => shown.isDue() && !this.mustWait(shown)), LOOK_INTERVAL);
      onCleanup(() => clearInterval(looks));
    });
  }

  add(shown: Shown): () => void {
    this.all.update(all => [...all, shown]);
    return () => this.all.update(all => all.filter(other => other !== shown));
  }

  reload(isWanted = (shown: Shown) => shown.isOutdated()): void {
    for (const shown of untracked(this.all)) {
      if (!untracked(() => isWanted(shown))) continue;
      shown.reload();
    }
  }

  /**
   * Loads again what the page has shown for more than a minute, but nothing that an open form may be using. Resolves once
   * that is there or has failed, at the latest after 3 seconds, and at once if there is nothing to load. After the user's
   * own change, also waits for what the page is already loading again.
   */
  async refresh(): Promise<void> {
    // An effect may open a form, and `reload` can't call `tick` within an effect.
    await Promise.resolve();
    const minuteAgo = Date.now() - MAX_AGE;
    const isOlder = (shown: Shown, time: number) => shown.isOlderThan(time) && !this.mustWait(shown);
    const awaited = this.all().filter(shown => isOlder(shown, Math.max(minuteAgo, this.writes.sentAt)));
    this.reload(shown => isOlder(shown, minuteAgo) && !shown.isLoading());
    const isLoading = () => this.all().some(shown => awaited.includes(shown) && shown.isLoading());
    for (const end = Date.now() + MAX_WAIT; isLoading() && Date.now() < end;)
      await new Promise(resolve => setTimeout(resolve, WAIT_INTERVAL));
  }

  private mustWait(shown: Shown): boolean {
    return !this.page.navigator.onLine || (shown.isInUse() && isUserBusy());
  }

  private followReturns(): void {
    const { document } = this.page;
    let leftAt = Infinity;
    merge(...['pause', 'resume', 'visibilitychange'].map(name => fromEvent(document, name)))
      .pipe(takeUntilDestroyed())
      .subscribe(({ type }) => {
        if (type === 'pause' || document.hidden) return void (leftAt = Math.min(leftAt, Date.now()));
        if (Date.now() - leftAt > MAX_AGE) this.returnedAt.set(Date.now());
        if (Date.now() - leftAt > LONG_ABSENCE) this.returnedLateAt.set(Date.now());
        leftAt = Infinity;
      });
  }
}

/**
 * For a field of a component that shows data from a server. The data loads again by itself after a failure, after a change
 * whose response was lost, and when the user comes back to the app after more than a minute. Until then the old data stays,
 * and the app says if it may be outdated. Nothing loads again under an open form, or while another page covers this one.
 *
 *     readonly plans = keepCurrent(this.store.selectSignal(getPlans), () => this.store.dispatch(LoadPlans()));
 *
 * `pla-infinite-list`, `pla-list-placeholder` and `injectAnswer` do this themselves.
 */
export function keepCurrent<State extends () => LoadState | undefined>(
  state: State,
  reload: () => unknown,
  options: Options = {},
): State {
  const { reloads, unconfirmed } = inject(Writes);
  const retriedReads = inject(RetriedReads);
  const window = inject(pageWindow);
  const app = inject(ApplicationRef);
  const page = injectPage();
  const isLoading = computed(() => !!state()?.loading);
  const error = computed(() => state()?.error);
  /** If the data was deleted, or the user may no longer see it, there is nothing to bring up to date. */
  const isLoaded = computed(() => !!state()?.loaded && !isGone(error()));
  /** Stays true while the next try is running. */
  const hasFailed = signal(false);
  const isTimeToRetry = signal(false);
  /** What `reloads` was when the shown data was requested. */
  const reloadsSeen = signal(options.isNew ? untracked(reloads) : 0);
  /** When the shown data was requested, as far as this is known. */
  const requestedAt = signal(Date.now());
  /** The same for the data that is being loaded. */
  let next: { reloads: number; time: number } | undefined;
  const shownData = inject(ShownData);
  const failures = options.sharesFailures ? shownData.failures : new Failures();

  effect(onCleanup => {
    if (isLoading()) {
      next ??= { reloads: untracked(reloads), time: Date.now() };
      isTimeToRetry.set(false);
      return;
    }
    hasFailed.set(!!error());
    if (next) requestedAt.set(next.time);
    if (!error()) {
      if (next) reloadsSeen.set(next.reloads);
    } else if (isTemporaryFailure(error())) {
      const wait = timeToRetry(window, failures.add()).subscribe(() => isTimeToRetry.set(true));
      onCleanup(() => wait.unsubscribe());
    }
    next = undefined;
  });

  const isOlderThan = (time: number) => !options.sharesFailures && requestedAt() < time && isLoaded() && page.isShown();
  const returnedAt = () => (options.losesPlace?.() ? shownData.returnedLateAt : shownData.returnedAt)();
  const remove = shownData.add({
    isOutdated: () =>
      (hasFailed() || unconfirmed().length > 0 || (isLoading() && retriedReads.areRunning())) &&
      isLoaded() &&
      page.isShown(),
    isDue: () =>
      (isTimeToRetry() || reloadsSeen() < reloads() || isOlderThan(returnedAt())) && !isLoading() && page.isShown(),
    isInUse: isLoaded,
    isOlderThan,
    isLoading,
    reload: () => {
      reloadsSeen.set(reloads());
      isTimeToRetry.set(false);
      reload();
      // Several parts of a page may show the same data, and now learn that it is being loaded.
      app.tick();
      // Not every screen tells that it is loading again.
      if (!isLoading()) requestedAt.set(Date.now());
    },
  });
  inject(DestroyRef).onDestroy(remove);
  return state;
}

/**
 * Whether the user is filling in a form, making a choice or answering a question. In a modal with only details or a list,
 * they see whatever is loaded at once.
 */
const isUserBusy = (): boolean =>
  isFormInUse() ||
  openOverlays().some(overlay => overlay.localName !== 'ion-modal' || !!overlay.querySelector(FORM_PARTS));
