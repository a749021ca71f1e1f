import type { Adapter, AdapterPayload } from 'oidc-provider';

interface Entry {
  model: string;
  id: string;
  payload: AdapterPayload;
  expiresAt: number;
}

/** The identity server's data: sessions, grants, codes and refresh tokens. It exists as long as the server runs. */
export class IdentityStore {
  private readonly entries = new Map<string, Entry>();

  /** Stores one kind of record. */
  readonly adapter = (model: string): Adapter => {
    const key = (id: string) => `${model}:${id}`;
    const find = (wanted: (entry: Entry) => boolean) =>
      [...this.entries.values()].find(entry => entry.model === model && wanted(entry) && entry.expiresAt > Date.now())
        ?.payload;
    return {
      upsert: async (id, payload, expiresIn) => {
        const expiresAt = expiresIn ? Date.now() + expiresIn * 1000 : Infinity;
        this.entries.set(key(id), { model, id, payload, expiresAt });
      },
      find: async id => find(entry => entry.id === id),
      findByUid: async uid => find(entry => entry.payload.uid === uid),
      findByUserCode: async userCode => find(entry => entry.payload.userCode === userCode),
      consume: async id => {
        const entry = this.entries.get(key(id));
        if (entry) entry.payload.consumed = Math.floor(Date.now() / 1000);
      },
      destroy: async id => void this.entries.delete(key(id)),
      revokeByGrantId: async grantId => this.forget(({ payload }) => payload.grantId === grantId),
    };
  };

  /** Ends every session, grant and token of a person. */
  forgetAccount(accountId: string): void {
    this.forget(({ payload }) => payload.accountId === accountId);
  }

  private forget(wanted: (entry: Entry) => boolean): void {
    for (const [key, entry] of this.entries) if (wanted(entry)) this.entries.delete(key);
  }
}
