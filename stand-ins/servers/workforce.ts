import { createHash, randomBytes } from 'node:crypto';
import type { FastifyPluginAsync, FastifyReply, FastifyRequest } from 'fastify';
import { WORKFORCE_CLIENT_ID } from './identity';
import {
  WorkforcePath,
  type WorkforceSignOn,
  type WorkforceSignOnMessage,
  type WorkforceSignOnRequest,
} from '@frame/contracts/workforce-api';
import { CLEAR_COOKIES_PATH } from '@stand-ins/phone/server-hooks';
import { type Company, isUser, messagingAddress, type User, workforceAddress } from '@stand-ins/records';
import { WORKFORCE_LOCALES, WORKFORCE_PAGES, workforceMenu } from '@stand-ins/records/workforce';
import { WorkforceProfilePath } from '@tovira/core/settings/workforce-profile-api';
import { EMBEDDED_PARAMETER } from '@tovira/time/workforce/workforce-frame-api';
import type { Context } from './context';
import { escapeHtml, page, signInPage } from './pages';
import { badRequest, notFound, Refusal } from './problem';
import { frameRoutes } from './workforce-frame';
import { frameScript } from './workforce-frame-script';
import { framedBody } from './workforce-pages';
import type { WorkforceSession } from './workforce-sessions';

const COOKIE = 'workforce_session';
/** The pages are shown in frames of another site, which then has a session of its own; "localhost" counts as secure. */
const COOKIE_RULES = 'Path=/; HttpOnly; Secure; SameSite=None; Partitioned';
const NO_COOKIE = `${COOKIE}=; Max-Age=0; ${COOKIE_RULES}`;
const TEXTS_FILE = 'container_web-common_embedded_strings.properties';
const TEXTS = {
  'embedded.timekeeping.label': 'Timekeeping',
  'embedded.timeAndAttendance.label': 'Time & Attendance',
};

const record = (...required: string[]) => ({ schema: { body: { type: 'object', required } } });

/** The workforce product: its web pages and what the apps ask of it. Everything but the sign-in needs its session. */
export function workforceServer({ companies, identity, workforceSessions, origin }: Context): FastifyPluginAsync {
  const languages = new Map<string, number>();
  /** Sign-ons under way at the identity server: PKCE verifier and page to open, by state. */
  const signOns = new Map<string, { verifier: string; page: string }>();

  const companyOf = ({ params }: FastifyRequest): Company => {
    const { company: alias } = params as { company: string };
    const company = companies.find(candidate => candidate.alias === alias && candidate.products.includes('velquist'));
    if (!company) throw notFound('No workforce product answers for this company.');
    return company;
  };

  const findSession = (request: FastifyRequest): WorkforceSession | undefined => {
    const { authorization, cookie } = request.headers;
    const [, token] =
      /^Bearer (\S+)$/.exec(authorization ?? '') ?? new RegExp(`\\b${COOKIE}=([^;]+)`).exec(cookie ?? '') ?? [];
    return token ? workforceSessions.find(companyOf(request), token) : undefined;
  };

  const sessionOf = (request: FastifyRequest): WorkforceSession => {
    const session = findSession(request);
    if (!session)
      throw new Refusal(401, { type: '/error.unauthorized', title: 'Sign in to the workforce product first.' });
    return session;
  };

  const openSession = (reply: FastifyReply, company: Company, user: User): WorkforceSession => {
    const session = workforceSessions.open(company, user);
    reply.header('set-cookie', `${COOKIE}=${session.tokens.accessToken}; ${COOKIE_RULES}`);
    return session;
  };

  const signOn = ({ company, user, tokens }: WorkforceSession): WorkforceSignOn => ({
    tokens,
    startupData: {
      userDetails: { userId: Number(user.eeid) },
      logonProfile: {
        localAuthenticationTypeForLogon: 'notrequired',
        configuredForMobileExtendedAuthentication: false,
      },
      ...(company.products.includes('vocora') && {
        communicationsConfig: { tenantId: company.id, vanityUrl: messagingAddress(company, origin()) },
      }),
    },
  });

  const html = (reply: FastifyReply, company: Company, title: string, body: string) =>
    reply
      .header('cache-control', 'no-store')
      .type('text/html')
      .send(page(title, body, { accent: company.colors.accent }));

  const showSignIn = (request: FastifyRequest, reply: FastifyReply) => {
    const company = companyOf(request);
    const to = encodeURIComponent(request.originalUrl);
    const form = { company: company.name, accent: company.colors.accent, action: `/mobileapp/login?to=${to}` };
    return reply.header('cache-control', 'no-store').type('text/html').send(signInPage(form));
  };

  return async app => {
    app.post<{ Body: WorkforceSignOnRequest }>(WorkforcePath.signOn, record('accessToken'), (request, reply) => {
      const company = companyOf(request);
      const claims = identity.verifyAccessToken(request.body.accessToken);
      const user = company.people.filter(isUser).find(({ eeid }) => eeid === claims?.sub);
      if (claims?.tenant !== company.id || !user) {
        throw new Refusal(401, { type: '/error.unauthorized', title: 'The access token does not count here.' });
      }
      return signOn(openSession(reply, company, user));
    });

    app.post<{ Body: { userName?: string; password?: string }; Querystring: { to?: string } }>(
      '/mobileapp/login',
      (request, reply) => {
        const company = companyOf(request);
        const { userName = '', password } = request.body ?? {};
        const typed = userName.trim().toLowerCase();
        const user = company.people
          .filter(isUser)
          .find(({ account }) => account.userName === typed && account.password === password);
        if (user) {
          openSession(reply, company, user);
          return reply.redirect(ownPage(request.query.to), 303);
        }
        const form = { company: company.name, accent: company.colors.accent, action: request.originalUrl };
        return reply
          .code(400)
          .type('text/html')
          .send(signInPage({ ...form, userName, refused: true }));
      },
    );

    app.get(WorkforcePath.signOnDone, (request, reply) => {
      const session = findSession(request);
      if (!session) return showSignIn(request, reply);
      const message: WorkforceSignOnMessage = {
        source: 'velquist',
        action: 'signOnDone',
        name: session.company.accessCode,
        vanityUrl: workforceAddress(session.company, origin()),
        signOn: signOn(session),
      };
      const json = JSON.stringify(message).replace(/</g, '\\u003c');
      return html(
        reply,
        session.company,
        'Signed in',
        `<h1>You are signed in</h1><p>Your pages open in a moment.</p>
         <script>if (parent !== window) parent.postMessage(${json}, ${JSON.stringify(origin())});</script>`,
      );
    });

    app.get<{ Querystring: { to?: string } }>('/sso', (request, reply) => {
      const company = companyOf(request);
      if (!company.products.includes('tov')) return reply.redirect(ownPage(request.query.to));
      const state = randomBytes(16).toString('base64url');
      const verifier = randomBytes(32).toString('base64url');
      signOns.set(state, { verifier, page: ownPage(request.query.to) });
      const question = new URLSearchParams({
        client_id: WORKFORCE_CLIENT_ID,
        response_type: 'code',
        scope: 'openid',
        redirect_uri: `${workforceAddress(company, origin())}/sso/done`,
        code_challenge: createHash('sha256').update(verifier).digest('base64url'),
        code_challenge_method: 'S256',
        state,
      });
      return reply.redirect(`${identity.issuer(company)}/authorize?${question}`);
    });
    app.get<{ Querystring: { code?: string; state?: string } }>('/sso/done', async (request, reply) => {
      const company = companyOf(request);
      const { code = '', state = '' } = request.query;
      const begun = signOns.get(state);
      signOns.delete(state);
      if (!begun) throw badRequest('This sign-on was not begun here.');
      const answer = await fetch(`${identity.issuer(company)}/token`, {
        method: 'POST',
        body: new URLSearchParams({
          grant_type: 'authorization_code',
          client_id: WORKFORCE_CLIENT_ID,
          redirect_uri: `${workforceAddress(company, origin())}/sso/done`,
          code_verifier: begun.verifier,
          code,
        }),
      });
      const { access_token: token = '' } = (await answer.json()) as { access_token?: string };
      const subject = identity.verifyAccessToken(token)?.sub;
      const user = company.people.filter(isUser).find(({ eeid }) => eeid === subject);
      if (!user) throw badRequest('The identity server refused the sign-on.');
      openSession(reply, company, user);
      return reply.redirect(begun.page);
    });

    app.post<{ Body: { idToken: string } }>('/embedded/login', record('idToken'), (request, reply) => {
      const company = companyOf(request);
      const subject = identity.subjectOfIdToken(company, request.body.idToken);
      const user = company.people.filter(isUser).find(({ eeid }) => eeid === subject);
      if (!user) throw new Refusal(401, { type: '/error.unauthorized', title: 'The id token does not count here.' });
      // The drawer's handler may hold this session too.
      if (findSession(request)?.user !== user) openSession(reply, company, user);
      return { signedIn: true };
    });
    frameRoutes(app, sessionOf, origin);

    app.get('/embedded/getMenuItems', request => ({ menus: workforceMenu(sessionOf(request).user.account.role) }));
    app.get<{ Querystring: { context?: string } }>('/property/get', request => {
      sessionOf(request);
      if (request.query.context !== TEXTS_FILE) throw notFound('No such texts.');
      return { [TEXTS_FILE]: TEXTS };
    });
    app.get('/session/reset', request => {
      workforceSessions.extend(sessionOf(request));
      return { reset: true };
    });
    app.put('/mobileapp/pushtoken', record('type', 'value', 'appInstanceId'), request => {
      sessionOf(request);
      return { registered: true };
    });
    app.put(WorkforcePath.deviceInfo, record('personId', 'appInstanceId', 'mobileDevice'), request => {
      const { personId } = request.body as { personId: number };
      if (personId !== Number(sessionOf(request).user.eeid)) throw badRequest('The device is somebody else’s.');
      return { registered: true };
    });

    app.get(WorkforceProfilePath.user, request => {
      const { firstName, lastName } = sessionOf(request).user;
      return { firstName, lastName };
    });
    app.get(WorkforceProfilePath.languages, request => sessionOf(request) && WORKFORCE_LOCALES);
    app.get(WorkforceProfilePath.preferences, request => {
      const id = languages.get(sessionOf(request).user.eeid) ?? WORKFORCE_LOCALES[0]!.id;
      return { localePolicy: WORKFORCE_LOCALES.find(locale => locale.id === id) };
    });
    app.put<{ Body: { id: number | string } }>(WorkforceProfilePath.language, record('id'), request => {
      const { user } = sessionOf(request);
      const locale = WORKFORCE_LOCALES.find(({ id }) => id === Number(request.body.id));
      if (!locale) throw badRequest('No such language.');
      languages.set(user.eeid, locale.id);
      return { localePolicy: locale };
    });
    app.get(WorkforceProfilePath.preferencePages, request => {
      const leads = sessionOf(request).user.account.role !== 'employee';
      return { positionResources: leads ? [] : ['location', 'job'], nonPositionBasedResource: ['hours'] };
    });
    app.get(WorkforceProfilePath.toggles, request => sessionOf(request) && { ESSPhoneCalendarSync: true });

    app.post(CLEAR_COOKIES_PATH, (_request, reply) => reply.header('set-cookie', NO_COOKIE).code(204).send());

    app.all('/user/logout', (request, reply) => {
      const session = findSession(request);
      if (session) workforceSessions.close(session);
      reply.header('set-cookie', NO_COOKIE);
      return html(reply, companyOf(request), 'Signed out', '<h1>You are signed out</h1>');
    });

    app.get<{ Params: { '*': string }; Querystring: Record<string, string> }>('/*', (request, reply) => {
      const session = findSession(request);
      const isFramed = EMBEDDED_PARAMETER in request.query;
      if (!session && isFramed) return html(reply, companyOf(request), '', frameScript('reStartSession'));
      if (!session) return showSignIn(request, reply);
      // Menu addresses may arrive with their slashes encoded.
      const path = request.params['*'].replace(/^\/+|\/+$/g, '') || 'pzr/home';
      const groups = workforceMenu(session.user.account.role);
      const entry = groups.flatMap(({ menu }) => menu).find(({ uri }) => uri === path);
      const title = WORKFORCE_PAGES[path] ?? entry?.text;
      if (!title) throw notFound('The workforce product has no such page.');
      if (isFramed) return html(reply, session.company, title, framedBody(path, session) + frameScript('handlerReady'));
      const links = groups
        .flatMap(({ menu }) => menu)
        .map(({ text, uri }) => `<li><a href="/${uri}">${escapeHtml(text)}</a></li>`);
      const greeting = `<p>${escapeHtml(session.user.firstName)}, nothing needs your attention here.</p>`;
      return html(
        reply,
        session.company,
        title,
        `<h1>${escapeHtml(title)}</h1>${greeting}${path === 'pzr/home' ? `<ul>${links.join('')}</ul>` : ''}`,
      );
    });
  };
}

/** A page of this server; anything else leads home. */
function ownPage(path = ''): string {
  return /^\/(?![/\\])/.test(path) ? path : '/pzr/home';
}
