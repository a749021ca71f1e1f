import type { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';

export const PENDING_ASSIGNMENT = 'cxhr.positionStructure.addEditPosition.pendingAssignment';

/** An FTE as it was typed. The keypads of many phones offer only the decimal comma. */
export const numberOfFte = (typed: number | string): number => Number(String(typed).replace(',', '.'));

/** An FTE for a field that the user types into: as they would. */
export const typedFte = (fte: number | string, numbers: PlaNumberPipe): string =>
  typeof fte === 'number' ? numbers.transform(fte, '1.0-10', { useGrouping: false }) : fte;

interface EmployeeOfPosition {
  employeeId: string;
  employeeName: string;
  /** For an assignment that has not begun, the text of `PENDING_ASSIGNMENT`. */
  employeeNumber: string;
  jobType?: string;
  selected: boolean;
  /** The row's key. */
  index: string;
  /** What the employee's other positions leave for this one. */
  availableFte: number;
  /** What is left after this position too. */
  availableFteForView?: number;
}

export interface AssignedEmployee extends EmployeeOfPosition {
  employeeFte: number;
}

export interface AssignEmployeeRow extends EmployeeOfPosition {
  /** As it was typed. */
  empFte: number | string;
}

/** The sum of the shares that have begun. */
export const totalFte = (employees: readonly AssignedEmployee[], pendingText: string): number =>
  roundDecimal(
    employees
      .filter(({ employeeNumber }) => employeeNumber !== pendingText)
      .reduce((sum, { employeeFte }) => sum + employeeFte, 0),
  );

export const tickedEmployees = (rows: readonly AssignEmployeeRow[]): AssignedEmployee[] =>
  rows
    .filter(({ selected }) => selected)
    .map(({ empFte, ...row }) => ({ ...row, employeeFte: numberOfFte(empFte) || 0 }));

export function prepareAssignedEmployeeChipData(
  employee: AssignedEmployee,
  showsJobType: boolean,
  numbers: PlaNumberPipe,
): string {
  const { employeeId, employeeNumber, employeeName, employeeFte, jobType } = employee;
  if (!employeeId || !employeeNumber) return '';
  const name = employeeName ? ` - ${employeeName}` : '';
  return `${employeeNumber}${name} (${numbers.transform(employeeFte)})${showsJobType && jobType ? ` (${jobType[0]})` : ''}`;
}
