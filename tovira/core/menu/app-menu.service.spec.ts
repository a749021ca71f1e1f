/*
 * Tests the menu service with stubs for the logger, the pages and the page opener. Definitions
 * come from `entry`, whose `isEnabled$` answers at once unless a test passes a subject to change
 * it later. `idsOf` reduces the resulting menu to its ids, or null.
 */
import { TestBed } from '@angular/core/testing';
import { LoggerService } from '@frame/contracts';
import { PagesService } from '@frame/navigation';
import { BehaviorSubject, firstValueFrom, of } from 'rxjs';
import { PageOpenerService } from '../links/page-opener.service';
import { AppMenuService } from './app-menu.service';
import type { MenuItemDefinition } from './menu-item';

const logger = { debug: vi.fn(), error: vi.fn() };
/**
 * Knows no page by name and enables only HomePage, so the app's own menu shrinks to one entry.
 */
const pages = { getPageByPageName: () => null, isPageEnabled: (id: string) => of(id === 'HomePage') };
const opener = { open: vi.fn() };
let menu: AppMenuService;

beforeEach(() => {
  // The mocks are shared by the tests, so calls counted in one would otherwise show up in the
  // next.
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      { provide: LoggerService, useValue: logger },
      { provide: PagesService, useValue: pages },
      { provide: PageOpenerService, useValue: opener },
    ],
  });
  menu = TestBed.inject(AppMenuService);
});

const entry = (id: string, enabled = true, more: Partial<MenuItemDefinition> = {}): MenuItemDefinition => ({
  id,
  label: { value: id },
  isEnabled$: of(enabled),
  ...more,
});
const idsOf = async (definitions: MenuItemDefinition[], level?: number) =>
  (await firstValueFrom(menu.makeMenuItems(definitions, level)))?.map(({ id }) => id) ?? null;

test('a parent is enabled while at least one of its children is, whatever its own definition says', async () => {
  const pay = new BehaviorSubject(false);
  const money = entry('money', true, { children: [entry('tax', false), entry('pay', true, { isEnabled$: pay })] });
  // Replaces the parent's own `of(true)` by a stream derived from its children, which are both
  // disabled at first.
  menu.preprocess([money]);
  expect(await idsOf([money])).toBeNull();
  pay.next(true);
  expect(await idsOf([money])).toEqual(['money']);
});

test.each([
  [0, ['pay']],
  [1, ['pay']],
  [2, null],
])('at level %i a lone item makes the menu %j', async (level, ids) => {
  // "tax" is disabled, so one item is left: enough on levels 0 and 1, but null from level 2 on.
  expect(await idsOf([entry('pay'), entry('tax', false)], level)).toEqual(ids);
});

test('choosing a parent runs its only enabled child, else its own action', () => {
  const [own, child] = [vi.fn(), vi.fn()];
  const other = entry('tax', false, { action: vi.fn() });
  const parent = entry('money', true, { action: own, children: [entry('pay', true, { action: child }), other] });
  expect(menu.dynamicItemAction(parent)()).toBe(true);
  expect([child.mock.calls.length, own.mock.calls.length]).toEqual([1, 0]);
  // With two enabled children there is no single one to run, so the second choice falls back to
  // the parent's own action.
  other.isEnabled$ = of(true);
  menu.dynamicItemAction(parent)();
  expect([child.mock.calls.length, own.mock.calls.length]).toEqual([1, 1]);
});

test('definitions that contradict each other are refused or reported', () => {
  // An empty `children` array counts as provided, so together with `children$` it is refused.
  expect(() => menu.preprocess([entry('both', true, { children: [], children$: of(null) })])).toThrow(
    'Must only provide either one, but not both.',
  );
  menu.preprocess([entry('twice'), entry('twice')]);
  expect(logger.error).toHaveBeenCalledWith('Duplicate ID detected in MenuItemDefinitions', expect.anything());
});

test('an item is found at any depth, the shell’s only when asked for', async () => {
  const deep = entry('a', true, { children: [entry('b', true, { children: [entry('c'), entry('d')] }), entry('e')] });
  const items = (await firstValueFrom(menu.makeMenuItems([deep])))!;
  const [b] = (await firstValueFrom(items[0].children$!))!;
  // An item's `children` are filled only when its `children$` emits, so the search for "d" needs
  // this subscription. "c" and "d" are on level 2, where one of them alone would give null.
  await firstValueFrom(b.children$!);
  expect(menu.findMenuItemById('d', items)?.id).toBe('d');
  menu.lumenoMenuItems = items;
  expect(menu.findMenuItemById('d')).toBeNull();
  expect(menu.findMenuItemById('d', null, true)?.id).toBe('d');
});

test('the app’s own menu has the pages that the user may open', () => {
  // Read without waiting, because the stubbed sources emit while the service is being created.
  expect(menu.roots.map(({ id }) => id)).toEqual(['HomePage']);
  menu.roots[0].action();
  expect(opener.open).toHaveBeenCalledWith('HomePage');
});
