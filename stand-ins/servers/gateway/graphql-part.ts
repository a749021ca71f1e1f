// Apart from the rest of the gateway, so that tests of the apps can run a schema without the types of Node.
import type { createSchema } from 'graphql-yoga';
import type { Company, User } from '@stand-ins/records';

export interface GatewayGraphQlContext {
  company: Company;
  user: User;
}

/** A part of a GraphQL schema; its fields join the root types by `extend type Query` and `extend type Mutation`. */
export interface GraphQlPart {
  typeDefs: string;
  resolvers: Parameters<typeof createSchema<GatewayGraphQlContext>>[0]['resolvers'];
}
