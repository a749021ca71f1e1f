/** Answers that are kept for each person, list or record of its kind. */
export type ByKey<Entry> = Readonly<Record<string, Entry | undefined>>;

/** Changes the entry of one key. `none` is the entry that a new key begins with. */
export const withEntry = <Entry>(
  entries: ByKey<Entry>,
  key: string,
  none: Entry,
  change: (entry: Entry) => Entry,
): ByKey<Entry> => ({ ...entries, [key]: change(entries[key] ?? none) });
