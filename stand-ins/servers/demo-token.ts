import type { FastifyPluginAsync } from 'fastify';
import { badRequest } from './problem';
import { TestApp } from './testing';

interface Credentials {
  accessCode?: string;
  name?: string;
  password?: string;
}

/** Signs a demo user in for a developer page, without leaving a session in the browser that the phone would find. */
export function demoTokenRoute(origin: () => string): FastifyPluginAsync {
  return async app => {
    app.post<{ Body: Credentials | undefined }>('/stand-ins/token', async ({ body }) => {
      const { accessCode = '', name = '', password = '' } = body ?? {};
      try {
        const client = await TestApp.of(origin(), accessCode);
        return { gatewayUrl: client.gateway, accessToken: (await client.signIn(name, password)).access_token };
      } catch {
        throw badRequest('The access code, the user name or the password is wrong.');
      }
    });
  };
}
