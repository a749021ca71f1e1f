/*
 * Holds the provider's records of all kinds in one in-memory map. The provider works through the
 * objects that `adapter` makes, while `find`, `remove` and `forgetAccount` reach the same entries
 * from outside it. An expired entry is no longer found, but stays in the map until it is deleted
 * or overwritten.
 */
import type { Adapter, AdapterPayload } from 'oidc-provider';

interface Entry {
  model: string;
  id: string;
  payload: AdapterPayload;
  expiresAt: number;
}

/**
 * With the kind in the key, records of two kinds can share an id.
 */
const keyOf = (model: string, id: string) => `${model}:${id}`;

/** The identity server's data: sessions, grants, codes and refresh tokens. It exists as long as the server runs. */
export class IdentityStore {
  private readonly entries = new Map<string, Entry>();

  /** Stores one kind of record. */
  readonly adapter = (model: string): Adapter => {
    const find = (wanted: (entry: Entry) => boolean) =>
      [...this.entries.values()].find(entry => entry.model === model && wanted(entry) && entry.expiresAt > Date.now())
        ?.payload;
    return {
      upsert: async (id, payload, expiresIn) => {
        // `expiresIn` is in seconds: 60 adds 60,000 milliseconds. Without it the entry doesn't
        // expire.
        const expiresAt = expiresIn ? Date.now() + expiresIn * 1000 : Infinity;
        this.entries.set(keyOf(model, id), { model, id, payload, expiresAt });
      },
      find: async id => this.find(model, id),
      findByUid: async uid => find(entry => entry.payload.uid === uid),
      findByUserCode: async userCode => find(entry => entry.payload.userCode === userCode),
      consume: async id => {
        const entry = this.entries.get(keyOf(model, id));
        // The used record is marked, not deleted, so that the provider can recognise a second use.
        if (entry) entry.payload.consumed = Math.floor(Date.now() / 1000);
      },
      destroy: async id => void this.remove(model, id),
      revokeByGrantId: async grantId => this.forget(({ payload }) => payload.grantId === grantId),
    };
  };

  find(model: string, id: string): AdapterPayload | undefined {
    const entry = this.entries.get(keyOf(model, id));
    return entry && entry.expiresAt > Date.now() ? entry.payload : undefined;
  }

  /** Returns whether it was there. */
  remove(model: string, id: string): boolean {
    return this.entries.delete(keyOf(model, id));
  }

  /** Ends every session, grant and token of a person. */
  forgetAccount(accountId: string): void {
    this.forget(({ payload }) => payload.accountId === accountId);
  }

  private forget(wanted: (entry: Entry) => boolean): void {
    // A Map permits deleting the current entry during the loop.
    for (const [key, entry] of this.entries) if (wanted(entry)) this.entries.delete(key);
  }
}
