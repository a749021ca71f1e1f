/*
 * Serves the gateway's routes for structures and positions from tenants held in memory, one per
 * company. A tenant is seeded by the company's first request that passes its rights check, and it
 * then lives as long as the area. The activation routes work on the tenant directly, since they
 * must answer before it is active. The structure, position and import routes go through one
 * wrapper, which checks rights, then activation, picks a locale and sends the answer.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import {
  ACTIVE,
  DEFAULT_LOCALE,
  PENDING,
  StructurePath,
  StructureProblem,
  type ActivationAnswer,
  type ActivationRequest,
  type PositionsPermission,
  type TenantStatus,
} from '@tovira/structure/core/structure-api';
import type { Company } from '@stand-ins/records';
import { Refusal } from '../../problem';
import { cultureOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { withUploads } from '../people/record-rules';
import { importRoutes } from './import-routes';
import { positionRoutes } from './position-routes';
import { seedTenant } from './seed';
import { structureRoutes } from './structure-routes';
import {
  LOCALES,
  Needs,
  READER,
  check,
  conflict,
  requireRights,
  rightsOf,
  type Call,
  type Routes,
  type Tenant,
} from './tenant';

const MIN_PASSWORD_LENGTH = 8;

/** Business structures and their positions. */
export const structuresArea: MakeGatewayArea = () => {
  const tenants = new Map<Company, Tenant>();

  // Rights are checked before seeding, so a refused request leaves no tenant behind. An empty
  // `needs` list lets any user through, because `every` is true for an empty array.
  function tenantFor({ company, user }: FastifyRequest, needs: readonly PositionsPermission[]): Tenant {
    requireRights(user, needs);
    if (!tenants.has(company)) tenants.set(company, seedTenant(company));
    return tenants.get(company)!;
  }

  function tenantRoutes(app: FastifyInstance): void {
    app.get(StructurePath.rights, ({ user }) => rightsOf(user));
    app.get(StructurePath.locales, () => LOCALES);
    app.get(StructurePath.tenant, (request, reply) => {
      const { isActive, activation, features } = tenantFor(request, []);
      // With neither side activated, `activation.pa` is undefined, so the whole expression is
      // falsy and the reply is 204. With just `pa` set, it yields PENDING.
      const statusCode = isActive ? ACTIVE : activation.pa && PENDING;
      return statusCode ? ({ statusCode, features } satisfies TenantStatus) : reply.code(204).send();
    });
    app.post<{ Body?: ActivationRequest }>(StructurePath.activatePaSide, (request): ActivationAnswer => {
      const { activation } = tenantFor(request, Needs.editStructures);
      const { statusCode, username = '', password = '' } = request.body?.data ?? {};
      check(statusCode === ACTIVE, 'No such status.');
      // Credentials matter only until `pa` is set, so repeating the activation with the status
      // alone succeeds. An omitted user name defaults to an empty text, which fails the pattern.
      if (!activation.pa && (!/^\S+$/.test(username) || password.length < MIN_PASSWORD_LENGTH))
        throw new Refusal(400, {
          type: StructureProblem.invalidCredentials,
          title: 'The user name or the password is not valid.',
        });
      return { data: { statusCode: (activation.pa = ACTIVE) } };
    });
    app.post(StructurePath.activateBsSide, (request): ActivationAnswer => {
      const { activation } = tenantFor(request, Needs.editStructures);
      if (!activation.pa) throw conflict('The positions side comes first.');
      return { data: { statusCode: (activation.bs = ACTIVE) } };
    });
  }

  const handler =
    <Body>(needs: readonly PositionsPermission[], answer: (call: Call<Body>) => unknown) =>
    async (request: FastifyRequest, reply: FastifyReply) => {
      const tenant = tenantFor(request, needs);
      if (!tenant.isActive) throw conflict('The company has not activated position structures.');
      const { user, params, query, body } = request as FastifyRequest & Call<Body>;
      // Two letters of the culture decide, so "fr-FR" would select "fr-CA". A language without a
      // match gets the default locale.
      const locale =
        LOCALES.find(({ localeCode }) => localeCode.startsWith(cultureOf(user).slice(0, 2)))?.localeCode ??
        DEFAULT_LOCALE;
      const response = await answer({
        tenant,
        user,
        params,
        query,
        body: body ?? {},
        locale,
        request,
        header: (name, value) => void reply.header(name, value),
      });
      // Only null and undefined turn into 204. An empty list, 0 or false is still sent as the
      // answer.
      return response ?? reply.code(204).send();
    };

  return {
    flags: ({ account }): Record<string, boolean> => (account.userName === READER ? { BSS_FEATURE_ENABLED: true } : {}),
    routes: gateway =>
      withUploads(gateway, app => {
        // The app sends the JSON content type even without a body.
        const parseJson = app.getDefaultJsonParser('error', 'error');
        // Fastify's default parser rejects an empty JSON body. Here it leaves the body undefined,
        // which `handler` replaces with an empty object.
        app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body: string, done) =>
          body ? void parseJson(request, body, done) : done(null),
        );
        const routes: Routes = {
          // Reading needs the same view rights on each route, so `get` takes no `needs`, while
          // `post` makes its caller name them.
          get: (path, answer) => app.get(path, handler(Needs.view, answer)),
          post: (path, needs, answer) => app.post(path, handler(needs, answer)),
        };
        tenantRoutes(app);
        structureRoutes(routes);
        positionRoutes(routes);
        importRoutes(routes);
      }),
  };
};
