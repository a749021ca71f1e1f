/*
 * Runs the inbox against a fake gateway and checks the requests it sends, the state in the store,
 * the text on the page and the toasts. Many tests go through `openItem`, which opens the detail
 * page of `ITEM` with a stub in place of the alert controller and hands back `deny` to work the
 * dialog. Answers are registered per method and path, and the tests count on a later registration
 * for the same pair replacing the earlier one, which is how the server changes its mind midway.
 * Results arrive asynchronously, so a test waits for a visible effect before its next step.
 */
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { NavPushPage } from '@frame/contracts';
import { AlertController } from '@frame/ui/overlays';
import type { AlertButton, AlertOptions } from '@ionic/core/components';
import { Actions, ofType } from '@ngrx/effects';
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import { INBOX_PENDING_PATH } from '@tovira/core/workflow';
import {
  GATEWAY_URL,
  ME,
  Reply,
  openPage,
  refusal,
  startApp,
  type FakeGateway,
  type ReceivedRequest,
} from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import * as area from '../communication.area';
import { provideCommunicationRoot } from '../communication.root';
import { InboxActionDialogHelper } from './inbox-action-dialog.helper';
import {
  INBOX_ITEMS_PATH,
  INBOX_PAGE_SIZE,
  INBOX_TODO_COUNT_PATH,
  InboxFieldStatus,
  InboxStatus,
  PTA_SHIFT_SWAP_SOURCE,
  UNIFIED_INBOX_ACTION_PATH,
  type InboxAction,
  type InboxItemDetails,
} from './inbox-api';
import {
  InboxActionChosen,
  InboxChanged,
  InboxPageNavigateToItemDetail,
  LoadInboxItems,
  LoadPendingInboxItemsById,
  SubmitInboxItemAction,
} from './inbox.actions';
import { InboxBadgeText, getInboxPendingWFItemsCountById, inboxFeature } from './inbox.slice';
import { InboxPage } from './lists/inbox.page';

const ITEM_PATH = `${INBOX_ITEMS_PATH}/7`;
const DENY_PATH = `${ITEM_PATH}/actions/DENY`;
/**
 * Takes a bare path and puts the gateway's address in front, so the same path constant can
 * register the fake answer and appear in a link.
 */
const link = (path: string) => ({ _links: { self: { href: GATEWAY_URL + path } } });

/**
 * The changes cover one case each: Street has both values, Floor has no new value, Dependants
 * changes to 0 and Works abroad to false, which must not pass for missing, and City is unchanged.
 * Dependants and Works abroad also lack `type` and `status`, and are expected on the page all the
 * same.
 */
const ITEM: InboxItemDetails & { actions: InboxAction[] } = {
  ...link(ITEM_PATH),
  source: 'workflow',
  modified: '2025-03-03T12:00:00Z',
  eeid: '2',
  employeeName: 'Ada Lind',
  forEmployeeName: 'Ada Lind',
  description: 'New address',
  byEmployeeId: '2',
  byEmployeeName: 'Ada Lind',
  changeGroups: [
    {
      name: 'Address',
      changes: [
        {
          id: '1',
          name: 'Street',
          oldValue: 'Elm Row',
          newValue: 'Oak Lane',
          type: 'text',
          status: InboxFieldStatus.Changed,
        },
        { id: '2', name: 'Floor', oldValue: 'Third', type: 'text', status: InboxFieldStatus.Changed },
        { id: '4', name: 'Dependants', oldValue: 2, newValue: 0 },
        { id: '5', name: 'Works abroad', oldValue: true, newValue: false },
        {
          id: '3',
          name: 'City',
          oldValue: 'Dover',
          newValue: 'Dover',
          type: 'text',
          status: 'UNCHANGED' as InboxFieldStatus,
        },
      ],
    },
  ],
  actions: [{ ...link(DENY_PATH), code: 'DENY', name: 'Deny', commentRequired: true }],
};

/**
 * The answers that the inbox needs to start: a count of 1, a list with just `ITEM`, and the item
 * itself under its own path. It returns the server so that a test can chain its own answers after
 * these.
 */
const answers = (server: FakeGateway) =>
  server
    .on('GET', INBOX_TODO_COUNT_PATH, 1)
    .on('GET', INBOX_ITEMS_PATH, { items: [ITEM], hasMore: false })
    .on('GET', ITEM_PATH, ITEM);

/**
 * Starts the app without opening a page, for tests that work through the store and its actions
 * alone.
 */
const start = () => startApp({ flags: ['CORE_INBOX_VIEW'], providers: [provideCommunicationRoot()], server: answers });

/**
 * Opens the detail page at `href`. `more` may add answers to the usual ones or replace them before
 * the page makes its first request.
 */
async function openItem(href = ITEM._links.self.href, more = (server: FakeGateway) => server) {
  const alerts: (AlertOptions & { field: HTMLInputElement })[] = [];
  // Stands in for the alert controller. The options are copied onto a real element, so a message
  // that the dialog code sets on the alert later can be read from the same object.
  const create = async (options: AlertOptions) => {
    const field = document.createElement('input');
    const alert = Object.assign(document.createElement('div'), options, {
      field,
      // An alert is recorded when it is presented, not when it is created, so an entry in `alerts`
      // means that the user would see it.
      present: async () => void alerts.push(alert),
    });
    alert.append(field);
    return alert;
  };
  // The link is encoded twice because the app's own navigation passes on an already encoded
  // `selfHref`, which the router encodes once more for the address.
  const app = await openPage(`inbox-details?selfHref=${encodeURIComponent(encodeURIComponent(href))}`, {
    area,
    flags: ['CORE_INBOX_VIEW'],
    providers: [provideCommunicationRoot(), { provide: AlertController, useValue: { create } }],
    // `more` runs after `answers`, so its registrations win over the defaults.
    server: server => more(answers(server)),
  });
  // Waits until the item is on the page, since the button depends on its actions, then opens the
  // dialog and fills in the comment. It returns a function instead of confirming at once, so the
  // caller decides when to confirm and can read what the handler returns.
  async function deny(comments: string) {
    await app.shows('Oak Lane');
    // Emptying the array in place keeps the reference that the caller holds, and makes `alerts[0]`
    // the dialog that opens next.
    alerts.length = 0;
    (await app.find('pla-footer-buttons zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
    await vi.waitFor(() => expect(alerts).toHaveLength(1));
    alerts[0].field.value = comments;
    // The second button confirms; the first one cancels. Ionic keeps an alert open when the
    // handler returns false.
    return () => (alerts[0].buttons![1] as AlertButton).handler!({ comments });
  }
  return { app, alerts, deny };
}

// The edges of the badge: nothing for an unknown count or for 0, the plain number up to 20, and
// "20+" from 21 on.
test.each([
  [null, null],
  [0, null],
  [1, '1'],
  [20, '20'],
  [21, '20+'],
])('%s items give the badge %s', (count, badge) => {
  // `projector` runs just the selector's last step on the given count, so no store is needed.
  expect(InboxBadgeText.projector(count)).toBe(badge);
});

test('pending changes are counted by person and kind, and again after a decision', async () => {
  const app = await start();
  // The id here ends in `|OTHER`, while the request below is made with `2|C`. The count of 1
  // therefore shows that the part after the bar doesn't matter.
  const count = (jobCode: string) =>
    app.store.selectSignal(getInboxPendingWFItemsCountById({ employeeId: '2|OTHER', jobCode }))();
  app.server.on('GET', INBOX_PENDING_PATH, [ITEM]);
  app.store.dispatch(LoadPendingInboxItemsById({ employeeId: '2|C', jobCode: 'Contacts' }));
  // Picture must stay at 0: the answer belongs to the job code that was asked for, not to the
  // person as a whole.
  await vi.waitFor(() => expect([count('Contacts'), count('Picture')]).toEqual([1, 0]));

  // The new answers are in place before `InboxChanged`, which has to fetch both the pending items
  // and the count again without being told the person or the kind.
  app.server.on('GET', INBOX_PENDING_PATH, []).on('GET', INBOX_TODO_COUNT_PATH, 5);
  app.store.dispatch(InboxChanged());
  await vi.waitFor(() => expect([count('Contacts'), app.store.selectSignal(InboxBadgeText)()]).toEqual([0, '5']));
});

// The source picks the page. Just the shift swap page gets an `id`, taken from `businessObjectId`;
// the other two work from the link in the query.
test.each([
  ['workflow', 'InboxDetailsPage', undefined],
  [InboxItemSource.CommunityBroadcast, 'CommunityBroadcastInboxDetailsPage', undefined],
  [PTA_SHIFT_SWAP_SOURCE, 'PtaShiftSwapItemDetailPage', { id: '44' }],
])('an item from %s opens on %s', async (source, page, params) => {
  const app = await start();
  // Subscribes before the dispatch, because the stream of actions doesn't replay what has passed.
  const pushed = firstValueFrom(app.get(Actions).pipe(ofType(NavPushPage)));
  app.store.dispatch(
    InboxPageNavigateToItemDetail({ item: { ...ITEM, source, businessObjectId: '44' }, status: InboxStatus.Todo }),
  );
  const queryParams = { selfHref: encodeURIComponent(ITEM._links.self.href), status: 'todo' };
  // `toEqual` ignores keys that are undefined, so the first two cases hold whether `params` is
  // left out or set to undefined.
  expect((await pushed).payload).toEqual({ page, options: { params, queryParams } });
});

test('for an empty list, the server may return nothing', async () => {
  const app = await openPage('inbox', {
    area,
    flags: ['CORE_INBOX_VIEW'],
    providers: [provideCommunicationRoot()],
    // The list's answer is null instead of an object with `items`, and must lead to the empty
    // message, not to an error.
    server: server => answers(server).on('GET', INBOX_ITEMS_PATH, null),
  });
  await app.shows('You’re all caught up!');
});

test('an item shows its status, and new values beside old ones, but hides unchanged ones', async () => {
  const { app } = await openItem();
  await app.shows(/Pending.*Previously Elm Row/);
  // Floor has no new value, so a dash stands where the value would be.
  expect(app.text()).toMatch(/-\s*Previously Third/);
  // With 0 and false the page must show "0" and "No". A check for truthiness would turn both into
  // the dash.
  expect(app.text()).toMatch(/Dependants\s*0\s*Previously 2/);
  expect(app.text()).toMatch(/Works abroad\s*No\s*Previously Yes/);
  expect(app.text()).not.toContain('Dover');
});

test('an item without a link doesn’t hide the others', async () => {
  // The list tracks its rows by `_links.self.href`, so an entry without `_links` that reached the
  // template would throw and take the other rows with it.
  const { _links: _, ...withoutLink } = ITEM;
  const app = await openPage('inbox', {
    area,
    flags: ['CORE_INBOX_VIEW'],
    providers: [provideCommunicationRoot()],
    server: server => answers(server).on('GET', INBOX_ITEMS_PATH, { items: [withoutLink, ITEM] }),
  });
  await app.shows('New address');
});

test('a link to another host is followed at the gateway', async () => {
  // The fake gateway has an answer for the path alone. The text can appear only if the host in the
  // link is dropped and the path kept.
  const { app } = await openItem(`https://elsewhere.example${ITEM_PATH}`);
  await app.shows('Previously Elm Row');
});

test('a denial needs a comment, is sent with plain characters, and leads to the list', async () => {
  const { app, alerts, deny } = await openItem();
  app.server.on('POST', DENY_PATH, async () => ({ status: InboxStatus.Done }));
  // A comment of blanks counts as none: the handler returns false, which leaves the dialog open
  // with a message.
  expect((await deny(' '))()).toBe(false);
  expect(alerts[0].message).toBe('Comment required');
  alerts[0].field.value = 'No';
  // Typing takes the message away again, so the user isn't told off for a comment that is already
  // being written.
  alerts[0].field.dispatchEvent(new Event('input'));
  expect(alerts[0].message).toBeUndefined();
  // An emoji has no plain counterpart, so the comment is refused and the message names the
  // character.
  expect((await deny('👍'))()).toBe(false);
  expect(alerts[0].message).toContain('👍');
  // Curly quotes, the dash and the ellipsis become plain ones, and "Łę" becomes "Le", whereas ô,
  // é, ë and á stay as they are.
  void (await deny('Trop tôt, “désolé” – l’équipe de Zoë Nowák-Łęcka…'))();
  await vi.waitFor(() => expect(app.url).toBe('/inbox'));
  // The full list of requests is compared, which also proves that neither of the two refused
  // comments was sent.
  expect(app.server.requests('POST', DENY_PATH).map(({ body }) => body)).toEqual([
    { comments: `Trop tôt, "désolé" - l'équipe de Zoë Nowák-Lecka...` },
  ]);
  expect(JSON.stringify(app.toasts)).toContain(
    'Ada Lind - New address: The request has been denied and moved to Done.',
  );
});

test('a picture that contains a made-up item doesn’t open', async () => {
  // The body is a valid item, but the content type says JPEG. The type has to decide, or whoever
  // supplies a picture could make up an item.
  const picture = new Reply(200, ITEM, { 'Content-Type': 'image/jpeg' });
  const { app } = await openItem(undefined, server => server.on('GET', ITEM_PATH, picture));
  await app.shows('Something went wrong');
  expect(app.text()).not.toContain('Oak Lane');
});

test('an item whose own link differs from the address that it was fetched from is left after a decision, too', async () => {
  const address = '/api/v1/inbox/broadcasts/7';
  // The item is fetched from `address`, but its own link still says `ITEM_PATH`. The page must
  // recognise the decision as its own although the two differ.
  const { app, deny } = await openItem(GATEWAY_URL + address, server => server.on('GET', address, ITEM));
  // The answer carries no result at all, and the page is still expected to go back to the list.
  app.server.on('POST', DENY_PATH, () => undefined);
  void (await deny('No'))();
  await vi.waitFor(() => expect(app.url).toBe('/inbox'));
});

test('after “Own”, the request stays open and shows the next actions', async () => {
  const { app } = await openItem();
  await app.shows('Oak Lane');
  const own: InboxAction = { ...link(`${ITEM_PATH}/actions/OWN`), code: 'OWN', name: 'Own' };
  const actions = [{ ...ITEM.actions[0], name: 'Send back' }];
  app.server.on('POST', `${ITEM_PATH}/actions/OWN`, { status: InboxStatus.Todo });
  // Registered before the action is sent, so the reload finds the renamed action. "Send back" on
  // the page proves that the item was fetched again.
  app.server.on('GET', ITEM_PATH, { ...ITEM, actions });
  app.store.dispatch(SubmitInboxItemAction({ item: ITEM, action: own, comments: '' }));
  await app.shows('Send back');
});

test('a late answer leaves the item open that the user has gone on to, which can be decided meanwhile', async () => {
  const { app, deny } = await openItem();
  const path = `${INBOX_ITEMS_PATH}/8`;
  const next = { ...ITEM, ...link(path), description: 'New phone', changeGroups: [] };
  next.actions = [{ ...link(`${path}/actions/APPROVE`), code: 'APPROVE', name: 'Approve' }];
  // The second item's action fails on purpose, so a success there can't be what moves the page.
  app.server.on('GET', path, next).on('POST', `${path}/actions/APPROVE`, refusal(500));
  let answer: (result: object) => void = () => undefined;
  // Holds the answer back: the promise stays open until the test calls `answer`, which puts the
  // arrival after the move to the other item.
  app.server.on('POST', DENY_PATH, () => new Promise<object>(resolve => (answer = resolve)));
  void (await deny('No'))();
  // Waits until the denial is under way; leaving earlier would not test a late answer.
  await app.find('pla-footer-buttons [aria-busy=true]');

  await app
    .get(Router)
    .navigateByUrl(`/inbox-details?selfHref=${encodeURIComponent(encodeURIComponent(GATEWAY_URL + path))}`);
  await app.shows('New phone');
  // The first request is still open, yet the buttons of the second item are free, so being busy
  // belongs to an item and not to the page.
  await app.find('pla-footer-buttons [aria-busy=false]');
  app.store.dispatch(SubmitInboxItemAction({ item: next, action: next.actions[0], comments: '' }));
  await vi.waitFor(() => expect(app.server.requests('POST', `${path}/actions/APPROVE`)).toHaveLength(1));
  answer({ status: InboxStatus.Done });
  // The toast names "New address", the item that was denied, while "New phone" is the one on the
  // screen.
  await vi.waitFor(() => expect(JSON.stringify(app.toasts)).toContain('Ada Lind - New address: '));
  // The address must still hold the path of the second item, encoded twice as in the navigation
  // above.
  expect(app.url).toContain(encodeURIComponent(encodeURIComponent(path)));
  await app.shows('New phone');
});

test('after a decision, and when the user comes back, all rows that were loaded are loaded anew', async () => {
  const app = await startApp({ area, flags: ['CORE_INBOX_VIEW'], providers: [provideCommunicationRoot()] });
  app.server.on('GET', INBOX_TODO_COUNT_PATH, 50).on('GET', INBOX_ITEMS_PATH, ({ query }: ReceivedRequest) => {
    const first = (Number(query['page']) - 1) * INBOX_PAGE_SIZE;
    // Gives each row its own link: page 1 starts at 0 and page 2 at `INBOX_PAGE_SIZE`, so no row
    // of one page repeats a row of the other.
    const items = Array.from({ length: INBOX_PAGE_SIZE }, (_, row) => ({ ...ITEM, ...link(`/${first + row}`) }));
    return { items, hasMore: true };
  });
  const list = () => app.store.selectSignal(inboxFeature.selectSummaries)()[InboxStatus.Todo];
  // Loads the pages one after the other, waiting for `next` to become 2 and then 3, so the list
  // holds two pages and two requests have been made.
  for (const page of [1, 2]) {
    app.store.dispatch(LoadInboxItems({ status: InboxStatus.Todo, page }));
    await vi.waitFor(() => expect(list()).toMatchObject({ loading: false, next: page + 1 }));
  }
  // The page is created by hand and not by the router, so Ionic doesn't call `ionViewWillEnter`
  // and the test does so itself.
  const page = TestBed.createComponent(InboxPage);
  page.detectChanges();
  // The numbers are running totals: 2 requests so far, and 2 more for each way of reloading, which
  // gives 4, 6 and 8.
  for (const [loadAgain, requests] of [
    [() => app.store.dispatch(InboxChanged()), 4],
    [() => page.componentInstance.ionViewWillEnter(), 6],
    [() => page.debugElement.query(By.css('pla-infinite-list')).triggerEventHandler('reload'), 8],
  ] as const) {
    loadAgain();
    // The requests are awaited first because the state before the reload already has `next: 3` and
    // would pass the following check at once.
    await vi.waitFor(() => expect(app.server.requests('GET', INBOX_ITEMS_PATH)).toHaveLength(requests));
    await vi.waitFor(() => expect(list()).toMatchObject({ loading: false, next: 3 }));
    expect(list()!.value).toHaveLength(2 * INBOX_PAGE_SIZE);
  }
});

test('a comment is not added twice if the first response was lost, and not suggested again', async () => {
  const { app, alerts } = await openItem();
  const action: InboxAction = { ...link(`${ITEM_PATH}/actions/COMNT`), code: 'COMNT', name: 'Comment' };
  // Opens the comment dialog anew and returns the text that it suggests.
  const comment = async () => {
    alerts.length = 0;
    app.store.dispatch(InboxActionChosen({ item: ITEM, action }));
    await vi.waitFor(() => expect(alerts).toHaveLength(1));
    return alerts[0].inputs![0].value as string;
  };
  const send = () => (alerts[0].buttons![1] as AlertButton).handler!({ comments: 'Soon' });
  // A 504 leaves open whether the comment arrived, so the toast says that it couldn't be confirmed
  // instead of calling it failed.
  app.server.on('POST', `${ITEM_PATH}/actions/COMNT`, refusal(504));
  await comment();
  void send();
  await vi.waitFor(() => expect(app.toasts.join()).toContain('couldn’t confirm'));

  const made = { eeid: '1', name: 'Ida Berg', code: 'COMNT', date: '2025-03-04T12:00:00Z', comments: 'Soon' };
  // Now the history shows that the comment did arrive. Posting would still end in a 504, so the
  // success below can come only from this history.
  app.server.on('GET', ITEM_PATH, { ...ITEM, approvers: [made] });
  expect(await comment()).toBe('Soon');
  void send();
  await vi.waitFor(() => expect(app.toasts.join()).toContain('Comment added'));
  // Once the comment is known to be there, the suggestion is dropped; before that, "Soon" was kept
  // for another try.
  expect(await comment()).toBe('');
  expect(app.server.requests('POST', `${ITEM_PATH}/actions/COMNT`)).toHaveLength(1);
});

// The history that is fetched holds one denial. With `earlier: 0` the item had none before, so it
// is new and counts as this decision; with `earlier: 1` it was known already and proves nothing.
test.each([
  { title: 'a decision whose response was lost is found in the history', earlier: 0, message: 'Denied' },
  { title: 'the same decision in an earlier step is not taken for it', earlier: 1, message: 'couldn’t confirm' },
])('$title', async ({ earlier, message }) => {
  const { app } = await openItem();
  const decision = { eeid: ME.eeid, name: 'Ida Berg', code: 'DENY', date: '2025-03-04T12:00:00Z', comments: 'No' };
  app.server.on('POST', DENY_PATH, refusal(504)).on('GET', ITEM_PATH, { ...ITEM, approvers: [decision] });
  const item = { ...ITEM, approvers: Array.from({ length: earlier }, () => decision) };
  app.store.dispatch(SubmitInboxItemAction({ item, action: ITEM.actions[0], comments: 'No' }));
  await vi.waitFor(() => expect(app.toasts.join()).toContain(message));
});

test('a notice that no longer asks for an answer counts as acknowledged, although the response was lost', async () => {
  const { app } = await openItem();
  // The item comes back without actions and without a history, so the missing actions are the only
  // sign that the answer arrived.
  app.server.on('POST', DENY_PATH, refusal(504)).on('GET', ITEM_PATH, { ...ITEM, actions: [] });
  const item = { ...ITEM, source: InboxItemSource.CommunityBroadcast };
  app.store.dispatch(SubmitInboxItemAction({ item, action: ITEM.actions[0], comments: '' }));
  await vi.waitFor(() => expect(app.toasts.join()).toContain('Denied'));
});

test('a unified item takes no comment, so none is required', async () => {
  const { app, alerts } = await openItem();
  // `DENY` still says `commentRequired`, but for this source the dialog must have no input and the
  // handler must accept an empty result.
  const item = { ...ITEM, source: InboxItemSource.UnifiedInbox, originalReferenceId: 'A1' };
  app.server.on('POST', UNIFIED_INBOX_ACTION_PATH, { status: InboxStatus.Done });
  app.store.dispatch(InboxActionChosen({ item, action: ITEM.actions[0] }));
  await vi.waitFor(() => expect(alerts[0]?.inputs).toEqual([]));
  expect((alerts[0].buttons![1] as AlertButton).handler!({})).toBe(true);
  // The request goes to the common path, not to the action's own link, and its body holds nothing
  // but the code.
  await vi.waitFor(() =>
    expect(app.server.requests('POST', UNIFIED_INBOX_ACTION_PATH)[0]?.body).toEqual({ code: 'DENY' }),
  );
});

test('a failed action shows an error, and can be tried again with the same comment', async () => {
  const { app, alerts, deny } = await openItem();
  app.server.on('POST', DENY_PATH, refusal(500));
  void (await deny('No'))();
  await vi.waitFor(() => expect(JSON.stringify(app.toasts)).toContain('Ada Lind - New address: We couldn’t'));
  await app.shows('Deny');
  expect(app.url).toContain('inbox-details');
  // `deny` types into the stub's field, not into `inputs`, so the value checked next is the one
  // that the app kept from the failed try.
  await deny('No');
  expect(alerts[0].inputs?.[0].value).toBe('No');
});

// The texts stand in the order header, subheader, placeholder, cancel, confirm. The name "X" turns
// up in none of them, which shows that the texts don't come from the name there, and
// `confirmTitle` replaces the header.
test.each<[InboxAction, string[]]>([
  [
    { code: 'APPROVE', name: 'X', source: 'VAQ.toa' },
    ['Approve this request?', 'Ada Lind - New address', 'Comment (optional)', 'Not now', 'Approve'],
  ],
  [
    { code: 'CANCL', name: 'Withdraw' },
    ['Withdraw this request?', 'Ada Lind - New address', 'Comments (Optional)', 'Cancel', 'Cancel Request'],
  ],
  [
    { code: 'SUBMIT_CANCELLATION', name: 'X', source: 'VAQ' },
    [
      'Cancel this request?',
      'Are you sure you want to cancel this time off?',
      'Comment (Optional)',
      'Not now',
      'Cancel request',
    ],
  ],
  [
    { code: 'COMNT', name: 'X', confirmTitle: 'Say' },
    ['Say', 'Comments are visible to everyone with access to this request.', 'Comment', 'Cancel', 'Submit'],
  ],
  [
    { code: 'REJECT_CANCELLATION', name: 'Reject cancellation' },
    [
      'Deny this request?',
      'Are you sure you want to reject the cancellation of this time off?',
      'Comments (Optional)',
      'Cancel',
      'Reject cancellation',
    ],
  ],
  [
    { code: 'REJECT_CANCELLATION', name: 'X', source: 'VAQ', commentRequired: true },
    [
      'Deny this request?',
      'Are you sure you want to reject the cancellation of this time off?',
      'Comment required',
      'Not now',
      'Deny',
    ],
  ],
])('the alert for %j', async (action, texts) => {
  const { app } = await openItem();
  const { header, subHeader, inputs, buttons } = app.get(InboxActionDialogHelper).getAlertConfig(ITEM, action);
  const shown = [header, subHeader, inputs![0].placeholder, ...(buttons as AlertButton[]).map(({ text }) => text)];
  // Compares in lower case, so differences in capitals between the tables of texts don't matter.
  expect(shown.join('|').toLowerCase()).toBe(texts.join('|').toLowerCase());
});

// `APPROVE` gives "approved" although the action is named "Accept", so the code decides.
// `toContain` minds capitals, so "send back" must be in lower case.
test.each([
  [{ code: 'APPROVE', name: 'Accept' }, 'approved'],
  [{ code: 'SEND_BACK', name: 'Send back' }, 'send back'],
])('the message after %j says "%s"', async (action, outcome) => {
  const { app } = await openItem();
  const message = app.get(InboxActionDialogHelper).getActionSubmittedSuccessMessage(action, InboxStatus.Done);
  expect(message).toContain(outcome);
});

test('the address says which list of the inbox is shown, also when only that changes', async () => {
  const app = await openPage('inbox?status=waiting', {
    area,
    flags: ['CORE_INBOX_VIEW'],
    providers: [provideCommunicationRoot()],
    server: answers,
  });
  const loaded = () => app.server.requests('GET', INBOX_ITEMS_PATH).map(({ query }) => query['status']);
  await expect.poll(loaded).toEqual(['waiting']);
  await app.open('inbox');
  // The exact list shows that each address causes one request, and that the to-do list isn't
  // loaded first when the address asks for another.
  await expect.poll(loaded).toEqual(['waiting', 'todo']);
});
