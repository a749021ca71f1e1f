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

/** The types whose names the real gateway has promised. */
const KNOWN_TYPES = ['Query', 'Mutation', 'I18nContentDetail'];

/** Gives all other types new names, so that nothing in the apps can depend on those in the schema. */
export function withOtherTypeNames(parts: readonly GraphQlPart[]): GraphQlPart[] {
  const defined = parts.flatMap(({ typeDefs }) => [...typeDefs.matchAll(/\btype (\w+) /g)].map(([, name]) => name));
  const unknown = new RegExp(`\\b(${defined.filter(name => !KNOWN_TYPES.includes(name)).join('|')})\\b`, 'g');
  const rename = (text: string) => text.replace(unknown, '$1OfThisServer');
  return parts.map(({ typeDefs, resolvers = {} }) => ({
    typeDefs: rename(typeDefs),
    resolvers: Object.fromEntries(
      Object.entries(resolvers).map(([name, resolver]) => [rename(name), resolver]),
    ) as GraphQlPart['resolvers'],
  }));
}
