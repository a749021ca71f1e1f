/*
 * Shared rules for the routes that read or change an employee's records. Some helpers find the
 * subject of a request and refuse users who are not related to them closely enough, others reject
 * bad input by throwing, and others prepare a change for an approver. Uploads need two steps: the
 * parser of withUploads turns the body into the FormData that partsOf expects.
 */
import type { Code } from '@tovira/core/people/employees-api';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { FieldChange } from '../../inbox';
import { badRequest, forbidden } from '../../problem';
import { type EmployeeRequest, subjectOfRequest } from './employees';
import type { Subject } from './personnel-file';

export const codes = (list: Record<string, string>): Code[] =>
  Object.entries(list).map(([code, description]) => ({ code, description }));

/**
 * Gives undefined for an unknown code, so a caller can validate a code by testing its description.
 */
export const describe = (list: Code[], code: unknown) => list.find(item => item.code === code)?.description;

export function check(isSound: unknown, fault: string): asserts isSound {
  if (!isSound) throw badRequest(fault);
}

export const isText = (value: unknown, longest = 100): value is string =>
  typeof value === 'string' && !!value.trim() && value.length <= longest;

/**
 * For the USA and Canada these are exactly ten digits, without a country code; elsewhere 4 to 15.
 * Spaces and a plus sign fail in both cases.
 */
export const isPhoneNumber = (number: unknown, country: unknown) =>
  typeof number === 'string' && (country === 'USA' || country === 'CAN' ? /^\d{10}$/ : /^\d{4,15}$/).test(number);

export function ownOrManaged(request: FastifyRequest): Subject {
  const subject = subjectOfRequest(request as EmployeeRequest);
  if (!subject.isSelf && !subject.isManaged) throw forbidden('Only the employee and their managers may see this.');
  return subject;
}

export function own(request: FastifyRequest): Subject {
  const subject = subjectOfRequest(request as EmployeeRequest);
  if (!subject.isSelf) throw forbidden('Only the employee may change this.');
  return subject;
}

export const checkHighRisk = ({ headers }: FastifyRequest) =>
  check(headers['high-risk-feature'] === 'true', 'The header High-Risk-Feature is missing.');

/** The `data` and `approvers` of a request that may need approval. */
export function workflowBody<Data>({ body }: FastifyRequest): { data: Data; approvers: unknown } {
  const { data, approvers } = (body ?? {}) as { data?: Data; approvers?: unknown };
  // The first test is needed because typeof null is "object" too.
  check(data && typeof data === 'object', 'The record "data" is missing.');
  return { data, approvers };
}

type InWords = Record<string, string | null | undefined>;

/** The differences between two records whose fields are texts, as shown to the approver. */
export function changesBetween(before: InWords, after: InWords): FieldChange[] {
  // Merging both records finds fields that only one of them has. Empty, null and missing values
  // all become null, so going from '' to undefined is no difference.
  return Object.keys({ ...before, ...after })
    .map(name => ({ name, oldValue: before[name] || null, newValue: after[name] || null }))
    .filter(({ oldValue, newValue }) => oldValue !== newValue);
}

/** Adds routes that receive `FormData`. */
export function withUploads(gateway: FastifyInstance, routes: (uploads: FastifyInstance) => void): void {
  void gateway.register(async uploads => {
    // Fastify refuses a second parser for the same content type, so an inherited one has to go
    // first. This affects only the routes registered in this scope.
    uploads.removeContentTypeParser('multipart/form-data');
    uploads.addContentTypeParser(
      'multipart/form-data',
      { parseAs: 'buffer' },
      async (request: FastifyRequest, body: Buffer) =>
        new Response(new Uint8Array(body), {
          headers: { 'content-type': request.headers['content-type']! },
        }).formData(),
    );
    routes(uploads);
  });
}

export function partsOf({ body }: FastifyRequest) {
  check(body instanceof FormData, 'The body is not multipart.');
  const file = body.get('file');
  // An empty file counts as missing.
  check(file instanceof File && file.size, 'The part "file" is missing.');
  const json = (name: string): unknown => {
    try {
      return JSON.parse(body.get(name) as string);
    } catch {
      throw badRequest(`The part "${name}" is not JSON.`);
    }
  };
  return { file, json };
}
