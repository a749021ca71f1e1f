import { contentsOf, haveSameContents } from './contents-of';

type Fields = Record<string, unknown>;

/** The lists whose entries are merged one by one, each with the field that identifies an entry: `{ phones: 'type' }`. */
export type EntryKeys<Values> = { [List in keyof Values]?: string };

const isRecord = (value: unknown): value is Fields => Object.prototype.toString.call(value) === '[object Object]';

/** Fields that belong together, such as start and end. They count as one value: nobody gets half of each. */
export type Together<Values> = readonly (keyof Values)[];

const valuesIn = <Values>(record: Partial<Values>, fields: Together<Values>) => fields.map(name => record[name]);

/** Whether two records have the same values in all of these fields. */
export const agreeOn = <Values>(fields: Together<Values>, one: Partial<Values>, other: Partial<Values>): boolean =>
  haveSameContents(valuesIn(one, fields), valuesIn(other, fields));

/** Whether two inner records are about the same thing, such as the same country. */
const haveSameIdentity = (one: Fields, other: Fields) =>
  ['id', 'code'].every(name => haveSameContents(one[name], other[name]));

/** Whether the values of these inner records have the same unit: a percentage can't be merged with an amount of money. */
const areOfOneType = (...records: Fields[]) =>
  new Set(records.map(({ type }) => (isRecord(type) ? null : contentsOf([type])))).size === 1;

/** Whether all entries have a different value in this field. */
const isUniqueIn = (list: unknown, key: string): list is Fields[] =>
  Array.isArray(list) && list.every(isRecord) && new Set(list.map(entry => entry[key])).size === list.length;

/** Keeps the order of the latest list. */
function mergeLists(latest: Fields[], shown: Fields[], entered: Fields[], key: string): unknown[] {
  const sameIn = (list: Fields[], entry: Fields) => list.find(other => other[key] === entry[key]);
  return [
    ...latest.flatMap(entry => {
      const [before, now] = [sameIn(shown, entry), sameIn(entered, entry)];
      if (!now) return before ? [] : [entry];
      return [merge(entry, before, now)];
    }),
    // An entry that somebody else has removed comes back only if the user has changed it.
    ...entered.filter(entry => !sameIn(latest, entry) && !haveSameContents(sameIn(shown, entry), entry)),
  ];
}

function mergeFields(latest: Fields, shown: Fields, entered: Fields, keys: EntryKeys<Fields> = {}): Fields {
  const names = new Set([...Object.keys(latest), ...Object.keys(entered)]);
  return Object.fromEntries(
    [...names]
      .map(name => [name, merge(latest[name], shown[name], entered[name], keys[name])] as const)
      .filter(([name, value]) => value !== undefined || name in entered),
  );
}

function merge(latest: unknown, shown: unknown, entered: unknown, key?: string): unknown {
  if (haveSameContents(shown, entered)) return latest;
  if (haveSameContents(shown, latest)) return entered;
  if (key && isUniqueIn(latest, key) && isUniqueIn(entered, key))
    return mergeLists(latest, isUniqueIn(shown, key) ? shown : [], entered, key);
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
 * Puts what the user has changed onto the latest record. Inner records are merged field by field, and so are the entries
 * of lists with a key. Any other list is one value: if the user has changed it, it is sent as they see it.
 *
 * The stand-in servers, which can't load Angular, import this file, too.
 *
 * @param latest the record as it is now, with the same fields as `entered`
 * @param shown the values before the user changed them
 * @param entered the values now
 * @param together if the user has changed one of these fields, all of them are sent as the user sees them
 */
export function mergeChanges<Values extends object>(
  latest: Partial<Values> | null | undefined,
  shown: Partial<Values> | undefined,
  entered: Values,
  keys?: EntryKeys<Values>,
  together: Together<Values>[] = [],
): Values {
  if (!latest || !shown) return entered;
  const changed = together.filter(fields => !agreeOn(fields, shown, entered)).flat();
  const base = { ...latest, ...Object.fromEntries(changed.map(name => [name, shown[name]])) };
  return mergeFields(base as Fields, shown as Fields, entered as Fields, keys) as Values;
}
