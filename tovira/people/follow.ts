import { type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { of, startWith, switchMap, type Observable } from 'rxjs';

/** The latest value of the stream for a key. Undefined until the key's own stream emits, so no old value is shown. */
export function follow<Key, Value>(
  key: Signal<Key | null | undefined>,
  stream: (key: Key) => Observable<Value>,
): Signal<Value | undefined> {
  return toSignal(
    toObservable(key).pipe(switchMap(value => (value ? stream(value).pipe(startWith(undefined)) : of(undefined)))),
  );
}
