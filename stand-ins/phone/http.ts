import type { ShellHttpResponse } from '@shell/common/types';
import { isRecord, Refusal, textOf } from './protocol';

const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE', 'HEAD'];

/**
 * Performs a page's HTTP request. The made-up companies have host names of their own ("acme.localhost") on the one
 * server, which the phone asks under its own name: no browser lets it read the answer of another.
 */
export async function performRequest(data: unknown, isOnline: boolean): Promise<ShellHttpResponse> {
  const url = new URL(textOf(data, 'url'));
  const method = textOf(data, 'method').toUpperCase();
  if (!METHODS.includes(method)) throw new Refusal(`There is no HTTP method "${method}".`);
  const { configData } = data as { configData?: unknown };
  const { headers = [], body } = isRecord(configData) ? configData : {};
  if (!Array.isArray(headers)) throw new Refusal('"headers" is not a list of {name, value}.');

  if (!isOnline) return { responseCode: 0, body: 'The phone is offline.' };
  if (url.port === location.port && url.hostname.endsWith('.localhost')) url.hostname = location.hostname;
  try {
    const answer = await fetch(url, {
      method,
      headers: headers.map(header => [textOf(header, 'name'), textOf(header, 'value')] as [string, string]),
      body: typeof body === 'string' ? body : undefined,
      credentials: url.origin === location.origin ? 'include' : 'omit',
    });
    return { responseCode: answer.status, body: await answer.text() };
  } catch (error) {
    if (error instanceof Refusal) throw error;
    return { responseCode: 0, body: String(error) };
  }
}
