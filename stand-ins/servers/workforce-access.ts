/*
 * Finds out which company and which session a workforce request belongs to, and sends the
 * product's HTML pages. The company comes from the path, the session from a bearer token or a
 * cookie. Sessions themselves are kept in the shared context; this class only opens and finds them
 * there, and writes the cookie that leads back to them.
 */
import type { FastifyReply, FastifyRequest } from 'fastify';
import type { Company, User } from '@stand-ins/records';
import type { Context } from './context';
import { page, signInPage, type SignInForm } from './pages';
import { notFound, Refusal } from './problem';
import type { WorkforceSession } from './workforce-sessions';

/**
 * Also becomes part of a regular expression below, so it can't contain characters with a special
 * meaning there.
 */
const COOKIE = 'workforce_session';
/**
 * The pages are shown in iframes on another site, which need a separate session. Chromium stores cookies in such an
 * iframe only with the first attributes, and treats "localhost" as secure. WebKit doesn't, and needs the second ones.
 */
const COOKIE_RULES = ['Path=/; HttpOnly; Secure; SameSite=None; Partitioned', 'Path=/; HttpOnly'];

/** The workforce product's companies, and its users by session. */
export class WorkforceAccess {
  constructor(private readonly context: Pick<Context, 'companies' | 'workforceSessions'>) {}

  companyOf({ params }: FastifyRequest): Company {
    // The parameter comes from the prefix "/workforce/:company", so these methods work only for
    // routes mounted under it.
    const { company: alias } = params as { company: string };
    const company = this.context.companies.find(
      candidate => candidate.alias === alias && candidate.products.includes('velquist'),
    );
    if (!company) throw notFound('No workforce product answers for this company.');
    return company;
  }

  findSession(request: FastifyRequest): WorkforceSession | undefined {
    const { authorization, cookie } = request.headers;
    // The bearer token takes precedence over the cookie. From "a=1; workforce_session=abc; b=2"
    // the second pattern takes "abc".
    const [, token] =
      /^Bearer (\S+)$/.exec(authorization ?? '') ?? new RegExp(`\\b${COOKIE}=([^;]+)`).exec(cookie ?? '') ?? [];
    // The search is limited to the request's company. Without a token, the company isn't looked
    // up, so an unknown one causes no 404 here.
    return token ? this.context.workforceSessions.find(this.companyOf(request), token) : undefined;
  }

  /**
   * For routes that can't do without a session. `findSession` leaves that decision to the caller.
   */
  sessionOf(request: FastifyRequest): WorkforceSession {
    const session = this.findSession(request);
    if (!session)
      throw new Refusal(401, { type: '/error.unauthorized', title: 'Sign in to the workforce product first.' });
    return session;
  }

  open(reply: FastifyReply, company: Company, user: User): WorkforceSession {
    const session = this.context.workforceSessions.open(company, user);
    this.setCookie(reply, session.tokens.accessToken);
    return session;
  }

  clearCookie(reply: FastifyReply): FastifyReply {
    // A browser deletes a cookie only if path and partition match, so the same rules are sent
    // again with an empty value and no lifetime.
    return this.setCookie(reply, '', 'Max-Age=0; ');
  }

  private setCookie(reply: FastifyReply, value: string, lifetime = ''): FastifyReply {
    // The array becomes two separate headers, one for each set of rules.
    return reply.header(
      'set-cookie',
      COOKIE_RULES.map(rules => `${COOKIE}=${value}; ${lifetime}${rules}`),
    );
  }

  /** Redirects to the requested page. */
  showSignIn(request: FastifyRequest, reply: FastifyReply): FastifyReply {
    // The original address is the one that the browser knows, without the company's prefix.
    // Encoding keeps its query inside `to`: "/a?b=1&c=2" becomes "%2Fa%3Fb%3D1%26c%3D2".
    const action = `/mobileapp/login?to=${encodeURIComponent(request.originalUrl)}`;
    return sendHtml(reply, signInForm(this.companyOf(request), { action }));
  }
}

export const signInForm = ({ name, colors }: Company, form: Omit<SignInForm, 'company' | 'accent'>): string =>
  signInPage({ company: name, accent: colors.accent, ...form });

/**
 * The pages depend on who is signed in, so browsers are told to keep no copy.
 */
export const sendHtml = (reply: FastifyReply, html: string): FastifyReply =>
  reply.header('cache-control', 'no-store').type('text/html').send(html);

/** @param body markup */
export const sendPage = (reply: FastifyReply, { colors }: Company, title: string, body: string): FastifyReply =>
  sendHtml(reply, page(title, body, { accent: colors.accent }));
