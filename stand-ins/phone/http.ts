/*
 * Turns a page's request data into a browser `fetch` and the result into a status code and text.
 * Malformed requests throw before anything is sent, while an offline phone or a failed connection
 * gives a normal response with code 0, so callers have to handle both.
 */
import type { ShellHttpResponse } from '@shell/common/types';
import { isRecord, Refusal, textOf } from './protocol';

const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE', 'HEAD'];

/** Performs a page's HTTP request, with the cookies that the servers on this machine have set. */
export async function performRequest(data: unknown, isOnline: boolean): Promise<ShellHttpResponse> {
  const url = new URL(textOf(data, 'url'));
  const method = textOf(data, 'method').toUpperCase();
  if (!METHODS.includes(method)) throw new Refusal(`There is no HTTP method "${method}".`);
  const { configData } = data as { configData?: unknown };
  const { headers = [], body } = isRecord(configData) ? configData : {};
  if (!Array.isArray(headers)) throw new Refusal('"headers" is not a list of {name, value}.');

  const pairs = headers.map(header => [textOf(header, 'name'), textOf(header, 'value')] as [string, string]);
  // The native side parses every body as JSON, unless told otherwise.
  if (body && !pairs.some(([name]) => name.toLowerCase() === 'content-type')) {
    pairs.push(['Content-Type', 'application/json']);
  }

  // Comes after the checks, so a malformed request is refused even when the phone is offline.
  if (!isOnline) return { responseCode: 0, body: 'The phone is offline.' };
  try {
    // Cookies go only to `localhost` and its subdomains: `api.localhost` matches, `mylocalhost`
    // does not.
    const answer = await fetch(url, {
      method,
      headers: pairs,
      body: typeof body === 'string' ? body : undefined,
      credentials: /(^|\.)localhost$/.test(url.hostname) ? 'include' : 'omit',
    });
    return { responseCode: answer.status, body: await answer.text() };
  } catch (error) {
    if (error instanceof Refusal) throw error;
    return { responseCode: 0, body: String(error) };
  }
}
