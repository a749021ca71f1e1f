/**
 * Writes rows as CSV text with a byte order mark, and reads CSV text back into trimmed cells.
 */
const BYTE_ORDER_MARK = '\uFEFF';

export function writeCsv(rows: readonly (readonly (string | number)[])[]): string {
  const cellOf = (value: string | number) => {
    // Spreadsheets would treat such a text as a formula.
    const text = String(value).replace(/^[=+\-@\t\r]/, "'$&");
    return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
  };
  return BYTE_ORDER_MARK + rows.map(row => `${row.map(cellOf).join(',')}\r\n`).join('');
}

/** The rows that aren't empty. */
export function readCsv(file: string): string[][] {
  const rows: string[][] = [[]];
  // Each match is one cell with its ending. At the end of the text `$` can match an empty cell,
  // whose row the final filter removes.
  const cells = /(?:"((?:[^"]|"")*)"|([^,\r\n]*))(,|\r\n?|\n|$)/g;
  for (const [, quoted, plain, end] of file.replace(BYTE_ORDER_MARK, '').matchAll(cells)) {
    rows.at(-1)!.push((plain ?? quoted.replaceAll('""', '"')).trim());
    if (end !== ',') rows.push([]);
  }
  return rows.filter(row => row.some(Boolean));
}
