import type { Person } from '@stand-ins/records';

let lastId = 1000;

/** Returns an id that is unique among all time records. */
export const nextId = () => ++lastId;

/**
 * Keeps one record for each person, which is created when it is first needed. Each server has its own people, so it
 * starts with fresh records.
 */
export function recordOf<T>(make: (person: Person) => T): (person: Person) => T {
  const records = new WeakMap<Person, T>();
  return person => {
    if (!records.has(person)) records.set(person, make(person));
    return records.get(person)!;
  };
}

/** The values of a query parameter that may occur once, several times or not at all. */
export const listOf = <T>(value: T | T[] | undefined): T[] => (value === undefined ? [] : ([value].flat() as T[]));

/** One page of a list. Page numbers start at 1. */
export function pageOf<T>(all: readonly T[], page: unknown = 1, pageSize: unknown = 30) {
  const end = Number(page) * Number(pageSize);
  return { items: all.slice(end - Number(pageSize), end), hasMore: end < all.length };
}
