import { contentsOf } from '@tovira/core/http/contents-of';

const isSame = (a: unknown, b: unknown) => contentsOf([a]) === contentsOf([b]);

interface Entry {
  type: unknown;
}

function mergeLists(latest: Entry[], shown: Entry[], entered: Entry[]): Entry[] {
  const changed = entered.filter(entry => !shown.some(before => isSame(before, entry)));
  return [
    ...latest.map(entry => changed.find(({ type }) => type === entry.type) ?? entry),
    ...changed.filter(({ type }) => !latest.some(entry => entry.type === type)),
  ];
}

/**
 * Puts what the user changed in a form onto the latest record. Another change may have been saved since the form opened,
 * and a request with the form's other, older values would undo it. Entries of a list are matched by their type.
 *
 * @param shown the values with which the form opened
 * @param entered the values with which it was submitted
 */
export function changeLatest<Values extends object>(
  latest: Partial<Values> | undefined,
  shown: Partial<Values> | undefined,
  entered: Values,
): Values {
  if (!latest || !shown) return entered;
  const merge = (name: keyof Values) => {
    const [now, before, value] = [latest[name], shown[name], entered[name]];
    if (isSame(before, value)) return now;
    return [now, before, value].every(Array.isArray) ? mergeLists(now as [], before as [], value as []) : value;
  };
  return Object.fromEntries(Object.keys(entered).map(name => [name, merge(name as keyof Values)])) as Values;
}
