import { randomUUID } from 'node:crypto';
import type { FastifyPluginAsync, FastifyRequest } from 'fastify';
import { type Company, type Person, isUser, messagingAddress, type User, hasLeft } from '@stand-ins/records';
import type { Context } from './context';
import { escapeHtml, page } from './pages';
import { notFound, Refusal } from './problem';

/** People who don't accept direct messages, for testing the apps' error messages. */
const NO_DIRECT_CHAT = ['Payroll Specialist'];

/**
 * The messaging product. The phone's messaging app signs in with POST /core-svc/auth/token {`accessToken`}, using the
 * token of the main or the workforce product, and stores the response in the shell under "vocora.auth.tokens".
 */
export function messagingServer({ companies, identity, workforceSessions, origin }: Context): FastifyPluginAsync {
  const tokens = new Map<string, User>();

  const companyOf = (request: FastifyRequest): Company => {
    const { company: alias } = request.params as { company: string };
    const company = companies.find(candidate => candidate.alias === alias && candidate.products.includes('vocora'));
    if (!company) throw notFound('No messaging product answers for this company.');
    return company;
  };

  const refused = () =>
    new Refusal(401, { type: '/error.unauthorized', title: 'The access token does not count here.' });

  return async app => {
    app.post<{ Body: { accessToken?: string } }>('/core-svc/auth/token', request => {
      const company = companyOf(request);
      const token = request.body?.accessToken ?? '';
      const claims = identity.verifyAccessToken(token);
      const eeid = claims?.tenant === company.id ? claims.sub : workforceSessions.find(company, token)?.user.eeid;
      const user = company.people.filter(isUser).find(person => person.eeid === eeid);
      if (!user) throw refused();
      const own = randomUUID();
      tokens.set(own, user);
      return {
        token: own,
        userId: user.eeid,
        tenantId: company.id,
        vanityUrl: messagingAddress(company, origin()),
      };
    });

    app.post<{ Body: { employeeId?: string } }>('/core-svc/user/chat/preferences', request => {
      const company = companyOf(request);
      const [, token = ''] = /^Bearer (\S+)$/.exec(String(request.headers['x-zuv-auth-access'])) ?? [];
      if (!company.people.includes(tokens.get(token) as Person)) throw refused();
      const [eeid] = (request.body?.employeeId ?? '').split('|');
      const person = company.people.find(candidate => candidate.eeid === eeid);
      if (!person) return { success: false, result: null };
      return {
        success: true,
        result: {
          userId: person.eeid,
          preferences: { chat_enabled: true, one_1_chat_disbled: NO_DIRECT_CHAT.includes(person.jobTitle) },
          blocked: hasLeft(person),
        },
      };
    });

    app.get('/*', (request, reply) => {
      const { name, colors } = companyOf(request);
      const body = `<h1>Messages</h1><p>${escapeHtml(name)}</p><p>No new messages.</p>`;
      return reply.type('text/html').send(page('Messages', body, { accent: colors.accent }));
    });
  };
}
