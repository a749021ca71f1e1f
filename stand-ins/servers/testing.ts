/*
 * Signs in over HTTP as a user would, so that tests get real tokens. `TestClient` fetches the
 * tenant record first, and takes the gateway's and the identity server's addresses from it. Its
 * browser then goes through the sign-in page with cookies and redirects, and the returned code is
 * exchanged for tokens at the gateway. The code verifier links the two halves: it is made with the
 * authorisation address and sent with the exchange.
 */
import { createHash, randomBytes } from 'node:crypto';
import { type CodeExchangeRequest, AuthPath } from '@frame/contracts/auth-paths';
import { OAUTH_CLIENT_ID, OAUTH_SCOPES } from '@frame/contracts/sign-in';
import { TmsServiceCode, type TmsTenant, tenantServiceUrl } from '@frame/contracts/tms-tenant';

type Tokens = Record<'access_token' | 'refresh_token' | 'id_token', string>;

/** A minimal browser that follows redirects and stores cookies, so that tests can sign in like a user. */
class Browser {
  /**
   * Kept by name alone, regardless of host and path, so a later cookie of the same name replaces
   * the earlier one.
   */
  private readonly cookies = new Map<string, string>();

  async request(address: string, form?: Record<string, string>): Promise<Response> {
    // Redirects aren't followed here, because `fetch` would drop the cookies that are set on the
    // way.
    const answer = await fetch(address, {
      redirect: 'manual',
      headers: { cookie: [...this.cookies].map(([name, value]) => `${name}=${value}`).join('; ') },
      ...(form && { method: 'POST', body: new URLSearchParams(form) }),
    });
    for (const cookie of answer.headers.getSetCookie()) {
      // Attributes after the first semicolon are ignored. An empty value, as in "session=;
      // Max-Age=0", deletes the cookie.
      const [, name = '', value = ''] = /^([^=]+)=([^;]*)/.exec(cookie) ?? [];
      if (value) this.cookies.set(name, value);
      else this.cookies.delete(name);
    }
    return answer;
  }

  /** Follows redirects until there is a page, or until they lead to `end`. */
  async follow(address: string, end: string): Promise<{ address: string; answer?: Response }> {
    for (let at = address; ;) {
      // Checked before the request, so the page at `end` is never loaded. Its address is the
      // result, and `answer` is missing.
      if (at.startsWith(end)) return { address: at };
      const answer = await this.request(at);
      const next = answer.headers.get('location');
      if (!next) return { address: at, answer };
      // A relative address is resolved against the one that sent the redirect.
      at = new URL(next, at).href;
    }
  }
}

/** Signs a user in like the app, from the access code to the tokens. */
export class TestClient {
  readonly browser = new Browser();
  readonly redirectUri: string;
  private verifier = '';

  /**
   * Private because the tenant has to be fetched first, which a constructor can't wait for. Use
   * `of`.
   */
  private constructor(
    readonly origin: string,
    readonly tenant: TmsTenant,
  ) {
    this.redirectUri = `${origin}/auth-flow/index.html`;
  }

  static async of(origin: string, accessCode: string): Promise<TestClient> {
    const answer = await fetch(`${origin}/tms/v2/activation`, { headers: { 'Activation-Code': accessCode } });
    return new TestClient(origin, (await answer.json()) as TmsTenant);
  }

  get gateway(): string {
    return tenantServiceUrl(this.tenant, TmsServiceCode.gatewayExternal)!;
  }

  get issuer(): string {
    return `${tenantServiceUrl(this.tenant, TmsServiceCode.identity)}/oauth2/t/${this.tenant.id}`;
  }

  /** The URL that requests a code from the identity server. */
  authorisation(changes: Record<string, string> = {}): string {
    // Each call replaces the verifier, so only a code requested with the latest address can be
    // exchanged. 32 bytes give 43 characters.
    this.verifier = randomBytes(32).toString('base64url');
    // Only the verifier's SHA-256 hash is sent now. The exchange later reveals the verifier
    // itself. `changes` come last, so that a test can replace any parameter.
    const question = new URLSearchParams({
      client_id: OAUTH_CLIENT_ID,
      response_type: 'code',
      scope: OAUTH_SCOPES,
      redirect_uri: this.redirectUri,
      code_challenge: createHash('sha256').update(this.verifier).digest('base64url'),
      code_challenge_method: 'S256',
      ...changes,
    });
    return `${this.issuer}/authorize?${question}`;
  }

  /** Signs in on the identity server's page. Returns the parameters of the redirect to the app. */
  async authorise(userName: string, password: string): Promise<URLSearchParams> {
    const page = await this.browser.follow(this.authorisation(), this.redirectUri);
    // The form goes to the address at which the redirects ended, with the cookies collected on the
    // way.
    const submitted = await this.browser.request(page.address, { userName, password });
    const next = submitted.headers.get('location');
    // A successful sign-in redirects. A page instead means that the server didn't accept the form.
    if (!next) throw new Error(`The sign-in page answered ${submitted.status}.`);
    const { address } = await this.browser.follow(new URL(next, page.address).href, this.redirectUri);
    return new URL(address).searchParams;
  }

  /**
   * Needs a preceding `authorise` for the verifier. Returns the response even if it is a refusal,
   * so that tests can change a parameter and check the status; `signIn` throws instead.
   */
  exchange(returned: URLSearchParams, changes: Partial<CodeExchangeRequest> = {}): Promise<Response> {
    return this.post(AuthPath.codeExchange, {
      grant_type: 'authorization_code',
      client_id: OAUTH_CLIENT_ID,
      code: returned.get('code') ?? '',
      iss: returned.get('iss') ?? '',
      code_verifier: this.verifier,
      redirect_uri: this.redirectUri,
      ...changes,
    });
  }

  async signIn(userName: string, password: string): Promise<Tokens> {
    const answer = await this.exchange(await this.authorise(userName, password));
    if (!answer.ok) throw new Error(`The code exchange answered ${answer.status}: ${await answer.text()}`);
    return (await answer.json()) as Tokens;
  }

  refresh(token: string, username = ''): Promise<Response> {
    return this.post(AuthPath.refresh, {
      grant_type: 'refresh_token',
      client_id: OAUTH_CLIENT_ID,
      refresh_token: token,
      username,
    });
  }

  /**
   * The path has no slash in front here, whereas `get` expects one.
   */
  post(path: string, form: Record<string, string>): Promise<Response> {
    return fetch(`${this.gateway}/${path}`, { method: 'POST', body: new URLSearchParams(form) });
  }

  get(path: string, accessToken?: string, headers: Record<string, string> = {}): Promise<Response> {
    // Without a token, no authorization header is sent at all. The caller's headers come last and
    // can replace it.
    return fetch(this.gateway + path, {
      headers: { ...(accessToken && { authorization: `Bearer ${accessToken}` }), ...headers },
    });
  }
}
