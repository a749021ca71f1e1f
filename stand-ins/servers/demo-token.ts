import type { FastifyPluginAsync } from 'fastify';
import { badRequest } from './problem';
import { TestClient } from './testing';

interface Credentials {
  accessCode?: string;
  name?: string;
  password?: string;
}

/** Signs in a demo user for a developer page, without creating a browser session that the phone would use. */
export function demoTokenRoute(origin: () => string): FastifyPluginAsync {
  return async app => {
    app.post<{ Body: Credentials | undefined }>('/stand-ins/token', async ({ body }) => {
      const { accessCode = '', name = '', password = '' } = body ?? {};
      try {
        const client = await TestClient.of(origin(), accessCode);
        return { gatewayUrl: client.gateway, accessToken: (await client.signIn(name, password)).access_token };
      } catch {
        throw badRequest('The access code, the user name or the password is wrong.');
      }
    });
  };
}
