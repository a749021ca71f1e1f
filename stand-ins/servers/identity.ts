/*
 * Runs an OpenID Connect provider for each company with the product `tov` and one for all of them
 * together, each under its own path prefix. `identityServer` finds the realm from a request's
 * path, shows the sign-in page itself and hands the other protocol requests to the realm's
 * provider. `Identity` holds what the providers share, one store and one signing key, so a token
 * can be checked or revoked without knowing which of them issued it. Both live in memory, so a new
 * instance knows none of the earlier tokens.
 */
import { createPublicKey, generateKeyPairSync, randomUUID, verify } from 'node:crypto';
import type { FastifyPluginAsync, FastifyReply, FastifyRequest } from 'fastify';
import Provider, { errors, type Configuration, type KoaContextWithOIDC } from 'oidc-provider';
import { APP_RETURN_ADDRESSES, OAUTH_CLIENT_ID, OAUTH_SCOPES } from '@frame/contracts/sign-in';
import { pelloraToIsoCultureCodes } from '@frame/language/supported-languages';
import { handOverPage, isAppAddress } from '@stand-ins/phone/server-hooks';
import { type Company, fullName, isUser, type User, workforceAddress } from '@stand-ins/records';
import { IdentityStore } from './identity-store';
import { escapeHtml, page, signInPage } from './pages';
import { notFound } from './problem';

const DAY = 24 * 60 * 60;
/** Scopes of OpenID Connect itself. All others are permissions at the gateway. */
const IDENTITY_SCOPES = ['openid', 'offline_access', 'profile', 'email'];
const GATEWAY_SCOPE = OAUTH_SCOPES.split(' ')
  .filter(scope => !IDENTITY_SCOPES.includes(scope))
  .join(' ');

/** The pages to which a sign-in may redirect: those of the apps and of the phone. */
const RETURN_PAGES = /^\/(auth-flow|tovira|stand-ins\/phone)\//;

/** A group of users with their own identity server: those of one company, or all users at the AuthN service. */
interface Realm {
  name: string;
  accent?: string;
  /** The path prefix of its server. */
  mount: string;
  companies: Company[];
}

interface AccessTokenClaims {
  sub: string;
  /** Id of the user's tenant. */
  tenant: string;
  username: string;
}

interface IdTokenClaims {
  sub: string;
  iss: string;
  exp: number;
  /** The browser session to which the token belongs. */
  session?: string;
}

/** The workforce product uses this server for its sign-in, too. */
export const WORKFORCE_CLIENT_ID = 'workforce';

/** The AuthN service, which works without knowing the company. */
const AUTHN_MOUNT = '/authn';

/** Tracks sessions and valid tokens. */
export class Identity {
  private readonly store = new IdentityStore();
  private readonly servers = new Map<Realm, { provider: Provider; answer: ReturnType<Provider['callback']> }>();
  private readonly keys = generateKeyPairSync('rsa', { modulusLength: 2048 });
  private readonly realms: Realm[];

  /**
   * `origin` and `tokenSeconds` are called when a value is needed, not here, so the server's port
   * may still be unknown at this point.
   */
  constructor(
    companies: Company[],
    private readonly origin: () => string,
    private readonly pageOrigins: string[],
    private readonly tokenSeconds: () => number,
  ) {
    const members = companies.filter(({ products }) => products.includes('tov'));
    this.realms = [
      { name: 'AuthN', mount: AUTHN_MOUNT, companies: members },
      ...members.map(company => ({
        name: company.name,
        accent: company.colors.accent,
        mount: `/identity/oauth2/t/${company.id}`,
        companies: [company],
      })),
    ];
  }

  realm(mount: string): Realm {
    const realm = this.realms.find(candidate => candidate.mount === mount);
    if (!realm) throw notFound('No identity server answers for this tenant.');
    return realm;
  }

  /**
   * Has to match the address that `server` gives to the provider, since that becomes the `iss` of
   * its tokens.
   */
  issuer(company: Company | undefined): string {
    return this.origin() + (company ? `/identity/oauth2/t/${company.id}` : AUTHN_MOUNT);
  }

  /**
   * Creates a realm's provider at its first use and returns the same one from then on, with the
   * origin that held at that time.
   */
  server(realm: Realm) {
    const known = this.servers.get(realm);
    if (known) return known;
    const provider = new Provider(this.origin() + realm.mount, this.configuration(realm));
    const { prototype } = provider.Client;
    const isRegistered = prototype.redirectUriAllowed;
    const mayReturnTo = (uri: string) => this.mayReturnTo(uri);
    // The registered addresses are a fixed list, so the app's client also accepts what
    // `mayReturnTo` permits. Other clients keep to their list. An ordinary function is needed
    // here, because `this` must be the client.
    prototype.redirectUriAllowed = function (uri) {
      return isRegistered.call(this, uri) || (this.clientId === OAUTH_CLIENT_ID && mayReturnTo(uri));
    };
    provider.use(handOverAppAddresses);
    const server = { provider, answer: provider.callback() };
    this.servers.set(realm, server);
    return server;
  }

  /** Whose access token it is, if it is genuine, not expired and not revoked. The apps can't read it. */
  verifyAccessToken(token: string): AccessTokenClaims | undefined {
    // An opaque token is the id of its own record, so a lookup settles both expiry and revocation,
    // with no signature to check.
    const known = this.store.find('AccessToken', token);
    return known && ({ sub: known.accountId, ...known['extra'] } as AccessTokenClaims);
  }

  /** The person in a valid id token of this company. */
  subjectOfIdToken(company: Company, idToken: string): string | undefined {
    const claims = this.readIdToken(idToken);
    // A token from the AuthN service fits every company of its realm, one from a company's own
    // server just that company.
    const realm = this.realms.find(({ mount }) => this.origin() + mount === claims?.iss);
    return claims && realm?.companies.includes(company) && claims.exp * 1000 > Date.now() ? claims.sub : undefined;
  }

  revokeAccessToken(token: string): boolean {
    return this.store.remove('AccessToken', token);
  }

  /**
   * Ends the browser session to which an id token belongs, even if the token has expired. Refresh tokens remain valid.
   */
  async endSession(idToken: string): Promise<boolean> {
    const claims = this.readIdToken(idToken);
    const realm = claims && this.realms.find(({ mount }) => this.origin() + mount === claims.iss);
    // False means that the token can't be tied to a realm. A session that is already gone still
    // counts as ended.
    if (!claims || !realm) return false;
    const session = claims.session && (await this.server(realm).provider.Session.findByUid(claims.session));
    if (session) await session.destroy();
    return true;
  }

  /** Ends all of a person's sessions. */
  endAllSessions(person: User): void {
    // The realms share the store, so this covers the person's sessions at the AuthN service and at
    // the company's own server.
    this.store.forgetAccount(person.eeid);
  }

  /**
   * Checks the signature but not the expiry, because `endSession` accepts expired tokens, while
   * `subjectOfIdToken` tests `exp` itself. A malformed token makes the parsing throw and gives
   * undefined.
   */
  private readIdToken(token: string): IdTokenClaims | undefined {
    try {
      const [header = '', payload = '', signature = ''] = token.split('.');
      const { alg } = JSON.parse(Buffer.from(header, 'base64url').toString());
      const genuine = verify(
        'sha256',
        Buffer.from(`${header}.${payload}`),
        createPublicKey(this.keys.privateKey),
        Buffer.from(signature, 'base64url'),
      );
      return alg === 'RS256' && genuine ? JSON.parse(Buffer.from(payload, 'base64url').toString()) : undefined;
    } catch {
      return undefined;
    }
  }

  private mayReturnTo(uri: string): boolean {
    if (APP_RETURN_ADDRESSES.test(uri) && !/[?#]/.test(uri)) return true;
    if (!URL.canParse(uri)) return false;
    const { origin, protocol, hostname, port, pathname, hash } = new URL(uri);
    const onThisPort = protocol === 'http:' && port === new URL(this.origin()).port;
    // With the server at port 4000, `localhost` and `bracken.localhost` pass over http at port
    // 4000, but not at 4001 or with two labels before `localhost`. Other origins have to be
    // listed.
    const isKnown = (onThisPort && /^([a-z]+\.)?localhost$/.test(hostname)) || this.pageOrigins.includes(origin);
    return isKnown && RETURN_PAGES.test(pathname) && !hash;
  }

  private configuration(realm: Realm): Configuration {
    const resource = `${this.origin()}/gateway`;
    const find = (id: string) => findUser(realm, user => user.eeid === id);
    return {
      adapter: this.store.adapter,
      clients: [
        {
          client_id: OAUTH_CLIENT_ID,
          client_name: 'Tovira',
          token_endpoint_auth_method: 'none',
          grant_types: ['authorization_code', 'refresh_token'],
          response_types: ['code'],
          redirect_uris: [`${this.origin()}/auth-flow/index.html`],
        },
        ...realm.companies
          .filter(({ products }) => products.includes('velquist') && realm.companies.length === 1)
          .map(company => ({
            client_id: WORKFORCE_CLIENT_ID,
            token_endpoint_auth_method: 'none' as const,
            redirect_uris: [`${workforceAddress(company, this.origin())}/sso/done`],
          })),
      ],
      clientBasedCORS: () => true,
      // Each company's server has its own session.
      cookies: { keys: [randomUUID()], long: { httpOnly: true, sameSite: 'lax', path: realm.mount } },
      jwks: { keys: [{ ...this.keys.privateKey.export({ format: 'jwk' }), kid: 'signing', use: 'sig', alg: 'RS256' }] },
      routes: {
        authorization: '/authorize',
        end_session: '/logout',
        jwks: '/jwks',
        revocation: '/revoke',
        token: '/token',
        userinfo: '/userinfo',
      },
      scopes: IDENTITY_SCOPES,
      claims: {
        openid: ['sub', 'session'],
        profile: ['name', 'given_name', 'family_name', 'preferred_username', 'locale'],
        email: ['email'],
      },
      conformIdTokenClaims: false,
      features: {
        devInteractions: { enabled: false },
        revocation: { enabled: true, allowedPolicy: () => true },
        rpInitiatedLogout: {
          enabled: true,
          // The button stands outside the provider's form and is tied to it by the form's id. Its
          // `logout` value is what tells the provider to end the session.
          logoutSource: (ctx, form) => {
            ctx.body = page(
              'Sign out',
              `<h1>Sign out of ${escapeHtml(realm.name)}?</h1>${form}
              <button form="op.logoutForm" name="logout" value="yes">Sign out</button>`,
            );
          },
          postLogoutSuccessSource: ctx => {
            ctx.body = page('Signed out', '<h1>You are signed out</h1><p>You can close this page.</p>');
          },
        },
        resourceIndicators: {
          enabled: true,
          defaultResource: () => resource,
          // Without this, a token request that names no resource would get a token for the
          // userinfo endpoint, as `openid` is granted.
          useGrantedResource: () => true,
          // An opaque token is kept in the store, unlike a JWT, which is what lets a revocation
          // take effect at once.
          getResourceServerInfo: () => ({
            scope: GATEWAY_SCOPE,
            audience: resource,
            accessTokenFormat: 'opaque',
            accessTokenTTL: this.tokenSeconds(),
          }),
        },
      },
      extraTokenClaims: (_ctx, token) => {
        const user = 'accountId' in token && token.accountId ? find(token.accountId) : undefined;
        return user && { username: user.account.userName, tenant: companyOf(realm, user).id };
      },
      findAccount: (_ctx, id, token) => {
        const user = find(id);
        return (
          user && {
            accountId: id,
            // `session` is the uid of the browser session in which the code or token was issued.
            // In the id token, it later tells `endSession` what to end.
            claims: () => ({
              sub: id,
              session: token && 'sessionUid' in token ? token.sessionUid : undefined,
              name: fullName(user),
              given_name: user.firstName,
              family_name: user.lastName,
              preferred_username: user.account.userName,
              locale: pelloraToIsoCultureCodes[user.language],
              email: user.email,
            }),
          }
        );
      },
      interactions: { url: (_ctx, interaction) => `${realm.mount}/interaction/${interaction.uid}` },
      // It is the company's own app, so users don't have to consent.
      loadExistingGrant: ctx => grantEverything(ctx, resource),
      issueRefreshToken: () => true,
      // Keeps refresh tokens valid after the browser session, which lasts half a day, has ended.
      expiresWithSession: () => false,
      rotateRefreshToken: true,
      ttl: {
        AccessToken: () => this.tokenSeconds(),
        IdToken: () => this.tokenSeconds(),
        Grant: 30 * DAY,
        Interaction: DAY / 24,
        RefreshToken: 30 * DAY,
        Session: DAY / 2,
      },
      renderError: (ctx, { error, error_description: description }) => {
        ctx.type = 'html';
        ctx.body = page(
          'Sign-in is not possible',
          `<h1>Sign-in is not possible</h1><p>${escapeHtml(description ?? error)}</p>`,
        );
      },
    };
  }
}

/** An iframe can't follow a redirect to an app, so this page tells the phone about it. */
async function handOverAppAddresses(ctx: KoaContextWithOIDC, next: () => Promise<void>): Promise<void> {
  // The redirect's address is known once the provider has answered. For an app's address the
  // header is removed and the status becomes 200, so the browser shows the page instead of
  // following it; other answers stay as they are.
  await next();
  const address = ctx.response.get('location');
  if (!isAppAddress(address)) return;
  ctx.remove('location');
  ctx.status = 200;
  ctx.type = 'html';
  ctx.body = handOverPage(address);
}

/**
 * Finds the grant of this session and client, or stores one with the identity and gateway scopes,
 * so that the provider has nothing left to ask consent for. The session must already have a
 * signed-in person.
 */
async function grantEverything(ctx: KoaContextWithOIDC, resource: string) {
  const { client, session, provider, result } = ctx.oidc;
  const id = result?.consent?.grantId ?? session!.grantIdFor(client!.clientId);
  const existing = id && (await provider.Grant.find(id));
  if (existing) return existing;
  const grant = new provider.Grant({ clientId: client!.clientId, accountId: session!.accountId });
  grant.addOIDCScope(IDENTITY_SCOPES.join(' '));
  grant.addResourceScope(resource, GATEWAY_SCOPE);
  await grant.save();
  return grant;
}

/**
 * Filters out people who aren't users first, so `wanted` can read `account`. If several match, the
 * first company in the realm's order wins.
 */
function findUser(realm: Realm, wanted: (user: User) => boolean): User | undefined {
  return realm.companies
    .flatMap(({ people }) => people)
    .filter(isUser)
    .find(wanted);
}

/**
 * Compares the object itself, so `user` must come from `findUser` with the same realm; this is why
 * a result is certain.
 */
function companyOf(realm: Realm, user: User): Company {
  return realm.companies.find(({ people }) => people.includes(user))!;
}

type InteractionRequest = FastifyRequest<{
  Params: { tenant?: string; uid: string };
  Body: { userName?: string; password?: string };
}>;

/** The companies' OpenID Connect servers and their sign-in page. */
export function identityServer({ identity }: { identity: Identity }): FastifyPluginAsync {
  const mounts = ['/identity/oauth2/t/:tenant', AUTHN_MOUNT];
  const realmOf = (request: FastifyRequest) => {
    const { tenant } = request.params as { tenant?: string };
    return identity.realm(tenant ? `/identity/oauth2/t/${tenant}` : AUTHN_MOUNT);
  };

  // Handles both the opening and the sending of the sign-in page. The provider finds the sign-in
  // by its cookie, and a matching password gives it the person's `eeid` as `accountId`; the
  // browser is then sent back to the provider, which carries on with the authorisation.
  async function interaction(request: InteractionRequest, reply: FastifyReply) {
    const realm = realmOf(request);
    const { provider } = identity.server(realm);
    try {
      const { prompt, params } = await provider.interactionDetails(request.raw, reply.raw);
      const form = { company: realm.name, accent: realm.accent, action: request.originalUrl };
      reply.header('cache-control', 'no-store').type('text/html');
      if (prompt.name !== 'login') {
        return reply.redirect(await provider.interactionResult(request.raw, reply.raw, { consent: {} }), 303);
      }
      if (request.method === 'GET') return signInPage({ ...form, userName: String(params['login_hint'] ?? '') });

      const { userName = '', password } = request.body ?? {};
      // Spaces at the ends and capitals don't matter in the user name, which must be stored in
      // lower case to be found. The password has to match exactly.
      const typed = userName.trim().toLowerCase();
      const user = findUser(realm, ({ account }) => account.userName === typed && account.password === password);
      if (!user) return reply.code(400).send(signInPage({ ...form, userName, refused: true }));
      const result = { login: { accountId: user.eeid } };
      // 303 makes the browser go on with a GET after this POST.
      return reply.redirect(await provider.interactionResult(request.raw, reply.raw, result), 303);
    } catch (error) {
      if (!(error instanceof errors.SessionNotFound)) throw error;
      const text = '<h1>This sign-in has ended</h1><p>Go back to the app and start again.</p>';
      return reply.code(400).type('text/html').send(page('Sign-in ended', text));
    }
  }

  return async app => {
    for (const mount of mounts) {
      app.get(`${mount}/interaction/:uid`, (request, reply) => interaction(request as InteractionRequest, reply));
      app.post(`${mount}/interaction/:uid`, (request, reply) => interaction(request as InteractionRequest, reply));
    }
    // Fastify confines parsers to the plugin that sets them, so the interaction routes outside
    // still get a parsed `request.body`.
    await app.register(async protocol => {
      // The protocol's server reads the bodies itself.
      protocol.removeAllContentTypeParsers();
      protocol.addContentTypeParser('*', (_request, _payload, done) => done(null));
      for (const mount of mounts) {
        protocol.all(`${mount}/*`, (request, reply) => {
          const realm = realmOf(request);
          const own = new URL(request.url, identity.issuer(undefined));
          // A browser keeps the sign-in's cookies from a frame whose site is not the phone's.
          if (own.pathname === `${realm.mount}/authorize` && request.method === 'GET' && request.host !== own.host) {
            return reply.redirect(own.href);
          }
          const raw = Object.assign(request.raw, { originalUrl: request.url });
          // The provider's routes have no mount: `/authn/token` becomes `/token`. The full address
          // must be kept in `originalUrl` first, because the provider uses it for the addresses it
          // builds, and `request.url` changes along with `raw.url`.
          raw.url = request.url.slice(realm.mount.length);
          // From here the provider writes the response, so Fastify must not send one.
          reply.hijack();
          void identity.server(realm).answer(raw, reply.raw);
          return reply;
        });
      }
    });
  };
}
