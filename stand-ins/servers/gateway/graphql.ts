import type { FastifyInstance, FastifyRequest } from 'fastify';
import { createSchema, createYoga } from 'graphql-yoga';
import type { GatewayGraphQlContext, GraphQlPart } from './area';

interface ServerContext {
  /** Not named "request", because the GraphQL server uses that name itself. */
  asked: FastifyRequest;
}

/** Handles GraphQL operations on a path of the gateway, with a schema that consists of several parts. */
export function serveGraphQl(gateway: FastifyInstance, url: string, parts: GraphQlPart[]): void {
  const yoga = createYoga<ServerContext, GatewayGraphQlContext>({
    schema: createSchema<ServerContext & GatewayGraphQlContext>({
      typeDefs: parts.map(({ typeDefs }) => typeDefs),
      resolvers: parts.map(({ resolvers }) => resolvers) as never,
    }),
    context: ({ asked }) => ({ company: asked.company, user: asked.user }),
    graphqlEndpoint: '*',
    cors: false,
    graphiql: false,
    landingPage: false,
    logging: 'error',
  });
  gateway.route({
    url,
    method: ['GET', 'POST'],
    handler: async (request, reply) => {
      const answer = await yoga.handleNodeRequestAndResponse(request, reply, { asked: request });
      answer.headers.forEach((value, name) => void reply.header(name, value));
      // As an object, because the gateway translates those.
      return reply.code(answer.status).send(await answer.json());
    },
  });
}
