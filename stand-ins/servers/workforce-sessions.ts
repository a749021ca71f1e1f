/*
 * Keeps the workforce sessions in memory under their access token, from opening through extension
 * to closing. Lookup does not prolong a session; only an explicit extension does.
 */
import { randomUUID } from 'node:crypto';
import type { VelquistAuthTokens } from '@frame/contracts/workforce-api';
import type { Company, User } from '@stand-ins/records';

const SECONDS = 8 * 60 * 60;

export interface WorkforceSession {
  company: Company;
  user: User;
  tokens: VelquistAuthTokens;
  expiresAt: number;
}

/** The sessions of the workforce product. The access token also identifies the web session. */
export class WorkforceSessions {
  private readonly sessions = new Map<string, WorkforceSession>();

  open(company: Company, user: User): WorkforceSession {
    const tokens = { accessToken: randomUUID(), refreshToken: randomUUID(), expiresInSeconds: SECONDS };
    // The 0 is a placeholder that the extension two lines down replaces before anyone gets the
    // session.
    const session = { company, user, tokens, expiresAt: 0 };
    this.sessions.set(tokens.accessToken, session);
    this.extend(session);
    return session;
  }

  find(company: Company, accessToken: string): WorkforceSession | undefined {
    const session = this.sessions.get(accessToken);
    // A token counts only at the company it was opened for, compared as the same object, and only
    // before its expiry. Otherwise the caller gets undefined, as for an unknown token.
    return session?.company === company && session.expiresAt > Date.now() ? session : undefined;
  }

  extend(session: WorkforceSession): void {
    session.expiresAt = Date.now() + SECONDS * 1000;
  }

  close({ tokens }: WorkforceSession): void {
    this.sessions.delete(tokens.accessToken);
  }
}
