import type { FastifyInstance } from 'fastify';

/** The phone and its web views, on whatever port a developer serves them. */
const LOCAL_PAGES = /^https?:\/\/([a-z0-9-]+\.)*localhost(:\d+)?$/;

const ALLOWED_HEADERS = [
  'Accept-Language',
  'Activation-Code',
  'Authorization',
  'Auto-Content-Type',
  'Cache-Control',
  'COID',
  'Content-Type',
  'High-Risk-Feature',
  'Hrsd-Authorization',
  'mobileapp',
  'Pragma',
  'X-Application',
  'X-Feature-Flags',
  'X-Tenant',
  'X-Tenant-Id',
  'X-Time-Zone',
  'x-zuv-auth-access',
].join(', ');

const EXPOSED_HEADERS = ['Content-Disposition', 'ETag', 'next-cursor', 'X-Total-Count'].join(', ');

/**
 * Allows cross-origin requests from the web views, as a gateway does for its own apps. If a header is missing from the
 * lists, requests with it fail in the browser, as in production.
 */
export function allowFrames(app: FastifyInstance, pageOrigins: string[]): void {
  app.addHook('onRequest', async (request, reply) => {
    const { origin } = request.headers;
    const isAllowed = origin && (LOCAL_PAGES.test(origin) || pageOrigins.includes(origin));
    reply.raw.setHeader('Vary', 'Origin, Accept-Encoding');
    if (isAllowed) {
      // Set on the raw response, because the identity server writes its responses itself.
      reply.raw.setHeader('Access-Control-Allow-Origin', origin);
      reply.raw.setHeader('Access-Control-Allow-Credentials', 'true');
      reply.raw.setHeader('Access-Control-Expose-Headers', EXPOSED_HEADERS);
    }
    if (request.method !== 'OPTIONS') return;
    if (isAllowed) {
      reply.headers({
        'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
        'Access-Control-Allow-Headers': ALLOWED_HEADERS,
        'Access-Control-Max-Age': '600',
      });
    }
    return reply.code(204).send();
  });
}
