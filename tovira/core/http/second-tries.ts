import { inject } from '@angular/core';
import { AuthDataService } from '@session/auth/auth-data.service';
import { catchError, defer, map, of, shareReplay, switchMap, take, tap, type Observable } from 'rxjs';
import { contentsOf } from './contents-of';

interface Item {
  id: unknown;
}

/**
 * For retrying a request that creates a record: the first attempt may have created it although its response was lost.
 * Looks for a record like the new one that isn't in the list from `before` the first attempt, and only creates one if
 * there is none. Without that list, this is the first attempt.
 */
function unlessMade<Answer, List, Made extends Item>(
  make$: Observable<Answer>,
  alikeIn: (list: List) => Made[],
  before: List | null | undefined,
  now$: Observable<List>,
): Observable<Answer | Made> {
  if (!before) return make$;
  const idsBefore = alikeIn(before).map(({ id }) => id);
  return now$.pipe(
    take(1),
    map(now => alikeIn(now).find(({ id }) => !idsBefore.includes(id))),
    switchMap((made): Observable<Answer | Made> => (made ? of(made) : make$)),
  );
}

interface OpenForm<List> {
  subject?: string;
  list$: Observable<List>;
  /** The records that existed when the form opened. */
  atStart$: Observable<List>;
  /** By input: the records that existed before its first attempt. */
  tried: Map<string, List>;
}

/**
 * Prevents a form from creating its record twice when a response is lost, while users can still create equal records on
 * purpose. The service that sends the record holds an instance in a field, and the form calls `begin` when it opens.
 */
export class SecondTries<List> {
  private form?: OpenForm<List>;
  /** For the id of each record that a response has returned: the input that created it. */
  private readonly inputOf = new Map<unknown, string>();

  constructor() {
    inject(AuthDataService)
      .onLogoutOrTenantCleared()
      .subscribe(() => this.end());
  }

  /**
   * @param list$ requests the list that will contain the new record. It is requested at once, so that the first attempt
   * doesn't have to wait.
   */
  begin(list$: Observable<List>, subject?: string): void {
    const atStart$ = list$.pipe(take(1), shareReplay(1));
    this.form = { subject, list$, atStart$, tried: new Map() };
    // If this fails, the first attempt requests the list again.
    atStart$.subscribe({ error: () => undefined });
  }

  /** Whether `begin` was called with this subject, and `end` wasn't called since. */
  isFor(subject: string): boolean {
    return this.form?.subject === subject;
  }

  end(): void {
    this.form = undefined;
  }

  /**
   * Emits the response, or the record that an earlier attempt has created. `alikeIn` finds the records that are like
   * the new one.
   */
  make<Answer, Made extends Item>(
    input: object,
    send$: Observable<Answer>,
    alikeIn: (list: List) => Made[],
  ): Observable<Answer | Made> {
    return defer((): Observable<Answer | Made> => {
      const key = contentsOf(input);
      const make$ = send$.pipe(tap(answer => this.inputOf.set((answer as Partial<Item> | null)?.id, key)));
      if (!this.form) return make$;
      const { list$, atStart$, tried } = this.form;
      const madeIn = (list: List) => alikeIn(list).filter(({ id }) => (this.inputOf.get(id) ?? key) === key);
      if (tried.has(key)) return unlessMade(make$, madeIn, tried.get(key), list$);
      // The input has changed, so a record from an earlier attempt doesn't count as this one.
      return (tried.size ? list$ : atStart$).pipe(
        take(1),
        tap(list => tried.set(key, list)),
        // If the list can't be loaded, the user can still send the form.
        catchError(() => of(null)),
        switchMap(() => make$),
      );
    });
  }

  /**
   * The record that an earlier attempt with this input has created, for a form that then continues with its next step.
   */
  madeBefore<Made extends Item>(input: object, alikeIn: (list: List) => Made[]): Observable<Made | undefined> {
    return defer(() =>
      this.form
        ? unlessMade(of(undefined), alikeIn, this.form.tried.get(contentsOf(input)), this.form.list$)
        : of(undefined),
    );
  }

  /** `make` for a dialog, which doesn't call `begin`: the first attempt waits until the list has loaded. */
  makeFromDialog<Answer, Made extends Item>(
    list$: Observable<List>,
    subject: string,
    ...parts: [input: object, make$: Observable<Answer>, alikeIn: (list: List) => Made[]]
  ): Observable<Answer | Made> {
    return defer(() => {
      if (!this.isFor(subject)) this.begin(list$, subject);
      return this.make(...parts);
    }).pipe(tap(() => this.end()));
  }
}
