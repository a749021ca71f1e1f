import { DestroyRef, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, distinctUntilChanged, map, type Observable, type Subscription } from 'rxjs';
import type { ListedPerson, PageInfo } from './performance-api';

export interface ListPage<Row> {
  rows: Row[];
  people?: ListedPerson[];
  page?: PageInfo | null;
}

interface State<Row> {
  pages: ListPage<Row>[];
  loading: boolean;
  error: unknown;
}

const uniqueBy = <T>(all: T[], key: (item: T) => string): T[] => [
  ...new Map(all.map(item => [key(item), item])).values(),
];

/**
 * A list of a screen, for one of its fields. Every loaded page stays watched until the screen ends, so a write that
 * names the query refreshes all rows. The old rows stay while new ones load.
 */
export class PagedQuery<Row extends { id: string }> {
  private readonly state$ = new BehaviorSubject<State<Row>>({ pages: [], loading: true, error: null });
  private readonly state = toSignal(this.state$, { requireSync: true });
  private readonly watches: Subscription[] = [];

  readonly loading$ = this.select(state => state.loading);
  readonly hasMore$ = this.select(hasMore);
  /** True also until the first answer. */
  readonly isEmpty$ = this.select(({ pages }) => !pages.some(({ rows }) => rows.length));

  /** A row that has slipped to the next page between two loads stands only once. */
  readonly rows = computed(() =>
    uniqueBy(
      this.state().pages.flatMap(({ rows }) => rows),
      row => row.id,
    ),
  );
  readonly people = computed(() =>
    uniqueBy(
      this.state().pages.flatMap(({ people }) => people ?? []),
      person => person.uuid,
    ),
  );
  readonly total = computed(() => this.state().pages[0]?.page?.totalElements ?? this.rows().length);
  readonly isLoaded = computed(() => this.state().pages.length > 0);
  readonly loading = computed(() => this.state().loading);
  readonly hasMore = computed(() => hasMore(this.state()));
  readonly error = computed(() => this.state().error);

  constructor(private readonly watchPage: (page: number) => Observable<ListPage<Row>>) {
    inject(DestroyRef).onDestroy(() => this.stopFrom(0));
  }

  /** Loads this page anew, and drops the later ones when it has come. */
  load(page = 0): void {
    this.stopFrom(page);
    this.change({ loading: true, error: null });
    let isFirstAnswer = true;
    this.watches[page] = this.watchPage(page).subscribe({
      next: answer => {
        const { pages } = this.state$.value;
        if (isFirstAnswer) this.change({ pages: [...pages.slice(0, page), answer], loading: false });
        else this.change({ pages: pages.map((old, index) => (index === page ? answer : old)) });
        isFirstAnswer = false;
      },
      error: (error: unknown) => this.change({ loading: false, error }),
    });
  }

  loadMore(): void {
    if (!this.loading() && this.hasMore()) this.load(this.state().pages.length);
  }

  private stopFrom(page: number): void {
    this.watches.splice(page).forEach(watch => watch.unsubscribe());
  }

  private change(change: Partial<State<Row>>): void {
    this.state$.next({ ...this.state$.value, ...change });
  }

  private select(read: (state: State<Row>) => boolean): Observable<boolean> {
    return this.state$.pipe(map(read), distinctUntilChanged());
  }
}

function hasMore({ pages }: State<unknown>): boolean {
  return pages.length < (pages.at(-1)?.page?.totalPages ?? 0);
}
