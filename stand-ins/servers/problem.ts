import type { User } from '@stand-ins/records';
import type { FastifyError, FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { inLanguageOf, type TextValues } from './reader-language';

/** The body of an application/problem+json response. */
export interface Problem {
  type: string;
  title: string;
  detail?: string;
  errors?: unknown;
}

/** Throw this in a route to refuse the request. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly problem: Problem,
    /** For the title. */
    readonly values?: TextValues,
  ) {
    super(problem.title);
  }
}

/** Route options that refuse a request whose body lacks one of these. */
export const withBody = (...required: string[]) => ({ schema: { body: { type: 'object', required } } });

export function sendProblem(reply: FastifyReply, status: number, problem: Problem): FastifyReply {
  return reply.code(status).type('application/problem+json').send(JSON.stringify(problem));
}

export function notFound(title: string): Refusal {
  return new Refusal(404, { type: '/error.not-found', title });
}

/**
 * Fastify never responds if a route returns nothing. This turns a forgotten `return` into an error that names the route.
 * Call it before the routes are added.
 */
export function refuseForgottenAnswers(app: FastifyInstance): void {
  app.addHook('onRoute', route => {
    const { handler } = route;
    const name = `${String(route.method)} ${route.url}`;
    const check = (answer: unknown, reply: FastifyReply) => {
      if (answer !== undefined || reply.sent) return answer;
      throw new Error(`The stand-in for ${name} returns nothing. For an empty response, return null.`);
    };
    route.handler = function (request, reply) {
      const answer: unknown = handler.call(this, request, reply);
      return answer instanceof Promise ? answer.then(value => check(value, reply)) : check(answer, reply);
    };
  });
}

/** The error for routes that no stand-in has. "journeys/page-walk.ts" recognises it by this text. */
export function nothingAnswers({ method, originalUrl }: FastifyRequest): Refusal {
  return notFound(`Nothing answers ${method} ${originalUrl.replace(/\?.*/, '')}.`);
}

export function forbidden(title: string): Refusal {
  return new Refusal(403, { type: '/error.forbidden', title });
}

export function badRequest(title: string, detail?: string): Refusal {
  return new Refusal(400, { type: '/error.bad-request', title, ...(detail && { detail }) });
}

/** A refusal that users see, with a title such as "{name} has time off on {day}." */
export const objection = (title: string, values?: TextValues) =>
  new Refusal(400, { type: '/error.bad-request', title }, values);

/** Handles all errors in routes, so that callers always get a problem document. */
export function problemFor(error: unknown, request: FastifyRequest, reply: FastifyReply): FastifyReply {
  if (error instanceof Refusal) {
    const { problem, status, values } = error;
    // Only a gateway's requests have a user.
    const reader = 'user' in request && request.user ? (request.user as User) : { language: 'en' };
    return sendProblem(reply, status, { ...problem, title: inLanguageOf(reader, problem.title, values) });
  }
  const { statusCode = 500, message } = error as FastifyError;
  if (statusCode >= 500) console.error(`${request.method} ${request.originalUrl} failed:`, error);
  return sendProblem(reply, statusCode, {
    type: statusCode < 500 ? '/error.bad-request' : '/error.server',
    title: statusCode < 500 ? message : 'The server failed to answer.',
  });
}
