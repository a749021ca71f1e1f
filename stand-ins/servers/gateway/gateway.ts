/*
 * Puts the mobile gateway together from its areas and guards the routes with one hook. That hook
 * finds the company and the user from the URL and the token, so the handlers of routes that aren't
 * public can rely on both. On the way back, answers for a signed-in user are put into their
 * language. GraphQL and the catch-all route go through the same hooks.
 */
import type { FastifyPluginAsync, FastifyRequest } from 'fastify';
import { type Company, isUser } from '@stand-ins/records';
import type { Context } from '../context';
import { notFound, nothingAnswers, Refusal } from '../problem';
import { answerFor } from '../reader-language';
import { AUTHN_ALIAS, type GraphQlPart } from './area';
import { AREAS } from './areas';
import { serveGraphQl } from './graphql';
import { performanceGateway } from './performance-graphql';

/** At the AuthN service's gateway, the company is known only from the user's token. */
const UNKNOWN_COMPANY: Company = {
  id: AUTHN_ALIAS,
  accessCode: '',
  alias: AUTHN_ALIAS,
  name: 'Tovira',
  coid: '',
  country: 'USA',
  products: ['tov'],
  colors: { header: '#005151', onHeader: '#ffffff', accent: '#005151' },
  people: [],
};

/**
 * The areas only extend the root types, so both must exist here, each with at least one field.
 */
const ROOT: GraphQlPart = {
  typeDefs: `
    type Query {
      "Name of the signed-in user's company."
      companyName: String!
    }
    type Mutation {
      "Changes nothing; shows that the gateway takes writes."
      ping: Boolean!
    }
  `,
  resolvers: {
    Query: { companyName: (_root, _arguments, { company }) => company.name },
    Mutation: { ping: () => true },
  },
};

/** The companies' mobile gateways. Each company has its own URL, and all but a few routes need an access token. */
export function gatewayServer(context: Context): FastifyPluginAsync {
  const areas = AREAS.map(make => make(context));
  // Extends the shared array in place, because the feature-flag route reads that same array at
  // each request.
  context.flagRules.push(...areas.flatMap(({ flags }) => flags ?? []));

  return async gateway => {
    gateway.decorateRequest('company');
    gateway.decorateRequest('user');
    // Runs before the body is parsed and validated, so a missing token gives 401 even if the body
    // is wrong too.
    gateway.addHook('onRequest', async request => {
      const { company: alias } = request.params as { company: string };
      const signedIn = findUser(request, context);
      request.company =
        alias === AUTHN_ALIAS ? (signedIn?.company ?? UNKNOWN_COMPANY) : findCompany(context.companies, alias);
      // Compares the objects themselves, which works because both come from context.companies. A
      // valid token of another company doesn't count as signed in here; on a public route, such a
      // request goes on without a user.
      if (signedIn?.company === request.company) request.user = signedIn.user;
      else if (!request.routeOptions.config.public) {
        throw new Refusal(401, {
          type: '/error.mobile-gateway.invalid-access-token-error',
          title: 'The access token is missing, expired or not valid here.',
        });
      }
      const { 'x-tenant-id': tenantId = request.company.id } = request.headers;
      if (tenantId !== request.company.id && alias !== AUTHN_ALIAS) {
        throw new Refusal(403, { type: '/error.mobile-gateway.tenant', title: 'X-Tenant-Id names another company.' });
      }
    });

    gateway.addHook('preSerialization', async ({ user }, _reply, answer) => (user ? answerFor(user, answer) : answer));

    // Has to be added before the routes, because Fastify calls it only for those that follow.
    gateway.addHook('onRoute', ({ routePath }) => {
      if (!routePath.startsWith('/')) throw new Error(`The gateway's route "${routePath}" must begin with a slash.`);
    });
    for (const area of areas) area.routes?.(gateway);
    serveGraphQl(gateway, '/graphql', [ROOT, ...areas.flatMap(({ graphQl }) => graphQl ?? [])]);
    performanceGateway(
      gateway,
      areas.flatMap(({ performance }) => performance ?? []),
    );
    // More specific routes take precedence over the wildcard. The hook above applies here too, so
    // an unknown path without a token gives 401.
    gateway.all('/*', request => {
      const problem = nothingAnswers(request);
      // The app only says that there is no such page.
      console.error(problem.message);
      throw problem;
    });
  };
}

function findCompany(companies: Company[], alias: string): Company {
  const company = companies.find(candidate => candidate.alias === alias && candidate.products.includes('tov'));
  if (!company) throw notFound('No gateway answers for this company.');
  return company;
}

/**
 * Gives undefined at whichever step fails: no Bearer header, a rejected token, an unknown tenant
 * or a person who isn't a user. The hook decides whether that matters.
 */
function findUser({ headers }: FastifyRequest, { identity, companies }: Context) {
  const [, token] = /^Bearer (\S+)$/.exec(headers.authorization ?? '') ?? [];
  const claims = token ? identity.verifyAccessToken(token) : undefined;
  const company = claims && companies.find(({ id }) => id === claims.tenant);
  const user = company?.people.filter(isUser).find(({ eeid }) => eeid === claims?.sub);
  return company && user && { company, user };
}
