/*
 * Runs both position lists and the history page in a browser, with a fake server in place of the
 * real one. openList sets up the usual answers and opens a route; a test then acts through what is
 * visible on the page and compares the recorded requests, the address or the text. The helpers
 * wait for dialogs, menus and drawers to finish, since the next step would otherwise meet an
 * element that is still moving. Answers can be replaced in the middle of a test, which is how
 * failures and recoveries are played through.
 */
import { Router } from '@angular/router';
import { page } from 'vitest/browser';
import { FileSaverService } from '@frame/storage';
import { refusal, type FakeGateway, type ReceivedRequest, type TestApp } from '@tovira/testing';
import {
  BS_ALL_POSITIONS,
  BS_HOME,
  BS_POSITIONS,
  BS_POSITIONS_HISTORY,
  PositionPath,
  PositionsApiService,
  PositionsPermission,
  StructurePath,
  StructureRulesService,
  TenantFeature,
  TreeSearchService,
  type PositionRecord,
} from '../core';
import { aStructure, openStructurePage, type StructureSituation } from '../testing';

const SNAG = "We've hit a snag";
const PLACE = { structureId: 'S1', parentStructureNodeId: 'plant', structureNodeId: 'job' };
const NODE_URL = '/bss-hub/structures/S1/nodes/plant/job/positions';

/**
 * An open position without employees that has been valid since 2020, so by itself it neither
 * blocks a move nor has a date in the future.
 */
const aPosition = (changes: Partial<PositionRecord> = {}): PositionRecord => ({
  positionId: 'P1',
  jobStructureNodeId: 'job',
  parentStructureNodeId: 'plant',
  positionNumber: '101',
  alternatePositionNumber: '',
  title: 'Welder I',
  jobCode: 'WELD',
  jobTitle: 'Welder',
  fte: 1,
  status: 'OPEN',
  effectivePeriod: { start: '2020-01-01', end: null },
  path: 'North/Plant/Welder',
  employeeCount: 0,
  incumbents: [],
  ...changes,
});
/**
 * A start far in the future keeps the position proposed whenever the tests run.
 */
const PROPOSED = { status: 'PROPOSED', effectivePeriod: { start: '2999-01-01', end: null } } as const;

/**
 * What a test passes replaces the default params and features completely, while its server answers
 * are added to the usual ones.
 */
function openList(route: string, { server, ...situation }: StructureSituation = {}) {
  return openStructurePage(route, {
    params: PLACE,
    features: [TenantFeature.effectiveDating],
    ...situation,
    server: gateway => {
      const list = [
        aPosition(),
        aPosition({ positionId: 'P2', positionNumber: '102', title: 'Welder II', ...PROPOSED }),
      ];
      // Two rows stand for a total of 60, which makes three pages of 25 and enables the paginator.
      gateway.on('GET', PositionPath.list, { list, totalCount: 60 });
      gateway.on('GET', PositionPath.nodeSummary, { result: { name: 'Welder', path: 'North/Plant/Welder' } });
      gateway.on('GET', PositionPath.versions, [aPosition(PROPOSED)]);
      gateway.on('GET', PositionPath.jobNodeValidation, { status: 'FOUND' });
      gateway.on('POST', PositionPath.delete, { isLastPosition: false });
      // Comes last, so that an answer from the test wins over the usual one for the same path.
      server?.(gateway);
    },
  });
}

const loads = (app: TestApp) => app.server.requests('GET', PositionPath.list);
/**
 * Fails if no list has been requested yet, so call it after a load or inside waitFor.
 */
const lastQuery = (app: TestApp) => loads(app).at(-1)!.query;
const deletions = (app: TestApp) =>
  app.server.requests('POST', PositionPath.delete).map(({ params }) => params['positionId']);
/**
 * Hidden elements stay in the document, for example those of the other layout, and must not be
 * found or clicked.
 */
const shown = (selector: string) =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter(element => element.checkVisibility());
const labelsOf = (selector: string) => shown(selector).map(({ textContent }) => textContent.trim());

async function pressShown(selector: string, label: string) {
  await vi.waitFor(() => expect(labelsOf(selector)).toContain(label));
  const element = shown(selector)[labelsOf(selector).indexOf(label)];
  // A custom element may be in the document before it is ready to react. Plain buttons do not have
  // this method, hence the optional call.
  await (element as HTMLZuvButtonElement).componentOnReady?.();
  element.click();
}

async function pressButton(app: TestApp, selector: string) {
  await vi.waitFor(() => expect(shown(selector)).not.toEqual([]));
  const button = await app.find<HTMLElement & Partial<HTMLZuvButtonElement>>(selector);
  await button.componentOnReady?.();
  button.click();
}

/**
 * Rows are addressed by a part of their class: 1 is the first position, 1-1 the first version
 * below it.
 */
const openMenu = (app: TestApp, row: string) => pressButton(app, `tr[class*="table-${row}"] .menu button`);

async function fromMenu(app: TestApp, row: string, label: string) {
  await openMenu(app, row);
  await pressShown('ion-action-sheet button', label);
  // The sheet stays in the document while it closes, and the next step could find its buttons
  // instead of the new ones.
  await vi.waitFor(() => expect(document.querySelector('ion-action-sheet')).toBeNull());
}

/** Returns the dialog's text. */
async function answerDialog(label: string) {
  await vi.waitFor(() => expect(shown('ion-alert')).toHaveLength(1));
  // Read before the button is pressed, because the dialog is gone afterwards.
  const [text] = labelsOf('ion-alert');
  await pressShown('ion-alert button', label);
  await vi.waitFor(() => expect(shown('ion-alert')).toEqual([]));
  return text;
}

async function remove(app: TestApp, row: string) {
  await fromMenu(app, row, 'Remove Position');
  return answerDialog('Remove');
}

async function chooseOption(app: TestApp, label: string) {
  await pressButton(app, 'pla-select [role="button"]');
  await pressShown('ion-action-sheet button', label);
}

/** A drawer ignores everything until its animation has ended. */
async function moveDrawer(app: TestApp, end: 'DidOpen' | 'DidClose', move: () => Promise<unknown>) {
  const moved = vi.fn();
  // Listens before the move starts, so that a quick animation can not end unnoticed.
  (await app.find('zuv-task-drawer')).addEventListener(`zuvTaskDrawer${end}`, moved, { once: true });
  await move();
  await vi.waitFor(() => expect(moved).toHaveBeenCalled());
}

const openDrawer = (app: TestApp) =>
  moveDrawer(app, 'DidOpen', () => pressButton(app, 'bs-pa-filter-button zuv-button'));
const applyFilters = (app: TestApp) => moveDrawer(app, 'DidClose', () => app.press('Apply'));

/**
 * Returns the server, so that a test can chain further answers to it.
 */
const twoStructures = (server: FakeGateway) =>
  server.on('GET', StructurePath.paStructures, [
    aStructure({ status: 'PUBLISHED' }),
    aStructure({ id: 'S2', title: 'South' }),
  ]);

// Every test in this block runs once for each of the two pages, so it may rely only on what both
// have in common.
describe.each([
  ["a node's positions", BS_POSITIONS],
  ['all positions', BS_ALL_POSITIONS],
])('%s', (_name, route) => {
  test('clicks on a header sort asc, desc, asc, asc, each with one load', async () => {
    const app = await openList(route);
    await app.shows('Welder II');
    // The clicks follow each other without waiting for the list, so a load that is skipped or
    // doubled would show below.
    for (let click = 0; click < 4; click++) (await app.find('zuv-th#title')).click();
    // The first entry is the load on opening, with the default sorting. A plus stands for
    // ascending and a minus for descending.
    await vi.waitFor(() =>
      expect(loads(app).map(({ query }) => query['sort'])).toEqual([
        '+positionNumber',
        '+title',
        '-title',
        '+title',
        '+title',
      ]),
    );
  });

  test('Refresh repeats only a failed deletion', async () => {
    const app = await openList(route, {
      server: server =>
        server.on('POST', PositionPath.delete, refusal(500)).on('GET', PositionPath.position, { positionId: 'P1' }),
    });
    await remove(app, '1');
    await app.shows(SNAG);
    expect(deletions(app)).toEqual(['P1']);

    // Now the deletion succeeds but the reload after it fails, so the next Refresh has only a load
    // to repeat.
    app.server.on('POST', PositionPath.delete, { isLastPosition: false }).on('GET', PositionPath.list, refusal(500));
    await app.press('Refresh');
    await app.shows('The positions couldn’t be loaded.');
    await vi.waitFor(() => expect(deletions(app)).toEqual(['P1', 'P1']));

    app.server.on('GET', PositionPath.list, { list: [aPosition({ title: 'Welder III' })], totalCount: 1 });
    await app.press('Refresh');
    await app.shows('Welder III');
    // Still two: the first attempt and one repeat. A third entry would mean that a completed
    // deletion is sent again.
    expect(deletions(app)).toEqual(['P1', 'P1']);
  });

  test('a position that has been deleted although the response was lost disappears, and so does the error', async () => {
    const app = await openList(route, {
      server: server =>
        server.on('POST', PositionPath.delete, refusal(504)).on('GET', PositionPath.position, { positionId: 'P1' }),
    });
    const left = aPosition({ positionId: 'P2', title: 'Welder III' });
    // The list no longer contains P1 although its deletion was answered with 504. That is what
    // clears the error.
    app.server.on('GET', PositionPath.list, { list: [left], totalCount: 1 });
    await remove(app, '1');
    await app.shows('Welder III');
    await vi.waitFor(() => expect(app.text()).not.toContain(SNAG));
  });

  test('only a proposed position gets the warning about proposed versions, and each is deleted once', async () => {
    const app = await openList(route, {
      server: server => twoStructures(server).on('GET', StructurePath.paStructure, aStructure({ status: 'PUBLISHED' })),
    });
    // Row 2 is P2, the proposed one, and it goes first, which explains the order of the deletions
    // below.
    expect(await remove(app, '2')).toContain('proposed versions');
    expect(await remove(app, '1')).not.toContain('proposed versions');
    await vi.waitFor(() => expect(deletions(app)).toEqual(['P2', 'P1']));
  });

  test('a position that has been moved meanwhile is not deleted, and Refresh hides the message', async () => {
    const app = await openList(route, {
      server: server => server.on('GET', PositionPath.jobNodeValidation, { status: 'NOT_FOUND' }),
    });
    await remove(app, '1');
    await app.shows('has been moved/deleted');
    // The check of the job node comes before the deletion, so nothing may have been sent.
    expect(deletions(app)).toEqual([]);
    await app.press('Refresh');
    await vi.waitFor(() => expect(app.text()).not.toContain('has been moved/deleted'));
  });

  test('when versions fail to load, the list stays and they can be retried', async () => {
    const app = await openList(route, { server: server => server.on('GET', PositionPath.versions, refusal(400)) });
    await pressButton(app, '[id$="table-1-button"]');
    await app.shows('The versions couldn’t be loaded.');
    await app.shows(SNAG);
    // The failure concerns only the versions of one row, and the other row has to stay visible.
    await vi.waitFor(() => expect(app.text('tbody')).toContain('Welder II'));

    app.server.on('GET', PositionPath.versions, [aPosition({ title: 'Welder III', ...PROPOSED })]);
    // The first press closes the row and with it the message; the press after it opens the row
    // again and requests the versions anew.
    await pressButton(app, '[id$="table-1-button"]');
    await vi.waitFor(() => expect(app.text()).not.toContain('couldn’t be loaded'));
    await pressButton(app, '[id$="table-1-button"]');
    await app.shows('Welder III');
    expect(app.text()).not.toContain(SNAG);
  });

  test('a failed deletion of a version shows, and Refresh does not repeat it', async () => {
    const app = await openList(route, {
      server: server =>
        server
          .on('POST', PositionPath.deleteVersion, refusal(409))
          .on('GET', PositionPath.position, { positionId: 'P1', effectiveDate: '2999-01-01' }),
    });
    await pressButton(app, '[id$="table-1-button"]');
    await fromMenu(app, '1-1', 'Remove');
    await answerDialog('Remove');
    await app.shows(SNAG);
    await app.press('Refresh');
    await vi.waitFor(() => expect(app.text()).not.toContain(SNAG));
    // One request in total, although Refresh was pressed after the failure. The version is
    // identified by its start date.
    expect(app.server.requests('POST', PositionPath.deleteVersion).map(({ body }) => body)).toEqual([
      { startDate: '2999-01-01' },
    ]);
  });

  test('a position with incumbents can not be moved, and one with future employees only after a confirmation', async () => {
    // Future employees are present in both cases, so only the active ones decide between a refusal
    // and a question.
    const tied = (hasActiveEmployees: boolean) => ({ hasActiveEmployees, hasFutureDatedEmployees: true });
    const app = await openList(route, {
      server: server => server.on('GET', PositionPath.validateMovement, tied(true)),
    });
    await fromMenu(app, '1', 'Move Position');
    expect(await answerDialog('OK')).toContain('You must reassign these employees first');

    app.server.on('GET', PositionPath.validateMovement, tied(false));
    await fromMenu(app, '2', 'Move Position');
    await answerDialog('Confirm');
    // P2 starts on 2999-01-01, and that date goes along to the page for moving, both in the
    // address and in the service.
    await vi.waitFor(() => expect(app.url).toBe(`${NODE_URL}/P2/move?date=2999-01-01`));
    expect(app.get(StructureRulesService).effectiveDateForMovePosition$.value).toBe('2999-01-01');
  });

  test('without the right to edit, the menu offers only the history', async () => {
    // The two pages depend on different rights, so the one that counts for the route is taken
    // away.
    const right = route === BS_POSITIONS ? 'canEditBusinessStructure' : 'canEditPositions';
    const app = await openList(route, { rights: { [PositionsPermission[right]]: false } });
    await openMenu(app, '1');
    await vi.waitFor(() => expect(labelsOf('ion-action-sheet button')).toEqual(['Position History', 'Cancel']));
    await pressShown('ion-action-sheet button', 'Position History');
    await vi.waitFor(() => expect(app.url).toBe(`${NODE_URL}/P1/history/2020-01-01`));
  });
});

test('on a phone a row has only a summary, and all columns once the phone is turned', async () => {
  // Puts the upright size back even if the test fails, so that the tests after it do not run on a
  // turned phone.
  onTestFinished(() => page.viewport(390, 844));
  const app = await openList(BS_ALL_POSITIONS);
  await app.shows('Welder II');
  const cells = 'tr[bsPaPositionRow]:first-child > td';
  // Three visible cells: a text for the row, the summary and an empty one. The s flag lets the dot
  // match line breaks between the parts.
  const summary = ['Welder I 101', expect.stringMatching(/Welder I.*WELD · 101.*Open/s), ''];
  await vi.waitFor(() => expect(labelsOf(cells)).toEqual(summary));
  await page.viewport(844, 390);
  // Waits for the headers of the wide layout first; the ten cells compared below belong to them.
  await vi.waitFor(() => expect(shown('thead zuv-th')).toHaveLength(10));
  expect(labelsOf(cells)).toEqual([
    'WELD 101',
    'Welder',
    '101',
    'Welder I',
    '1',
    expect.anything(),
    '',
    '.../Plant/Welder',
    'Open',
    '',
  ]);
});

describe("a node's positions", () => {
  test('the page shows employees whom a form could not assign, and a finished import', async () => {
    // Starts on another page, because the message has to be in the service before the list opens.
    const app = await openList(BS_HOME);
    app.server.on('GET', StructurePath.import, { status: 'IMPORT_FINISHED' });
    app.get(PositionsApiService).updateEmployeeFailureError('Employee association has failed.');
    await app.open(NODE_URL);
    await app.shows(/Employee association has failed.*Import has been completed/);
    await app.press('Dismiss');
    await app.press('Refresh');
    await vi.waitFor(() => expect(app.text()).not.toMatch(/association has failed|Import has been completed/));
  });

  test('after the last one is deleted, the tree opens at the parent', async () => {
    const app = await openList(BS_POSITIONS, {
      server: server => server.on('POST', PositionPath.delete, { isLastPosition: true }),
    });
    // Replaces the navigation to the tree, so that only the call and its arguments are tested.
    const openTreeAt = vi.spyOn(app.get(TreeSearchService), 'openTreeAt').mockReturnValue();
    await remove(app, '1');
    // plant is the parent of the deleted position's job node, and exactly one call is allowed.
    await vi.waitFor(() => expect(openTreeAt).toHaveBeenCalledExactlyOnceWith('S1', 'plant'));
  });

  test.each([
    [[TenantFeature.effectiveDating], '/P1/edit/2020-01-01'],
    [[], '/P1/edit'],
  ])('with the features %j the name leads to %s', async (features, path) => {
    // An empty array of features replaces the default one, so effective dating is really off in
    // the second case.
    const app = await openList(BS_POSITIONS, { features });
    await app.press('Welder I');
    await vi.waitFor(() => expect(app.url).toBe(NODE_URL + path));
  });

  test('the drawer applies only what is checked, rejects a reversed FTE range, and resets what was not applied', async () => {
    const app = await openList(BS_POSITIONS);
    const drawer = await app.find<HTMLZuvTaskDrawerElement>('zuv-task-drawer');
    // Reads the state of the elements rather than what the test has clicked, so a reset by the
    // drawer is noticed too.
    const ticked = () =>
      [...drawer.querySelectorAll('zuv-checkbox')].filter(({ checked }) => checked).map(({ value }) => value);
    const tick = async (label: string, ...expected: string[]) => {
      // The expected values are all the boxes ticked after the click, in the order of the drawer,
      // not just the one that was clicked.
      await pressShown('zuv-checkbox', label);
      await vi.waitFor(() => expect(ticked()).toEqual(expected));
    };
    await openDrawer(app);
    await tick('Filled', 'Filled');
    await tick('Open', 'Filled', 'Open');
    await tick('Open', 'Filled');
    await app.fill('.range > :first-child', '2');
    // The comma is accepted as a decimal sign. The range from 2 to 1.5 is reversed, so Apply must
    // be refused.
    await app.fill('.range > :last-child', '1,5');
    await app.press('Apply');
    await app.shows('Enter a valid FTE.');
    // Still only the load on opening: invalid input does not reach the server.
    expect(loads(app)).toHaveLength(1);

    // Stands for a filter without results, where the server sends null instead of an empty list.
    app.server.on('GET', PositionPath.list, { list: null, totalCount: 0 });
    await app.fill('.range > :first-child', '1');
    const dates = drawer.querySelector('zuv-date-range-picker')!;
    await dates.setStartDate('2024-02-01');
    // A month before the start, so this range is reversed as well.
    await dates.setEndDate('2024-01-01');
    await app.press('Apply');
    await app.shows('Enter a valid effective date.');
    expect(loads(app)).toHaveLength(1);
    // A range without an end is valid, so the same start date is accepted now.
    await dates.setEndDate(null);
    await applyFilters(app);
    await app.shows('No positions match these filters.');
    // Open was ticked and cleared again and must be missing from the status; 1,5 arrives as 1.5.
    expect(lastQuery(app)).toMatchObject({
      status: 'FILLED',
      'fte-from': '1',
      'fte-to': '1.5',
      'effective-from': '2024-02-01',
    });

    await openDrawer(app);
    await tick('Open', 'Filled', 'Open');
    // Closes the drawer without Apply, so the tick on Open has to disappear while the applied
    // choices return.
    await moveDrawer(app, 'DidClose', () => drawer.close());
    await vi.waitFor(() => expect(ticked()).toEqual(['Filled']));
    await vi.waitFor(async () =>
      expect((await drawer.querySelector('zuv-date-range-picker')!.getDates()).startDate).toBe('2024-02-01'),
    );
  });
});

describe('all positions', () => {
  test('structures are sorted by status, the deactivated ones newest first', async () => {
    // Given out of order on purpose. The default structure is the draft of North, and the one
    // still being generated must not be offered.
    const structures = [
      aStructure({ title: 'Oldest', status: 'DEACTIVATED', updatedOn: '2023-01-01T00:00:00Z' }),
      aStructure({ id: 'G', status: 'GEN_IN_PROGRESS' }),
      aStructure({ title: 'Old', status: 'DEACTIVATED' }),
      aStructure(),
      aStructure({ id: 'P', status: 'PUBLISHED' }),
    ];
    const app = await openList(BS_ALL_POSITIONS, {
      server: server => server.on('GET', StructurePath.paStructures, structures),
    });
    await app.shows('North (Published)');
    await pressButton(app, 'pla-select [role="button"]');
    await vi.waitFor(() =>
      expect(labelsOf('ion-action-sheet [role="radio"]')).toEqual([
        'North (Published)',
        'North (Draft)',
        'Old (Deactivated)',
        'Oldest (Deactivated)',
      ]),
    );
    // Only the published structure is loaded, although it comes last in the answer.
    expect(loads(app).map(({ params }) => params['structureId'])).toEqual(['P']);
  });

  test('without a finished structure, no positions are requested', async () => {
    const app = await openList(BS_ALL_POSITIONS, {
      server: server => server.on('GET', StructurePath.paStructures, [aStructure({ status: 'GEN_IN_PROGRESS' })]),
    });
    await app.shows('Positions will appear here');
    expect(loads(app)).toEqual([]);
  });

  test("another structure starts on page 1 with one load, and never shows the earlier one's rows", async () => {
    const app = await openList(BS_ALL_POSITIONS, { server: twoStructures });
    await pressButton(app, '#paginate-next-page-btn');
    await vi.waitFor(() => expect(lastQuery(app)['page']).toBe('2'));

    // This answer never arrives, so rows still on the page could only be those of the earlier
    // structure.
    app.server.on('GET', PositionPath.list, () => new Promise(() => undefined));
    await chooseOption(app, 'South (Draft)');
    const asked = () => loads(app).map(({ params, query }) => params['structureId'] + query['page']);
    // Structure and page are joined: S12 is page 2 of S1, and S21 is page 1 of S2. An S22 would
    // mean that the page number was kept.
    await vi.waitFor(() => expect(asked()).toEqual(['S11', 'S12', 'S21']));
    expect(app.page.querySelectorAll('tr[bsPaPositionRow]')).toHaveLength(0);
  });

  test('the list follows the address when only its structure changes', async () => {
    const app = await openList(BS_ALL_POSITIONS, { server: twoStructures });
    // Kept while it has no query, so that the test can append its own.
    const address = app.url;
    await app.shows('Welder II');
    await app.open(`${address}?structure=S2&page=2`);
    // Page 2 of 25 rows each covers the positions 26 to 50.
    await app.shows(/South \(Draft\).*26-50 of 60/);
    await app.open(`${address}?structure=S1`);
    await app.shows(/North \(Published\).*1-25 of 60/);
    const asked = loads(app).map(({ params, query }) => params['structureId'] + query['page']);
    expect(asked).toEqual(['S11', 'S22', 'S11']);
  });

  test('a page that no longer exists gives way to the last one', async () => {
    const app = await openList(BS_ALL_POSITIONS, { server: twoStructures });
    const address = app.url;
    await app.shows('Welder II');
    // The server has rows for pages 1 to 3 only, but reports the total of 60 for each page, from
    // which the list works out the last one.
    app.server.on('GET', PositionPath.list, ({ query }: ReceivedRequest) => ({
      list: Number(query['page']) > 3 ? [] : [aPosition({ title: 'Welder III' })],
      totalCount: 60,
    }));
    await app.open(`${address}?structure=S2&page=9`);
    await app.shows('Welder III');
    // Page 9 is empty, and 60 positions at 25 a page end on page 3. No further request may follow.
    expect(loads(app).map(({ query }) => query['page'])).toEqual(['1', '9', '3']);
  });

  test('a removal that fails once another structure is shown is told, but not repeated by Refresh', async () => {
    const app = await openList(BS_ALL_POSITIONS, { server: twoStructures });
    // Does nothing until the deletion has been requested; only then does it become the function
    // that refuses it. The test therefore waits for the request before it goes on.
    let fail = () => undefined as void;
    app.server.on('POST', PositionPath.delete, () => new Promise(resolve => (fail = () => resolve(refusal(500)))));
    await remove(app, '1');
    await vi.waitFor(() => expect(deletions(app)).toEqual(['P1']));
    await chooseOption(app, 'South (Draft)');
    await vi.waitFor(() => expect(loads(app).at(-1)!.params['structureId']).toBe('S2'));
    // The refusal arrives while the list already shows S2, so it may appear in a toast but not as
    // an error with Refresh.
    fail();
    await vi.waitFor(() => expect(app.toasts.join()).toContain('Welder I'));
    await vi.waitFor(() => expect(app.page.textContent).not.toContain('Refresh'));
  });

  test('closing a position leads back to the same structure, page and filters', async () => {
    const app = await openList(BS_ALL_POSITIONS, { server: twoStructures });
    await chooseOption(app, 'South (Draft)');
    // Waits for each load in turn, so that the fourth one is known to hold the structure, the
    // filter and page 2 together.
    await vi.waitFor(() => expect(loads(app)).toHaveLength(2));
    await openDrawer(app);
    await pressShown('zuv-checkbox', 'Open');
    await app.find('zuv-checkbox.zuv-checkbox-checked, zuv-checkbox[checked], zuv-checkbox');
    await applyFilters(app);
    await vi.waitFor(() => expect(loads(app)).toHaveLength(3));
    await pressButton(app, '#paginate-next-page-btn');
    await vi.waitFor(() => expect(loads(app)).toHaveLength(4));
    const { params, query } = loads(app)[3];
    await vi.waitFor(() => expect(app.url).toContain('page=2'));

    const address = app.url;
    // Opens another page in between, so the choices have to come from the address when the list is
    // opened again.
    await app.open(`${NODE_URL}/P1/history/2020-01-01`);
    await app.open(address);
    await app.shows('26-50 of 60');
    // The fifth load has to ask for the same as the fourth. The count at the end rules out an
    // extra load with default values.
    expect(loads(app)[4]).toMatchObject({ params, query });
    expect([params['structureId'], query]).toMatchObject(['S2', { page: '2', status: 'OPEN' }]);
    expect(loads(app)).toHaveLength(5);
  });

  test('a long page of positions is rendered completely, with a button to open each', async () => {
    // The titles run from Welder 0 to Welder 24, so the last one on the page shows that rendering
    // has finished.
    const list = Array.from({ length: 25 }, (_, row) => aPosition({ positionId: `P${row}`, title: `Welder ${row}` }));
    const app = await openList(BS_ALL_POSITIONS, {
      server: server => server.on('GET', PositionPath.list, { list, totalCount: 60 }),
    });
    await app.shows('Welder 24');
    await vi.waitFor(() => expect(app.page.querySelectorAll('zuv-button.zuv-table-row-button')).toHaveLength(25));
  });

  test('a failed download shows an error', async () => {
    const app = await openList(BS_ALL_POSITIONS, {
      server: server => server.on('GET', PositionPath.download, refusal(500)),
    });
    await app.shows('Welder II');
    await app.press('Download positions');
    await app.shows('couldn’t be downloaded');
  });

  test('users who leave the page during a download still get the file', async () => {
    let answer!: (file: Blob) => void;
    // The test settles this promise itself, which keeps the download running while the user leaves
    // the page.
    const file = new Promise<Blob>(resolve => (answer = resolve));
    const app = await openList(BS_ALL_POSITIONS, {
      server: server => server.on('GET', PositionPath.download, () => file),
    });
    // Takes the place of the real saving, so that no file is written and the call can be counted.
    const save = vi.spyOn(app.get(FileSaverService), 'save').mockResolvedValue(false);
    await app.shows('Welder II');
    await app.press('Download positions');
    await vi.waitUntil(() => app.server.requests('GET', PositionPath.download).length);
    // Leaves the page before the file arrives; a download tied to the life of the component would
    // be lost here.
    await app.get(Router).navigateByUrl('/home');
    answer(new Blob(['Welder']));
    await vi.waitFor(() => expect(save).toHaveBeenCalledOnce());
  });
});

test('the history shows a move with both paths, dates by the calendar year, and filters by kind', async () => {
  // 30 December 2024 belongs to week 1 of 2025, so a format with the year of the week instead of
  // the calendar year would show 2025. The effective date lies in another year than the heading
  // and therefore needs its own year.
  const record = (changeEventType: string, detail: object) => ({
    positionHistoryId: changeEventType,
    header: { createdDate: '2024-12-30T10:15:00' },
    metaData: { changeEventType, effectiveDate: '2025-01-06' },
    detail,
  });
  const recordDetails = [
    record('ASSIGN_EMPLOYEES', { employees: 'Ada Moreno (1)' }),
    record('MOVE_POSITION', { currentPositionPath: 'North/New', previousPositionPath: 'North/Old' }),
  ];
  const app = await openList(BS_POSITIONS_HISTORY, {
    params: { ...PLACE, positionId: 'P1', effectiveDate: '2020-01-01' },
    server: server => server.on('GET', PositionPath.historyYears, [2024]).on('GET', PositionPath.history, refusal(500)),
  });
  await app.shows(SNAG);
  // A failed request must not look like a position without a history.
  expect(app.text()).not.toContain('No history found');

  const history = { title: 'Welder I', positionNumber: '101', historyRecords: [{ year: '2024', recordDetails }] };
  app.server.on('GET', PositionPath.history, history);
  await app.press('Refresh');
  await app.shows('North / Plant / Welder / Welder I');
  await app.shows(/December, 30 2024 10:15:00.*January 6, 2025.*Ada Moreno.*North \/ New.*North \/ Old/);

  const asked = () => app.server.requests('GET', PositionPath.history).at(-1)!.query;
  await openDrawer(app);
  await pressShown('zuv-checkbox', 'Position moved');
  await app.find('zuv-chip');
  await applyFilters(app);
  // An exact comparison: before a year is chosen, none may be sent.
  await vi.waitFor(() => expect(asked()).toEqual({ events: 'MOVE_POSITION' }));
  await chooseOption(app, '2024');
  // The year is added to the kind of change that was chosen before and does not replace it.
  await vi.waitFor(() => expect(asked()).toEqual({ events: 'MOVE_POSITION', year: '2024' }));
});
