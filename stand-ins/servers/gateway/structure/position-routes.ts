/*
 * Answers the requests about positions: lists and downloads, details, versions, history,
 * employees, saving, moving and deleting. Handlers find the tenant's structure or position, check
 * the input and then leave the work to the position or the tree. Two local helpers register routes
 * for one position, and the one for changes also demands the right to edit and a changeable
 * structure. Dates are compared as text throughout, which works because days are written with the
 * year first. A position's versions are expected with the earliest first, as its beginning is read
 * from the first one.
 */
import { dayOf, fullName, isDay, today, type Day, type Person } from '@stand-ins/records';
import {
  APPROVED,
  PositionPath,
  PositionStatusCode,
  type DeletionAnswer,
  type EligibleEmployee,
  type EmployeeAssignment,
  type GroupedOrgUnits,
  type Incumbent,
  type JobNodeRequest,
  type JobRecord,
  type LocalisedPositionSavePayload,
  type MovePositionRequest,
  type MovementValidation,
  type NodeSummary,
  type PathCheck,
  type PathCheckRequest,
  type PositionDetails,
  type PositionEmployee,
  type PositionHistory,
  type PositionRecord,
  type PositionSavePayload,
  type PositionTranslation,
  type SavedPosition,
  type ShowPopupPayload,
  type VersionStatus,
} from '@tovira/structure/core/positions-api';
import { ACTIVE, COMP, DEFAULT_LOCALE, JOB, LOC, MAST, TenantFeature } from '@tovira/structure/core/structure-api';
import { notFound } from '../../problem';
import { writeCsv } from './csv';
import { pageOf, sorted } from './lists';
import { LEVELS, orgUnitRecord, type Unit } from './org-units';
import { availableFte, jobTypeOf, stampOf, textsOf, type FullRecord, type Position, type Version } from './positions';
import {
  LOCALES,
  Needs,
  changeable,
  check,
  conflict,
  found,
  type Call,
  type Routes,
  type StoredStructure,
  type Tenant,
} from './tenant';
import { pathOf, subtree, type TreeNode } from './tree';

/**
 * Both kinds of body in one type: the plain one has its texts at the top level, the localised one
 * has them in translations.
 */
type SaveBody = PositionSavePayload & LocalisedPositionSavePayload;

/**
 * Accepts numbers above 0 and up to 999,999 with at most two decimals: 0.75 passes, while 0.125
 * doesn't, as rounding changes it.
 */
export const isPositionFte = (fte: unknown): fte is number =>
  typeof fte === 'number' && fte > 0 && fte <= 999_999 && Number(fte.toFixed(2)) === fte;

/** @param stored the position's present version, whose texts may be longer than those of a new one */
function versionOf(body: Partial<SaveBody>, isLocalised: boolean, stored?: Version): Version {
  // A plain body is treated as a single translation in the default locale, so both kinds pass the
  // same checks.
  const given: Partial<PositionTranslation>[] | undefined = isLocalised
    ? body.translations
    : [{ ...body, localeCode: DEFAULT_LOCALE }];
  check(Array.isArray(given), 'The translations are missing.');
  const translations = given.map(texts => {
    const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
    check(
      LOCALES.some(({ localeCode }) => localeCode === texts.localeCode),
      'No such locale.',
    );
    // A text beyond the limit is accepted if one of the stored translations has exactly the same
    // one. A title of 60 characters can thus be saved again unchanged, but not edited into another
    // of 55.
    const fits = (field: 'title' | 'alternatePositionNumber', limit: number) =>
      text(texts[field]).length <= limit || stored?.translations.some(one => one[field] === texts[field]);
    check(fits('title', 50) && fits('alternatePositionNumber', 15), 'A text is too long.');
    return {
      localeCode: texts.localeCode!,
      title: text(texts.title),
      description: text(texts.description),
      alternatePositionNumber: text(texts.alternatePositionNumber),
      reason: text(texts.reason) || null,
      reasonDescription: text(texts.reasonDescription),
    };
  });
  // One name in any of the given locales is enough; the other titles may be empty.
  check(
    translations.some(({ title }) => title),
    'The position needs a name.',
  );
  check(isPositionFte(body.fte), 'The FTE is not valid.');
  check(isDay(body.effectiveDate), 'The effective date is not valid.');
  // A missing status becomes an empty text and is refused like an unknown one.
  check(Object.hasOwn(PositionStatusCode, body.statusCode ?? ''), 'No such status.');
  return { start: body.effectiveDate, fte: body.fte, statusCode: body.statusCode as PositionStatusCode, translations };
}

/** The tables of a single job node get no columns that are the same for all rows. */
const nodeRow = ({ structureId: _structure, jobCode: _code, jobTitle: _title, path: _path, ...row }: PositionRecord) =>
  row;
const withoutStatusCode = ({ statusCode: _code, ...row }: FullRecord): PositionRecord => row;
const isDated = ({ features }: Tenant) => features.includes(TenantFeature.effectiveDating);
const withoutPeriod = ({ effectivePeriod: _period, ...row }: PositionRecord) => row;

/**
 * The job type depends on the job asked about, whereas the available FTE is worked out for the
 * person across the structure.
 */
const employeeRecord = (structure: StoredStructure, person: Person, job: Unit): EligibleEmployee => ({
  employeeId: person.eeid,
  employeeName: fullName(person),
  employeeNumber: person.eeid,
  jobType: jobTypeOf(person, job.orgUnitName),
  availableFte: availableFte(structure, person),
});

/** Those who hold the position on this day, and those who will. */
const employeesOf = ({ assignments, structure }: Position, day: Day): PositionEmployee[] =>
  assignments
    .filter(({ until = day }) => until >= day)
    .map(({ person, fte, from }) => ({
      employeeId: person.eeid,
      employeeName: fullName(person),
      employeeFirstName: person.firstName,
      employeeLastName: person.lastName,
      employeeFte: fte,
      availableFte: availableFte(structure, person),
      positionEmployeeStatusCode: from > today() ? APPROVED : ACTIVE,
    }));

const incumbentsOf = (position: Position, { params }: Call<unknown>): Incumbent[] =>
  position.holdersOn(params['effectiveDate']).map(({ person, fte }) => ({
    employeeNumber: person.eeid,
    employeeName: fullName(person),
    employeeFte: fte,
    jobType: position.jobTypeOf(person),
  }));

/**
 * The parent may be the component company or a level below it, but neither the master company nor
 * another job. A missing or unknown parent ends in an error before the tree is asked for the job
 * node.
 */
function jobNodeBelow({ tree }: StoredStructure, parentId: string | undefined, job: Unit): TreeNode {
  const parent = found(tree.find(parentId), 'node');
  check(parent.unit.level !== JOB && parent.unit.level !== MAST, 'No job can stand below this node.');
  return tree.ensure(parent, job);
}

/** The units of a path. They must match the structure's levels, but levels below the companies may be missing. */
function unitsOfPath(tenant: Tenant, { levels }: StoredStructure, ids: string[] | undefined, jobId: unknown): Unit[] {
  check(Array.isArray(ids), 'The path is missing.');
  // The IDs cover just the levels above the job, which is added as the last unit.
  const units = [...ids.map(id => tenant.unit(id)), tenant.job(jobId)];
  const places = units.map(({ level }) => levels.indexOf(level));
  // With fewer than two IDs, the job itself lands in one of the first two places and the check
  // fails.
  check(units[0].level === MAST && units[1]?.level === COMP, 'A path begins with the two companies.');
  // Each level must stand lower than the one before it. In a structure with MAST, COMP, DEPT and
  // JOB, a path without a department gives the places 0, 1, 3 and passes. A division gives -1, as
  // the structure lacks that level, and is refused, and so are two units of the same level.
  check(
    places.every((place, index) => !index || place > places[index - 1]),
    'The path does not follow the levels of the structure.',
  );
  return units;
}

/**
 * The keys are the field names that the parameter "sort" may use; sorted refuses others.
 */
const SORT_FIELDS: Record<string, (row: FullRecord) => string | number> = {
  ...Object.fromEntries(
    (
      ['positionNumber', 'alternatePositionNumber', 'title', 'jobCode', 'jobTitle', 'fte', 'path', 'status'] as const
    ).map(field => [field, (row: FullRecord) => row[field]]),
  ),
  startDate: ({ effectivePeriod }) => effectivePeriod.start,
  // Sorts by the first incumbent. Vacant positions count as empty text and so come first in
  // ascending order.
  incumbents: ({ incumbents }) => incumbents[0]?.incumbent ?? '',
};

/**
 * Returns the rows that match the query, sorted but not paged. The list and the download share it,
 * so the same filters give the same rows in both.
 */
function listOf({ tenant, params, query, locale }: Call<unknown>): FullRecord[] {
  const structure = tenant.structure(params['structureId']);
  const nodeId = query['structure-node-id'];
  // A node restricts the list to positions in its whole subtree. Without one, nodes stays
  // undefined and the filter below lets all positions through.
  const nodes = nodeId ? new Set(subtree(found(structure.tree.find(nodeId), 'node'))) : undefined;
  const [statuses, levels] = [query['status']?.split(','), query['org-level']?.split(',')];
  const search = query['search']?.trim().toLowerCase() ?? '';
  // The defaults are limits that exclude nothing: an empty text sorts before any date, and "9999"
  // after the dates in use.
  const {
    'fte-from': fteFrom = 0,
    'fte-to': fteTo = Infinity,
    'effective-from': from = '',
    'effective-to': to = '9999',
  } = query;
  // Positions are attached to job nodes, so the level filter looks at the node directly above the
  // job. Filtering by node and level first avoids building records for positions that drop out
  // anyway. An empty search matches every row, because any text includes the empty text.
  const rows = structure.positions
    .filter(({ node }) => (nodes?.has(node) ?? true) && (levels?.includes(node.parent!.unit.level) ?? true))
    .map(position => position.record(undefined, locale))
    .filter(({ status, fte }) => (statuses?.includes(status) ?? true) && fte >= Number(fteFrom) && fte <= Number(fteTo))
    .filter(({ effectivePeriod: { start } }) => start >= from && start <= to)
    .filter(row =>
      [
        row.title,
        row.positionNumber,
        row.alternatePositionNumber,
        row.jobCode,
        row.jobTitle,
        row.path,
        ...row.incumbents.map(({ incumbent }) => incumbent),
      ].some(text => text.toLowerCase().includes(search)),
    );
  return sorted(rows, query, SORT_FIELDS);
}

/**
 * Takes the position out of its structure and reports whether its job node has no other position
 * now. The job node itself stays in the tree.
 */
function remove(position: Position): DeletionAnswer {
  const { structure, node } = position;
  structure.positions = structure.positions.filter(other => other !== position);
  return { isLastPosition: !structure.positions.some(other => other.node === node) };
}

export function positionRoutes(routes: Routes): void {
  // Registers a route that reads the position named in the path.
  const read = (path: string, answer: (position: Position, call: Call<unknown>) => unknown) =>
    routes.get(path, call => answer(call.tenant.position(call.params['positionId']), call));
  // Registers a route that changes a position. The structure is checked before the handler runs,
  // so handlers needn't repeat it.
  const change = <Body extends object>(path: string, answer: (position: Position, call: Call<Body>) => unknown) =>
    routes.post<Body>(path, Needs.editPositions, call => {
      // Some requests name the position in the body instead of the path; the path has precedence.
      const position = call.tenant.position(
        call.params['positionId'] ?? (call.body as Partial<SavedPosition>).positionId,
      );
      changeable(position.structure);
      return answer(position, call);
    });

  routes.get(PositionPath.nodeSummary, ({ tenant, params }): { result: NodeSummary } => {
    const { node } = tenant.node(params['structureNodeId']);
    return { result: { name: node.unit.orgUnitName, path: pathOf(node) } };
  });
  routes.get(PositionPath.jobs, ({ tenant }) =>
    tenant
      .unitsOf(JOB)
      .map(({ orgUnitId, orgUnitCode, orgUnitName }): JobRecord => ({
        jobOrgUnitId: orgUnitId,
        jobCode: orgUnitCode,
        jobTitle: orgUnitName,
      }))
      .sort((a, b) => a.jobTitle.localeCompare(b.jobTitle)),
  );
  // Returns all employees of the tenant, even those without available FTE. The job influences only
  // the job type shown.
  routes.get(PositionPath.eligibleEmployees, ({ tenant, query }) => {
    const [structure, job] = [tenant.structure(query['structure-id']), tenant.job(query['job-org-unit-id'])];
    // The result isn't needed; the call makes an unknown node an error.
    found(structure.tree.find(query['structure-node-id']), 'node');
    return tenant.employees.map(person => employeeRecord(structure, person, job));
  });
  routes.get(PositionPath.groupedOrgUnits, ({ tenant }): GroupedOrgUnits => ({
    groupedOrgUnits: LEVELS.map(level => ({
      orgTypeCode: level,
      orgUnits: tenant.unitsOf(level).map(orgUnitRecord),
    })),
  }));
  // Locations are the units that carry the ID of their component company, which is what the filter
  // compares.
  routes.get(PositionPath.locations, ({ tenant, query }) =>
    tenant
      .unitsOf(LOC)
      .filter(({ companyId }) => companyId === query['component-company-id'])
      .map(orgUnitRecord),
  );

  routes.get(PositionPath.list, call => {
    const rows = listOf(call);
    // The total is counted before paging: with 45 rows and a page size of 20, page 3 has 5 rows
    // and a total of 45.
    const page = pageOf(rows, call.query).map(withoutStatusCode);
    // A request for one node gets rows without the columns that its table doesn't show.
    const list = call.query['structure-node-id'] ? page.map(nodeRow) : page;
    return { list: isDated(call.tenant) ? list : list.map(withoutPeriod), totalCount: rows.length };
  });
  routes.get(PositionPath.download, call => {
    // The order of the values must match the headings further down, since the two are linked by
    // position alone.
    const rows = listOf(call).map(row => [
      row.jobCode,
      row.jobTitle,
      row.positionNumber,
      row.alternatePositionNumber,
      row.title,
      row.fte,
      row.effectivePeriod.start,
      row.incumbents.map(({ incumbent, employeeFte }) => `${incumbent} (${employeeFte})`).join('; '),
      row.path,
      row.status,
    ]);
    call.header('Content-Type', 'text/csv; charset=utf-8');
    return writeCsv([
      [
        'Job code',
        'Job title',
        'Position number',
        'Alternative position number',
        'Position name',
        'Position FTE',
        'Effective date',
        'Incumbents',
        'Path',
        'Status',
      ],
      ...rows,
    ]);
  });
  // Lists the versions other than the present one, in reverse order. Reversing is harmless to the
  // position, because filter and map have already made a new array.
  read(PositionPath.versions, (position, { locale }) =>
    position.versions
      .filter(version => version !== position.versionOn())
      .map(version => withoutStatusCode(position.record(version, locale)))
      .reverse(),
  );
  // Both paths give the same details; the localised one adds the texts in all languages.
  for (const path of [PositionPath.position, PositionPath.localisedPosition]) {
    read(path, (position, { query, locale, tenant }): PositionDetails => {
      const day = query['effective-date'] ?? today();
      // Without this check, a day before the first version would have no version to show.
      if (position.versions[0].start > day) throw notFound('The position doesn’t exist yet on that date.');
      const version = position.versionOn(day);
      const { positionId, positionNumber, jobStructureNodeId, fte, statusCode } = position.record(version);
      // Employees are looked up for the requested day, but no earlier than today. For a past date
      // the answer has the version of that date with the people who hold the position now or will
      // later.
      return {
        ...{ positionId, positionNumber, jobStructureNodeId, fte, statusCode },
        ...textsOf(version, locale),
        ...(isDated(tenant) && { effectiveDate: version.start, positionCreationDate: position.versions[0].start }),
        jobOrgUnitId: position.node.unit.orgUnitId,
        employees: employeesOf(position, day > today() ? day : today()),
        ...(path === PositionPath.localisedPosition && { translations: version.translations }),
      };
    });
  }
  read(PositionPath.incumbents, incumbentsOf);
  // Lets the client distinguish between present holders, who prevent a move, and people whose
  // assignment starts after today.
  read(PositionPath.validateMovement, ({ assignments, incumbents }): MovementValidation => ({
    hasActiveEmployees: incumbents.length > 0,
    hasFutureDatedEmployees: assignments.some(({ from }) => from > today()),
  }));
  // Uses findPosition so that an unknown position is answered with NOT_FOUND in the body rather
  // than with an error.
  routes.get(PositionPath.jobNodeValidation, ({ tenant, params }) => ({
    status: tenant.findPosition(params['positionId'])?.node.id === params['jobNodeId'] ? 'FOUND' : 'NOT_FOUND',
  }));

  // The day on which a record was created. Filters and year groups both use it, so a record can't
  // be filtered by one year and grouped under another.
  const dayOfRecord = ({ header }: Position['history'][number]) => dayOf(new Date(header.createdDate));
  // The set removes duplicates, and the newest year comes first.
  read(PositionPath.historyYears, ({ history }) =>
    [...new Set(history.map(record => Number(dayOfRecord(record).slice(0, 4))))].sort((a, b) => b - a),
  );
  read(PositionPath.history, (position, { query, locale }): PositionHistory => {
    const {
      year = '',
      events,
      from = '',
      to = '9999',
      'effective-from': effectiveFrom = '',
      'effective-to': effectiveTo = '9999',
    } = query;
    // Both ends of each range are included. A record without an effective date counts as empty
    // text: it passes while no lower limit is given and drops out as soon as there is one. Sorting
    // works on the filtered copy, so the stored history keeps its order.
    const records = position.history
      .filter(
        record => dayOfRecord(record).startsWith(year) && dayOfRecord(record) >= from && dayOfRecord(record) <= to,
      )
      .filter(
        ({ metaData: { changeEventType, effectiveDate = '' } }) =>
          (events?.split(',').includes(changeEventType) ?? true) &&
          effectiveDate >= effectiveFrom &&
          effectiveDate <= effectiveTo,
      )
      .sort((a, b) => b.header.createdDate.localeCompare(a.header.createdDate));
    // Groups appear in the order of their first record. As the records are already sorted, the
    // newest year leads.
    const byYear = Map.groupBy(records, record => dayOfRecord(record).slice(0, 4));
    return {
      title: textsOf(position.versionOn(), locale).title,
      positionNumber: position.number,
      historyRecords: [...byYear].map(([year, recordDetails]) => ({ year, recordDetails })),
    };
  });

  routes.post<JobNodeRequest>(PositionPath.createJobNode, Needs.editPositions, ({ tenant, params, body }) => ({
    id: jobNodeBelow(
      changeable(tenant.structure(params['structureId'])),
      body.parentStructureNodeId,
      tenant.job(body.orgUnitId),
    ).id,
  }));
  // Registers creating and updating twice, for plain and for localised bodies; just the reading of
  // the texts differs.
  for (const [create, update, isLocalised] of [
    [PositionPath.create, PositionPath.update, false],
    [PositionPath.createLocalised, PositionPath.updateLocalised, true],
  ] as const) {
    routes.post<SaveBody>(create, Needs.editPositions, ({ tenant, user, body }) => {
      // The version is validated before the job node is requested, so a body with invalid texts,
      // FTE or date is refused before the tree is touched.
      const [structure, version] = [changeable(tenant.structure(body.structureId)), versionOf(body, isLocalised)];
      const node = jobNodeBelow(structure, body.parentStructureNodeId, tenant.job(body.jobOrgUnitId));
      // The client may leave out the job node. If it names one, it must be the node that belongs
      // to the parent and the job.
      check((body.jobStructureNodeId ?? node.id) === node.id, 'The job node is not that of the job.');
      const { id: positionId } = tenant.addPosition(structure, node, version, stampOf(user));
      return { positionId } satisfies SavedPosition;
    });
    change<SaveBody>(update, (position, { user, body }) => {
      // Passes the version that applies on the effective date, so that its overlong texts may be
      // kept.
      const version = versionOf(body, isLocalised, position.versionOn(body.effectiveDate));
      check(version.start >= position.versions[0].start, 'The position did not exist on that date.');
      // A move has its own route because it also gives the position a new number and checks for
      // holders.
      check(body.jobOrgUnitId === position.node.unit.orgUnitId, 'Only a move changes the job.');
      position.saveVersion(version, stampOf(user));
    });
  }
  change<EmployeeAssignment>(PositionPath.assignEmployees, (position, { tenant, user, body, params }) => {
    const day = params['effectiveDate'];
    check(Array.isArray(body.employees), 'The employees are missing.');
    // The check for a valid day comes first, as the comparison as text means nothing for other
    // input.
    check(isDay(day) && day >= position.versions[0].start, 'The position doesn’t exist yet on that date.');
    return position.assign(body.employees, tenant.employees, stampOf(user), day);
  });
  // Posts the form's values merely to compare them, so the right to view is enough and the
  // structure needn't be changeable.
  routes.post<ShowPopupPayload>(
    PositionPath.versionStatus,
    Needs.view,
    ({ tenant, params, body, locale }): VersionStatus => {
      check(isDay(body.effectiveDate), 'The effective date is not valid.');
      const position = tenant.position(params['positionId']);
      const version = position.versionOn(body.effectiveDate);
      const { title, description, alternatePositionNumber } = textsOf(version, locale);
      // The texts are compared in the language of the request, against the version on the
      // effective date.
      const differs =
        version.fte !== body.fte ||
        title !== body.title ||
        description !== body.description ||
        alternatePositionNumber !== body.alternatePositionNumber;
      // With a single version the answer is false, whatever has been edited.
      return { showPopup: position.versions.length > 1 && differs };
    },
  );
  change(PositionPath.delete, remove);
  change<{ startDate: string }>(PositionPath.deleteVersion, (position, { body }): DeletionAnswer => {
    const version = found(
      position.versions.find(({ start }) => start === body.startDate),
      'version',
    );
    // A version that starts today already counts as in force and can't be deleted.
    if (version.start <= today()) throw conflict('Only a proposed version can be deleted.');
    // A position can't exist without versions. If its only one starts next month and is deleted,
    // the whole position goes, and the answer says whether it was the last at its node.
    if (position.versions.length === 1) return remove(position);
    position.versions = position.versions.filter(other => other !== version);
    return { isLastPosition: false };
  });

  // Looks a path up with findPath, while the move below uses ensurePath. The path is the same if
  // it leads to the job node that the client names as the present one.
  routes.post<PathCheckRequest>(PositionPath.validatePath, Needs.view, ({ tenant, params, body }): PathCheck => {
    const structure = tenant.structure(params['structureId']);
    const node = structure.tree.findPath(unitsOfPath(tenant, structure, body.orderedOrgUnitIds, body.newJobOrgUnitId));
    return { pathExists: !!node, isSamePath: !!node && node.id === body.existingJobNodeId };
  });
  change<MovePositionRequest>(PositionPath.move, (position, { tenant, user, body, query }) => {
    // The old node and number are kept here, because the history entry needs them after both have
    // been replaced.
    const { structure, node: before, number: previousPositionNumber } = position;
    const start = query['effective-date'];
    check(isDay(start), 'The effective date is not valid.');
    check(body.structureId === structure.id, 'A position stays in its structure.');
    // Present holders block the move. People whose assignment starts later don't.
    if (position.incumbents.length) throw conflict('Employees hold the position.');
    const node = structure.tree.ensurePath(unitsOfPath(tenant, structure, body.orderedOrgUnitIds, body.jobOrgUnitId));
    // Compares the node objects themselves, so the same path must lead to the same object in the
    // tree.
    if (node === before) throw conflict('The position is there already.');
    // Assigns an empty list of employees while the position still has its old node and number.
    position.assign([], [], stampOf(user));
    Object.assign(position, { node, number: tenant.nextNumber() });
    // Written after the new node and number are set. The entry gets a copy of the version with the
    // date of the move as its start, so the stored version keeps its own start.
    position.note(
      'MOVE_POSITION',
      stampOf(user),
      { ...position.versionOn(start), start },
      { previousPositionNumber, previousPositionPath: pathOf(before) },
    );
  });
}
