/*
 * Lists feature flags: all off before sign-in, the user's own afterwards, and on request those
 * that hold towards one employee.
 */
import { concernsTeam, featureFlags, PRE_LOGIN_FLAGS } from '@stand-ins/records/feature-flags';
import { coidsOf, findPerson, manages } from '@stand-ins/records';
import type { MakeGatewayArea } from './area';
import { badRequest, notFound } from '../problem';

interface Qualification {
  qualifiedForEeid?: string;
  qualifiedForCoid?: string;
}

export const featureFlagsArea: MakeGatewayArea = ({ flagRules }) => ({
  routes(gateway) {
    gateway.get('/api/v1/featureflags/pre-login', { config: { public: true } }, () =>
      PRE_LOGIN_FLAGS.map(key => ({ key, active: false })),
    );

    gateway.get<{ Querystring: Qualification }>('/api/v1/featureflags', ({ company, user, query, headers }) => {
      // Later entries win, so an area's rule overrides the value from the records. The rules are
      // read here, per request, because gateway.ts adds them after the areas are made.
      const own = new Map([
        ...featureFlags(user.account, company.products),
        ...flagRules.flatMap(rule => Object.entries(rule(user, company))),
      ]);
      const { qualifiedForEeid: eeid, qualifiedForCoid: coid } = query;
      if (eeid === undefined && coid === undefined) return [...own].map(([key, active]) => ({ key, active }));

      const asked = headers['x-feature-flags'];
      if (typeof asked !== 'string' || !asked) throw badRequest('The header X-Feature-Flags is missing.');
      const person = findPerson(company, eeid);
      if (!person || !coidsOf(company, person).includes(coid ?? '')) throw notFound('No such employee.');
      const isTeam = manages(company, user, person);
      // The user must have the flag themselves in the first place; being the person's manager only
      // counts for team flags.
      const holds = (key: string) => (own.get(key) ?? false) && (concernsTeam(key) ? isTeam : eeid === user.eeid);
      // Keeps the order of the header, and unknown keys are off. Spaces aren't trimmed, so the
      // names need bare commas between them.
      return asked.split(',').map(key => ({ key, active: holds(key) }));
    });
  },
});
