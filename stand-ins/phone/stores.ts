import type { StoredTenant, LumenoUser } from '@shell/common/types';

interface Kept {
  global: Record<string, string>;
  tenant: StoredTenant | null;
  /** The signed-in user comes first. The record is null while the user isn't known yet. */
  users: { record: LumenoUser | null; data: Record<string, string> }[];
  /** User-data keys written since the sign-in view opened. They belong to the user who signs in. */
  writtenInSignIn: string[];
}

export type Scope = 'user' | 'global';

/** The shell's storage: global data, the company and each user's own data. It persists when the page is reloaded. */
export class ShellStores {
  private kept: Kept;

  constructor(
    private readonly storage: Pick<Storage, 'getItem' | 'setItem'>,
    private readonly storageKey: string,
  ) {
    this.kept = this.load();
  }

  get tenant(): StoredTenant | null {
    return this.kept.tenant;
  }

  get user(): LumenoUser | null {
    return this.kept.users[0]!.record;
  }

  get(scope: Scope, key: string): string | undefined {
    const data = this.data(scope);
    return Object.hasOwn(data, key) ? data[key] : undefined;
  }

  set(scope: Scope, key: string, value: string): void {
    this.data(scope)[key] = value;
    if (scope === 'user' && !this.kept.writtenInSignIn.includes(key)) this.kept.writtenInSignIn.push(key);
    this.save();
  }

  delete(scope: Scope, key: string): void {
    delete this.data(scope)[key];
    this.save();
  }

  setTenant(tenant: StoredTenant): void {
    this.kept.tenant = tenant;
    this.save();
  }

  /** Call this when a user signs in, or when more is known about them. Each user has their own data. */
  setUser(record: LumenoUser): void {
    const { users } = this.kept;
    const previous = users[0]!;
    const known = users.findIndex(user => user.record !== null && isSamePerson(user.record, record));
    if (known === -1 && previous.record === null) previous.record = record;
    else {
      const user = known === -1 ? { record, data: {} } : users.splice(known, 1)[0]!;
      user.record = { ...user.record, ...record };
      if (user !== previous) this.moveSignInData(previous.data, user.data);
      users.unshift(user);
    }
    this.save();
  }

  signInStarts(): void {
    this.kept.writtenInSignIn = [];
    try {
      this.save();
    } catch {
      // A full phone starts, too.
    }
  }

  private moveSignInData(from: Record<string, string>, to: Record<string, string>): void {
    for (const key of this.kept.writtenInSignIn) {
      if (Object.hasOwn(from, key)) to[key] = from[key]!;
      delete from[key];
    }
  }

  private data(scope: Scope): Record<string, string> {
    return scope === 'user' ? this.kept.users[0]!.data : this.kept.global;
  }

  private load(): Kept {
    return (
      JSON.parse(this.storage.getItem(this.storageKey) ?? 'null') ?? {
        global: {},
        tenant: null,
        users: [{ record: null, data: {} }],
        writtenInSignIn: [],
      }
    );
  }

  /** On a full phone, the write fails and nothing changes. */
  private save(): void {
    try {
      this.storage.setItem(this.storageKey, JSON.stringify(this.kept));
    } catch (error) {
      this.kept = this.load();
      throw error;
    }
  }
}

const isSamePerson = (a: LumenoUser, b: LumenoUser): boolean =>
  a.tenantName === b.tenantName &&
  (['tovID', 'velquistID', 'vocoraID'] as const).some(id => !!a[id] && a[id] === b[id]);
