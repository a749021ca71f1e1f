import {
  HttpErrorResponse,
  HttpHeaders,
  HttpResponse,
  type HttpBackend,
  type HttpEvent,
  type HttpRequest,
} from '@angular/common/http';
import { defer, type Observable } from 'rxjs';

export const GATEWAY_URL = 'https://gateway.example/bracken';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface ReceivedRequest<Body = unknown> {
  method: string;
  /** From the gateway's address on, without the query; the whole address for other servers. */
  path: string;
  /** The values of the pattern's ":name" segments. */
  params: Record<string, string>;
  query: Record<string, string>;
  headers: HttpHeaders;
  body: Body;
}

/** An answer with a status of its own. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body: unknown = null,
    readonly headers: Record<string, string> = {},
  ) {}
}

/** A failure; a body is sent as "application/problem+json". Status 0 is a lost connection. */
export const refusal = (status: number, problem?: object): Reply =>
  new Reply(status, problem, problem && { 'Content-Type': 'application/problem+json' });

/** A body, a `Reply`, or a function that gives one. To answer late, give a promise. */
export type Answer<Input> = ((input: Input) => unknown) | object | string | number | boolean | null;

interface GraphQlBody {
  operationName?: string;
  variables?: Record<string, unknown>;
}

const resolve = <Input>(answer: Answer<Input>, input: Input): unknown =>
  typeof answer === 'function' ? answer(input) : answer;

/** Replaces all servers, behind the app's real HTTP client and interceptors. Requests without an answer get a 404. */
export class FakeGateway implements HttpBackend {
  /** "GET /api/..." for each request that had no answer. */
  readonly unanswered: string[] = [];
  private readonly received: ReceivedRequest[] = [];
  private readonly routes: { method: Method; pattern: string; answer: Answer<ReceivedRequest<never>> }[] = [];
  private readonly operations = new Map<string, Answer<never>>();

  /** Answers from now on, before what was set earlier. The pattern is the path that the service gives the client. */
  on<Body = unknown>(method: Method, pattern: string, answer: Answer<ReceivedRequest<Body>>): this {
    this.routes.unshift({ method, pattern, answer });
    return this;
  }

  /** Answers a GraphQL operation with its `data`; for `errors`, with `new Reply(200, { errors })`. */
  onGraphQl<Variables = Record<string, unknown>>(operationName: string, answer: Answer<Variables>): this {
    this.operations.set(operationName, answer);
    return this;
  }

  /** Names the requests that may be the reason why a test failed. */
  tellUnanswered(): void {
    if (!this.unanswered.length) return;
    const requests = [...new Set(this.unanswered)].join('\n  ');
    console.error(`The test's server has no answer for\n  ${requests}\nSet it with server.on(...).`);
  }

  /** What has come so far. */
  requests<Body = unknown>(method: Method, pattern: string): ReceivedRequest<Body>[] {
    return this.received.flatMap(request => {
      const params = request.method === method && match(pattern, request.path);
      return params ? [{ ...request, params } as ReceivedRequest<Body>] : [];
    });
  }

  /** The variables of each time that the operation has come. */
  graphQlRequests(operationName: string): Record<string, unknown>[] {
    return this.received
      .map(({ body }) => body as GraphQlBody | null)
      .flatMap(body => (body?.operationName === operationName ? [body.variables ?? {}] : []));
  }

  handle(sent: HttpRequest<unknown>): Observable<HttpEvent<unknown>> {
    return defer(async () => {
      const { method, headers, body, urlWithParams: url } = sent;
      const [path, search] = url.replace(GATEWAY_URL, '').split('?');
      const query = Object.fromEntries(new URLSearchParams(search));
      const request = { method, path, params: {}, query, headers, body };
      this.received.push(request);
      const reply = await this.replyTo(request);
      const head = { url, status: reply.status, headers: new HttpHeaders(reply.headers) };
      if (reply.status < 200 || reply.status > 299) throw new HttpErrorResponse({ ...head, error: reply.body });
      // A copy, as over a wire: the store freezes what it is given.
      const isJson = sent.responseType === 'json' && reply.body !== null;
      return new HttpResponse({ ...head, body: isJson ? JSON.parse(JSON.stringify(reply.body)) : reply.body });
    });
  }

  private async replyTo(request: ReceivedRequest): Promise<Reply> {
    const { operationName = '', variables = {} } = (request.body ?? {}) as GraphQlBody;
    const operation = this.operations.get(operationName);
    if (operation !== undefined) {
      const data = await resolve(operation, variables as never);
      return data instanceof Reply ? data : new Reply(200, { data });
    }
    for (const { method, pattern, answer } of this.routes) {
      const params = method === request.method && match(pattern, request.path);
      if (!params) continue;
      const body = await resolve(answer, { ...request, params } as ReceivedRequest<never>);
      return body instanceof Reply ? body : new Reply(body === undefined ? 204 : 200, body);
    }
    this.unanswered.push(`${request.method} ${request.path} ${operationName}`.trim());
    return refusal(404);
  }
}

function match(pattern: string, path: string): Record<string, string> | null {
  const [wanted, given] = [pattern, path].map(text => text.replace(/^\//, '').split('/'));
  if (wanted.length !== given.length) return null;
  const params: Record<string, string> = {};
  for (const [index, segment] of wanted.entries()) {
    if (segment.startsWith(':')) params[segment.slice(1)] = decodeURIComponent(given[index]);
    else if (segment !== given[index]) return null;
  }
  return params;
}
