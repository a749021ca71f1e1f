import { concernsTeam, featureFlags, PRE_LOGIN_FLAGS } from '@stand-ins/records/feature-flags';
import type { Company } from '@stand-ins/records';
import type { MakeGatewayArea } from './area';
import { badRequest, notFound } from '../problem';

interface Qualification {
  qualifiedForEeid?: string;
  qualifiedForCoid?: string;
}

export const featureFlagsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get('/api/v1/featureflags/pre-login', { config: { public: true } }, () =>
      PRE_LOGIN_FLAGS.map(key => ({ key, active: false })),
    );

    gateway.get<{ Querystring: Qualification }>('/api/v1/featureflags', ({ company, user, query, headers }) => {
      const own = featureFlags(user.account, company.products);
      const { qualifiedForEeid: eeid, qualifiedForCoid: coid } = query;
      if (eeid === undefined && coid === undefined) return [...own].map(([key, active]) => ({ key, active }));

      const asked = headers['x-feature-flags'];
      if (typeof asked !== 'string' || !asked) throw badRequest('The header X-Feature-Flags is missing.');
      if (!company.people.some(person => person.eeid === eeid) || coid !== company.coid) {
        throw notFound('No such employee.');
      }
      const isTeam = user.account.role === 'administrator' || reportsTo(company, eeid, user.eeid);
      const holds = (key: string) => (own.get(key) ?? false) && (concernsTeam(key) ? isTeam : eeid === user.eeid);
      return asked.split(',').map(key => ({ key, active: holds(key) }));
    });
  },
});

/** Whether an employee works for a manager, directly or through others. */
function reportsTo({ people }: Company, eeid: string | undefined, managerEeid: string): boolean {
  const manager = people.find(person => person.eeid === eeid)?.managerEeid;
  return manager !== undefined && (manager === managerEeid || reportsTo({ people } as Company, manager, managerEeid));
}
