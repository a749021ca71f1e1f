/*
 * Drives the position add, edit and move forms in a real browser against a fake gateway, and
 * checks the requests sent, the address reached and the messages shown. A test opens a page
 * through openForm, which registers default answers and then the test's own, so the later
 * registration has to win. The helpers then act as a user would: they wait for a visible, enabled
 * element, click it or fill it in, and wait for dialogs to close before the next step. Tests
 * replace answers on app.server between two saves to play failures, lost responses and changes by
 * other users. Afterwards they read back the POST bodies in the order they were sent.
 */
import { Location } from '@angular/common';
import { Router } from '@angular/router';
import { Reply, refusal, type TestApp, type FakeGateway, type ReceivedRequest } from '@tovira/testing';
import { addDays, isoDay } from '@tovira/ui/formats/local-days';
import {
  BS_POSITIONS_ADD,
  BS_POSITIONS_EDIT,
  BS_POSITIONS_MOVE,
  PositionPath,
  PositionsPermission,
  StructurePath,
  StructureRulesService,
  TenantFeature,
  type EmployeeAssignment,
  type LocalisedPositionSavePayload,
  type PositionSavePayload,
} from '../core';
import { openStructurePage, type StructureSituation } from '../testing';

/**
 * Forty days after the day of the run, so it stays in the future whenever the tests run. The
 * fixtures' dates in 2020 stay in the past in the same way.
 */
const LATER = isoDay(addDays(new Date(), 40));
const JOB = { jobOrgUnitId: 'J1', jobCode: 'AN', jobTitle: 'Analyst' };
const SAVED = { positionId: 'P1' };
const PLACE = { structureId: 'S1', parentStructureNodeId: 'N1' };
/**
 * Gives E1 to E3 with the numbers 17 to 19. Ada and Ben have a full share free, while Cy has 0.25,
 * which is what remains beside the 0.75 he holds in POSITION.
 */
const [ADA, BEN, CY] = ['Ada', 'Ben', 'Cy'].map((employeeName, index) => ({
  employeeId: `E${index + 1}`,
  employeeNumber: `${index + 17}`,
  employeeName,
  jobType: 'Primary',
  availableFte: index === 2 ? 0.25 : 1,
}));
/**
 * Spread into the position and into both of its translations, so expected bodies can be built from
 * the same values and a test overrides just the field it is about.
 */
const TEXTS = { description: '', alternatePositionNumber: '', reason: '100', reasonDescription: '' };
/**
 * Cy's 0.75 equals the position's whole FTE, but his status is APPROVED, not ACTIVE. Whether he
 * counts therefore decides if one more employee over-staffs the position, and several tests below
 * rest on that.
 */
const POSITION = {
  ...SAVED,
  ...TEXTS,
  positionNumber: '101',
  jobStructureNodeId: 'N2',
  jobOrgUnitId: JOB.jobOrgUnitId,
  title: 'Clerk',
  fte: 0.75,
  statusCode: 'ACTIVE',
  effectiveDate: '2020-03-01',
  positionCreationDate: '2020-01-01',
  employees: [
    {
      employeeId: CY.employeeId,
      employeeFirstName: 'Cy',
      employeeFte: 0.75,
      availableFte: '0.25',
      positionEmployeeStatusCode: 'APPROVED',
    },
  ],
  translations: [
    { ...TEXTS, title: 'Clerk', localeCode: 'en-US' },
    { ...TEXTS, title: 'Commis', description: 'Temps partiel', localeCode: 'fr-CA' },
  ],
};
/**
 * In contrast to Cy in POSITION, Ben is ACTIVE: he holds his 0.5 today. Tests put him into the
 * server's answer to tell present holders from pending ones.
 */
const BY_BEN = {
  employeeId: BEN.employeeId,
  employeeName: 'Ben',
  employeeFte: 0.5,
  positionEmployeeStatusCode: 'ACTIVE',
};
/**
 * The id is built from the name, so unit('Group') gives id-Group. The move test expects these ids
 * in its request.
 */
const unit = (orgUnitName: string) => ({ orgUnitId: `id-${orgUnitName}`, orgUnitCode: orgUnitName, orgUnitName });
/**
 * Builds one result per employee: assigned('SUCCESS', 'FAILED') is an answer in which the second
 * of two was refused although the request itself succeeded.
 */
const assigned = (...statuses: string[]) => ({ employeeResponse: statuses.map(status => ({ status })) });

/**
 * Registers an answer for the requests of a form that works without trouble, so that a test states
 * just what differs. Incumbents depend on the date: nobody before LATER, Cy from then on. ISO days
 * compare correctly as strings.
 */
function playPositions(server: FakeGateway): void {
  server
    .on('GET', PositionPath.nodeSummary, { result: { name: 'Alpha', path: 'Group/Alpha' } })
    .on('GET', PositionPath.jobs, [JOB])
    .on('GET', PositionPath.eligibleEmployees, [ADA, BEN, CY])
    .on('GET', PositionPath.list, { list: [], totalCount: 0 })
    .on('GET', PositionPath.incumbents, ({ params }: ReceivedRequest) => (params['effectiveDate'] < LATER ? [] : [CY]))
    .on('GET', PositionPath.position, POSITION)
    .on('GET', PositionPath.localisedPosition, POSITION)
    .on('GET', PositionPath.locations, [unit('NYC-Downtown')])
    .on('GET', PositionPath.groupedOrgUnits, {
      groupedOrgUnits: [
        { orgTypeCode: 'COMP', orgUnits: [unit('Alpha')] },
        { orgTypeCode: 'MAST', orgUnits: [unit('Group')] },
      ],
    })
    .on('POST', PositionPath.createJobNode, { id: 'N2' })
    .on('POST', PositionPath.assignEmployees, assigned('SUCCESS'))
    .on('POST', PositionPath.versionStatus, { showPopup: false });
  for (const path of [
    PositionPath.create,
    PositionPath.createLocalised,
    PositionPath.update,
    PositionPath.updateLocalised,
  ])
    server.on('POST', path, SAVED);
}

/**
 * Opens the route with the fixture's ids and returns the app together with a wait for the usual
 * end of a save. Rights and features come from the situation, whereas params and server are set
 * after the spread and so replace what it holds.
 */
async function openForm(route: string, situation: StructureSituation = {}) {
  // A new position starts below the parent node N1, since its job may not have a node yet. The
  // edit and move forms start at the job's node N2.
  const app = await openStructurePage(route, {
    ...situation,
    params: { ...PLACE, ...SAVED, structureNodeId: route === BS_POSITIONS_ADD ? 'N1' : 'N2', jobOrgUnitId: 'J1' },
    // The defaults must come first. In the other order they would replace the answers a test has
    // registered for the same method and path.
    server: server => {
      playPositions(server);
      situation.server?.(server);
    },
  });
  // The address contains N2, so for a new position this also proves that the form has learned the
  // id of the job's node.
  const leaves = () => vi.waitFor(() => expect(app.url).toBe('/bss-hub/structures/S1/nodes/N1/N2/positions'));
  return { app, leaves };
}

/**
 * Lists the bodies in sending order, so a test can tell the first try from the second by index.
 * The Body type is just asserted, not checked at run time.
 */
const sent = <Body>(app: TestApp, path: string) => app.server.requests<Body>('POST', path).map(({ body }) => body);

/** Dialogs are outside the page element. */
const shown = <Found extends HTMLElement>(selector: string, text = '') =>
  vi.waitUntil(() =>
    [...document.querySelectorAll<Found & { disabled?: boolean }>(selector)].find(
      element => element.checkVisibility() && !element.disabled && element.textContent.includes(text),
    ),
  );

/**
 * Finds the button by part of its text and waits until it is visible and enabled, so a label that
 * is missing or stays disabled ends in a timeout instead of a click without effect.
 */
async function press(label: string): Promise<void> {
  const button = await shown('pla-form zuv-button.hydrated', label);
  // A button that has just been enabled ignores clicks until it has been rendered again.
  await vi.waitUntil(() => button.shadowRoot!.querySelector('button:enabled'));
  button.click();
}

/**
 * The text is matched as a part, so 'Leave' would also match a longer label. The first visible
 * match gets the click.
 */
const answer = async (label: string) => (await shown('ion-alert button', label)).click();
/**
 * Succeeds when no match is visible, whether the elements were removed or just hidden. It also
 * succeeds at once if they have not appeared yet, so wait for them first where that matters.
 */
const closed = (selector: string) =>
  vi.waitUntil(() => ![...document.querySelectorAll(selector)].some(element => element.checkVisibility()));

/**
 * Setting value from a script fires no event, so the input event is sent by hand. It has to bubble
 * to reach listeners on the elements around the native input.
 */
async function type(selector: string, value: string): Promise<void> {
  const field = await shown<HTMLInputElement>(`${selector} input:not([type=hidden])`);
  field.value = value;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/**
 * Sets the value on the zuv-input component itself, not on its inner input as type does, and waits
 * for the hydrated class first.
 */
async function takeEffect(day: string): Promise<void> {
  (await shown<HTMLZuvInputElement>('[data-field=effectiveDate] zuv-input.hydrated')).value = day;
}

/**
 * Waits at the end until the sheet has gone. Otherwise the next call could find a button of the
 * old sheet, which is still visible while it closes.
 */
async function choose(field: string, label: string): Promise<void> {
  (await shown(`[data-field=${field}] pla-select`)).click();
  (await shown('ion-action-sheet button', label)).click();
  await closed('ion-action-sheet');
}

/** Checks an employee, or unchecks them. */
async function check(name: string): Promise<void> {
  // Marks the row with the name, so that later selectors can address its checkbox and its share
  // field directly. The mark sits on the element and is lost if the row is drawn anew.
  const row = await shown('ion-modal tbody tr', name);
  row.dataset['name'] = name;
  (await shown(`[data-name="${name}"] zuv-checkbox-icon.hydrated`)).click();
}

/**
 * Relies on the mark that check has put on the row, so the two steps can't be swapped. The share
 * stays a string, which lets tests enter '0,5', '.5' or nothing.
 */
async function tick(name: string, share: string): Promise<void> {
  await check(name);
  await type(`[data-name="${name}"] zuv-input`, share);
}

/**
 * With an empty record this opens the dialog and confirms it unchanged. It waits for the dialog to
 * close, so it can't be used where Done leads to a question or an error.
 */
async function assign(shares: Record<string, string>): Promise<void> {
  await press('Add employees');
  // The rows are handled one after the other, which also fixes the order in which the employees
  // are checked.
  for (const [name, share] of Object.entries(shares)) await tick(name, share);
  await press('Done');
  await closed('ion-modal');
}

describe('adding', () => {
  // Three saves get one step further each time: the first makes the job's node and fails at the
  // position, the second creates the position and fails at the employees, and the third sends just
  // the employees.
  test('Save repeats only the step that failed, and the positions page shows which employee was refused', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_ADD, {
      server: server =>
        server.on('POST', PositionPath.create, refusal(500)).on('POST', PositionPath.assignEmployees, refusal(500)),
    });
    await type('[data-field=positionName]', 'Clerk');
    await type('[data-field=fte]', '1,25');
    // The shares add up to 1, below the FTE of 1.25, so Done closes the dialog without asking
    // about over-staffing.
    await assign({ Ada: '0.5', Ben: '.5' });
    await app.shows('17 - Ada (0.5) (P)');
    await press('Save');
    await app.shows('hit a snag');
    app.server.on('POST', PositionPath.create, SAVED);
    await press('Save');
    await app.shows('The position was created');
    // The request succeeds now, but one of its two results is a failure. The form must still
    // leave, and the message belongs on the page that follows.
    app.server.on('POST', PositionPath.assignEmployees, assigned('SUCCESS', 'FAILED'));
    await press('Save');
    await leaves();

    // The node was made by the first save, so a second request here would mean that a finished
    // step was repeated.
    expect(sent(app, PositionPath.createJobNode)).toEqual([{ parentStructureNodeId: 'N1', orgUnitId: 'J1' }]);
    const body = { ...TEXTS, reason: null, title: 'Clerk', fte: 1.25, statusCode: 'ACTIVE', jobStructureNodeId: 'N2' };
    // Two bodies, one refused and one accepted. The comma in '1,25' must have become the number
    // 1.25, and both must name the node N2 from the first step.
    expect(sent(app, PositionPath.create)).toMatchObject([body, body]);
    expect(sent(app, PositionPath.assignEmployees)).toHaveLength(2);
    await app.shows('One of the employee association failed');
  });

  // A 504 leaves open whether the position was made. The default list is empty, so after the first
  // try there is nothing to confirm it.
  test('a position is not created twice when the response to the first try was lost', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_ADD, {
      server: server => server.on('POST', PositionPath.create, refusal(504)),
    });
    await type('[data-field=positionName]', 'Clerk');
    await press('Save');
    await app.shows('couldn’t confirm');
    // Takes job code, FTE and title from the request itself, so the entry that is put in the list
    // below agrees with what the form sent.
    const [{ jobCode, fte, title }] = sent(app, PositionPath.create) as PositionSavePayload[];
    const effectivePeriod = { start: '2020-01-01', end: null };
    const made = { ...PLACE, ...SAVED, jobCode, fte, title, effectivePeriod, employeeCount: 0 };
    // From here the list contains the position, as if the first request had succeeded after all.
    // Try again has to recognise it and finish without a second POST.
    app.server.on('GET', PositionPath.list, { list: [made], totalCount: 1 });
    await press('Try again');
    await leaves();
    expect(app.toasts).toEqual(['The position was created.']);
    expect(sent(app, PositionPath.create)).toHaveLength(1);
  });

  // Here the node list already contains a node for unit J1 below N1. The form has to take its id
  // N2 and go on, so a single press of Save is enough.
  test('saving goes on with the job’s node if that was made although its response was lost', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_ADD, {
      server: server =>
        server
          .on('POST', PositionPath.createJobNode, refusal(504))
          .on('GET', StructurePath.nodes, [{ id: 'N2', unitId: 'J1', parentNodeId: 'N1' }]),
    });
    await type('[data-field=positionName]', 'Clerk');
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.createJobNode)).toHaveLength(1);
    expect(sent(app, PositionPath.create)).toMatchObject([{ jobStructureNodeId: 'N2' }]);
  });

  test.each([
    { title: 'a 201 with the id', response: new Reply(201, SAVED), path: 'nodes/N1/N2/positions' },
    { title: 'a 204', response: () => undefined, path: 'tree' },
  ])('$title means created, and the position is not created again', async ({ response, path }) => {
    const { app } = await openForm(BS_POSITIONS_ADD, {
      rights: { [PositionsPermission.canCreateJobNode]: false },
      server: server => server.on('POST', PositionPath.create, response),
    });
    // The title is the one field these tests fill in. The rest of the form must be valid as it
    // opens, or Save would send nothing.
    await type('[data-field=positionName]', 'Clerk');
    await press('Save');
    // With the id the user ends at the positions of the job's node. An empty answer gives no id to
    // go on with, so the tree is expected instead, but still with the message of success.
    await vi.waitFor(() => expect(app.url).toBe(`/bss-hub/structures/S1/${path}`));
    expect(app.toasts).toEqual(['The position was created.']);
    expect(sent(app, PositionPath.create)).toHaveLength(1);
  });

  // With all features on, the form uses the localised request, and the date in the future turns
  // the status into PROPOSED.
  test('the reason "other" requires details, and untranslated texts are sent under the default locale', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_ADD, {
      features: Object.values(TenantFeature),
      rights: { [PositionsPermission.canCreateJobNode]: false },
    });
    await takeEffect(LATER);
    await choose('changeReason', 'Others');
    await type('[data-field=positionName]', 'Clerk');
    await press('Save');
    // The first Save must stop at the empty details. Waiting for the message also makes sure that
    // this attempt is over before the field is filled in.
    await vi.waitFor(() => expect(app.text('[data-field=changeDetails]')).toContain('Required'));
    await type('[data-field=changeDetails]', 'New plant');
    await press('Save');
    await leaves();

    // Without the right to create job nodes the form must leave that step out, yet the position is
    // still created.
    expect(sent(app, PositionPath.createJobNode)).toEqual([]);
    expect(sent(app, PositionPath.createLocalised)).toMatchObject([
      {
        effectiveDate: LATER,
        statusCode: 'PROPOSED',
        translations: [{ localeCode: 'en-US', title: 'Clerk', reason: 'Others', reasonDescription: 'New plant' }],
      },
    ]);
  });
});

// Each row names the route, the step that is held back and the step that must follow it. Adding
// makes the node before the position, and editing saves the employees before the position.
test.each([
  [BS_POSITIONS_ADD, PositionPath.createJobNode, PositionPath.create],
  [BS_POSITIONS_EDIT, PositionPath.assignEmployees, PositionPath.update],
])(
  '%s: if the user leaves during %s, nothing is lost, and the next form gets only its own answer',
  async (route, first, last) => {
    // The executor of a promise runs at once, so answerFirst is set before it is used. Until it is
    // called, the request of the first step stays open.
    let answerFirst!: (answer: object) => void;
    const firstAnswer = new Promise<object>(resolve => (answerFirst = resolve));
    const { app } = await openForm(route, {
      server: server =>
        server
          .on('POST', first, () => firstAnswer)
          .on('POST', last, ({ body }: ReceivedRequest<PositionSavePayload>) =>
            body!.title === 'Baker' ? refusal(500) : SAVED,
          ),
    });
    const form = app.url;
    await type('[data-field=positionName]', 'Senior clerk');
    await assign({ Ada: '0.5' });
    await press('Save');
    // Leaving before the request is out would test something else, as there would be no save in
    // progress yet.
    await vi.waitUntil(() => sent(app, first).length);
    (await shown('pla-form [data-automation=form-dismiss]')).click();
    await answer('Leave');
    await vi.waitUntil(() => app.url !== form);

    // `app.open` would wait for the first response.
    await app.get(Router).navigateByUrl(form);
    await type('[data-field=positionName]', 'Baker');
    // The second form saves while the first is still waiting. When adding, both forms then wait
    // for the same held answer.
    await press('Save');
    // One object serves both rows: the id answers the creation of the node, and employeeResponse
    // answers the assignment.
    answerFirst({ id: 'N2', ...assigned('SUCCESS') });
    await app.shows('hit a snag');
    // Baker is refused and reports that in the open form, so the single toast must come from the
    // save that went on after its form was left.
    await vi.waitFor(() => expect(app.toasts).toHaveLength(1));

    // The two saves may reach the last step in either order, so the order is not checked.
    expect(sent<PositionSavePayload>(app, last).map(({ title }) => title)).toEqual(
      expect.arrayContaining(['Senior clerk', 'Baker']),
    );
    // The toast has to name the position, because the user is looking at another form by then.
    // That form must also stay open.
    expect(app.toasts[0]).toMatch(/^Senior clerk: The position was (created|saved)/);
    expect(app.url).toBe(form);
  },
);

// The inactive row matters most: going back to today must restore Inactive, and not just fall back
// to Active.
test.each([
  [BS_POSITIONS_EDIT, 'INACTIVE', 'Inactive'],
  [BS_POSITIONS_EDIT, 'ACTIVE', 'Active'],
  [BS_POSITIONS_ADD, '', 'Active'],
])(
  '%s: a position that is %s is proposed on a later date, and %s again on today’s',
  async (route, statusCode, status) => {
    await openForm(route, {
      features: [TenantFeature.effectiveDating],
      server: server => server.on('GET', PositionPath.position, { ...POSITION, statusCode }),
    });
    const shows = async (text: string) => {
      const field = await shown<HTMLZuvTextareaElement>('[data-field=positionStatus] zuv-textarea');
      await vi.waitFor(() => expect(field.value).toBe(text));
    };
    // The form must show its own status before the date changes. Otherwise the later checks could
    // pass or fail on a value that was still loading.
    await shows(status);
    await takeEffect(LATER);
    await shows('Proposed');
    await takeEffect(isoDay());
    await shows(status);
  },
);

test('a letter in the position’s FTE is undone', async () => {
  await openForm(BS_POSITIONS_ADD);
  const field = await shown<HTMLInputElement>('[data-field=fte] input');
  // A key event made by a script enters no text, so the value is set separately. The form must
  // turn '1x' back into '1'.
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'x', bubbles: true }));
  field.value = '1x';
  field.dispatchEvent(new Event('input', { bubbles: true }));
  await vi.waitFor(() => expect(field.value).toBe('1'));
});

describe('choosing employees', () => {
  // Ada's 0.5 and Ben's 0.6 make 1.1 and are reported as 0.1 too many, so the new position has an
  // FTE of 1. In binary 1.1 - 1 is slightly more than 0.1, so the text needs rounding.
  test('checked rows that the search hides are kept, and over-staffing must be confirmed', async () => {
    const { app } = await openForm(BS_POSITIONS_ADD);
    await press('Add employees');
    await tick('Ada', '0,5');
    await tick('Ben', '0.6');
    // The search must find Ben in spite of the quotation marks and the small letter.
    await type('ion-modal zuv-searchbar', '"ben"');
    // Done must be pressed after Ada's row has gone, or the test would not show that a hidden
    // choice is kept.
    await closed('[data-name=Ada]');
    await press('Done');
    await answer('Confirm');
    await closed('ion-modal');
    await app.shows('Overstaffed by: 0.1');
    await vi.waitFor(() => expect(app.text('zuv-chip-group')).toMatch(/Ada \(0\.5\).*Ben \(0\.6\)/));
  });

  // Covers an empty share, zero, three decimals and too much. 0.125 would fit into the free 0.25,
  // so it is refused for its form and not for its size.
  test.each(['', '0', '0.125', '0.26'])(
    'a share of "%s" is refused where 0.25 is free, and the X drops it',
    async share => {
      const { app } = await openForm(BS_POSITIONS_ADD);
      await press('Add employees');
      await tick('Cy', share);
      await press('Done');
      await app.shows('Employee FTE is a mandatory field');
      (await shown('ion-modal [data-automation=form-dismiss]')).click();
      await answer('Discard');
      await closed('ion-modal');
      await press('Add employees');
      // Opening the dialog again shows whether the discarded choice is really gone. As nothing is
      // checked now, the X must close it without a question.
      await shown('ion-modal', 'Selected: 0');
      (await shown('ion-modal [data-automation=form-dismiss]')).click();
      await closed('ion-modal');
      await app.shows('No employees are assigned');
    },
  );

  test('of many employees only the first are drawn, but "Select all" and the check of the shares count all', async () => {
    // The padded numbers give every clerk a name of equal length, so the search for 199 matches
    // one row and 'Clerk 000' is found as the first.
    const many = Array.from({ length: 200 }, (_, index) => {
      const number = String(index).padStart(3, '0');
      return { ...ADA, employeeId: `E${number}`, employeeNumber: number, employeeName: `Clerk ${number}` };
    });
    await openForm(BS_POSITIONS_ADD, { server: server => server.on('GET', PositionPath.eligibleEmployees, many) });
    const rows = () => document.querySelectorAll('ion-modal tbody tr').length;
    await press('Add employees');
    await shown('ion-modal tbody tr', 'Clerk 000');
    // The bound is loose on purpose of the check: it tells a part of the 200 rows from all of
    // them, without fixing how many are drawn.
    expect(rows()).toBeLessThan(100);

    // Sends the menu's change event directly, without opening the menu. A missing menu makes this
    // throw.
    const chooseInMenu = (value: string) =>
      document
        .querySelector('ion-modal zuv-menu')!
        .dispatchEvent(new CustomEvent('zuvMenuChanged', { detail: { value } }));
    chooseInMenu('select');
    await shown('ion-modal', 'Selected: 200');
    chooseInMenu('deselect');
    await shown('ion-modal', 'Selected: 0');

    await type('ion-modal zuv-searchbar', '199');
    // Waits until the search has left a single row, so that the next step works on the filtered
    // list.
    await closed('ion-modal tbody tr:nth-child(2)');
    await tick('Clerk 199', '0');
    // The share of 0 must be refused. The second row coming back shows that the list is no longer
    // filtered, and the faulty row must now be the first although it is number 199.
    await press('Done');
    await shown('ion-modal tbody tr:nth-child(2)');
    expect((await shown('ion-modal tbody tr')).textContent).toContain('Clerk 199');

    // Has to be counted before scrolling, as the check below compares the two numbers.
    const drawn = rows();
    await document.querySelector<HTMLIonContentElement>('ion-modal ion-content')!.scrollToBottom();
    await vi.waitFor(() => expect(rows()).toBeGreaterThan(drawn));
  });
});

describe('editing', () => {
  // The first save has its employees answered, with both refused, and then fails at the position.
  // The result of the employees must not be announced until the second save has succeeded.
  test('employees are saved first, all saved locales are kept, and a failed update shows no success message', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.localization],
      server: server =>
        server
          .on('POST', PositionPath.updateLocalised, refusal(500))
          .on('POST', PositionPath.assignEmployees, assigned('FAILED', 'FAILED')),
    });
    await type('[data-field=positionName]', 'Senior clerk');
    // The pending assignment doesn't count. Otherwise this would over-staff the position.
    await assign({ Ada: '0.75' });
    await press('Save');
    await app.shows('hit a snag');
    expect(app.toasts).toEqual([]);
    app.server.on('POST', PositionPath.updateLocalised, SAVED);
    await press('Save');
    await leaves();

    // The request holds the complete list and not just the change: Cy, who was there before, comes
    // first and Ada after him, both with 0.75.
    expect(sent(app, PositionPath.assignEmployees)[0]).toEqual({
      positionId: 'P1',
      employees: ['E3', 'E1'].map(employeeId => ({ employeeId, employeeFte: 0.75 })),
    });
    // Index 1 is the second, successful try. The new title goes into the en-US entry alone, and
    // the French one is sent back as it was stored.
    expect(sent<LocalisedPositionSavePayload>(app, PositionPath.updateLocalised)[1].translations).toEqual([
      { ...POSITION.translations[0], title: 'Senior clerk' },
      POSITION.translations[1],
    ]);
    await app.shows('Position updated successfully. Employee association has failed.');
  });

  // The user has changed the title and added Ada. Everything else must come from what the server
  // holds at the time of saving, not from what the form loaded.
  test('what somebody else has changed since the form opened stays', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT);
    await type('[data-field=positionName]', 'Senior clerk');
    await assign({ Ada: '0.25' });
    // Cy has been removed, and Ben was added.
    const latest = { ...POSITION, fte: 2, description: 'At night', employees: [BY_BEN] };
    // Replaces the answer after the form has loaded, which plays a change by another user in
    // between.
    app.server.on('GET', PositionPath.position, latest);
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.update)).toMatchObject([{ title: 'Senior clerk', fte: 2, description: 'At night' }]);
    // Ben comes from the latest data and Ada from the user. Cy must not return, although he was in
    // the list when the form opened.
    expect(sent(app, PositionPath.assignEmployees)).toMatchObject([
      { employees: [{ employeeId: 'E2', employeeFte: 0.5 }, { employeeId: 'E1' }] },
    ]);
  });

  test('an employee who is removed again after the position was refused doesn’t stay assigned', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      server: server => server.on('POST', PositionPath.update, refusal(500)),
    });
    // Lets the fake server remember: once employees are assigned, the position is read with
    // exactly those. So Ada is stored after the first save even though the position itself is
    // refused.
    app.server.on('POST', PositionPath.assignEmployees, ({ body }: ReceivedRequest<EmployeeAssignment>) => {
      app.server.on('GET', PositionPath.position, { ...POSITION, employees: body!.employees });
      return assigned('SUCCESS');
    });
    await type('[data-field=positionName]', 'Senior clerk');
    await assign({ Ada: '0.25' });
    await press('Save');
    await app.shows('hit a snag');
    app.server.on('POST', PositionPath.update, SAVED);
    await press('Add employees');
    // Ada is already checked, so this click unchecks her.
    await check('Ada');
    await press('Done');
    await closed('ion-modal');
    await press('Save');
    await leaves();
    // The second request must be sent without Ada to take back the first. Comparing with the data
    // from the opening of the form would find no change and leave her assigned.
    expect(
      sent<EmployeeAssignment>(app, PositionPath.assignEmployees).map(({ employees }) =>
        employees.map(({ employeeId }) => employeeId),
      ),
    ).toEqual([['E3', 'E1'], ['E3']]);
  });

  test('employees of a planned version change on its first day, and a planned share doesn’t replace the present one', async () => {
    // Ben appears twice, with 0.5 at present and 1 as planned.
    const [now, planned] = [0.5, 1].map((employeeFte, index) => ({
      employeeId: BEN.employeeId,
      employeeName: 'Ben',
      employeeFte,
      positionEmployeeStatusCode: index ? 'APPROVED' : 'ACTIVE',
    }));
    const saveWith = async (effectiveDate: string) => {
      // The planned entry comes first, so simply taking Ben's last or first entry would fail one
      // of the two cases below. The FTE of 2 leaves room for Ada in both.
      const position = { ...POSITION, fte: 2, effectiveDate, employees: [planned, now] };
      const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
        server: server => server.on('GET', PositionPath.position, position),
      });
      await assign({ Ada: '0.25' });
      await press('Save');
      await leaves();
      // The day is read from the request's params, and Ben's share from its body.
      const [{ params, body }] = app.server.requests<EmployeeAssignment>('POST', PositionPath.assignEmployees);
      return { day: params['effectiveDate'], ben: body.employees.find(one => one.employeeId === BEN.employeeId) };
    };
    const ben = { employeeId: BEN.employeeId };
    // The version began in the past, so the change applies from today and keeps the 0.5. In the
    // next case the version starts at LATER, so that day is sent, with the planned share of 1.
    expect(await saveWith('2020-03-01')).toEqual({ day: isoDay(), ben: { ...ben, employeeFte: 0.5 } });
    expect(await saveWith(LATER)).toEqual({ day: LATER, ben: { ...ben, employeeFte: 1 } });
  });

  // The version itself starts at LATER, so Cy's approved 0.75 counts in it and fills it. For a
  // version that is already valid his pending share would not count.
  test('employees who start with a planned version count in it, and their shares can be changed', async () => {
    const position = { ...POSITION, effectiveDate: LATER };
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      server: server => server.on('GET', PositionPath.position, position),
    });
    await press('Add employees');
    await app.shows(/FTE: 0.75 of 0.75/);
    // Sets the mark by hand instead of calling check, because Cy is already checked and a click
    // would remove him.
    (await shown('ion-modal tbody tr', 'Cy')).dataset['name'] = 'Cy';
    // Cy can have 1 at most: the 0.75 he holds and the 0.25 he has free. That is valid for him but
    // more than the position's 0.75, hence the question after Done.
    await type('[data-name=Cy] zuv-input', '1');
    await press('Done');
    await answer('Confirm');
    await closed('ion-modal');
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.assignEmployees)).toMatchObject([
      { employees: [{ employeeId: 'E3', employeeFte: 1 }] },
    ]);
  });

  // The position has English texts only. Changing the FTE must send those alone, and entering a
  // title must add a French entry beside them.
  test('a user who reads French neither overwrites English texts nor saves them as French ones', async () => {
    const [english] = POSITION.translations;
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.localization],
      server: server =>
        server.on('GET', PositionPath.localisedPosition, { ...POSITION, translations: [english], employees: [] }),
    });
    const form = app.url;
    // Leaves the form before the language is switched, so that each form opened in the loop starts
    // with French.
    await app.open('/bss-hub/structures');
    app.get(StructureRulesService).setLocaleDataForTenant({ language: 'fr', localeCode: '' });
    for (const [field, value] of [
      ['fte', '2'],
      ['positionName', 'Commis'],
    ]) {
      await app.open(form);
      await type(`[data-field=${field}]`, value);
      await press('Save');
      await leaves();
    }
    // One list per save. The first has no French entry, which shows that the English title was not
    // copied into one. In the second, the language fr has led to fr-CA.
    expect(
      sent<LocalisedPositionSavePayload>(app, PositionPath.updateLocalised).map(({ translations }) => translations),
    ).toEqual([[english], [english, { ...TEXTS, title: 'Commis', localeCode: 'fr-CA' }]]);
  });

  // The title has 60 characters, and the reason is Others with empty details, which a user could
  // not save when entering it. Neither was touched, so neither may block the new FTE.
  test('saved texts that are too long, and fields that the server leaves out, don’t prevent other changes', async () => {
    // Takes the two dates out, so the server's answer has no such fields. The form must then send
    // today as the effective date.
    const { effectiveDate: _date, positionCreationDate: _created, ...position } = POSITION;
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      server: server =>
        server.on('GET', PositionPath.position, { ...position, title: 'x'.repeat(60), reason: 'Others' }),
    });
    await type('[data-field=fte]', '2');
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.update)).toMatchObject([{ fte: 2, effectiveDate: isoDay(), reason: 'Others' }]);
  });

  // The entered '0,75' equals the stored 0.75 and must reach the server as that number.
  test('a saved FTE below 1 is valid with a decimal comma', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT);
    await type('[data-field=positionName]', 'Senior clerk');
    await type('[data-field=fte]', '0,75');
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.update)).toMatchObject([{ fte: 0.75 }]);
  });

  test('a later date offers the version that is valid then, and saves a proposed one based on it', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.effectiveDating],
      server: server => server.on('POST', PositionPath.versionStatus, { showPopup: true }),
    });
    // Waits until the first version is loaded. If the answer were swapped earlier, the form could
    // open with Head clerk and the offer would prove nothing.
    await app.shows('Analyst (AN)');
    app.server.on('GET', PositionPath.position, { ...POSITION, title: 'Head clerk', effectiveDate: '2021-01-01' });
    await takeEffect(LATER);
    await answer('Yes, Get the latest data');
    const name = await app.find<HTMLZuvInputElement>('[data-field=positionName] zuv-input');
    await vi.waitUntil(() => name.value === 'Head clerk');
    await press('Save');
    await leaves();

    // The question about versions is asked with the old title and the new date, so it was sent
    // before the offered data replaced the form's.
    expect(sent(app, PositionPath.versionStatus)).toMatchObject([{ title: 'Clerk', effectiveDate: LATER }]);
    expect(sent(app, PositionPath.update)).toMatchObject([
      { positionId: 'P1', title: 'Head clerk', effectiveDate: LATER, statusCode: 'PROPOSED' },
    ]);
    // Taking over another version is no change of employees, so no assignment may be sent.
    expect(sent(app, PositionPath.assignEmployees)).toEqual([]);
  });

  // The server holds the same later version with an FTE of 2 in both cases. If it was not offered,
  // its 2 must survive the save; if the user declined it, the form's 0.75 replaces it.
  test.each([
    { title: 'what somebody else has saved for the same date meanwhile stays', isOffered: false, fte: 2 },
    { title: 'a version that the user was offered and didn’t want is replaced', isOffered: true, fte: 0.75 },
  ])('$title', async ({ isOffered, fte }) => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.effectiveDating],
      server: server =>
        server
          .on('POST', PositionPath.versionStatus, { showPopup: isOffered })
          .on('GET', PositionPath.position, ({ query }: ReceivedRequest) =>
            query['effective-date'] === LATER ? { ...POSITION, fte: 2, effectiveDate: LATER, employees: [] } : POSITION,
          ),
    });
    await app.shows('Analyst (AN)');
    await takeEffect(LATER);
    if (isOffered) {
      // The question must be answered before the user can go on typing, and waiting for its end
      // keeps it from covering the form.
      await answer('No, Continue with existing data');
      await closed('ion-alert');
    }
    await type('[data-field=positionName]', 'Senior clerk');
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.update)).toMatchObject([{ title: 'Senior clerk', fte, effectiveDate: LATER }]);
    expect(sent(app, PositionPath.assignEmployees)).toEqual([]);
  });

  // Today Ben's 0.5 and Ada's 0.25 fill the 0.75 exactly. At LATER Ben is gone and Cy's 0.75
  // counts, so with Ada it is 1, which is 0.25 too many.
  test('a later date shows, counts and sends those who hold the position then', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.effectiveDating],
      server: server =>
        server.on('GET', PositionPath.position, ({ query }: ReceivedRequest) => ({
          ...POSITION,
          employees: query['effective-date'] === LATER ? POSITION.employees : [BY_BEN, ...POSITION.employees],
        })),
    });
    await assign({ Ada: '0.25' });
    await app.shows(/Ben \(0.5\).*Pending Assignment - Cy/);
    await takeEffect(LATER);
    await app.shows('Overstaffed by: 0.25');
    // The pattern is tied to the start of the text, so it fails if Ben is still listed before Cy.
    expect(app.text('zuv-chip-group')).toMatch(/^\s*19 - Cy \(0.75\) \(P\)\s*17 - Ada/);
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.assignEmployees)).toMatchObject([
      { employees: [{ employeeId: CY.employeeId }, { employeeId: ADA.employeeId }] },
    ]);
  });

  // Cy is pending and Ben is active, so the dialog deals with two kinds of holders. Confirming it
  // unchanged must not count as an edit.
  test('employees whom the user has looked at but not changed aren’t sent', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      server: server =>
        server.on('GET', PositionPath.position, { ...POSITION, employees: [...POSITION.employees, BY_BEN] }),
    });
    await type('[data-field=positionName]', 'Senior clerk');
    await assign({});
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.update)).toHaveLength(1);
    expect(sent(app, PositionPath.assignEmployees)).toEqual([]);
  });

  test('employees can’t be chosen until those of the new date have loaded', async () => {
    // Keeps the request for the holders open until the test answers it, so that the dialog can be
    // opened in between.
    let answerHolders!: (holders: object[]) => void;
    const holders = new Promise<object[]>(resolve => (answerHolders = resolve));
    const { app } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.effectiveDating],
      server: server =>
        server
          .on('GET', PositionPath.incumbents, () => holders)
          .on('GET', PositionPath.position, ({ query }: ReceivedRequest) => ({
            ...POSITION,
            employees: query['effective-date'] === LATER ? POSITION.employees : [BY_BEN],
          })),
    });
    await app.shows(/Ben \(0.5\)/);
    await takeEffect(LATER);
    await press('Add employees');
    // The dialog is open with nobody selected while the holders are still on their way. Once they
    // arrive, Cy must appear as selected without the dialog being opened again.
    await shown('ion-modal', 'Selected: 0');
    answerHolders([CY]);
    await shown('ion-modal', 'Selected: 1 · FTE: 0.75 of 0.75');
  });

  // Ada's 0.75 fits when she is chosen. With Ben's 0.5, found when saving, it is 1.25 and so 0.5
  // over the position's 0.75.
  test('the user is asked before employees whom somebody else has assigned meanwhile make too many', async () => {
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT);
    await assign({ Ada: '0.75' });
    app.server.on('GET', PositionPath.position, { ...POSITION, employees: [BY_BEN] });
    await press('Save');
    await shown('ion-alert', 'overstaff');
    await answer('Cancel');
    await closed('ion-alert');
    // After Cancel the form must show the new situation, with nothing sent yet. The next Save
    // therefore needs no further question.
    await app.shows('Overstaffed by: 0.5');
    expect(sent(app, PositionPath.assignEmployees)).toEqual([]);
    // They have seen it now.
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.assignEmployees)).toMatchObject([
      { employees: [{ employeeId: BEN.employeeId }, { employeeId: ADA.employeeId }] },
    ]);
  });

  // The stored reason is not the one that asks for details, but details exist. Saving another
  // field must not clear them.
  test('details that are stored for any reason stay while the reason does', async () => {
    const details = { reasonDescription: 'Imported' };
    const { app, leaves } = await openForm(BS_POSITIONS_EDIT, {
      features: [TenantFeature.effectiveDating],
      server: server => server.on('GET', PositionPath.position, { ...POSITION, ...details }),
    });
    await type('[data-field=notes]', 'At night');
    await press('Save');
    await leaves();
    expect(sent(app, PositionPath.update)).toMatchObject([{ description: 'At night', ...details }]);
  });

  test('a save returns to the list that opened the form, so that Back does not show it twice', async () => {
    const { app } = await openForm(BS_POSITIONS_EDIT);
    const form = app.url;
    const router = app.get(Router);
    // The replacement for back does nothing, so the address stays that of the form, as checked at
    // the end. The call itself is what proves the return.
    const back = vi.spyOn(app.get(Location), 'back').mockReturnValue();
    app.server.on('GET', PositionPath.list, { list: [], totalCount: 0 });
    // Visits the list first and then the form, so that the list is the page just before the form
    // in the history.
    await router.navigateByUrl(form.replace('/P1/edit', ''));
    await router.navigateByUrl(form);
    await type('[data-field=positionName]', 'Senior clerk');
    await press('Save');
    await vi.waitFor(() => expect(back).toHaveBeenCalledOnce());
    expect(app.url).toBe(form);
  });

  test('view mode has no way to change anything and ends when the page is left', async () => {
    const { app } = await openForm(BS_POSITIONS_EDIT);
    const rules = app.get(StructureRulesService);
    // Save must have been visible once. Without this, the check below would pass before any button
    // was drawn.
    await shown('pla-form zuv-button', 'Save');
    rules.setDisableEffectiveDateForViewPosition(true);
    await closed('pla-form zuv-button:not([disabled])');
    await app.open('/bss-hub/structures');
    // The flag lives in a service that outlasts the page, so a flag left on would turn the next
    // form into a view as well.
    expect(rules.disableEffectiveDateForViewPosition$.value).toBe(false);
  });

  test('a position that was opened to be viewed can’t be edited after a reload either', async () => {
    const { app } = await openForm(BS_POSITIONS_EDIT);
    const form = app.url;
    await app.open('/bss-hub/structures');
    // Set while another page is open, because leaving a form resets the flag. The form opened next
    // has to copy it into its address.
    app.get(StructureRulesService).setDisableEffectiveDateForViewPosition(true);
    await app.open(form);
    await vi.waitFor(() => expect(app.url).toBe(`${form}?view=only`));
    await app.open('/bss-hub/structures');
    // Leaving has reset the flag, so this time the query in the address must be enough to open the
    // form as a view.
    await app.open(`${form}?view=only`);
    await app.shows('View Position');
  });
});

// Adding and moving are replaced by a message, while editing still shows the position's data. None
// of them may offer a button that submits.
test.each([
  [BS_POSITIONS_ADD, 'permission to change positions'],
  [BS_POSITIONS_MOVE, 'permission to change positions'],
  [BS_POSITIONS_EDIT, 'Analyst (AN)'],
])('without the edit right, %s changes nothing', async (route, text) => {
  const { app } = await openForm(route, { rights: { [PositionsPermission.canEditPositions]: false } });
  await app.shows(text);
  expect(app.page.querySelector('.form-submit-button, .bar > zuv-button')).toBeNull();
});

test('a move requires a company, a job and a different path, and ends in the tree', async () => {
  const { app } = await openForm(BS_POSITIONS_MOVE, {
    server: server =>
      server
        .on('POST', PositionPath.validatePath, { pathExists: true, isSamePath: true })
        .on('POST', PositionPath.move, refusal(500)),
  });
  // The job is chosen but the company is not, so the first attempt must stop at the company field.
  await choose('job', 'Analyst');
  await press('Move Position');
  await vi.waitFor(() => expect(app.text('[data-field=COMP]')).toContain('Required'));
  await choose('COMP', 'Alpha');
  await press('Move Position');
  await app.shows('Choose a path other than the current one.');

  // Now the path is new and differs from the present one, which leads to the question whether to
  // create it.
  app.server.on('POST', PositionPath.validatePath, { pathExists: false, isSamePath: false });
  await choose('LOC', 'NYC');
  // The locations depend on the company, which stays the same.
  await choose('COMP', 'Alpha');
  await app.shows('Alpha / NYC / Analyst');
  await press('Move Position');
  await shown('ion-alert', 'It will be created and Clerk will be moved there');
  await answer('Confirm');
  await app.shows('hit a snag');
  // The ids run from the group down to the location. The test has not chosen the group, so the
  // form must have supplied it.
  expect(sent(app, PositionPath.move)).toEqual([
    { orderedOrgUnitIds: ['id-Group', 'id-Alpha', 'id-NYC-Downtown'], jobOrgUnitId: 'J1', structureId: 'S1' },
  ]);

  // An answer without a body counts as success. The user has to confirm again, and the second
  // request completes the move.
  app.server.on('POST', PositionPath.move, () => undefined);
  await press('Move Position');
  await answer('Confirm');
  await vi.waitFor(() => expect(app.url).toBe('/bss-hub/structures/S1/tree'));
  expect(sent(app, PositionPath.move)).toHaveLength(2);
  expect(app.toasts).toEqual(['Clerk was moved']);
});
