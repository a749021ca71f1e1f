import type { FastifyInstance, FastifyPluginAsync, FastifyReply, FastifyRequest } from 'fastify';
import { createSchema, createYoga } from 'graphql-yoga';
import { type Company, isUser, type User } from '@stand-ins/records';
import type { Context } from '../context';
import { notFound, Refusal } from '../problem';
import type { GatewayArea, GatewayGraphQlContext } from './area';
import { AREAS } from './areas';

const ROOT_TYPES = `
  type Query {
    "Name of the signed-in user's company."
    companyName: String!
  }
  type Mutation {
    "Changes nothing; shows that the gateway takes writes."
    ping: Boolean!
  }
`;

const ROOT_RESOLVERS: GatewayArea['resolvers'] = {
  Query: { companyName: (_root, _arguments, { company }) => company.name },
  Mutation: { ping: () => true },
};

/** The companies' mobile gateways: one address for each company, an access token on all but a few routes. */
export function gatewayServer(context: Context): FastifyPluginAsync {
  const areas = AREAS.map(make => make(context));

  return async gateway => {
    gateway.decorateRequest('company');
    gateway.decorateRequest('user');
    gateway.addHook('onRequest', async request => {
      const { company: alias } = request.params as { company: string };
      const user = userOf(request, context);
      // Behind the AuthN service's gateway the company is the user's own.
      const company = alias === 'authn' ? user?.company : findByAlias(context.companies, alias);
      if (user && user.company === company) request.user = user.person;
      if (company) request.company = company;
      if (!request.routeOptions.config.public) requireUser(request);
      if (alias !== 'authn') requireTenant(request);
    });
    for (const area of areas) area.routes?.(gateway);
    serveGraphQl(gateway, areas);
  };
}

function findByAlias(companies: Company[], alias: string): Company {
  const company = companies.find(candidate => candidate.alias === alias && candidate.products.includes('tov'));
  if (!company) throw notFound('No gateway answers for this company.');
  return company;
}

function userOf({ headers }: FastifyRequest, { identity, companies }: Context) {
  const [, token] = /^Bearer (\S+)$/.exec(headers.authorization ?? '') ?? [];
  const claims = token ? identity.verifyAccessToken(token) : undefined;
  const company = claims && companies.find(({ id }) => id === claims.tenant);
  const person = company?.people.filter(isUser).find(({ eeid }) => eeid === claims?.sub);
  return company && person ? { company, person } : undefined;
}

function requireUser({ user }: { user: User | undefined }): void {
  if (user) return;
  throw new Refusal(401, {
    type: '/error.mobile-gateway.invalid-access-token-error',
    title: 'The access token is missing, expired or not valid here.',
  });
}

function requireTenant({ headers, company }: FastifyRequest): void {
  const tenantId = headers['x-tenant-id'] ?? company.id;
  if (tenantId !== company.id) {
    throw new Refusal(403, { type: '/error.mobile-gateway.tenant', title: 'X-Tenant-Id names another company.' });
  }
}

interface RequestContext {
  request: FastifyRequest;
  reply: FastifyReply;
}

function serveGraphQl(gateway: FastifyInstance, areas: GatewayArea[]): void {
  const yoga = createYoga<RequestContext, GatewayGraphQlContext>({
    schema: createSchema<RequestContext & GatewayGraphQlContext>({
      typeDefs: [ROOT_TYPES, ...areas.flatMap(({ typeDefs }) => typeDefs ?? [])],
      resolvers: [ROOT_RESOLVERS, ...areas.flatMap(({ resolvers }) => resolvers ?? [])] as never,
    }),
    context: ({ request }) => ({ company: request.company, user: request.user }),
    graphqlEndpoint: '*',
    cors: false,
    graphiql: false,
    landingPage: false,
    logging: false,
  });
  gateway.route({
    url: '/graphql',
    method: ['GET', 'POST'],
    handler: async (request, reply) => {
      const answer = await yoga.handleNodeRequestAndResponse(request, reply, { request, reply });
      answer.headers.forEach((value, name) => void reply.header(name, value));
      return reply.code(answer.status).send(Buffer.from(await answer.arrayBuffer()));
    },
  });
}
