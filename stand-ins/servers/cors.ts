import type { FastifyInstance } from 'fastify';

/** Pages of the phone and its web views, on whatever port they are served while being worked on. */
const PAGE_ORIGINS = /^https?:\/\/([a-z0-9-]+\.)*localhost(:\d+)?$/;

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
  'x-zuv-auth-access',
].join(', ');

const EXPOSED_HEADERS = ['Content-Disposition', 'ETag', 'next-cursor', 'X-Total-Count'].join(', ');

/**
 * Lets the web views call the servers across origins, as a gateway does for its known apps. A header missing from the
 * lists fails in the browser as it would there.
 */
export function allowFrames(app: FastifyInstance): void {
  app.addHook('onRequest', async (request, reply) => {
    const { origin } = request.headers;
    reply.raw.setHeader('Vary', 'Origin, Accept-Encoding');
    if (origin && PAGE_ORIGINS.test(origin)) {
      // Set on the raw answer: the identity server writes its answers itself.
      reply.raw.setHeader('Access-Control-Allow-Origin', origin);
      reply.raw.setHeader('Access-Control-Allow-Credentials', 'true');
      reply.raw.setHeader('Access-Control-Expose-Headers', EXPOSED_HEADERS);
    }
    if (request.method !== 'OPTIONS') return;
    if (origin && PAGE_ORIGINS.test(origin)) {
      reply.headers({
        'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
        'Access-Control-Allow-Headers': ALLOWED_HEADERS,
        'Access-Control-Max-Age': '600',
      });
    }
    return reply.code(204).send();
  });
}
