/*
 * Turns proof of identity into a workforce session. Each route finds the company from the request,
 * matches a user among its people and has the access object open a session on the reply. The
 * identity-server route takes two requests, joined by a state value kept in memory in between. A
 * page to open afterwards passes through one check that falls back to the home page.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import {
  WorkforcePath,
  type WorkforceSignOn,
  type WorkforceSignOnMessage,
  type WorkforceSignOnRequest,
} from '@frame/contracts/workforce-api';
import { isUser, messagingAddress, workforceAddress } from '@stand-ins/records';
import type { Context } from './context';
import { WORKFORCE_CLIENT_ID } from './identity';
import { badRequest, Refusal, withBody } from './problem';
import { sendHtml, sendPage, signInForm, type WorkforceAccess } from './workforce-access';
import type { WorkforceSession } from './workforce-sessions';

/**
 * The three ways to sign in to the workforce product: with the main product's tokens, with its own form, and through
 * the identity server.
 */
export function signOnRoutes(
  app: FastifyInstance,
  access: WorkforceAccess,
  { identity, origin }: Pick<Context, 'identity' | 'origin'>,
): void {
  /** Pending sign-ins at the identity server: PKCE verifier and page to open, by state. */
  const signOns = new Map<string, { verifier: string; page: string }>();

  // Shared by the token sign-on and the page that reports a finished sign-on, so the app gets the
  // same shape either way. Without a local authentication setting the account counts as
  // 'notrequired'.
  const signOn = ({ company, user, tokens }: WorkforceSession): WorkforceSignOn => ({
    tokens,
    startupData: {
      userDetails: { userId: Number(user.eeid) },
      logonProfile: {
        localAuthenticationTypeForLogon: user.account.localAuthentication ?? 'notrequired',
        configuredForMobileExtendedAuthentication: false,
      },
      ...(company.products.includes('vocora') && {
        communicationsConfig: { tenantId: company.id, vanityUrl: messagingAddress(company, origin()) },
      }),
    },
  });

  app.post<{ Body: WorkforceSignOnRequest }>(WorkforcePath.signOn, withBody('accessToken'), (request, reply) => {
    const company = access.companyOf(request);
    const claims = identity.verifyAccessToken(request.body.accessToken);
    const user = company.people.filter(isUser).find(({ eeid }) => eeid === claims?.sub);
    // The tenant must match too: a token from another company could carry a subject that equals an
    // employee id here.
    if (claims?.tenant !== company.id || !user) {
      throw new Refusal(401, { type: '/error.unauthorized', title: 'The access token does not count here.' });
    }
    return signOn(access.open(reply, company, user));
  });

  app.post<{ Body: { userName?: string; password?: string }; Querystring: { to?: string } }>(
    '/mobileapp/login',
    (request, reply) => {
      const company = access.companyOf(request);
      const { userName = '', password } = request.body ?? {};
      // Only the user name is forgiving: ' Anna ' is looked up as 'anna', while the password must
      // match exactly.
      const typed = userName.trim().toLowerCase();
      const user = company.people
        .filter(isUser)
        .find(({ account }) => account.userName === typed && account.password === password);
      if (user) {
        access.open(reply, company, user);
        // Status 303 makes the browser fetch the page with GET instead of repeating the POST.
        return reply.redirect(ownPage(request.query.to), 303);
      }
      // The form posts to the same URL again, query included, so the page to open survives a
      // failed attempt. The typed name is handed back as well.
      return sendHtml(reply.code(400), signInForm(company, { action: request.originalUrl, userName, refused: true }));
    },
  );

  app.get(WorkforcePath.signOnDone, (request, reply) => {
    const session = access.findSession(request);
    if (!session) return access.showSignIn(request, reply);
    const message: WorkforceSignOnMessage = {
      source: 'velquist',
      action: 'signOnDone',
      name: session.company.accessCode,
      vanityUrl: workforceAddress(session.company, origin()),
      signOn: signOn(session),
    };
    const json = JSON.stringify(message).replace(/</g, '\\u003c');
    return sendPage(
      reply,
      session.company,
      'Signed in',
      `<h1>You are signed in</h1><p>Your pages open in a moment.</p>
       <script>if (parent !== window) parent.postMessage(${json}, ${JSON.stringify(origin())});</script>`,
    );
  });

  app.get<{ Querystring: { to?: string } }>('/sso', (request, reply) => {
    const company = access.companyOf(request);
    // Without the 'tov' product there is no identity server to ask, so the browser goes straight
    // to the page, which shows the sign-in if there is no session.
    if (!company.products.includes('tov')) return reply.redirect(ownPage(request.query.to));
    const state = randomBytes(16).toString('base64url');
    const verifier = randomBytes(32).toString('base64url');
    // The verifier stays here and only its SHA-256 hash goes out with the browser; the token
    // request later proves with it that both steps belong together. The page is checked before it
    // is stored, so the last step can redirect to it as it is.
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
    const company = access.companyOf(request);
    const { code = '', state = '' } = request.query;
    const begun = signOns.get(state);
    // Removed before the code is exchanged, so a state works once, even if the exchange then
    // fails. An unknown or repeated state ends in a bad request.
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
    access.open(reply, company, user);
    return reply.redirect(begun.page);
  });

  app.post<{ Body: { idToken: string } }>('/embedded/login', withBody('idToken'), (request, reply) => {
    const company = access.companyOf(request);
    const subject = identity.subjectOfIdToken(company, request.body.idToken);
    const user = company.people.filter(isUser).find(({ eeid }) => eeid === subject);
    if (!user) throw new Refusal(401, { type: '/error.unauthorized', title: 'The id token does not count here.' });
    // The drawer's handler may use this session, too.
    if (access.findSession(request)?.user !== user) access.open(reply, company, user);
    return { signedIn: true };
  });
}

/** Returns the path if it is a page of this server, otherwise the home page. */
function ownPage(path = ''): string {
  // Accepts one leading slash that no second slash or backslash follows, since browsers read '//x'
  // and '/\x' as another host. So '/timeoff/requests' is kept, while '//x', a full URL or an empty
  // value gives the home page.
  return /^\/(?![/\\])/.test(path) ? path : '/pzr/home';
}
