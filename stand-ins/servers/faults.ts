import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance, FastifyPluginAsync, FastifyReply, FastifyRequest } from 'fastify';
import type { Company } from '@stand-ins/records';
import { badRequest, type Problem, sendProblem } from './problem';

/**
 * A fault that is set with POST /stand-ins/faults:
 *
 * - `{"path": "/api/v1/inbox", "status": 503}` refuses every request whose address contains the path. Optional:
 *   `method`, `problem` (body of an application/problem+json answer), `delay` (milliseconds before the answer, also
 *   without `status`), `times` (only the next so many requests). Status 0 cuts the connection.
 * - `{"accessCode": "BRACKEN", "mobileAppEnabled": false}` switches a company's mobile app off or on.
 * - `{"tokenSeconds": 30}` shortens the life of the tokens issued from now on.
 *
 * GET lists the active faults, DELETE removes all of them.
 */
type Fault = RequestFault | CompanyFault | TokenFault;

interface RequestFault {
  path: string;
  method?: string;
  status?: number;
  problem?: Problem;
  delay?: number;
  times?: number;
}

interface CompanyFault {
  accessCode: string;
  mobileAppEnabled: boolean;
}

interface TokenFault {
  tokenSeconds: number;
}

const TOKEN_SECONDS = 20 * 60;

const object = (required: string[], properties: object) => ({
  type: 'object',
  required,
  additionalProperties: false,
  properties,
});

const FAULT_SCHEMA = {
  anyOf: [
    object(['path'], {
      path: { type: 'string', minLength: 1 },
      method: { type: 'string' },
      status: { type: 'integer', anyOf: [{ const: 0 }, { minimum: 400, maximum: 599 }] },
      problem: { type: 'object', required: ['type', 'title'] },
      delay: { type: 'integer', minimum: 0 },
      times: { type: 'integer', minimum: 1 },
    }),
    object(['accessCode', 'mobileAppEnabled'], {
      accessCode: { type: 'string' },
      mobileAppEnabled: { type: 'boolean' },
    }),
    object(['tokenSeconds'], { tokenSeconds: { type: 'integer', minimum: 1 } }),
  ],
};

export class Faults {
  private active: Fault[] = [];

  constructor(private readonly companies: Company[]) {}

  get all(): readonly Fault[] {
    return this.active;
  }

  /** Lifetime of new access and id tokens, in seconds. */
  get tokenSeconds(): number {
    return this.active.findLast((fault): fault is TokenFault => 'tokenSeconds' in fault)?.tokenSeconds ?? TOKEN_SECONDS;
  }

  mobileAppEnabled(company: Company): boolean {
    const switched = (fault: Fault): fault is CompanyFault =>
      'accessCode' in fault && fault.accessCode === company.accessCode;
    return this.active.findLast(switched)?.mobileAppEnabled ?? true;
  }

  add(fault: Fault): void {
    if ('accessCode' in fault && !this.companies.some(company => company.accessCode === fault.accessCode)) {
      throw badRequest(`No company has the access code "${fault.accessCode}".`);
    }
    this.active.push({ ...fault });
  }

  clear(): void {
    this.active = [];
  }

  /** Applies the faults to all requests except those that set them. */
  watch(app: FastifyInstance): void {
    app.addHook('onRequest', async (request, reply) => {
      const fault = this.take(request);
      return fault && this.act(fault, reply);
    });
  }

  private take({ method, originalUrl }: FastifyRequest): RequestFault | undefined {
    if (originalUrl.startsWith('/stand-ins/faults')) return undefined;
    const fault = this.active.find(
      (candidate): candidate is RequestFault =>
        'path' in candidate &&
        originalUrl.includes(candidate.path) &&
        (candidate.method?.toUpperCase() ?? method) === method,
    );
    if (fault?.times && --fault.times === 0) this.active = this.active.filter(other => other !== fault);
    return fault;
  }

  private async act({ status, problem, delay }: RequestFault, reply: FastifyReply): Promise<FastifyReply | undefined> {
    if (delay) await wait(delay, undefined, { ref: false });
    if (status === undefined) return undefined;
    if (status === 0) {
      reply.hijack();
      reply.raw.destroy();
      return reply;
    }
    return problem ? sendProblem(reply, status, problem) : reply.code(status).send();
  }
}

export function faultRoutes({ faults }: { faults: Faults }): FastifyPluginAsync {
  return async app => {
    // Pages from any origin can post a form or plain text without a preflight request, but not JSON.
    app.removeContentTypeParser(['application/x-www-form-urlencoded', 'text/plain']);
    app.get('/stand-ins/faults', () => faults.all);
    app.post<{ Body: Fault }>('/stand-ins/faults', { schema: { body: FAULT_SCHEMA } }, (request, reply) => {
      faults.add(request.body);
      return reply.code(201).send(faults.all);
    });
    app.delete('/stand-ins/faults', (_request, reply) => {
      faults.clear();
      return reply.code(204).send();
    });
  };
}
