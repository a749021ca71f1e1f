/** A response in which empty fields may be null or missing. */
export type MaybeEmpty<Response> = { [Name in keyof Response]?: Response[Name] | null };

const isPlain = (value: unknown): value is object =>
  Array.isArray(value) || (!!value && Object.getPrototypeOf(value) === Object.prototype);

/**
 * A response without its empty fields: servers may send null for them, or leave them out. Not for a record that is sent
 * back as a whole, as null may mean something to the server there.
 */
export function withoutNulls<Value>(value: Value): Value {
  if (!isPlain(value)) return value;
  if (Array.isArray(value)) return value.map(withoutNulls) as Value;
  const fields = Object.entries(value).filter(([, field]) => field !== null);
  return Object.fromEntries(fields.map(([name, field]) => [name, withoutNulls(field)])) as Value;
}

const lettersOf = (text: unknown) =>
  String(text)
    .toLowerCase()
    .replace(/[^a-z\d]/g, '');

/** The member of an enumeration that a server's text stands for: "FREE_TEXT" and "free-text" are `FreeText`. */
export function memberOf<Member extends string>(members: Record<string, Member>, text: unknown): Member | undefined {
  const entries = Object.entries(members);
  return entries.find(entry => entry.some(known => lettersOf(known) === lettersOf(text)))?.[1];
}

interface PageAnswer<Row> {
  items?: Row[] | null;
  hasMore?: boolean | null;
}

/** A page of a list. If the server doesn't say whether there is more, a full page means that there is. */
export function readPage<Row>(answer: PageAnswer<Row> | null, size: number): { items: Row[]; hasMore: boolean } {
  const rows = answer?.items ?? [];
  return { items: rows, hasMore: answer?.hasMore ?? rows.length >= size };
}
