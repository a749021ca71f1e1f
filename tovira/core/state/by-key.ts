/** Loaded data by key, such as the id of a person, list or record. */
export type ByKey<Entry> = Readonly<Record<string, Entry | undefined>>;

/** Updates the entry of one key. `none` is the initial entry for a new key. */
export const withEntry = <Entry>(
  entries: ByKey<Entry>,
  key: string,
  none: Entry,
  change: (entry: Entry) => Entry,
): ByKey<Entry> => ({ ...entries, [key]: change(entries[key] ?? none) });
