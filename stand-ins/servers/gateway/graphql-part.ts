// In a separate file, so that the apps' tests can run a schema without the types of Node.
import type { createSchema } from 'graphql-yoga';
import type { Company, User } from '@stand-ins/records';

export interface GatewayGraphQlContext {
  company: Company;
  user: User;
}

/** A part of a GraphQL schema. It adds fields to the root types with `extend type Query` and `extend type Mutation`. */
export interface GraphQlPart {
  typeDefs: string;
  resolvers: Parameters<typeof createSchema<GatewayGraphQlContext>>[0]['resolvers'];
}
