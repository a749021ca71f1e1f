import { Injectable, effect, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { injectIsOpen } from './inject-page';

/** A parameter of the page's query. Null if the address doesn't have it. */
export interface QueryParameter extends Signal<string | null> {
  /** Writes the parameter into the page's address, without a new page or history entry. Null removes it. */
  set(value: string | null): void;
}

/**
 * What the page's address says, such as the employee or the day to show:
 *
 * ```ts
 * protected readonly day = injectQuery('day');
 * // When the user chooses another one: this.day.set('2031-05-09')
 * ```
 *
 * Ionic shows the same page again when only the query changes, so read the signal each time and don't copy its value.
 * While another page covers this one, the value stays. Components in a modal have no page: give them inputs.
 */
export function injectQuery(name: string): QueryParameter {
  const route = inject(ActivatedRoute);
  const writer = inject(QueryWriter);
  const isOpen = injectIsOpen();
  // While the page is being created, Ionic's route has no `queryParamMap` yet.
  const query = toSignal(route.queryParamMap, { initialValue: route.snapshot.queryParamMap });
  // The address decides again with every navigation.
  const parameter = linkedSignal(() => query().get(name));
  return Object.assign(parameter.asReadonly(), {
    set: (value: string | null) => {
      parameter.set(value);
      writer.write({ isOpen, name, value });
    },
  });
}

interface Change {
  isOpen: () => boolean;
  name: string;
  value: string | null;
}

@Injectable({ providedIn: 'root' })
class QueryWriter {
  private readonly router = inject(Router);
  private readonly changes = signal<readonly Change[]>([]);

  constructor() {
    // Starting a navigation would cancel the one in progress, also for a second parameter of the same page.
    effect(() => {
      if (this.changes().length && !this.router.currentNavigation()) untracked(() => this.navigate());
    });
  }

  write(change: Change): void {
    this.changes.update(changes => [...changes, change]);
  }

  private navigate(): void {
    // The address belongs to the open page.
    const changes = this.changes().filter(({ isOpen }) => isOpen());
    this.changes.set([]);
    if (!changes.length) return;
    const queryParams = Object.fromEntries(changes.map(({ name, value }) => [name, value]));
    void this.router.navigate([], { queryParams, queryParamsHandling: 'merge', replaceUrl: true });
  }
}
