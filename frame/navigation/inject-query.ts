import { Injectable, computed, effect, inject, signal, untracked, type Signal } from '@angular/core';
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
  const parameter = { isOpen, name };
  const value = computed(() => {
    const change = writer.latestChange(parameter);
    return change ? change.value : query().get(name);
  });
  return Object.assign(value, { set: (wanted: string | null) => writer.write({ parameter, value: wanted }) });
}

interface Parameter {
  isOpen: () => boolean;
  name: string;
}

interface Change {
  parameter: Parameter;
  value: string | null;
}

@Injectable({ providedIn: 'root' })
class QueryWriter {
  private readonly router = inject(Router);
  private readonly waiting = signal<readonly Change[]>([]);
  /** The changes of the navigation in progress. */
  private readonly underWay = signal<readonly Change[]>([]);

  constructor() {
    // Starting a navigation would cancel the one in progress, also for a second parameter of the same page.
    effect(() => {
      if (this.waiting().length && !this.router.currentNavigation()) untracked(() => void this.navigate());
    });
  }

  write(change: Change): void {
    this.waiting.update(changes => [...changes, change]);
  }

  /** The last change of a parameter that isn't in the address yet. */
  latestChange(parameter: Parameter): Change | undefined {
    return [...this.underWay(), ...this.waiting()].filter(change => change.parameter === parameter).at(-1);
  }

  private async navigate(): Promise<void> {
    // The address belongs to the open page.
    const changes = this.waiting().filter(({ parameter }) => parameter.isOpen());
    this.waiting.set([]);
    if (!changes.length) return;
    this.underWay.set(changes);
    const queryParams = Object.fromEntries(changes.map(({ parameter, value }) => [parameter.name, value]));
    try {
      await this.router.navigate([], { queryParams, queryParamsHandling: 'merge', replaceUrl: true });
    } finally {
      // The next changes may be under way by now.
      this.underWay.update(current => (current === changes ? [] : current));
    }
  }
}
