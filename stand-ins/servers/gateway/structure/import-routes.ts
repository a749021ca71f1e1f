/*
 * Imports positions from a CSV file into a structure and serves the template, the instructions,
 * the progress and the result. An upload is parsed, and importRows checks each row and adds its
 * position at once. The outcome is stored in the structure's lastImport, which the progress and
 * result routes read. The column list is shared by the template, the header check and the
 * instructions, so these stay in step.
 */
import { isDay, today, type User } from '@stand-ins/records';
import {
  DEFAULT_LOCALE,
  IMPORT_FINISHED,
  IMPORT_IN_PROGRESS,
  JOB,
  MAST,
  StructurePath,
  type ImportProgress,
} from '@tovira/structure/core/structure-api';
import { makePdf } from '../../pdf';
import { partsOf } from '../people/record-rules';
import { readCsv, writeCsv } from './csv';
import { isPositionFte } from './position-routes';
import { availableFte, stampOf, type Version } from './positions';
import { Needs, PACE, changeable, found, isImporting, type Routes, type StoredStructure, type Tenant } from './tenant';
import { pathOf } from './tree';

const COLUMNS = {
  Path: 'The node below which the job stands, as the template gives it.',
  'Job code': 'The code of the job.',
  'Position name': 'At most 50 characters.',
  'Position FTE': 'A number above 0 with at most two decimals.',
  'Alternative position number': 'Optional, at most 15 characters.',
  Notes: 'Optional, at most 100 characters.',
  'Effective date': 'Optional, as YYYY-MM-DD. Today when it is empty.',
  'Employee number': 'Optional: the employee who holds the position.',
  'Employee FTE': 'With an employee number: the share, above 0 and at most 1.',
};
/**
 * The order is binding: importRows takes the cells by position, and the first two have to stay
 * path and job code.
 */
const HEADER = Object.keys(COLUMNS);

/** How long the server reports an import as just completed. */
const NEWS_FOR = 60_000;

/**
 * The status follows from the clock and needs no timer. After the import's end it is reported as
 * finished for 60 seconds, then as NO_IMPORT, though still with the counts.
 */
function progressOf(structure: StoredStructure): ImportProgress {
  if (!structure.lastImport) return { status: 'NO_IMPORT' };
  if (isImporting(structure)) return { status: IMPORT_IN_PROGRESS };
  const { endsAt, importedOn, addedCount, failedCount } = structure.lastImport;
  return {
    status: Date.now() < endsAt + NEWS_FOR ? IMPORT_FINISHED : 'NO_IMPORT',
    lastImport: { importedOn, addedCount, failedCount },
  };
}

/** Adds a position for each valid row. Returns all rows with their results. */
function importRows(
  tenant: Tenant,
  structure: StoredStructure,
  user: User,
  [header = [], ...rows]: string[][],
): string[][] {
  // Short rows are filled up to the full width, so that status and message stay in the last two
  // columns, where the upload route counts the successes.
  const outcome = (row: string[], status: string, message: string) => [
    ...HEADER.map((_name, index) => row[index] ?? ''),
    status,
    message,
  ];
  // A wrong header, or an empty file, gives a single error row, so nothing is added and the import
  // counts one failure.
  if (HEADER.some((name, index) => header[index] !== name))
    return [outcome(header, 'error', 'The columns are not those of the template.')];
  const parents = new Map(
    structure.tree.nodes
      .filter(({ unit }) => unit.level !== JOB && unit.level !== MAST)
      .map(node => [pathOf(node), node]),
  );

  return rows
    .filter(row => row.slice(2).some(Boolean))
    .map(row => {
      const [path, jobCode, title = '', fte, alternatePositionNumber = '', description = '', start, employeeId, share] =
        row;
      const parent = parents.get(path);
      const job = tenant.unitsOf(JOB).find(({ orgUnitCode }) => orgUnitCode === jobCode);
      const person = tenant.employees.find(({ eeid }) => eeid === employeeId);
      // All faults of a row are collected, so that the user can correct them in one go. Rows are
      // handled in order and add their positions immediately, so a share given in an earlier row
      // counts against the same employee in a later one. An empty FTE becomes 0 and fails.
      const faults = [
        !parent && 'The structure has no such path.',
        !job && 'No job has this code.',
        (!title || title.length > 50) && 'The position name needs 1 to 50 characters.',
        !isPositionFte(Number(fte)) && 'The position FTE must be a number above 0 with at most two decimals.',
        alternatePositionNumber.length > 15 && 'The alternative position number is too long.',
        description.length > 100 && 'The notes are too long.',
        start && !isDay(start) && 'The effective date is not a date in the form YYYY-MM-DD.',
        employeeId && !person && 'No employee has this number.',
        person &&
          !(Number(share) > 0 && Number(share) <= availableFte(structure, person)) &&
          'The employee FTE is missing or more than the employee has available.',
      ].filter(Boolean);
      // A missing parent or job is already among the faults. Testing both again tells the compiler
      // that they exist below.
      if (!parent || !job || faults.length) return outcome(row, 'error', faults.join(' '));
      const texts = {
        localeCode: DEFAULT_LOCALE,
        title,
        description,
        alternatePositionNumber,
        reason: null,
        reasonDescription: '',
      };
      const version: Version = {
        start: start || today(),
        fte: Number(fte),
        statusCode: 'ACTIVE',
        translations: [texts],
      };
      const position = tenant.addPosition(structure, structure.tree.ensure(parent, job), version, stampOf(user));
      // The assignment begins on the position's own start date, which is today if the cell was
      // empty.
      if (person) position.assign([{ employeeId, employeeFte: Number(share) }], [person], stampOf(user), version.start);
      return outcome(row, 'success', `Added as position ${position.number}.`);
    });
}

export function importRoutes(routes: Routes): void {
  const csv = (path: string, rowsOf: (structure: StoredStructure) => string[][]) =>
    routes.get(path, call => {
      const file = writeCsv(rowsOf(call.tenant.structure(call.params['structureId'])));
      call.header('Content-Type', 'text/csv; charset=utf-8');
      return file;
    });

  routes.get(StructurePath.import, ({ tenant, params }) => progressOf(tenant.structure(params['structureId'])));
  routes.post(StructurePath.import, Needs.editPositions, async ({ tenant, params, user, request }) => {
    const rows = readCsv(await partsOf(request).file.text());
    // This check comes after the file has been read. From here to the new lastImport nothing
    // waits, so no second upload can get in between.
    const structure = changeable(tenant.structure(params['structureId']));
    const result = importRows(tenant, structure, user, rows);
    const addedCount = result.filter(row => row.at(-2) === 'success').length;
    // The rows are already done here. The end lies PACE.import ahead, so that clients can see an
    // import in progress.
    structure.lastImport = {
      result,
      addedCount,
      failedCount: result.length - addedCount,
      importedOn: new Date().toISOString(),
      endsAt: Date.now() + PACE.import,
    };
  });
  // One row for each job node, with path and code filled in and the other cells empty. Rows left
  // like that are skipped on import.
  csv(StructurePath.importTemplate, ({ tree }) => [
    HEADER,
    ...tree.nodes
      .filter(({ unit }) => unit.level === JOB)
      .map(({ parent, unit }) => [pathOf(parent!), unit.orgUnitCode, ...HEADER.slice(2).map(() => '')]),
  ]);
  csv(StructurePath.importResult, ({ lastImport }) => [
    [...HEADER, 'Status', 'Message'],
    ...found(lastImport, 'import').result,
  ]);
  routes.get(StructurePath.importInstructions, async call => {
    const paragraphs = [
      'The template has a row for each job of the structure. Fill in the rows that you need, and copy a row for each further position of that job. Rows with only a path and a job code are skipped.',
      'Save the file as CSV and upload it. Good rows are imported also when others fail; the status file says which and why.',
    ];
    const columns = Object.entries(COLUMNS).map(([name, meaning]) => `${name}: ${meaning}`);
    const file = await makePdf({
      title: 'Importing positions',
      sections: [{ paragraphs }, { heading: 'Columns', paragraphs: columns }],
    });
    call.header('Content-Type', 'application/pdf');
    return file;
  });
}
