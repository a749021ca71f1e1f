import type { FastifyInstance } from 'fastify';
import type { Company, User } from '@stand-ins/records';
import type { Context, FlagRule } from '../context';
import type { GraphQlPart } from './graphql-part';

export type * from './graphql-part';

declare module 'fastify' {
  interface FastifyRequest {
    /** The company whose gateway received the request. */
    company: Company;
    /** The signed-in user; not set on public routes. */
    user: User;
  }
  interface FastifyContextConfig {
    /** The route needs no access token. */
    public?: boolean;
  }
}

/** The gateway alias for users who sign in through the AuthN service. */
export const AUTHN_ALIAS = 'authn';

/**
 * The part of the gateway for one area of the apps. Put it into the folder of its area and add it to that folder's
 * `index.ts`. Keep changeable data inside the function that creates the area, so that each server starts with fresh
 * data.
 */
interface GatewayArea {
  /** Adds REST routes, with paths relative to the gateway's URL. */
  routes?(gateway: FastifyInstance): void;
  /** Switches feature flags on or off for a user. Overrides the defaults in `records/feature-flags.ts`. */
  flags?: FlagRule;
  /** Extends the GraphQL schema of "/graphql". */
  graphQl?: GraphQlPart;
  /** Extends the GraphQL schema of the performance gateway. */
  performance?: GraphQlPart;
}

export type MakeGatewayArea = (context: Context) => GatewayArea;
