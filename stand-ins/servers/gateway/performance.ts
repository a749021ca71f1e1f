import type { FastifyInstance } from 'fastify';
import { badRequest } from '../problem';
import type { GraphQlPart } from './area';
import { serveGraphQl } from './graphql';

/** The people of the performance product; check-ins, feedback and goals add their own types. */
const PEOPLE: GraphQlPart = {
  typeDefs: `
    type Query {
      userByEeidAndCoid(eeid: String!, coid: String!): PerformanceUser
    }
    type Mutation {
      "Changes nothing; shows that the gateway takes writes."
      ping: Boolean!
    }
    type PerformanceUser {
      id: ID!
      name: PerformanceUserName!
    }
    type PerformanceUserName {
      firstName: String!
      lastName: String!
      preferredName: String
    }
  `,
  resolvers: {
    Query: {
      userByEeidAndCoid: (_root, { eeid, coid }: { eeid: string; coid: string }, { company }) => {
        const person = coid === company.coid && company.people.find(candidate => candidate.eeid === eeid);
        return person ? { id: performanceId(eeid), name: person } : null;
      },
    },
    Mutation: { ping: () => true },
  },
};

/** The performance product knows people by ids of its own. */
export function performanceId(eeid: string): string {
  return `person-${eeid}`;
}

/** The GraphQL gateway of check-ins, feedback and goals: it wants to know the company and the application as well. */
export function performanceGateway(gateway: FastifyInstance, parts: GraphQlPart[]): void {
  void gateway.register(async performance => {
    performance.addHook('onRequest', async ({ headers, company }) => {
      if (headers['x-tenant'] !== company.id) throw badRequest('The header X-Tenant does not name the company.');
      if (headers['x-application'] !== 'PERF') throw badRequest('The header X-Application is not "PERF".');
    });
    serveGraphQl(performance, '/performance/graphql', [PEOPLE, ...parts]);
  });
}
