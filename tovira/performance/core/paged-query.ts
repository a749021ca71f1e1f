import { DestroyRef, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { uniqueRows } from '@tovira/core/state/paged';
import { BehaviorSubject, distinctUntilChanged, map, type Observable, type Subscription } from 'rxjs';
import type { ListedPerson, PageInfo } from './performance-api';
import { httpFailureOf } from './performance-graphql-client';

export interface ListPage<Row> {
  rows: Row[];
  people?: ListedPerson[];
  page?: PageInfo | null;
}

type State<Row> = Loadable<ListPage<Row>[]>;

/**
 * A list of a screen, for one of its fields. Every loaded page stays watched until the screen ends, so a write that
 * names the query refreshes all rows. The old rows stay while new ones load.
 */
export class PagedQuery<Row extends { id: string }> {
  private readonly state$ = new BehaviorSubject<State<Row>>(loading(notLoaded([])));
  private readonly state = toSignal(this.state$, { requireSync: true });
  private readonly watches: Subscription[] = [];

  readonly loading$ = this.select(state => state.loading);
  readonly hasMore$ = this.select(hasMore);
  /** Also true before the first response. */
  readonly isEmpty$ = this.select(({ value }) => !value.some(({ rows }) => rows.length));

  readonly rows = computed(() =>
    uniqueRows(
      this.state().value.flatMap(({ rows }) => rows),
      row => row.id,
    ),
  );
  readonly people = computed(() =>
    uniqueRows(
      this.state().value.flatMap(({ people }) => people ?? []),
      person => person.uuid,
    ),
  );
  readonly total = computed(() => this.state().value[0]?.page?.totalElements ?? this.rows().length);
  readonly isLoaded = computed(() => this.state().loaded);
  readonly loading = computed(() => this.state().loading);
  readonly hasMore = computed(() => hasMore(this.state()));
  readonly error = computed(() => this.state().error);

  /** @param loadsAll for counts: loads every page at once, because the gateway may send fewer rows than it is asked for */
  constructor(
    private readonly watchPage: (page: number) => Observable<ListPage<Row>>,
    private readonly loadsAll = false,
  ) {
    inject(DestroyRef).onDestroy(() => this.stopFrom(0));
  }

  /** Loads or reloads this page. The later pages go when it has been loaded. */
  load(page = 0): void {
    this.stopFrom(page);
    this.state$.next(loading(this.state$.value));
    let isFirstAnswer = true;
    this.watches[page] = this.watchPage(page).subscribe({
      next: answer => {
        const state = this.state$.value;
        if (isFirstAnswer) this.state$.next(loaded([...state.value.slice(0, page), answer]));
        else this.state$.next({ ...state, value: state.value.map((old, index) => (index === page ? answer : old)) });
        if (isFirstAnswer && this.loadsAll) this.loadMore();
        isFirstAnswer = false;
      },
      error: (error: unknown) => this.state$.next(failed(this.state$.value, httpFailureOf(error))),
    });
  }

  loadMore(): void {
    if (!this.loading() && this.hasMore()) this.load(this.state().value.length);
  }

  private stopFrom(page: number): void {
    this.watches.splice(page).forEach(watch => watch.unsubscribe());
  }

  private select(read: (state: State<Row>) => boolean): Observable<boolean> {
    return this.state$.pipe(map(read), distinctUntilChanged());
  }
}

function hasMore({ value: pages }: State<unknown>): boolean {
  return pages.length < (pages.at(-1)?.page?.totalPages ?? 0);
}
