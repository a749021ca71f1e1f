import { contentsOf, haveSameContents } from './contents-of';

type Fields = Record<string, unknown>;

/** The fields by which the entries of a list are recognised. */
const ENTRY_KEYS = ['id', 'code', 'type'];

const isRecord = (value: unknown): value is Fields => Object.prototype.toString.call(value) === '[object Object]';

/** Whether two inner records are about the same thing, such as the same country. */
const haveSameIdentity = (one: Fields, other: Fields) =>
  ['id', 'code'].every(name => haveSameContents(one[name], other[name]));

/** Whether the values of these inner records have the same unit: a percentage can't be merged with an amount of money. */
const areOfOneType = (...records: Fields[]) =>
  new Set(records.map(({ type }) => (isRecord(type) ? null : contentsOf([type])))).size === 1;

/** Returns what identifies an entry: the first key that is unique in all lists, or else everything in the entry. */
function identityIn(lists: unknown[][]): (entry: unknown) => string {
  const keysOf = (name: string) =>
    lists.map(list =>
      list.flatMap(entry => (isRecord(entry) && entry[name] != null ? [contentsOf([entry[name]])] : [])),
    );
  const key = ENTRY_KEYS.find(name => {
    const keys = keysOf(name);
    return keys.some(list => list.length) && keys.every(list => new Set(list).size === list.length);
  });
  return entry => contentsOf([(key && isRecord(entry) && entry[key]) ?? entry]);
}

function mergeLists(latest: unknown[], shown: unknown[], entered: unknown[]): unknown[] {
  const identityOf = identityIn([latest, shown, entered]);
  const byIdentity = (list: unknown[]) => new Map(list.map(entry => [identityOf(entry), entry]));
  const [latestBy, shownBy, enteredBy] = [latest, shown, entered].map(byIdentity);
  const isRemoved = (identity: string) => shownBy.has(identity) && !enteredBy.has(identity);
  const isUnchanged = (identity: string) => haveSameContents(shownBy.get(identity), enteredBy.get(identity));
  return [
    ...latest.flatMap(entry => {
      const identity = identityOf(entry);
      if (!enteredBy.has(identity)) return isRemoved(identity) ? [] : [entry];
      return [merge(entry, shownBy.get(identity), enteredBy.get(identity))];
    }),
    // An entry that somebody else has removed comes back only if the user has changed it.
    ...entered.filter(entry => !latestBy.has(identityOf(entry)) && !isUnchanged(identityOf(entry))),
  ];
}

function mergeFields(latest: Fields, shown: Fields, entered: Fields): Fields {
  const names = new Set([...Object.keys(latest), ...Object.keys(entered)]);
  return Object.fromEntries(
    [...names]
      .map(name => [name, merge(latest[name], shown[name], entered[name])] as const)
      .filter(([name, value]) => value !== undefined || name in entered),
  );
}

function merge(latest: unknown, shown: unknown, entered: unknown): unknown {
  if (haveSameContents(shown, entered)) return latest;
  if (haveSameContents(shown, latest)) return entered;
  if (Array.isArray(latest) && Array.isArray(entered))
    return mergeLists(latest, Array.isArray(shown) ? shown : [], entered);
  const records = [latest, shown, entered];
  if (!records.every(isRecord) || !areOfOneType(...records) || !haveSameIdentity(shown as Fields, entered as Fields))
    return entered;
  // The user has changed a detail of this record, such as a job's title. If somebody else has chosen another job
  // meanwhile, that choice stays.
  return haveSameIdentity(latest as Fields, shown as Fields)
    ? mergeFields(latest as Fields, shown as Fields, entered as Fields)
    : latest;
}

/**
 * Puts what the user has changed onto the latest record. Inner records are merged field by field. The entries of a list
 * are recognised by their `id`, `code` or `type`, or by everything in them.
 *
 * The stand-in servers, which can't load Angular, import this file, too.
 *
 * @param latest the record as it is now, with the same fields as `entered`
 * @param shown the values before the user changed them
 * @param entered the values now
 */
export function mergeChanges<Values extends object>(
  latest: Partial<Values> | null | undefined,
  shown: Partial<Values> | undefined,
  entered: Values,
): Values {
  return latest && shown ? (mergeFields(latest as Fields, shown as Fields, entered as Fields) as Values) : entered;
}
