import type { FastifyInstance } from 'fastify';
import type { Company, User } from '@stand-ins/records';
import type { Context, FlagRule } from '../context';
import type { GraphQlPart } from './graphql-part';

export type * from './graphql-part';

declare module 'fastify' {
  interface FastifyRequest {
    /** The company whose gateway is asked. */
    company: Company;
    /** The signed-in user; not set on public routes. */
    user: User;
  }
  interface FastifyContextConfig {
    /** Answered without an access token. */
    public?: boolean;
  }
}

/** Names the gateway of those who sign in through the AuthN service. */
export const AUTHN_ALIAS = 'authn';

/**
 * What one area of the apps finds at the gateway. Write it into the folder of its area and name it in that folder's
 * `index.ts`. What it changes lives in the function that makes it, so that each server starts afresh.
 */
export interface GatewayArea {
  /** Adds REST routes, with paths relative to the gateway's address. */
  routes?(gateway: FastifyInstance): void;
  /** Switches feature flags on or off for a user, over the defaults of `records/feature-flags.ts`. */
  flags?: FlagRule;
  /** Adds to what "/graphql" answers. */
  graphQl?: GraphQlPart;
  /** Adds to what the performance gateway answers. */
  performance?: GraphQlPart;
}

export type MakeGatewayArea = (context: Context) => GatewayArea;
