import type { FastifyPluginAsync } from 'fastify';
import { badRequest } from './problem';

/** Maximum number of log records that are kept. */
const KEPT = 1000;

/** Receives the apps' log records, as one JSON object per line. GET returns the latest ones. */
export function logServer(): FastifyPluginAsync {
  return async app => {
    let records: unknown[] = [];
    const asText = { parseAs: 'string' as const };
    app.removeContentTypeParser(['application/json', 'text/plain']);
    app.addContentTypeParser(['application/json', 'text/plain'], asText, (_request, body, done) => done(null, body));

    app.post<{ Body: string }>('/bulk/', (request, reply) => {
      records = [...records, ...(request.body ?? '').split('\n').map(readRecord)].slice(-KEPT);
      return reply.code(204).send();
    });
    app.get('/bulk/', () => records);
  };
}

function readRecord(line: string, index: number): unknown {
  try {
    return JSON.parse(line);
  } catch {
    throw badRequest(`Line ${index + 1} of the log is not JSON.`);
  }
}
