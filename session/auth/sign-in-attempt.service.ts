import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { SecureStorageService } from '@frame/storage';
import { SessionTiming } from './auth-constants';

/** A sign-in that this app has started at an identity server. */
export interface SignInAttempt {
  /** The company whose user signs in. */
  tenantId: string | null;
  /** The PKCE code verifier. */
  verifier: string;
  /** The AuthN service returns it with the code. */
  state: string | null;
  /** The issuer in the company's discovery document, or null if that wasn't loaded. */
  issuer: string | null;
  redirectUri: string;
  /** The user must enter their password, even if the identity server still has a session. */
  isPasswordDue: boolean;
  startedAt: number;
}

const STORAGE_KEY = 'tov.signInAttempt';

/** Stores the current sign-in, because in a browser the page itself goes to the identity server and is loaded again. */
@Injectable({ providedIn: 'root' })
export class SignInAttemptService {
  private readonly storage = inject(SecureStorageService);
  private readonly page = inject(pageWindow);

  /** Whether the page finds a sign-in after it has been at the identity server. Not if the browser blocks its storage. */
  outlivePage(): Promise<boolean> {
    return this.storage.outlivesPage();
  }

  /** Starts a sign-in, which replaces any earlier one. Returns the challenge for the server. */
  async start({
    withState,
    ...attempt
  }: Pick<SignInAttempt, 'tenantId' | 'issuer' | 'redirectUri' | 'isPasswordDue'> & { withState: boolean }): Promise<{
    challenge: string;
    state: string | null;
  }> {
    const verifier = this.randomText();
    const state = withState ? this.randomText() : null;
    const digest = await this.page.crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
    const started: SignInAttempt = { ...attempt, verifier, state, startedAt: Date.now() };
    await this.storage.set(STORAGE_KEY, started);
    return { challenge: base64Url(new Uint8Array(digest)), state };
  }

  /** Ends the current sign-in and returns it. Null if there is none, or if it is too old. */
  async finish(): Promise<SignInAttempt | null> {
    const attempt = await this.storage.get<SignInAttempt>(STORAGE_KEY);
    if (attempt) await this.storage.remove(STORAGE_KEY);
    return attempt && Date.now() - attempt.startedAt < SessionTiming.SIGN_IN_ATTEMPT ? attempt : null;
  }

  private randomText(): string {
    return base64Url(this.page.crypto.getRandomValues(new Uint8Array(32)));
  }
}

const base64Url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '');
