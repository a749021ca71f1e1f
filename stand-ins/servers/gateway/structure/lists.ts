/*
 * Sorts and pages lists by the query parameters of a request, refusing values that don't fit.
 */
import { check } from './tenant';

type Query = Partial<Record<string, string>>;

/**
 * Numeric collation puts "W9" before "W10".
 */
const collator = new Intl.Collator('en', { numeric: true });

/** Sorts by the parameter "sort": "+" or "-", followed by the name of a field. */
export function sorted<Row>(
  rows: Row[],
  { sort }: Query,
  fields: Record<string, (row: Row) => string | number>,
): Row[] {
  if (!sort) return rows;
  // Object.hasOwn keeps inherited names such as "toString" from passing as fields.
  check(/^[+-]/.test(sort) && Object.hasOwn(fields, sort.slice(1)), 'The list cannot be sorted so.');
  const valueOf = fields[sort.slice(1)];
  const direction = sort.startsWith('-') ? -1 : 1;
  return rows.toSorted((first, second) => {
    const [a, b] = [valueOf(first), valueOf(second)];
    return direction * (typeof a === 'number' ? a - Number(b) : collator.compare(a, String(b)));
  });
}

/**
 * Pages count from 1: page 3 with size 20 returns the rows with index 40 to 59, and a page past
 * the end is empty.
 */
export function pageOf<Row>(rows: Row[], query: Query): Row[] {
  const [page, pageSize] = [Number(query['page']), Number(query['pageSize'])];
  check(page >= 1 && pageSize >= 1 && pageSize <= 500, 'A page and its size are required.');
  return rows.slice((page - 1) * pageSize, page * pageSize);
}
