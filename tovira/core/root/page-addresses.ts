import { Injectable, inject } from '@angular/core';
import { pageSession } from '@frame/contracts';

const KEY = 'tov.pageAddresses';

/**
 * The shell knows our pages by their routes ("/person/:id") and asks for them so when the user goes back. This remembers
 * whose page it was, also while another product's page is in the view.
 */
@Injectable({ providedIn: 'root' })
export class PageAddresses {
  private readonly storage = inject(pageSession);

  remember(route: string, address: string): void {
    if (route.includes(':')) this.storage.setItem(KEY, JSON.stringify({ ...this.read(), [route]: address }));
  }

  /** Where a route was last open; a route without parameters is its own address. */
  addressOf(route: string): string {
    const addresses = this.read();
    return Object.hasOwn(addresses, route) ? addresses[route] : route;
  }

  forget(): void {
    this.storage.removeItem(KEY);
  }

  private read(): Record<string, string> {
    return JSON.parse(this.storage.getItem(KEY) ?? '{}') as Record<string, string>;
  }
}
