/**
 * Values are masked if the property's name contains one of these. `translationParams` may hold what a colleague has typed.
 */
const filterKeys = ['key', 'token', 'xsrf', 'username', 'password', 'translationparams'];
/** By the name of an error, the fields with the server's response. It may have personal data, or quote what was typed. */
const responseFields = new Map<unknown, string[]>([
  ['HttpErrorResponse', ['error']],
  ['ServerError', ['bodyText']],
  ['CombinedGraphQLErrors', ['message', 'stack', 'errors', 'data', 'extensions']],
]);
const MASK = '***';
/** Finds JWTs and Base64 of JSON, in which the shell stores tokens. */
const ENCODED_RECORD = /\beyJ[\w+/-]+=*(\.[\w-]*)*/g;
/** Finds the values in a URL's query, such as the name that the user has searched for. */
const QUERY_VALUE = /([?&][\w.[\]-]+=)[^&#\s"']+/g;
/** Longer texts are documents, pictures or whole responses, and are cut. */
const LONGEST_TEXT = 2000;

/** Masks secrets and cuts long texts. */
export function prepareTextForLog(text: string): string {
  const shown = text.slice(0, LONGEST_TEXT).replace(ENCODED_RECORD, MASK).replace(QUERY_VALUE, `$1${MASK}`);
  return text.length > LONGEST_TEXT ? `${shown}… (${text.length} characters)` : shown;
}

/** Converts a context or an error to indented JSON without secrets. */
export function prepareContextForLog(value: unknown): string | undefined {
  if (value === undefined || value === null) return undefined;
  const described = typeof Element !== 'undefined' && value instanceof Element ? describeElement(value) : value;
  return JSON.stringify(toPlain(described, []), null, 2);
}

/** Describes an element without the user's input in it. */
function describeElement(element: Element): Record<string, string | null> {
  const copy = element.cloneNode(true) as HTMLElement;
  for (const part of [copy, ...copy.querySelectorAll('*')]) {
    part.removeAttribute('value');
    part.removeAttribute('data-date-value');
    if (/select/i.test(part.tagName)) part.removeAttribute('aria-label');
    if (part.tagName === 'TEXTAREA') part.textContent = '';
  }
  const { innerHTML, outerHTML, textContent, innerText } = copy;
  return { innerHTML, outerHTML, textContent, innerText };
}

function toPlain(value: unknown, parents: object[]): unknown {
  if (typeof value === 'string') return prepareTextForLog(value);
  if (typeof value === 'bigint') return String(value);
  if (typeof value !== 'object' || value === null) return value;
  if (parents.includes(value)) return '[circular]';
  if (value instanceof Date) return value;
  if (ArrayBuffer.isView(value)) return `[${value.byteLength} bytes]`;
  if (typeof Node !== 'undefined' && value instanceof Node) return `[${value.nodeName}]`;

  const within = [...parents, value];
  if (Array.isArray(value)) return value.map(item => toPlain(item, within));
  // `name` and `message` of an error aren't enumerable, so add them.
  const own = value instanceof Error ? { name: value.name, message: value.message, stack: value.stack } : {};
  const fields: Record<string, unknown> = { ...own, ...value };
  const masked = responseFields.get(fields['name']);
  return Object.fromEntries(
    Object.entries(fields).map(([name, item]) => [
      name,
      (isSecret(name) || masked?.includes(name)) && item != null ? MASK : toPlain(item, within),
    ]),
  );
}

const isSecret = (name: string) => filterKeys.some(pattern => name.toLowerCase().includes(pattern));
