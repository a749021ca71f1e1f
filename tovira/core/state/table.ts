/** Records by key, and the keys in the order in which they were added. */
export interface Table<T, Key extends string | number = string> {
  ids: Key[];
  entities: Record<Key, T | undefined>;
}

export const emptyTable = <T, Key extends string | number = string>(): Table<T, Key> => ({
  ids: [],
  entities: {} as Record<Key, T>,
});

/** Adds records, or replaces those with the same key. Other fields of the state stay. */
export function upsert<T, Key extends string | number, State extends Table<T, Key>>(
  state: State,
  records: readonly T[],
  keyOf: (record: T) => Key,
): State {
  return {
    ...state,
    ids: [...new Set([...state.ids, ...records.map(keyOf)])],
    entities: { ...state.entities, ...Object.fromEntries(records.map(record => [keyOf(record), record])) },
  };
}

export const rowsOf = <T, Key extends string | number>({ ids, entities }: Table<T, Key>): T[] =>
  ids.map(id => entities[id] as T);
