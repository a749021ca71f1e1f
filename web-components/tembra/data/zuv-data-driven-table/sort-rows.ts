import { type DataTableRow, isCellRecord } from './data-table-row';

/** Numbers and dates by size, texts as the language orders them. Empty cells come last; equal ones keep their order. */
export function sortRows<Row extends DataTableRow>(rows: Row[], key: string, isAscending: boolean): Row[] {
  const { compare } = new Intl.Collator(undefined, { numeric: true });
  const valueOf = ({ data }: Row) => {
    const cell = data[key];
    const value = isCellRecord(cell) ? (cell.text ?? cell.props?.['value']) : cell;
    return value instanceof Date ? value.getTime() : (value ?? '');
  };
  return [...rows].sort((first, second) => {
    const [a, b] = [valueOf(first), valueOf(second)];
    if (a === '' || b === '') return Number(a === '') - Number(b === '');
    const order = typeof a === 'number' && typeof b === 'number' ? a - b : compare(String(a), String(b));
    return isAscending ? order : -order;
  });
}
