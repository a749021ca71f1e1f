import { Injectable, inject } from '@angular/core';
import { catchError, defer, map, of, switchMap, take, tap, type Observable } from 'rxjs';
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

/** For forms whose records may well equal each other: what is there before a form's first try is read and remembered. */
@Injectable({ providedIn: 'root' })
export class SecondTries {
  private readonly tried = new Map<string, { input: string; before: Item[] }>();

  constructor() {
    inject(AuthDataService)
      .onLogoutOrTenantCleared()
      .subscribe(() => this.tried.clear());
  }

  /** For a form's start: what it makes is new, whatever an earlier form has tried. */
  forget(form: string): void {
    this.tried.delete(form);
  }

  /** `alike$` reads the records that are like the one that the input makes; `shown` are those, where the app has them. */
  make<Answer, Made extends Item>(
    form: string,
    input: object,
    make$: Observable<Answer>,
    alike$: Observable<Made[]>,
    shown?: Made[],
  ): Observable<Answer | Made> {
    return defer((): Observable<Answer | Made> => {
      const [key, tried] = [JSON.stringify(input), this.tried.get(form)];
      if (tried?.input === key) return unlessMade(make$, alike => alike, tried.before as Made[], alike$);
      this.forget(form);
      return (shown ? of(shown) : alike$).pipe(
        take(1),
        tap(alike => this.tried.set(form, { input: key, before: alike.map(({ id }) => ({ id })) })),
        // A list that can't be had must not keep the user from sending.
        catchError(() => of(null)),
        switchMap(() => make$),
      );
    });
  }
}
