/*
 * Tests the structure and position routes over HTTP against a real gateway server started in the
 * test process. One server serves the whole file, so what a test changes is still there for the
 * tests after it. Each test signs in as a demo user and works through the helpers that `signIn`
 * returns. Background work is simulated by comparing times, so the tests move the mocked date
 * forward instead of waiting.
 */
import { fillPath, query, type PathParams, type QueryValues } from '@frame/http/paths';
import { COMPANIES, addDays, demoUser, today } from '@stand-ins/records';
import {
  PositionPath,
  type AssignmentAnswer,
  type EligibleEmployee,
  type PositionDetails,
  type PositionHistory,
  type PositionRecord,
  type PositionsPage,
  type SavedPosition,
} from '@tovira/structure/core/positions-api';
import {
  StructurePath,
  type DefaultOrgRules,
  type ImportProgress,
  type Structure,
  type StructureNodeRecord,
} from '@tovira/structure/core/structure-api';
import { createServer, type RunningServer } from '../../server';
import { TestClient } from '../../testing';
import { readCsv, writeCsv } from './csv';

let server: RunningServer;
beforeAll(async () => void (server = await createServer()));
afterAll(() => server.close());
// Without this, a date moved by one test would carry over into the next one.
afterEach(() => vi.useRealTimers());

/** Waits until the server's background tasks have finished. */
function later(): void {
  // 5000 ms exceeds tree generation and take-over together (1200 + 1200 ms) as well as an import
  // (1500 ms). Without fake timers, `setSystemTime` mocks only the date, so real timers and
  // network calls keep running.
  vi.setSystemTime(Date.now() + 5000);
}

/**
 * Signs in through the login route and binds the returned token to a set of helpers. `fetched` and
 * `send` give the raw response, for tests that expect a refusal, whereas `get` and `post` throw on
 * a failed response and return the parsed answer.
 */
async function signIn(userName: string) {
  const { company, user } = demoUser(COMPANIES, userName);
  const app = await TestClient.of(server.origin, company.accessCode);
  const authorization = `Bearer ${(await app.signIn(userName, user.account.password)).access_token}`;
  // Paths get today as their effective date unless `params` has its own, because the later spread
  // wins. This lets tests pass whole records, such as a list row, as `params`.
  const url = (path: string, params?: object, values: QueryValues = {}) =>
    app.gateway + fillPath(path, { effectiveDate: today(), ...params } as PathParams) + query(values);
  const fetched = (path: string, params?: object, values?: QueryValues) =>
    fetch(url(path, params, values), { headers: { authorization } });
  // A form is sent without a content type, so that `fetch` can set the multipart one with its
  // boundary. An omitted body is sent as no body at all but still with the JSON content type, a
  // case the gateway's own parser has to accept.
  const send = (path: string, params?: object, body?: object, values?: QueryValues) =>
    fetch(url(path, params, values), {
      method: 'POST',
      headers: { authorization, ...(!(body instanceof FormData) && { 'content-type': 'application/json' }) },
      body: body instanceof FormData ? body : JSON.stringify(body),
    });
  const json = async <T>(pending: Promise<Response>) => {
    const answer = await pending;
    // The server's error text becomes the message, so a failed test shows the reason for the
    // refusal.
    if (!answer.ok) throw new Error(await answer.text());
    // A 204 response has no body, and parsing it would throw.
    return (answer.status === 204 ? undefined : await answer.json()) as T;
  };
  const get = <T>(...request: Parameters<typeof fetched>) => json<T>(fetched(...request));
  const post = <T>(...request: Parameters<typeof send>) => json<T>(send(...request));
  const published = async () =>
    (await get<Structure[]>(StructurePath.paStructures)).find(({ status }) => status === 'PUBLISHED')!.id;
  const list = async (values: QueryValues) =>
    get<PositionsPage<PositionRecord>>(
      PositionPath.list,
      { structureId: await published() },
      { page: 1, pageSize: 25, ...values },
    );
  return { fetched, send, get, post, published, list };
}

test('a company activates the feature, and a new structure’s tree is generated first in the structures and then in the positions', async () => {
  const { get, post, send, fetched } = await signIn('noah.beauchamp');
  // This user passes the rights check, which runs first, so the 409 comes from the inactive
  // tenant. A user without rights would get 403 instead.
  expect((await fetched(StructurePath.paStructures)).status).toBe(409);
  const data = { statusCode: 'ACTIVE', username: 'service', password: 'long-enough' };
  // "short" has 5 characters, fewer than the required 8. The refusal leaves `pa` unset, so the
  // valid credentials on the next line are still examined.
  expect((await send(StructurePath.activatePaSide, {}, { data: { ...data, password: 'short' } })).status).toBe(400);
  await post(StructurePath.activatePaSide, {}, { data });
  // This has to come second: the route answers with a conflict as long as `pa` is unset.
  await post(StructurePath.activateBsSide, {}, { data });

  const { orgTypeRules } = await get<DefaultOrgRules>(StructurePath.defaultOrgRules);
  // Stops the clock, so that the time the requests themselves take can't shift the phases checked
  // below.
  vi.setSystemTime(Date.now());
  const ids = await post<object>(StructurePath.bsStructures, {}, { title: 'Shops', description: 'All', orgTypeRules });
  const statuses = () =>
    Promise.all(
      [StructurePath.bsStructure, StructurePath.paStructure].map(
        async path => (await get<Structure>(path, ids)).status,
      ),
    );
  expect(await statuses()).toEqual(['GEN_IN_PROGRESS', 'GEN_IN_PROGRESS']);
  // 1500 ms is past the generation (1200 ms) but before the end of the take-over (2400 ms). The
  // structures side therefore reports completion while the positions side is still busy.
  vi.setSystemTime(Date.now() + 1500);
  expect(await statuses()).toEqual(['GENERATIONCOMPLETED', 'GEN_IN_PROGRESS']);
  later();
  expect(await statuses()).toEqual(['DRAFT', 'DRAFT']);
  // Matching against an array also compares its length, so exactly one node is expected here.
  expect(await get<StructureNodeRecord[]>(StructurePath.nodes, ids)).toMatchObject([
    { typeCode: 'MAST', hasChildren: true },
  ]);
  expect(await get(StructurePath.creationCheck)).toEqual({ isValid: false });
  await post(StructurePath.publish, ids);
  expect(await statuses()).toEqual(['PUBLISHED', 'PUBLISHED']);
});

test('only administrators can change anything, and employees see nothing', async () => {
  // The reader has view rights only, and the employee has none. That is why the reader may list
  // positions to obtain a row, while the employee is refused even a single position.
  const [reader, employee] = [await signIn('ruth.abernathy'), await signIn('zoe.marchetti')];
  const [row] = (await reader.list({})).list;
  // The rights check runs before the route's own code, so these requests need no valid body to be
  // answered with 403. The path passed to `expect` tells which route failed.
  for (const path of [PositionPath.delete, PositionPath.create, StructurePath.delete, StructurePath.import])
    expect((await reader.send(path, row)).status, path).toBe(403);
  expect((await employee.fetched(PositionPath.position, row)).status).toBe(403);
});

test('positions are searched, filtered, sorted and paged', async () => {
  const { list } = await signIn('priya.raman');
  expect((await list({})).totalCount).toBeGreaterThan(1000);
  // With one row per page, page 2 holds the second row of the whole sorted list, which must equal
  // index 1 of the unpaged order.
  expect((await list({ sort: '-positionNumber', page: 2, pageSize: 1 })).list[0].positionNumber).toBe(
    (await list({ sort: '-positionNumber' })).list[1].positionNumber,
  );
  // Comparing sets also fails for an empty list, so this proves that the seeded data has positions
  // in each of these statuses.
  for (const status of ['OPEN', 'FILLED', 'PARTIALLY_FILLED', 'OVERSTAFFED', 'PROPOSED', 'INACTIVE'])
    expect(new Set((await list({ status })).list.map(row => row.status))).toEqual(new Set([status]));
  expect(new Set((await list({ 'fte-from': 0.6, 'fte-to': 0.9 })).list.map(({ fte }) => fte))).toEqual(new Set([0.75]));
  expect((await list({ search: 'priya ra' })).list).toMatchObject([{ incumbents: [{ incumbent: 'Priya Raman' }] }]);
});

test('a position is created, staffed, changed as of a later day, vacated, moved and deleted', async () => {
  const { get, post, send, list } = await signIn('priya.raman');
  // An existing position supplies a valid structure, parent node and job for the new one.
  const [sibling] = (await list({})).list;
  const { structureId, parentStructureNodeId } = sibling;
  const { jobOrgUnitId } = await get<PositionDetails>(PositionPath.position, sibling);
  const body = {
    structureId,
    parentStructureNodeId,
    jobOrgUnitId,
    title: 'Taster',
    fte: 1,
    statusCode: 'ACTIVE',
    effectiveDate: today(),
  };
  const position = await post<SavedPosition>(PositionPath.create, {}, body);
  const { positionId } = position;
  const { jobStructureNodeId: jobNodeId } = await get<PositionDetails>(PositionPath.position, position);
  const eligible = await get<EligibleEmployee[]>(
    PositionPath.eligibleEmployees,
    {},
    { 'structure-id': structureId, 'structure-node-id': parentStructureNodeId, 'job-org-unit-id': jobOrgUnitId },
  );
  // Picks one employee with exactly 0.5 FTE free and one with none. Both are asked for 0.5, so the
  // first assignment fits and the second fails, and the results are expected in the order of the
  // request.
  const employees = [0.5, 0].map(free => ({
    employeeId: eligible.find(({ availableFte }) => availableFte === free)!.employeeId,
    employeeFte: 0.5,
  }));
  const { employeeResponse } = await post<AssignmentAnswer>(
    PositionPath.assignEmployees,
    {},
    { positionId, employees },
  );
  expect(employeeResponse?.map(({ status }) => status)).toEqual(['SUCCESS', 'FAILED']);

  // The change to 2 FTE starts in ten days, so today's list must still show 1 FTE, ending the day
  // before the change. With 0.5 of 1 FTE assigned, the position is partially filled.
  const startDate = addDays(today(), 10);
  await post(PositionPath.update, {}, { ...body, positionId, fte: 2, effectiveDate: startDate });
  expect((await list({ search: 'Taster' })).list).toMatchObject([
    { fte: 1, status: 'PARTIALLY_FILLED', effectivePeriod: { end: addDays(startDate, -1) } },
  ]);
  expect(await get(PositionPath.versions, position)).toMatchObject([{ fte: 2, status: 'PROPOSED' }]);
  // Removes the later version again, so the steps below deal with the current version alone.
  await post(PositionPath.deleteVersion, position, { startDate });
  expect(await get(PositionPath.versions, position)).toEqual([]);

  // `as const` keeps this a tuple, which TypeScript needs to spread it into `send` and `post`. The
  // same move is refused while the position is staffed and accepted once an empty employee list
  // has vacated it.
  const move = [
    PositionPath.move,
    position,
    { structureId, jobOrgUnitId, orderedOrgUnitIds: ['unit-MAST101', 'unit-COMP101'] },
    { 'effective-date': today() },
  ] as const;
  expect((await send(...move)).status).toBe(409);
  await post(PositionPath.assignEmployees, {}, { positionId, employees: [] });
  await post(...move);
  // `jobNodeId` was read before the move, so this asks for the job's old node.
  expect(await get(PositionPath.jobNodeValidation, { positionId, jobNodeId })).toEqual({
    status: 'NOT_FOUND',
  });
  const { historyRecords } = await get<PositionHistory>(PositionPath.history, position);
  // The newest event comes first. The refused move adds no event, and the deleted version's
  // creation stays in the history.
  expect(
    historyRecords?.flatMap(({ recordDetails }) => recordDetails.map(({ metaData }) => metaData.changeEventType)),
  ).toEqual(['MOVE_POSITION', 'VACATE_EMPLOYEES', 'CREATE_POSITION_VERSION', 'ASSIGN_EMPLOYEES', 'CREATE_POSITION']);
  expect(await post(PositionPath.delete, position)).toEqual({ isLastPosition: true });
});

test('an import adds the valid rows, and its result contains the reasons why the others failed', async () => {
  const { get, post, fetched, published, list } = await signIn('priya.raman');
  const ids = { structureId: await published() };
  const [header, [path, jobCode], ...untouched] = readCsv(
    await (await fetched(StructurePath.importTemplate, ids)).text(),
  );
  // The first row has a comma and quotes in its title to test the escaping. The second fails
  // twice, by an unknown job code and by 0 FTE. The untouched template rows count neither as added
  // nor as failed.
  const form = new FormData();
  form.append(
    'file',
    new File(
      [writeCsv([header, [path, jobCode, 'Sampler, "night"', 1], [path, 'X', 'Ghost', 0], ...untouched])],
      'positions.csv',
    ),
  );
  await post(StructurePath.import, ids, form);
  later();
  expect(await get<ImportProgress>(StructurePath.import, ids)).toMatchObject({
    status: 'IMPORT_FINISHED',
    lastImport: { addedCount: 1, failedCount: 1 },
  });
  // The first result row is the header, so it is skipped. The status is in the last column but one
  // and the reasons in the last, where a single cell must name both errors, the job code first.
  const [, good, bad] = readCsv(await (await fetched(StructurePath.importResult, ids)).text());
  expect([good.at(-2), bad.at(-1)]).toEqual(['success', expect.stringMatching(/No job has this code.*FTE/)]);
  expect((await list({ search: 'Sampler' })).list).toMatchObject([{ title: 'Sampler, "night"' }]);
});
