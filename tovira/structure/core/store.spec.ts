/*
 * Runs the structure feature's facades and services against a test server and checks what is sent
 * and what callers receive. Tests that need an app get one from `start()`, register replies with
 * `app.server.on`, then act and assert on the recorded requests; registering a route again
 * replaces its reply. `collect` gathers the values of a stream, and `gate` holds a response back
 * so that the test decides the order of events. The checks of `isFailedAssignment` and
 * `StructureRulesService` need no app.
 */
import { AuthActions } from '@frame/contracts';
import { isoDay } from '@tovira/ui';
import { Reply, refusal, startApp, type ReceivedRequest } from '@tovira/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import {
  AllPositionsApiService,
  AllPositionsFacade,
  BusinessStructureListService,
  BusinessStructureService,
  PositionPath,
  PositionsApiService,
  PositionsFacade,
  SortOrder,
  StructurePath,
  StructureRulesService,
  TreeSearchService,
  isFailedAssignment,
  type AddPositionSaveEvent,
  type PositionPayload,
  type PositionQuery,
} from '.';
import { provideStructureStore } from './store/provide-structure-store';

/**
 * Called inside the tests and not once for the file, because many assertions count requests from
 * the start of the app.
 */
const start = () => startApp({ providers: [provideStructureStore()] });

/**
 * Subscribes at once and returns the array that it goes on filling, so a test can compare it after
 * later steps. The subscription lasts until the stream ends.
 */
function collect<T>(stream: Observable<T>): T[] {
  const values: T[] = [];
  stream.subscribe(value => values.push(value));
  return values;
}

/**
 * A promise that the test resolves by hand. The executor runs synchronously, so `open` is set
 * before the object is returned, which the `!` relies on.
 */
function gate() {
  let open!: () => void;
  return { opened: new Promise<void>(resolve => (open = resolve)), open };
}

/**
 * Has no `structureNodeId`, so the rows loaded with it get keys that begin with
 * `all-positions-table`.
 */
const QUERY: PositionQuery = {
  structureId: 'S1',
  searchValue: '',
  statusFilter: '',
  pageNumber: 1,
  perPageCount: 25,
  sortField: 'title',
  sortOrder: SortOrder.asc,
};
const SAVE = {
  positionsPayload: { title: 'Baker', structureId: 'S1' },
  employee: [{ employeeId: 'E1', employeeFte: 1 }],
} as AddPositionSaveEvent;
const rowOf = (positionId: string) => ({
  positionId,
  jobStructureNodeId: 'J1',
  effectivePeriod: { start: '2024-02-01', end: null },
});

test.each([
  ['a time-out', refusal(408)],
  ['a failure of the server', refusal(503)],
])('after %s a creation is only sent again on request, and then its employees are assigned', async (_case, reply) => {
  const app = await start();
  const facade = app.get(PositionsFacade);
  app.server
    .on('GET', PositionPath.list, { list: [], totalCount: 0 })
    .on('POST', PositionPath.create, reply)
    .on('POST', PositionPath.assignEmployees, { employeeResponse: [] });
  const created = collect(facade.createPositionSuccessData$(SAVE, false));
  const failed = collect(facade.createPositionError$());
  // The error stream starts with an empty value, seen here as false, and then emits the error.
  // Waiting for both makes sure that the failure has arrived before the requests are counted.
  await vi.waitFor(() => expect(failed.map(Boolean)).toEqual([false, true]));
  expect(app.server.requests('POST', PositionPath.create)).toHaveLength(1);

  app.server.on('POST', PositionPath.create, { positionId: 'P1' });
  facade.createPositionDispatcher(SAVE);
  await firstValueFrom(facade.createEmployeeSuccessData$());
  // The position exists by now, so this repeated call must not create another: one refused and one
  // accepted creation make 2 requests.
  facade.createPositionDispatcher(SAVE);
  expect(created).toEqual([{ positionId: 'P1' }]);
  expect(app.server.requests('POST', PositionPath.create)).toHaveLength(2);
  // `P1` is known only from the reply to the creation, so the assignment has to follow it.
  expect(app.server.requests('POST', PositionPath.assignEmployees)).toMatchObject([
    { body: { positionId: 'P1', employees: SAVE.employee } },
  ]);
});

test('a position and its employees are saved without undoing what others have changed since it was loaded', async () => {
  const app = await start();
  const facade = app.get(PositionsFacade);
  const [ada, ben] = ['E1', 'E2'].map(employeeId => ({ employeeId, employeeFte: 1 }));
  const loaded = { positionId: 'P1', title: 'Baker', description: '', fte: 1, statusCode: 'ACTIVE', employees: [ada] };
  app.server
    .on('GET', PositionPath.position, loaded)
    .on('POST', PositionPath.update, { positionId: 'P1' })
    .on('POST', PositionPath.assignEmployees, { employeeResponse: [] });
  const data = (await firstValueFrom(facade.getCurrentPositionData$('P1', '2031-03-04', false))) as object;
  // From here on the server has a newer description and a second employee, neither of which is in
  // the loaded `data`.
  app.server.on('GET', PositionPath.position, { ...loaded, description: 'At night', employees: [ada, ben] });
  facade.postEditSavePositionDispatcher({ ...data, fte: 2 } as PositionPayload, false);
  facade.assignVacateEmployee({ positionId: 'P1', employees: [{ ...ada, employeeFte: 0.5 }] });
  await Promise.all([
    firstValueFrom(facade.postEditSaveSuccessData$()),
    firstValueFrom(facade.postEditEmployeeSaveSuccessData$()),
  ]);
  const [[position], [assignment]] = [PositionPath.update, PositionPath.assignEmployees].map(path =>
    app.server.requests('POST', path),
  );
  // The description comes from the server's newer copy and `fte` from the edit, so only the user's
  // change is laid over the present position. Sending `data` as it was loaded would empty the
  // description again.
  expect(position.body).toMatchObject({ title: 'Baker', description: 'At night', fte: 2 });
  // E1 gets the edited 0.5 and E2, added in the meantime, keeps 1. The edited list alone would
  // leave E2 out.
  expect(assignment.body).toMatchObject({ employees: [{ ...ada, employeeFte: 0.5 }, ben] });
});

test('a validation emits only its own result, also if the previous one triggers it', async () => {
  const app = await start();
  const facade = app.get(PositionsFacade);
  app.server.on('GET', PositionPath.jobNodeValidation, ({ params }: ReceivedRequest) => ({
    status: params['positionId'] === 'gone' ? 'NOT_FOUND' : 'FOUND',
  }));
  const superseded = collect(facade.jobNodeValidation$(rowOf('P1')));
  // P2 is validated before P1 has an answer, so the stream of P1 must stay silent. The result of
  // P2 then starts a third validation from inside its own subscriber; if that stream first
  // replayed the `FOUND` of P2, `resolve` would take it and the test would fail.
  const answer = await new Promise(resolve =>
    facade.jobNodeValidation$(rowOf('P2')).subscribe(() => facade.jobNodeValidation$(rowOf('gone')).subscribe(resolve)),
  );
  expect([superseded, answer]).toEqual([[], { status: 'NOT_FOUND' }]);
});

test('a late response for one structure never replaces the rows of another, and versions are numbered below their row', async () => {
  const app = await start();
  const facade = app.get(AllPositionsFacade);
  const slow = gate();
  app.server
    .on('GET', PositionPath.versions, [rowOf('S2-b'), rowOf('S2-b')])
    .on('GET', PositionPath.list, async ({ params: { structureId } }: ReceivedRequest) => {
      if (structureId === 'S1') await slow.opened;
      return { list: [rowOf(`${structureId}-a`), rowOf(`${structureId}-b`)], totalCount: 2 };
    });
  // Nobody subscribes to this result, so the call itself has to start the load. Its response waits
  // at the gate while S2 becomes the current query.
  facade.getAllPositionsData$('S1', QUERY, true, false);
  const pages = collect(facade.getAllPositionsData$('S2', QUERY, true, false));
  await vi.waitFor(() => expect(pages).toHaveLength(1));
  slow.open();
  // Both answers must have passed the reducer before the rows are compared, or the late one for S1
  // would not have been put to the test.
  await vi.waitFor(() =>
    expect(app.actions.filter(({ type }) => type === '[PS] Load All Positions Data Success')).toHaveLength(2),
  );
  facade.loadChildPositions(QUERY, pages[0].list[1]);
  // S2-b is the second row, so its key ends in 2 and its versions get `-2-1` and `-2-2`. The
  // versions share one `positionId`, which therefore can't tell them apart.
  await vi.waitFor(() =>
    expect(pages.at(-1)!.list).toMatchObject([
      { positionId: 'S2-a', nodeId: 'all-positions-table-1' },
      { isLoading: false, children: [{ nodeId: 'all-positions-table-2-1' }, { nodeId: 'all-positions-table-2-2' }] },
    ]),
  );
});

test('a structure is published only after a unit that is still being added', async () => {
  const app = await start();
  const { opened, open } = gate();
  app.server
    .on('POST', StructurePath.nodes, async () => {
      await opened;
      return { id: 'N2' };
    })
    .on('POST', StructurePath.publish, { id: 'S1' });
  const unit = { orgUnitId: 'U1', orgUnitCode: 'U1', orgUnitTitle: 'Leeds' };
  const service = app.get(BusinessStructureService);
  const added = service.addNode('S1', { parentStructureNodeId: 'N1', ...unit });
  const published = service.publishBusinessStructure('S1');
  // Once the request for the unit has arrived, its response is held at the gate, and publishing
  // must still be waiting for it.
  await vi.waitFor(() => expect(app.server.requests('POST', StructurePath.nodes)).toHaveLength(1));
  expect(app.server.requests('POST', StructurePath.publish)).toEqual([]);
  open();
  await Promise.all([added, published]);
  expect(app.server.requests('POST', StructurePath.publish)).toHaveLength(1);
});

test('only the second of two searches has results, with the total from the header', async () => {
  const app = await start();
  const facade = app.get(TreeSearchService);
  // Echoes the query as the only row, which shows how the server read each parameter. The header
  // says 31 for that one row, so the count can't be the length of the data.
  app.server.on(
    'GET',
    StructurePath.search,
    ({ query }: ReceivedRequest) => new Reply(200, [query], { 'X-Total-Count': '31' }),
  );
  const results = collect(facade.getSearchResults$());
  // The second search starts before the first is answered and replaces it. Its text needs
  // encoding, as a bare `&` would begin another parameter.
  for (const searchValue of ['R', 'R&D 5%']) facade.search({ ...QUERY, id: 'S1', searchValue });
  await vi.waitFor(() =>
    expect(results).toEqual([{ count: 31, data: [{ page: '1', pageSize: '25', sort: '+title', search: 'R&D 5%' }] }]),
  );
});

test('polling an import stops when nobody is subscribed any more', async () => {
  const app = await start();
  // This status never ends the import, so nothing but the unsubscription can stop the polling.
  app.server.on('GET', StructurePath.import, { status: 'IMPORT_IN_PROGRESS' });
  // RxJS times its delays with `setInterval`, so faking this pair is enough to drive the polling
  // while other timers stay real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const watching = app.get(BusinessStructureListService).getImportPositionsUploadProgresStatus$('S1').subscribe();
  await vi.advanceTimersByTimeAsync(2500);
  const asked = app.server.requests('GET', StructurePath.import).length;
  expect(asked).toBeGreaterThan(1);
  watching.unsubscribe();
  // Time for several more requests if the polling were still running, since more than one fitted
  // into the 2500 ms before.
  await vi.advanceTimersByTimeAsync(5000);
  expect(app.server.requests('GET', StructurePath.import)).toHaveLength(asked);
});

// A past day or a missing one is replaced by today, while a future day is sent unchanged.
test.each([
  ['2001-01-01', isoDay()],
  [undefined, isoDay()],
  ['2999-01-01', '2999-01-01'],
])('a move dated %s is sent for %s', async (date, sent) => {
  const app = await start();
  app.server.on('POST', PositionPath.move, {});
  await firstValueFrom(
    app
      .get(PositionsApiService)
      .saveMovePosition({ positionId: 'P1', structureId: 'S1', jobOrgUnitId: 'J', orderedOrgUnitIds: [] }, date),
  );
  expect(app.server.requests('POST', PositionPath.move)[0].query).toEqual({ 'effective-date': sent });
});

// A missing status counts as a success, and codes may be numbers or texts.
test.each([undefined, null, 'SUCCESS', 'ok', 200, '201'])('an assignment with status %s is a success', status =>
  expect(isFailedAssignment({ status })).toBe(false),
);

// Words that name a refusal count as failures just as error codes do, so an employee who is not
// assigned isn't reported as saved.
test.each(['FAILED', 'error', 409, '500', 'NOT_ASSIGNED', 'INELIGIBLE'])(
  'an assignment with status %s is a failure',
  status => expect(isFailedAssignment({ status })).toBe(true),
);

test('ids that are numbers, FTEs that are texts, and days that contain a time are converted', async () => {
  const app = await start();
  const sent = { positionId: 7, fte: '0.5', effectiveDate: '2027-01-18T00:00:00Z' };
  app.server.on('GET', PositionPath.position, sent);
  const lookup = { positionId: '7', featureFlag: false };
  const position = await firstValueFrom(app.get(PositionsApiService).getEditPositionDataById(lookup));
  // The day has to stay the 18th: midnight UTC, read as local time, would be the 17th west of
  // Greenwich.
  expect(position).toMatchObject({ positionId: '7', fte: 0.5, effectiveDate: '2027-01-18' });
});

test('a failed GET is retried, logged once and passed on', async () => {
  const app = await start();
  app.server.on('GET', PositionPath.jobs, refusal(503));
  await expect(firstValueFrom(app.get(PositionsApiService).getAllJobs())).rejects.toMatchObject({ status: 503 });
  // Three retries follow the first attempt and are refused as well, after which the caller gets
  // the 503. A creation is treated differently: it isn't repeated by itself, since a POST may have
  // taken effect before it failed.
  expect(
    app.logger.lines('info').filter(line => line === 'PositionsApiService.getAllJobs(): Retrying request.'),
  ).toHaveLength(3);
  expect(app.logger.lines('warn')).toContain('PositionsApiService.getAllJobs() failed.');
});

test('a file that arrives after a sign-out is dropped', async () => {
  const app = await start();
  const { opened, open } = gate();
  app.server.on('GET', PositionPath.download, () => opened.then(() => new Blob(['Zoë Marchetti'])));
  const file$ = app.get(AllPositionsApiService).downloadAndExportAllPositionsData(QUERY, false);
  // Subscribes now, so the request is under way before the sign-out. `none` appears only if the
  // stream completes without a value; without the default, `firstValueFrom` would reject instead.
  const file = firstValueFrom(file$, { defaultValue: 'none' });
  await vi.waitFor(() => expect(app.server.requests('GET', PositionPath.download)).toHaveLength(1));
  app.store.dispatch(AuthActions.Logout());
  open();
  expect(await file).toBe('none');
});

test("texts are merged by locale, and the tenant's locale and the default one always have an entry", () => {
  const rules = new StructureRulesService();
  rules.setLocaleDataForTenant({ language: 'fr', localeCode: '' });
  rules.setSupportedLocales(['en-US', 'fr-CA', 'es-US'].map(localeCode => ({ localeCode, header: '' })));
  const entries = [{ name: 'a' }, { notes: 'b' }, { name: 'c' }].map(texts => ({ localeCode: 'es-US', ...texts }));
  // The three entries for es-US become one, in which the later name `c` replaces `a` and the notes
  // `b` are kept. The tenant's language `fr` leads to the supported `fr-CA`, and the entries
  // without texts come last.
  expect(rules.consructModalData(entries)).toEqual([
    { localeCode: 'es-US', name: 'c', notes: 'b' },
    { localeCode: 'fr-CA' },
    { localeCode: 'en-US' },
  ]);
});
