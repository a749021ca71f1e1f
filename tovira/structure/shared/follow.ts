import { DestroyRef, inject } from '@angular/core';
import type { Observable, Subscription } from 'rxjs';

/**
 * Returns a function that subscribes until the page is destroyed. A new subscription with the same name replaces the
 * old one.
 */
export function injectFollow(): <T>(name: string, stream: Observable<T>, next: (value: T) => void) => void {
  const subscriptions = new Map<string, Subscription>();
  inject(DestroyRef).onDestroy(() => subscriptions.forEach(subscription => subscription.unsubscribe()));
  return (name, stream, next) => {
    subscriptions.get(name)?.unsubscribe();
    subscriptions.set(name, stream.subscribe(next));
  };
}
