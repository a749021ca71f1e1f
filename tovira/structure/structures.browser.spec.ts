/*
 * Drives the structure pages in a browser against a scripted server, and checks both what the user
 * sees and which requests were sent. A test opens a page with the answers it needs, acts on it by
 * labels and selectors, and may replace an answer between two steps. An answer given as a function
 * is worked out when the request arrives, which lets a test hold a response back or change what
 * later requests see. The order of steps matters: a test waits for a text, a URL or a request
 * before it changes an answer, or the page might still get the wrong one.
 */
import { GuardsCheckStart, Router } from '@angular/router';
import { refusal, type TestApp, type ReceivedRequest } from '@tovira/testing';
import { filter, firstValueFrom } from 'rxjs';
import {
  BS_HOME,
  BS_STRUCTURES_LIST,
  BS_STRUCTURE_SETTINGS,
  BS_TREE_STRUCTURE,
  PositionsPermission,
  StructurePath,
  StructureProblem,
  TenantFeature,
  TreeSearchService,
  type StructureNodeRecord,
} from './core';
import { LEVELS, aStructure, openStructurePage, type StructureSituation } from './testing';

/**
 * Both fields are found by their place in the form, so NAME and DESCRIPTION break if another form
 * item is put before them.
 */
const NAME = 'pla-form-item:nth-of-type(1)';
const DESCRIPTION = 'pla-form-item:nth-of-type(2)';
/**
 * Lists the requests received so far, so check a count after waiting for something that comes
 * later than the request.
 */
const sent = (app: TestApp, path: string) => app.server.requests('POST', path).map(({ body }) => body);
/**
 * The button group must be a direct child of the page or the bar, which keeps buttons in cards and
 * table rows out of the comparison.
 */
const buttonsOf = (app: TestApp) =>
  [...app.page.querySelectorAll(':is(.page, .bar) > zuv-button-group zuv-button')].map(({ textContent }) =>
    textContent.trim(),
  );
/**
 * An element under "display: none" counts as not shown, so a hidden button with the same label
 * isn't taken.
 */
const isShown = (element: Element) => element.checkVisibility();

/** Presses the button or menu item with this label in an open dialog or menu. */
async function pressInOverlay(label: string, selector = 'ion-alert button'): Promise<void> {
  // Looks in the whole document, because overlays aren't necessarily inside the page element. The
  // search is repeated at each call, since an overlay may be rendered anew.
  const find = () =>
    [...document.querySelectorAll<HTMLElement>(selector)].find(
      element => isShown(element) && element.textContent.trim() === label,
    );
  await vi.waitFor(() => expect(find()).toBeDefined());
  find()!.click();
  // Waits until the button has gone, so that the next step doesn't meet an overlay that is still
  // closing.
  await vi.waitFor(() => expect(find()).toBeUndefined());
}

async function pressWhenEnabled(app: TestApp, label: string): Promise<void> {
  // The whole trimmed text must match, so asking for "Publish" doesn't find "Retry to publish".
  const find = () =>
    [...app.page.querySelectorAll('zuv-button')].find(button => isShown(button) && button.textContent.trim() === label);
  // It ignores clicks until it has been rendered as enabled.
  await vi.waitUntil(() => find()?.shadowRoot?.querySelector('button:enabled'));
  find()!.click();
}

/**
 * Polls the URL, because the page moves on to the tree by itself some time after the press.
 */
const opensTree = (app: TestApp, id: string) =>
  vi.waitFor(() => expect(app.url).toBe(`/bss-hub/structures/${id}/tree`));

describe('home', () => {
  test('the positions side is activated first, and the password is neither stored nor logged', async () => {
    const app = await openStructurePage(BS_HOME, {
      server: server =>
        server.on('GET', StructurePath.tenant, { features: [] }).on('POST', StructurePath.activatePaSide, refusal(503)),
    });
    await pressWhenEnabled(app, 'Manage settings');
    await app.fill('zuv-input[formControlName=username]', 'service');
    await app.fill('zuv-input[formControlName=password]', 'Quiet-Harbour');
    await pressWhenEnabled(app, 'Activate');
    await app.shows('activation failed');
    // The fields aren't filled again, so this also shows that the form keeps its values after a
    // failure.
    app.server.on('POST', StructurePath.activatePaSide, { data: { statusCode: 'PENDING' } });
    await pressWhenEnabled(app, 'Activate');
    await app.shows('is pending');
    // One try was refused and one is pending. Neither made the positions side active, so the other
    // side must not have been asked yet.
    expect(sent(app, StructurePath.activatePaSide)).toHaveLength(2);
    expect(sent(app, StructurePath.activateBsSide)).toEqual([]);
    // Turning actions, state and log entries into one string finds the password at whatever depth
    // it is nested.
    expect(JSON.stringify([app.actions, await firstValueFrom(app.store), app.logger.entries])).not.toContain(
      'Quiet-Harbour',
    );
  });

  test('an activation whose responses are lost succeeds', async () => {
    const active = { data: { statusCode: 'ACTIVE' } };
    // Merged into the tenant's answer, so reading the tenant after a POST shows what the lost
    // request has changed.
    let status = {};
    /** The request arrives, but only the response to a repeated one does. */
    const loseFirst = (after: string) => {
      // The flag belongs to one call of loseFirst, so the two sides lose their first responses
      // independently.
      let isFirst = true;
      return () => {
        status = { statusCode: after };
        const answer = isFirst ? refusal(504) : active;
        isFirst = false;
        return answer;
      };
    };
    const app = await openStructurePage(BS_HOME, {
      server: server =>
        server
          .on('GET', StructurePath.tenant, () => ({ features: [], ...status }))
          .on('POST', StructurePath.activatePaSide, loseFirst('PENDING'))
          .on('POST', StructurePath.activateBsSide, loseFirst('ACTIVE')),
    });
    await pressWhenEnabled(app, 'Manage settings');
    await app.fill('zuv-input[formControlName=username]', 'service');
    await app.fill('zuv-input[formControlName=password]', 'Quiet-Harbour');
    await pressWhenEnabled(app, 'Activate');
    await app.shows('My structures');
    // The lost request had already set the status to ACTIVE, so reading the tenant is enough and a
    // second POST would be needless. After the positions side's lost request the status is just
    // PENDING.
    expect(sent(app, StructurePath.activateBsSide)).toHaveLength(1);
    expect(app.text()).not.toContain('activation failed');
  });

  test('leaving during the activation waits until both sides are done', async () => {
    const active = { data: { statusCode: 'ACTIVE' } };
    // A promise runs its executor at once, so the variable is set before it is called, although
    // TypeScript can't see that.
    let answer!: (body: object) => void;
    const late = new Promise<object>(resolve => (answer = resolve));
    const app = await openStructurePage(BS_HOME, {
      server: server =>
        server
          .on('GET', StructurePath.tenant, { features: [] })
          .on('POST', StructurePath.activatePaSide, () => late)
          .on('POST', StructurePath.activateBsSide, active),
    });
    await pressWhenEnabled(app, 'Manage settings');
    await app.fill('zuv-input[formControlName=username]', 'service');
    await app.fill('zuv-input[formControlName=password]', 'Quiet-Harbour');
    await pressWhenEnabled(app, 'Activate');
    // Without this wait the navigation could begin before there is an activation to wait for.
    await vi.waitUntil(() => sent(app, StructurePath.activatePaSide).length);
    const router = app.get(Router);
    // Subscribes before navigating, because router events aren't replayed and a later subscriber
    // could miss this one.
    const atGuards = firstValueFrom(router.events.pipe(filter(event => event instanceof GuardsCheckStart)));
    const hasLeft = router.navigateByUrl('/bss-hub/structures');
    await atGuards;
    // The first side answers after the guards have started, so the second side has to be activated
    // while the user is already leaving.
    answer(active);
    expect(await hasLeft).toBe(true);
    expect(sent(app, StructurePath.activateBsSide)).toHaveLength(1);
  });

  // A count of 0 says that there are no positions. A missing count says nothing, so the page must
  // not take it for 0.
  test.each([
    { positionCount: 0, isNew: true },
    { positionCount: undefined, isNew: false },
  ])('with $positionCount positions, the first one is offered: $isNew', async ({ positionCount, isNew }) => {
    const app = await openStructurePage(BS_HOME, {
      server: server => server.on('GET', StructurePath.paStructures, [aStructure({ positionCount })]),
    });
    await app.shows(isNew ? 'Add your first position' : 'All positions');
    expect(app.text().includes('Add your first position')).toBe(isNew);
  });

  test('without the view rights no page opens', async () => {
    const app = await openStructurePage(BS_STRUCTURES_LIST, {
      rights: { [PositionsPermission.canViewPositions]: false },
    });
    await app.shows('don’t have permission');
    // The list must not even be requested; hiding it after loading wouldn't be enough.
    expect(app.server.requests('GET', StructurePath.paStructures)).toEqual([]);
  });
});

describe('list', () => {
  test('a failed removal shows an error, and Refresh only reloads the list', async () => {
    const app = await openStructurePage(BS_STRUCTURES_LIST, {
      server: server => server.on('POST', StructurePath.delete, refusal(408)),
    });
    // The selector takes a button that directly follows another one, which on this card is the one
    // for removing.
    (await app.find('bs-pa-tree-list-card zuv-button + zuv-button')).click();
    await pressInOverlay('Remove');
    await app.shows('hit a snag');
    // The server now has an empty list, so the text awaited below can only appear after a reload.
    app.server.on('GET', StructurePath.paStructures, []);
    await pressWhenEnabled(app, 'Refresh');
    await app.shows('No published/drafts');
    // The count stays at 1 after Refresh, so the removal wasn't repeated. The empty list must not
    // be reported as a successful removal either.
    expect(sent(app, StructurePath.delete)).toHaveLength(1);
    expect(app.text()).not.toContain('successfully');
  });

  test('a refused removal shows the reason of the server', async () => {
    const app = await openStructurePage(BS_STRUCTURES_LIST, {
      server: server => server.on('POST', StructurePath.delete, refusal(409, { title: 'No', detail: 'It is in use.' })),
    });
    (await app.find('bs-pa-tree-list-card zuv-button + zuv-button')).click();
    await pressInOverlay('Remove');
    // The toast has to contain the detail of the server's answer, not just a general failure text.
    await expect.poll(() => app.toasts.join()).toContain('It is in use.');
  });
});

describe('settings', () => {
  // Submits the form for a new structure twice: with empty fields, which must bring up "Required",
  // and then with valid ones. It returns without waiting for the outcome, which differs between
  // the tests.
  async function generate(server: StructureSituation['server']) {
    const app = await openStructurePage(BS_STRUCTURE_SETTINGS, {
      params: { id: 'new' },
      server: gateway => {
        gateway
          .on('GET', StructurePath.defaultOrgRules, aStructure())
          .on('GET', StructurePath.creationCheck, { isValid: true });
        gateway.on('POST', StructurePath.bsStructures, { structureId: 'S1' });
        // Comes after the defaults, so that a test's own answers replace them.
        server?.(gateway);
      },
    });
    await pressWhenEnabled(app, 'Generate');
    await app.shows('Required');
    // The leading space and the double space are deliberate: the name must be sent as "North
    // east".
    await app.fill(NAME, ' North  east');
    await app.fill(DESCRIPTION, 'Plants');
    await pressWhenEnabled(app, 'Generate');
    return app;
  }

  const openSettings = async (situation: StructureSituation = {}) => {
    // The situation is spread last, so a test can replace the params, as the one with the id 7
    // does.
    const app = await openStructurePage(BS_STRUCTURE_SETTINGS, { params: { id: 'S1' }, ...situation });
    // Waits for the loaded name, since data that arrives later could overwrite what a test fills
    // in.
    await vi.waitFor(() => expect(app.page.querySelector<HTMLInputElement>(`${NAME} input`)?.value).toBe('North'));
    return app;
  };

  test('Refresh restarts a failed generation without creating a second structure', async () => {
    const app = await generate(server =>
      server.on('GET', StructurePath.bsStructure, aStructure({ status: 'GENERATIONFAILED', isBsStructure: true })),
    );
    await app.shows('couldn’t be generated');
    // From now on a restart is accepted and the structure reads as generated, so Refresh can lead
    // to the tree.
    app.server
      .on('POST', StructurePath.generateTree, {})
      .on('GET', StructurePath.bsStructure, aStructure({ status: 'GENERATIONCOMPLETED', isBsStructure: true }));
    await pressWhenEnabled(app, 'Refresh');
    await opensTree(app, 'S1');
    // The expected rules take their order from their place in the list, starting at 0, and carry
    // no other properties than these three.
    const orgTypeRules = aStructure().orgTypeRules.map(({ orgTypeId, translation }, order) => ({
      orgTypeId,
      translation,
      order,
    }));
    // The comparison covers the whole list of requests, so a second creation by Refresh would fail
    // here.
    expect(sent(app, StructurePath.bsStructures)).toEqual([
      { title: 'North east', description: 'Plants', orgTypeRules },
    ]);
  });

  test('the draft of a first try whose response was lost is taken for the user’s own', async () => {
    const app = await generate(server =>
      server
        .on('GET', StructurePath.bsStructures, [])
        .on('POST', StructurePath.bsStructures, refusal(504))
        .on('GET', StructurePath.bsStructure, aStructure({ status: 'GENERATIONCOMPLETED', isBsStructure: true })),
    );
    await app.shows('couldn’t confirm');
    // The first request did arrive: the server has a draft with the submitted name, and for that
    // reason it allows no further one. Unless the form recognises this draft as its own, it stops
    // at the limit of one draft.
    app.server
      .on('GET', StructurePath.creationCheck, { isValid: false })
      .on('GET', StructurePath.bsStructures, [aStructure({ title: 'North east' })]);
    await app.press('Try again');
    await opensTree(app, 'S1');
    // Still the request of the first try; "Try again" continued with the draft that was found.
    expect(sent(app, StructurePath.bsStructures)).toHaveLength(1);
  });

  test('nothing is created while there is another draft', async () => {
    const app = await generate(server => server.on('GET', StructurePath.creationCheck, { isValid: false }));
    await app.shows('Maximum tree in draft state is 1');
    expect(sent(app, StructurePath.bsStructures)).toEqual([]);
  });

  test('a new name keeps the other locales, what others have changed since, and the positions; a name that is taken shows an error', async () => {
    const translations = [
      { localeCode: 'en-US', title: 'North', description: 'Plants' },
      { localeCode: 'fr-CA', title: 'Nord', description: 'Usines' },
    ];
    // The French description as somebody else changes it after the form has been opened.
    const latest = { ...translations[1], description: 'Nos usines' };
    const app = await openSettings({
      features: [TenantFeature.localization],
      server: server =>
        server
          .on('GET', StructurePath.paStructure, aStructure({ translations }))
          .on('POST', StructurePath.update, refusal(409, { type: StructureProblem.nameTaken, title: 'Taken' })),
    });
    await app.fill(NAME, 'South');
    await pressWhenEnabled(app, 'Save & Update');
    await app.shows('already in use');
    // Between the two saves the server's copy is published and gets the new French text. The form
    // loaded neither, so it has to read the structure again before it saves.
    app.server
      .on(
        'GET',
        StructurePath.paStructure,
        aStructure({ status: 'PUBLISHED', translations: [translations[0], latest] }),
      )
      .on('POST', StructurePath.update, aStructure({ status: 'GEN_IN_PROGRESS' }))
      .on('GET', StructurePath.bsStructure, aStructure({ isBsStructure: true }));
    await pressWhenEnabled(app, 'Save & Update');
    await opensTree(app, 'S1');
    // Index 1 is the second save. The status and the French entry come from the latest copy, and
    // the form contributes just the title "South". The levels weren't touched, so rulesModified is
    // null and the positions stay.
    expect(sent(app, StructurePath.update)[1]).toMatchObject({
      status: 'PUBLISHED',
      rulesModified: null,
      translations: [{ ...translations[0], title: 'South' }, latest],
    });
    expect(sent(app, StructurePath.deletePositions)).toEqual([]);
  });

  test('changed levels must be confirmed, and then the positions are deleted', async () => {
    const app = await openSettings({
      server: server =>
        server
          .on('POST', StructurePath.update, aStructure({ status: 'GEN_IN_PROGRESS' }))
          .on('POST', StructurePath.deletePositions, { deletedCount: 3 })
          .on('GET', StructurePath.bsStructure, aStructure({ isBsStructure: true })),
    });
    // Adding this level makes the structure's levels equal to LEVELS, which the update below is
    // compared with.
    await app.press('Department');
    await pressWhenEnabled(app, 'Add');
    await pressWhenEnabled(app, 'Save & Update');
    await pressInOverlay('Confirm');
    await opensTree(app, 'S1');
    // For arrays toMatchObject also compares the length, so this proves that there was a single
    // update.
    expect(sent(app, StructurePath.update)).toMatchObject([
      { status: 'GEN_IN_PROGRESS', rulesModified: true, orgTypeRules: LEVELS, translations: [{ language: 'En' }] },
    ]);
    expect(sent(app, StructurePath.deletePositions)).toHaveLength(1);
  });

  test('if somebody else has published the structure, its levels aren’t changed and its positions stay', async () => {
    const app = await openSettings();
    await app.press('Department');
    await pressWhenEnabled(app, 'Add');
    // The structure is published after the form has loaded it, so the form notices this only if it
    // reads the structure again when saving.
    app.server.on('GET', StructurePath.paStructure, aStructure({ status: 'PUBLISHED' }));
    await pressWhenEnabled(app, 'Save & Update');
    await pressInOverlay('Confirm');
    await app.shows('no longer a draft');
    // The message is already shown here, so a request sent before it would be in these lists.
    for (const path of [StructurePath.update, StructurePath.deletePositions]) expect(sent(app, path)).toEqual([]);
  });

  test('if the user leaves while changed levels are being saved, the positions are deleted all the same', async () => {
    let answer!: (body: object) => void;
    const late = new Promise<object>(resolve => (answer = resolve));
    const app = await openSettings({
      server: server =>
        server.on('POST', StructurePath.update, () => late).on('POST', StructurePath.deletePositions, refusal(500)),
    });
    await app.press('Department');
    await pressWhenEnabled(app, 'Add');
    await pressWhenEnabled(app, 'Save & Update');
    await pressInOverlay('Confirm');
    // The update must have been sent before the user leaves, so that only its response is late.
    await vi.waitUntil(() => sent(app, StructurePath.update).length);
    (await app.find('[data-automation=form-dismiss]')).click();
    await pressInOverlay('Leave');
    await vi.waitFor(() => expect(app.url).toBe('/bss-hub/structures'));
    // The form has gone when the update succeeds, yet the deletion must still follow. Its refusal
    // with 500 then has to be told by a toast.
    answer(aStructure({ status: 'GEN_IN_PROGRESS' }));
    await expect.poll(() => app.toasts.join()).toContain('hit a snag');
    expect(sent(app, StructurePath.deletePositions)).toHaveLength(1);
    expect(app.url).toBe('/bss-hub/structures');
  });

  test('an outdated draft is also updated if it gets a new name at the same time', async () => {
    const app = await openSettings({
      server: server =>
        server
          .on('GET', StructurePath.notificationStatus, { showNotification: true })
          .on('POST', StructurePath.update, aStructure({ status: 'GEN_IN_PROGRESS' }))
          .on('GET', StructurePath.bsStructure, aStructure({ isBsStructure: true })),
    });
    await app.fill(NAME, 'South');
    await pressWhenEnabled(app, 'Save & Update');
    await pressInOverlay('Confirm');
    await opensTree(app, 'S1');
    // The status is the same as for changed levels and starts a new generation, but rulesModified
    // is null and no positions are deleted.
    expect(sent(app, StructurePath.update)).toMatchObject([{ status: 'GEN_IN_PROGRESS', rulesModified: null }]);
    expect(sent(app, StructurePath.deletePositions)).toEqual([]);
  });

  test('a draft that the positions side reports as generated can be changed, and is shown as a draft', async () => {
    const app = await openSettings({
      server: server =>
        server
          .on('GET', StructurePath.paStructure, aStructure({ status: 'GENERATIONCOMPLETED' }))
          .on('POST', StructurePath.update, () => undefined),
    });
    await app.fill(NAME, 'South');
    await pressWhenEnabled(app, 'Save & Update');
    // The reported GENERATIONCOMPLETED must go back as DRAFT. The server's answer to this update
    // is empty, and the page has to move on to the tree all the same.
    await vi.waitFor(() => expect(sent(app, StructurePath.update)).toMatchObject([{ status: 'DRAFT' }]));
    await opensTree(app, 'S1');
    await app.shows('Draft');
  });

  test('ids may be numbers, levels may have an "orgTypeTitle", and the date and the main product’s levels may be missing', async () => {
    // The extra property "other" is expected in the update too, so the form must send back what it
    // doesn't know itself.
    const orgTypeRules = LEVELS.map(({ orgTypeId, orgTypeCode, order }) => ({
      ...{ orgTypeId, orgTypeCode, order },
      orgTypeTitle: `Level ${order}`,
      other: null,
    }));
    // The undefined values stand after the spread and so remove what aStructure fills in. The id
    // is a number here, while the route has the string "7".
    const record = { ...aStructure(), id: 7, orgTypeRules, toviraOrgTypes: undefined, updatedOn: undefined };
    const app = await openSettings({
      params: { id: '7' },
      server: server =>
        server
          .on('GET', StructurePath.paStructure, record)
          .on('POST', StructurePath.update, () => undefined)
          .on('POST', StructurePath.deletePositions, () => undefined)
          .on('GET', StructurePath.bsStructure, { ...record, isBsStructure: true }),
    });
    // The "s" flag lets the dot match line breaks, so the labels may be on different lines.
    await app.shows(/Level 0.*Level 4/s);
    await app.press('Level 3');
    await pressWhenEnabled(app, 'Remove');
    await pressWhenEnabled(app, 'Save & Update');
    await pressInOverlay('Confirm');
    await opensTree(app, '7');
    // With the orders 0 to 4, removing 3 leaves 0, 1, 2 and 4, and the last of them moves up to 3
    // so that there is no gap.
    const left = orgTypeRules.filter(({ order }) => order !== 3).map((rule, order) => ({ ...rule, order }));
    expect(sent(app, StructurePath.update)).toMatchObject([{ orgTypeRules: left }]);
  });

  test('without the edit right there are texts instead of fields, and no Save', async () => {
    const rights = { [PositionsPermission.canEditBusinessStructure]: false };
    const app = await openStructurePage(BS_STRUCTURE_SETTINGS, { params: { id: 'S1' }, rights });
    await app.shows(/Name\s*North/);
    // Checked after the name is shown, because on a page that is still loading there would be no
    // input in any case.
    expect(app.page.querySelector('input')).toBeNull();
    expect(app.page.querySelector('.form-submit-button')).toBeNull();
  });
});

describe('tree', () => {
  // A node without a parent is a root that has children, and a node with a parent is a leaf:
  // "Group" can be opened, "Leeds" can't.
  const node = (id: string, typeCode: string, parentNodeId?: string): StructureNodeRecord => ({
    id,
    unitId: `unit-${id}`,
    name: id,
    type: 'Location',
    typeCode,
    parentNodeId,
    hasChildren: !parentNodeId,
  });

  // The params and the server stand after the spread, so a situation can't replace the structure
  // S1 or drop the answers for the nodes.
  async function openTree({ server, ...situation }: StructureSituation) {
    const app = await openStructurePage(BS_TREE_STRUCTURE, {
      ...situation,
      params: { structureId: 'S1' },
      server: gateway => {
        // A request without a parent id is for the root; one with a parent id is for the children
        // of an opened row.
        gateway.on('GET', StructurePath.nodes, ({ query }: ReceivedRequest) =>
          query['parent-node-id'] ? [node('Leeds', 'LOC', 'Group')] : [node('Group', 'MAST')],
        );
        server?.(gateway);
      },
    });
    // Opening the root loads its children. The tests may rely on "Leeds" being rendered when this
    // function returns.
    (await app.find('#bs_data_tree-1-button.zuv-table-row-button')).click();
    await app.find('#Leeds');
    return app;
  }

  // The menu is an action sheet, so the default selector for alerts wouldn't find its items.
  async function fromMenu(app: TestApp, label: string) {
    (await app.find('#Leeds .actions button')).click();
    await pressInOverlay(label, 'ion-action-sheet button');
  }

  test('a node whose positions have employees can not be archived', async () => {
    const app = await openTree({
      server: server =>
        server.on('GET', StructurePath.nodeAssignments, {
          hasActivePositions: true,
          hasActiveEmployeesOnActivePosition: true,
        }),
    });
    await fromMenu(app, 'Archive');
    await app.shows('Unassign employees first');
  });

  test('the last of 1000 children can be searched, and stays in view while the others are added', async () => {
    // "Leeds" and Site0 to Site998 make 1 + 999 = 1000 children, with Site998 as the last.
    const children = ['Leeds', ...Array.from({ length: 999 }, (_, index) => `Site${index}`)].map(id =>
      node(id, 'LOC', 'Group'),
    );
    const app = await openTree({
      server: server => server.on('GET', StructurePath.nodePath, [node('Group', 'MAST'), ...children]),
    });
    app.get(TreeSearchService).updateQueryParamOnSearch({ query: { id: 'S1' }, structureNodeId: 'Site998' });
    const last = await app.find('#Site998');
    // The lower edge of the row must come to lie within the window's height. It is polled, since
    // the row moves while others are added above it.
    await expect.poll(() => last.getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight);
    // The root and 1000 children make 1001 rows, in the server's order, with none missing or
    // doubled.
    expect(Array.from(app.page.querySelectorAll('tbody tr'), ({ id }) => id)).toEqual([
      'Group',
      ...children.map(({ id }) => id),
    ]);
  });

  test('without the edit rights there is no menu and no Publish', async () => {
    const app = await openTree({
      rights: { [PositionsPermission.canAddBusinessStructure]: false, [PositionsPermission.canAddPositions]: false },
    });
    // The row of "Leeds" is already rendered here, so a missing menu isn't just one that is late.
    expect(app.page.querySelector('.actions button')).toBeNull();
    expect(buttonsOf(app)).toEqual(['Download positions', 'Settings']);
  });

  test('if there is no notification and no import, the server may return nothing', async () => {
    const app = await openTree({
      server: server => server.on('GET', StructurePath.notificationStatus, null).on('GET', StructurePath.import, null),
    });
    expect(app.text()).not.toContain('hit a snag');
  });

  test('a failed publish is only repeated by its button', async () => {
    const app = await openTree({ server: server => server.on('POST', StructurePath.publish, refusal(503)) });
    await pressWhenEnabled(app, 'Publish');
    await pressInOverlay('Publish');
    await app.shows('Retry to publish');
    // The failed request must not be repeated without the user; the next one is sent when they
    // press the button.
    expect(sent(app, StructurePath.publish)).toHaveLength(1);
    app.server.on('POST', StructurePath.publish, () => undefined);
    await pressWhenEnabled(app, 'Retry to publish');
    await app.shows('You have successfully published');
  });

  test('if the user leaves while a structure is published, a toast tells them, and they stay where they are', async () => {
    let answer!: (body: object) => void;
    const late = new Promise<object>(resolve => (answer = resolve));
    const app = await openTree({ server: server => server.on('POST', StructurePath.publish, () => late) });
    await pressWhenEnabled(app, 'Publish');
    await pressInOverlay('Publish');
    await vi.waitUntil(() => sent(app, StructurePath.publish).length);
    // `app.open` would wait for the response.
    await app.get(Router).navigateByUrl('/bss-hub/structures/S1/settings');
    // The response comes when another page is open, so the toast has to name the structure, and
    // the success must not move the user to the tree.
    answer(aStructure({ status: 'PUBLISHED' }));
    await expect.poll(() => app.toasts).toEqual(['North: You have successfully published your position structure.']);
    expect(app.url).toBe('/bss-hub/structures/S1/settings');
  });

  // The last value answers the request for the node's path after the removal. A 404 means that the
  // node has gone; a successful answer, even an empty list, means that it is still there.
  test.each([
    ['shows an error if the node is still there', 'Leeds: We couldn’t confirm that your change was saved', []],
    ['counts as done if it has arrived', 'Leeds Location removed successfully', refusal(404)],
  ])('a removal whose response was lost %s', async (_outcome, toast, path) => {
    const app = await openTree({
      server: server => server.on('POST', StructurePath.removeNode, refusal(0)).on('GET', StructurePath.nodePath, path),
    });
    await fromMenu(app, 'Remove');
    await pressInOverlay('Remove');
    await expect.poll(() => app.toasts.join()).toContain(toast);
  });

  describe('importing positions', () => {
    async function openImport(server: StructureSituation['server']) {
      const app = await openTree({ server });
      await app.press('Import positions');
      // The file input is inside the dropzone's shadow root, where it exists only after the
      // dropzone has rendered.
      await vi.waitUntil(() => document.querySelector('ion-modal zuv-dropzone')?.shadowRoot?.querySelector('input'));
      const input = document.querySelector('ion-modal zuv-dropzone')!.shadowRoot!.querySelector('input')!;
      // Scripts can't construct a FileList, so it is taken from a DataTransfer. The list is live
      // and therefore contains the file that is added after it was read.
      const { items, files } = new DataTransfer();
      items.add(new File(['Path'], 'positions.csv'));
      input.files = files;
      // Setting the files from a script fires no event, so the dropzone has to be told.
      input.dispatchEvent(new Event('change'));
      await app.shows('positions.csv');
      await app.press('Import');
      return app;
    }

    test('if a file arrives after a lost response, the form ends by itself', async () => {
      const app = await openImport(server =>
        server.on('POST', StructurePath.import, () => {
          const lastImport = { importedOn: '2024-03-05T12:00:00Z', addedCount: 1, failedCount: 0 };
          // The first status request takes NO_IMPORT from the array; later ones find it empty and
          // get the finished import. This is set up inside the POST, so that status requests made
          // before the upload don't use up the first answer.
          const answers = [{ status: 'NO_IMPORT' }];
          server.on('GET', StructurePath.import, () => answers.pop() ?? { status: 'IMPORT_FINISHED', lastImport });
          return refusal(0);
        }),
      );
      await app.shows('Positions added: 1');
      // The form may doubt the import after the first check, but the doubt must disappear without
      // a press.
      await vi.waitFor(() => expect(app.text()).not.toContain('couldn’t confirm'));
      expect(app.server.requests('POST', StructurePath.import)).toHaveLength(1);
    });

    test('after a lost response, a file that has arrived isn’t imported again', async () => {
      const app = await openImport(server =>
        server.on('POST', StructurePath.import, () => {
          const lastImport = { importedOn: '2024-03-05T12:00:00Z', addedCount: 1, failedCount: 0 };
          // The status changes as soon as the file has arrived, although the response to the
          // upload is lost.
          server.on('GET', StructurePath.import, { status: 'IMPORT_FINISHED', lastImport });
          return refusal(0);
        }),
      );
      await app.shows('Positions added: 1');
      // The form has let go of the imported file, so a second press asks for a new one instead of
      // sending the same positions twice.
      await app.press('Import');
      await app.shows('Choose a file first');
      expect(sent(app, StructurePath.import)).toHaveLength(1);
    });

    test('after a lost connection, the next try first checks whether the file has arrived', async () => {
      const app = await openImport(server =>
        server.on('POST', StructurePath.import, () => {
          // The status can't be read either, so the form has no means of telling whether the file
          // has arrived.
          server.on('GET', StructurePath.import, refusal(0));
          return refusal(0);
        }),
      );
      await app.shows(/couldn’t confirm/);
      const lastImport = { importedOn: '2024-03-05T12:00:00Z', addedCount: 1, failedCount: 0 };
      // The connection works again and the import has finished. "Try again" must read this status
      // before it sends the file.
      app.server.on('GET', StructurePath.import, { status: 'IMPORT_FINISHED', lastImport });
      await app.press('Try again');
      await app.shows('Positions added: 1');
      expect(sent(app, StructurePath.import)).toHaveLength(1);
    });

    test('if the server only says that the import has ended, its status file can be downloaded', async () => {
      const app = await openImport(server =>
        server.on('POST', StructurePath.import, () => {
          // Without lastImport there are no counts to show, and the form must cope with that.
          server.on('GET', StructurePath.import, { status: 'IMPORT_FINISHED' });
          return null;
        }),
      );
      await app.shows('Download status file');
    });

    test('a file that was corrected after a refusal must be chosen again', async () => {
      const app = await openImport(server => server.on('POST', StructurePath.import, refusal(422)));
      await app.shows(/snag/);
      // Chromium's answer for a file that has been saved again.
      vi.spyOn(Blob.prototype, 'arrayBuffer').mockRejectedValueOnce(new DOMException('', 'NotReadableError'));
      await app.press('Import');
      await app.shows('Choose a file first');
      // The one request is the refused first try; the file that couldn't be read again was
      // dropped, not sent.
      expect(sent(app, StructurePath.import)).toHaveLength(1);
    });

    test('if the user leaves during the upload, a toast tells them that the file was sent', async () => {
      let answer!: (body: object) => void;
      const late = new Promise<object>(resolve => (answer = resolve));
      const app = await openImport(server => server.on('POST', StructurePath.import, () => late));
      await vi.waitUntil(() => sent(app, StructurePath.import).length);
      document.querySelector<HTMLElement>('ion-modal [data-automation=form-dismiss]')!.click();
      await pressInOverlay('Leave');
      // The form is closed by now, and the answer only says that the import is in progress, so the
      // toast can tell that the file was sent but not how it ended.
      answer({ status: 'IMPORT_IN_PROGRESS' });
      await expect.poll(() => app.toasts.join()).toContain('“Import positions” was sent');
    });
  });
});
