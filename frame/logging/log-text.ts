/** Properties whose names hold one of these never show their values in a log. */
const filterKeys = ['key', 'token', 'xsrf', 'username', 'password'];
const MASK = '***';
/** Signed tokens and Base64 of JSON records, as which the shell keeps tokens, wherever they stand in a text. */
const ENCODED_RECORD = /\beyJ[\w+/-]+=*(\.[\w-]*)*/g;
/** Longer texts are documents, pictures or whole answers, which no log needs. */
const LONGEST_TEXT = 2000;

/** A text without secrets, cut to what a log can hold. */
export function prepareTextForLog(text: string): string {
  const shown = text.slice(0, LONGEST_TEXT).replace(ENCODED_RECORD, MASK);
  return text.length > LONGEST_TEXT ? `${shown}… (${text.length} characters)` : shown;
}

/** A context or an error as indented JSON text without secrets; nothing for an absent value. */
export function prepareContextForLog(value: unknown): string | undefined {
  if (value === undefined || value === null) return undefined;
  const described = typeof Element !== 'undefined' && value instanceof Element ? describeElement(value) : value;
  return JSON.stringify(toPlain(described, []), null, 2);
}

/** What an element shows, without what the user typed or chose in it. */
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
  // The fields of an error that explain it are not among those that a listing gives.
  const own = value instanceof Error ? { name: value.name, message: value.message, stack: value.stack } : {};
  return Object.fromEntries(
    Object.entries({ ...own, ...value }).map(([name, item]) => [
      name,
      isSecret(name) && item != null ? MASK : toPlain(item, within),
    ]),
  );
}

const isSecret = (name: string) => filterKeys.some(pattern => name.toLowerCase().includes(pattern));
