import { Injectable } from '@angular/core';

/** The caches of the app's GraphQL clients, which are cleared when the user signs out. */
@Injectable({ providedIn: 'root' })
export class GraphQlStores {
  private readonly clients = new Set<{ clearStore(): Promise<unknown> }>();

  add(client: { clearStore(): Promise<unknown> }): void {
    this.clients.add(client);
  }

  async clear(): Promise<void> {
    await Promise.all([...this.clients].map(client => client.clearStore()));
  }
}
