/*
 * Hands out a random ticket to a signed-in administrator and lets the public page open with it
 * once. The tickets are held in a set in memory that both routes share, so a link has to be
 * requested before each visit.
 */
import { randomUUID } from 'node:crypto';
import { escapeHtml, page } from '../pages';
import type { MakeGatewayArea } from './area';
import { Refusal } from '../problem';

/** Signs administrators on to the reporting site, which opens in the phone's browser and therefore without a token. */
export const reportingArea: MakeGatewayArea = ({ origin }) => {
  const tickets = new Set<string>();
  return {
    routes(gateway) {
      gateway.get('/api/v1/cognos/ssourl', ({ user, company }) => {
        if (user.account.role !== 'administrator') {
          throw new Refusal(403, { type: '/error.forbidden', title: 'Reporting is for administrators.' });
        }
        const ticket = randomUUID();
        tickets.add(ticket);
        return { ssoUrl: `${origin()}/gateway/${company.alias}/reporting?ticket=${ticket}` };
      });
      gateway.get<{ Querystring: { ticket?: string } }>(
        '/reporting',
        { config: { public: true } },
        ({ query, company }, reply) => {
          // Deleting checks the ticket and uses it up in one step: the first visit gets true, and
          // reloading the same address gets false and therefore the 403 page.
          const known = tickets.delete(query.ticket ?? '');
          const body = known
            ? `<h1>Reporting</h1><p>${escapeHtml(company.name)}</p><ul><li>Headcount by month</li><li>Turnover</li><li>Overtime by department</li></ul>`
            : '<h1>Sign-in has ended</h1><p>Open Reporting from the app again.</p>';
          return reply
            .code(known ? 200 : 403)
            .type('text/html')
            .send(page('Reporting', body));
        },
      );
    },
  };
};
