const isRecord = (value: unknown): value is Record<string, unknown> =>
  Object.prototype.toString.call(value) === '[object Object]';

const DAY = /^\d{4}-\d\d-\d\d(?=T|$)/;
const SECOND = 1000;

const secondsOf = (time: string) => Math.floor(Date.parse(time) / SECOND);

function isSameText(one: string, other: string): boolean {
  if (one === other) return true;
  if (![one, other].every(text => DAY.test(text))) return false;
  const hasDay = [one, other].some(text => !text.includes('T'));
  return hasDay ? one.slice(0, 10) === other.slice(0, 10) : secondsOf(one) === secondsOf(other);
}

/**
 * Whether a record of a list may be the new one that was sent. Servers write some values in another way: a text without
 * the blanks at its ends, a day as an instant, a time without its milliseconds, an id as a number. What one of them doesn't
 * say makes no difference, as lists have fewer fields.
 *
 * Only for new records: in a change, an emptied field says something. Compare those with `haveSameContents`.
 */
export function isSame(sent: unknown, listed: unknown): boolean {
  if (isRecord(sent) && isRecord(listed))
    return Object.entries(sent).every(([name, value]) => isSame(value, listed[name]));
  if (Array.isArray(sent) && Array.isArray(listed) && sent.length && listed.length)
    return sent.length === listed.length && sent.every((entry, index) => isSame(entry, listed[index]));
  const [one, other] = [sent, listed].map(value => String(value ?? '').trim());
  return !one || !other || isSameText(one, other);
}
