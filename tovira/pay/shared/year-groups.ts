/**
 * Groups in one pass, comparing each statement with the last group only: 2026, 2026, 2025 give two
 * groups, but 2026, 2025, 2026 would give three.
 */
export interface YearGroup<Statement> {
  year: number;
  statements: Statement[];
}

/** Sorted statements by the calendar year of their pay date. */
export function groupByYear<Statement extends { payDate: Date }>(
  statements: readonly Statement[],
): YearGroup<Statement>[] {
  const groups: YearGroup<Statement>[] = [];
  for (const statement of statements) {
    const year = statement.payDate.getFullYear();
    if (groups.at(-1)?.year !== year) groups.push({ year, statements: [] });
    groups.at(-1)!.statements.push(statement);
  }
  return groups;
}
