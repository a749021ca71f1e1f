/*
 * Puts the servers of all products into one Fastify app on one port. A request to a product's own
 * host name is first rewritten to a path, then passes the shared hooks and parsers, and reaches
 * the plug-in mounted under that prefix. Most plug-ins get the same context, through which they
 * share companies, sessions and faults. The origin is known only once the app listens, so it is
 * passed on as a function.
 */
import type { AddressInfo } from 'node:net';
import Fastify, { type FastifyInstance } from 'fastify';
import { CLEAR_COOKIES_HEADER, CLEAR_COOKIES_PATH } from '@stand-ins/phone/server-hooks';
import { demoCompanies, workforceAddress } from '@stand-ins/records';
import { compressAnswers } from './compression';
import { createContext } from './context';
import { allowFrames } from './cors';
import { demoTokenRoute } from './demo-token';
import { faultRoutes } from './faults';
import { gatewayServer } from './gateway/gateway';
import { identityServer } from './identity';
import { contentDelivery } from './content-delivery';
import { helpSite } from './help-site';
import { logServer } from './logs';
import { messagingServer } from './messaging';
import { nothingAnswers, problemFor, refuseForgottenAnswers } from './problem';
import { siteServer } from './site';
import { tenantManagementServer } from './tenant-management';
import { workforceServer } from './workforce';

interface ServerOptions {
  /** 0 selects a free port. */
  port?: number;
  /**
   * Where the server listens. The returned origin names "localhost" in any case.
   */
  host?: string;
  /** The folder with the built static site. */
  site?: string;
  /** Origins of built pages that another web server delivers, such as "https://trial.example". */
  pageOrigins?: string[];
}

export interface RunningServer {
  /** Such as "http://localhost:8100". */
  origin: string;
  close(): Promise<void>;
}

/** Products with their own host names, and the path prefix under which their server is mounted. */
const OWN_HOSTS = /^([a-z0-9-]+)\.(velquist|vocora)\./;
/**
 * Each product in the pattern above needs an entry here, and each value has to equal a prefix
 * registered below.
 */
const MOUNTS: Record<string, string> = { velquist: '/workforce', vocora: '/messaging' };

/** Starts all servers that the apps need, on a single port. */
export async function createServer({
  port = 0,
  host = 'localhost',
  site = 'dist/site',
  pageOrigins = [],
}: ServerOptions = {}): Promise<RunningServer> {
  let origin = '';
  const context = createContext(() => origin, pageOrigins);
  // Open connections don't delay closing. Bodies may have 20 × 1024 × 1024 = 20,971,520 bytes. By
  // default, Fastify silently removes properties that a schema forbids; here they are refused, so
  // a misspelt one is noticed.
  const app = Fastify({
    forceCloseConnections: true,
    bodyLimit: 20 * 1024 * 1024,
    ajv: { customOptions: { removeAdditional: false } },
    rewriteUrl(request) {
      const url = request.url ?? '/';
      // With the host "calder.velquist.localhost:8100", "/get/UserInfo" becomes
      // "/workforce/calder/get/UserInfo". For other hosts, both names are undefined and the
      // address stays.
      const [, company, product] = OWN_HOSTS.exec(request.headers.host ?? '') ?? [];
      return company && product ? `${MOUNTS[product]}/${company}${url}` : url;
    },
  });

  // What is set on the app before the plug-ins are registered applies inside them too.
  refuseForgottenAnswers(app);
  allowFrames(app, pageOrigins);
  context.faults.watch(app);
  compressAnswers(app);
  readForms(app);
  app.setNotFoundHandler(request => {
    // Thrown, so that unknown addresses get their answer from the same error handler as other
    // failures.
    throw nothingAnswers(request);
  });
  app.setErrorHandler((error, request, reply) => problemFor(error, request, reply));

  app.get('/stand-ins/demo.json', () => demoCompanies(origin, context.companies));
  app.post(CLEAR_COOKIES_PATH, (_request, reply) => {
    const withWorkforce = context.companies.filter(({ products }) => products.includes('velquist'));
    return reply.headers(CLEAR_COOKIES_HEADER).send(withWorkforce.map(company => workforceAddress(company, origin)));
  });
  await app.register(faultRoutes(context));
  await app.register(demoTokenRoute(() => origin));
  await app.register(tenantManagementServer(context), { prefix: '/tms' });
  await app.register(identityServer(context));
  await app.register(gatewayServer(context), { prefix: '/gateway/:company' });
  await app.register(logServer(), { prefix: '/logs' });
  await app.register(workforceServer(context), { prefix: '/workforce/:company' });
  await app.register(messagingServer(context), { prefix: '/messaging/:company' });
  await app.register(contentDelivery);
  await app.register(helpSite);
  // Its GET route matches every path, but the router prefers the more specific routes above. The
  // given folder comes first and wins over the second.
  await app.register(siteServer(site, 'dist/stand-ins/site'));

  await app.listen({ port, host });
  // With port 0, the system has chosen the port, which can be read only after listening.
  origin = `http://localhost:${(app.server.address() as AddressInfo).port}`;
  return { origin, close: () => app.close() };
}

/**
 * Without this parser, Fastify refuses forms with 415. If a field is repeated, the last value
 * wins: "a=1&a=2" gives "2".
 */
function readForms(app: FastifyInstance): void {
  app.addContentTypeParser('application/x-www-form-urlencoded', { parseAs: 'string' }, (_request, body, done) =>
    done(null, Object.fromEntries(new URLSearchParams(String(body)))),
  );
}
