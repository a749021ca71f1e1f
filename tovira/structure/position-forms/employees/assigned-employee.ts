import { haveSameContents } from '@tovira/core/http/contents-of';
import { mergeChanges } from '@tovira/core/http/merge-changes';
import type { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { sharesIn } from '../../core';

export const PENDING_ASSIGNMENT = 'cxhr.positionStructure.addEditPosition.pendingAssignment';

/** Parses a typed FTE. The keypads of many phones only have a decimal comma. */
export const numberOfFte = (typed: number | string): number => Number(String(typed).replace(',', '.'));

/** Formats an FTE for an input, as the user would type it. */
export const typedFte = (fte: number | string, numbers: PlaNumberPipe): string =>
  typeof fte === 'number' ? numbers.transform(fte, '1.0-10', { useGrouping: false }) : fte;

interface EmployeeOfPosition {
  employeeId: string;
  employeeName: string;
  /**
   * If the assignment hasn't started yet, the text of `PENDING_ASSIGNMENT`. Missing for an employee on the position who
   * isn't eligible any more.
   */
  employeeNumber?: string;
  jobType?: string;
  selected: boolean;
  /** The row's key. */
  index: string;
  /** What is left of 1 after the employee's other positions. */
  availableFte: number;
  /** What is left of 1 after all positions, including this one. */
  availableFteForView?: number;
}

export interface AssignedEmployee extends EmployeeOfPosition {
  employeeFte: number;
}

export interface AssignEmployeeRow extends EmployeeOfPosition {
  /** As it was typed. */
  empFte: number | string;
}

/** The employees whom a form showed, and what the user has made of them. */
export interface EmployeeChoice {
  shown: readonly AssignedEmployee[];
  entered: readonly AssignedEmployee[];
}

/** Puts the user's changes on other employees of the position, such as those of another day. */
export function withChoice(
  employees: readonly AssignedEmployee[],
  { shown, entered }: EmployeeChoice,
): AssignedEmployee[] {
  const shares = [employees, shown, entered].map(list => sharesIn({ employees: list }));
  const rows = new Map([...entered, ...employees].map(employee => [employee.employeeId, employee]));
  return mergeChanges(shares[0], shares[1], shares[2], { employees: 'employeeId' }).employees.map(share => ({
    ...rows.get(share.employeeId)!,
    ...share,
  }));
}

/** Whether the user has changed any employee or FTE. The dialog may list the same ones in another order. */
export function isChanged({ shown, entered }: EmployeeChoice): boolean {
  const [before, now] = [shown, entered].map(employees =>
    sharesIn({ employees })
      .employees.map(({ employeeId, employeeFte }) => `${employeeId} ${employeeFte}`)
      .sort(),
  );
  return !haveSameContents(before, now);
}

export const OVERSTAFFING_QUESTION = {
  header: 'cxhr.positionStructure.assignEmployeeFteOnPosition.assignEmployees.overStaffingAlertDialogTitle',
  message: 'cxhr.positionStructure.assignEmployeeFteOnPosition.assignEmployees.overStaffingAlertDialogMsg',
  confirm: 'cxhr.positionStructure.movePosition.confirmButton',
};

/** The sum of the assignments that have started. */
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
  const { employeeNumber, employeeName, employeeFte, jobType } = employee;
  const who = [employeeNumber, employeeName].filter(Boolean).join(' - ');
  return `${who} (${numbers.transform(employeeFte)})${showsJobType && jobType ? ` (${jobType[0]})` : ''}`;
}
