/*
 * Serves one fixed help page, a heading and the list of topics, for every address below `/help/`;
 * the rest of the address is ignored.
 */
import type { FastifyPluginAsync } from 'fastify';
import { page } from './pages';

const TOPICS = ['Sign in to another company', 'See your pay', 'Request time off', 'Correct a timesheet'];

/** The vendor's help site, which the phone's browser opens. */
export const helpSite: FastifyPluginAsync = async app => {
  app.get('/help/*', (_request, reply) =>
    reply
      .type('text/html')
      .send(page('Help', `<h1>Help</h1><ul>${TOPICS.map(topic => `<li>${topic}</li>`).join('')}</ul>`)),
  );
};
