import { inject } from '@angular/core';
import { catchError, defer, map, of, shareReplay, switchMap, take, tap, type Observable } from 'rxjs';
import { AuthDataService } from '../session';

interface Item {
  id: unknown;
}

/**
 * For a second try to make a record: the first may have made it although its answer got lost. Of the records that are
 * like the new one, that is the one whose id is not in the list from `before` the first try; on the first try there is
 * none.
 */
export function unlessMade<Answer, List, Made extends Item>(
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
  /** What was there when the form opened. */
  atStart$: Observable<List>;
  /** For each input that was sent, what was there before its first try. */
  tried: Map<string, List>;
}

/** As JSON, all files are alike. */
const fileInWords = (_name: string, value: unknown) => (value instanceof File ? `${value.name}, ${value.size}` : value);
const keyOf = (input: object) => JSON.stringify(input, fileInWords);

/**
 * Keeps a form from making its record twice, although equal records may be wanted. The service that sends the record
 * holds this as a field, and the form says when it opens.
 */
export class SecondTries<List> {
  private form?: OpenForm<List>;

  constructor() {
    inject(AuthDataService)
      .onLogoutOrTenantCleared()
      .subscribe(() => this.end());
  }

  /** `list$` reads where the new record will be. It does so at once, so that the first try need not wait for it. */
  begin(list$: Observable<List>, subject?: string): void {
    const atStart$ = list$.pipe(take(1), shareReplay(1));
    this.form = { subject, list$, atStart$, tried: new Map() };
    // After a failure the first try reads it again.
    atStart$.subscribe({ error: () => undefined });
  }

  /** Whether it has begun with this subject, and not ended. */
  isFor(subject: string): boolean {
    return this.form?.subject === subject;
  }

  end(): void {
    this.form = undefined;
  }

  /** Gives the answer, or the record that an earlier try has made. `alikeIn` finds those that are like the new one. */
  make<Answer, Made extends Item>(
    input: object,
    make$: Observable<Answer>,
    alikeIn: (list: List) => Made[],
  ): Observable<Answer | Made> {
    return defer((): Observable<Answer | Made> => {
      if (!this.form) return make$;
      const { list$, atStart$, tried } = this.form;
      const key = keyOf(input);
      if (tried.has(key)) return unlessMade(make$, alikeIn, tried.get(key), list$);
      // Other input than before: what that has made is no second try of this.
      return (tried.size ? list$ : atStart$).pipe(
        take(1),
        tap(list => tried.set(key, list)),
        // A list that can't be had must not keep the user from sending.
        catchError(() => of(null)),
        switchMap(() => make$),
      );
    });
  }

  /** The record that an earlier try with this input has made, for a form that goes on without making it again. */
  madeBefore<Made extends Item>(input: object, alikeIn: (list: List) => Made[]): Observable<Made | undefined> {
    return defer(() =>
      this.form
        ? unlessMade(of(undefined), alikeIn, this.form.tried.get(keyOf(input)), this.form.list$)
        : of(undefined),
    );
  }

  /** `make` for a dialog, which has no start to tell of: the first try waits until the list is there. */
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
