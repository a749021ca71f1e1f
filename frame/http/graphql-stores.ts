import { Injectable } from '@angular/core';

/** What the app's GraphQL clients remember, so that signing out can empty all of it. */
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
