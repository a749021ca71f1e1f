import type { FastifyInstance } from 'fastify';
import { badRequest } from '../problem';
import type { GraphQlPart } from './area';
import { serveGraphQl } from './graphql';
import { withOtherTypeNames } from './graphql-part';
import { PEOPLE } from './performance/people';

/**
 * The GraphQL gateway for check-ins, feedback and goals. Requests must also contain the company and the application.
 */
export function performanceGateway(gateway: FastifyInstance, parts: GraphQlPart[]): void {
  void gateway.register(async performance => {
    performance.addHook('onRequest', async ({ headers, company }) => {
      if (headers['x-tenant'] !== company.id) throw badRequest('The header X-Tenant does not name the company.');
      if (headers['x-application'] !== 'PERF') throw badRequest('The header X-Application is not "PERF".');
    });
    serveGraphQl(performance, '/performance/graphql', withOtherTypeNames([PEOPLE, ...parts]));
  });
}
