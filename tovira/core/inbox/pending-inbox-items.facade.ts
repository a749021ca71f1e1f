/*
 * Gives the app an employee's pending items without importing the inbox area. That area can supply
 * its selectors and an action through the `pendingInboxItems` token; the facade hands the
 * selectors to the store and dispatches the action. Its reading methods only select what the state
 * holds and don't request items.
 */
import { Injectable, InjectionToken, inject } from '@angular/core';
import type { NavigationOptions } from '@frame/contracts';
import type { Loadable } from '@frame/state/loadable';
import { Store, type Action, type Selector } from '@ngrx/store';

/** Selects an employee's pending inbox items of one kind. */
interface PendingItemsProps {
  employeeId: string;
  jobCode: string;
}

/** What the inbox area provides. */
interface PendingInboxItems<Item = unknown> {
  /** Undefined until the items have been requested. */
  getInboxPendingList(props: PendingItemsProps): Selector<object, Loadable<Item[]> | undefined>;
  getInboxPendingWFItemsById(props: PendingItemsProps): Selector<object, Item[]>;
  getInboxPendingWFItemsCountById(props: PendingItemsProps): Selector<object, number>;
  InboxPageNavigateToItemDetail(payload: { item: Item; status: unknown; navOptions?: NavigationOptions }): Action;
}

export const pendingInboxItems = new InjectionToken<PendingInboxItems>('pendingInboxItems', {
  providedIn: 'root',
  // Used as long as no provider replaces the token. These selectors ignore the state, so reading
  // works without an inbox: no list, no items, a count of 0.
  factory: () => ({
    getInboxPendingList: () => () => undefined,
    getInboxPendingWFItemsById: () => () => [],
    getInboxPendingWFItemsCountById: () => () => 0,
    InboxPageNavigateToItemDetail: () => {
      // Thrown while the action is being built, so `navigateToInboxItemDetail` fails at its caller
      // before anything is dispatched.
      throw new Error('PendingInboxItemsFacade: there is no inbox.');
    },
  }),
});

/** Changes to an employee's record that are waiting for approval. */
@Injectable({ providedIn: 'root' })
export class PendingInboxItemsFacade {
  private readonly store = inject<Store<object>>(Store);
  private readonly inbox = inject(pendingInboxItems);

  /**
   * Callers must handle undefined: the items haven't been requested yet, or the token's default is
   * in place.
   */
  getPendingList(employeeId: string, jobCode: string) {
    return this.store.select(this.inbox.getInboxPendingList({ employeeId, jobCode }));
  }

  getPendingInboxItemsById(employeeId: string, jobCode: string) {
    return this.store.select(this.inbox.getInboxPendingWFItemsById({ employeeId, jobCode }));
  }

  getPendingInboxItemsCountById(employeeId: string, jobCode: string) {
    return this.store.select(this.inbox.getInboxPendingWFItemsCountById({ employeeId, jobCode }));
  }

  /** Opens an item of the inbox. @public */
  navigateToInboxItemDetail(item: unknown, status: unknown, navOptions?: NavigationOptions): void {
    this.store.dispatch(this.inbox.InboxPageNavigateToItemDetail({ item, status, navOptions }));
  }
}
