/*
 * Builds the menu from page ids: an id becomes a definition, a definition becomes an item, and the
 * items are filtered by their `isEnabled$` streams. Lists are live, so a change of permission
 * emits a new list, while `roots` and `systemLinks` keep the latest one for synchronous lookups.
 * Submenus are built the same way, one level deeper, but their `children` are filled only once
 * something subscribes to `children$`.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isFormInUse, mayLeavePage } from '@bindings/open-overlays';
import { LoggerService } from '@frame/contracts';
import { PagesService } from '@frame/navigation';
import { combineLatest, distinctUntilChanged, map, of, shareReplay, switchMap, take, tap, type Observable } from 'rxjs';
import { PageOpenerService } from '../links/page-opener.service';
import type { MenuItem, MenuItemDefinition } from './menu-item';
import { pageIcon } from './page-icon';
import { pageMenu } from './page-menu';
import { injectWorkforceFeatures } from './workforce-pages';

/**
 * Late subscribers get the last value at once, and the source is released when the last one
 * leaves.
 */
const latest = { bufferSize: 1, refCount: true };

/**
 * Comparing by identity is enough, since `makeMenuItems` creates its items once and then only
 * filters them.
 */
const isSameList = (a: MenuItem[] | null, b: MenuItem[] | null) =>
  a === b || (a !== null && a.length === b?.length && a.every((entry, index) => entry === b[index]));

/**
 * The main menu in a plain browser; the phone's drawer has its own, from `handlers/`. Pages that the user may not open are
 * left out, and appear once they may.
 */
@Injectable({ providedIn: 'root' })
export class AppMenuService {
  private readonly logger = inject(LoggerService);
  private readonly opener = inject(PageOpenerService);
  private readonly pages = inject(PagesService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Definitions by id. `follow` looks here first, so an id that is emitted again keeps its
   * definition and isn't reported as a duplicate.
   */
  readonly menuDefs = new Map<string, MenuItemDefinition>();
  /**
   * These lists must be declared before `roots$` and `systemLinks$`: `follow` subscribes at once
   * and may already fill them, and a later initializer would empty them again.
   */
  roots: MenuItem[] = [];
  lumenoMenuItems: MenuItem[] = [];
  systemLinks: MenuItem[] = [];

  /** The app's own menu, followed by `roots`. */
  readonly roots$ = this.follow(
    injectWorkforceFeatures().pipe(map(features => [...pageMenu.main, ...features])),
    items => (this.roots = items),
  );
  readonly systemLinks$ = this.follow(of(pageMenu.system), items => (this.systemLinks = items));

  /** Registers definitions. One with children is enabled while at least one of them is. */
  preprocess(definitions: readonly MenuItemDefinition[]): void {
    for (const item of definitions) {
      if (this.menuDefs.has(item.id)) {
        // A duplicate is only logged; the later definition then replaces the earlier one in the
        // map.
        this.logger.error('Duplicate ID detected in MenuItemDefinitions', { context: { item } });
      }
      this.menuDefs.set(item.id, item);
      if (item.children && item.children$) {
        throw new Error(
          'Invalid menu item definition, both children definitions and children items are provided. Must only provide either one, but not both.',
        );
      }
      if (!item.children) continue;
      // Children go first, so that a parent combines their final `isEnabled$`, which for nested
      // parents is itself derived from the level below.
      this.preprocess(item.children);
      // `combineLatest` of an empty list completes without a value, so an item with no children
      // keeps its own `isEnabled$`.
      if (!item.children.length) continue;
      item.isEnabled$ = combineLatest(item.children.map(({ isEnabled$ }) => isEnabled$)).pipe(
        map(enabled => enabled.includes(true)),
        distinctUntilChanged(),
        shareReplay(latest),
      );
    }
  }

  /**
   * The enabled items, or null if there is nothing to choose: a single item on the third level isn't shown as a menu.
   */
  makeMenuItems(
    definitions: readonly MenuItemDefinition[] | null | undefined,
    level = 0,
  ): Observable<MenuItem[] | null> {
    if (!definitions?.length) return of(null);
    const items = definitions.map(definition => this.makeMenuItem(definition, level));
    // Emits nothing until every definition has said whether it is enabled; one silent `isEnabled$`
    // holds back the whole list.
    return combineLatest(definitions.map(({ isEnabled$ }) => isEnabled$)).pipe(
      map(enabled => items.filter((_item, index) => enabled[index])),
      map(shown => (shown.length === 0 || (level >= 2 && shown.length === 1) ? null : shown)),
      distinctUntilChanged(isSameList),
      shareReplay(latest),
    );
  }

  /** Runs the item's own action, or that of its only enabled child. */
  dynamicItemAction(definition: MenuItemDefinition): () => unknown {
    const run = (chosen: MenuItemDefinition): unknown => {
      if (chosen.action) return chosen.action();
      this.logger.debug('Item action triggered nothing!', { context: definition });
      return true;
    };
    // Children are judged when the item is chosen, not when it is built. With "tax" disabled and
    // "pay" enabled, the action of "pay" runs; with both enabled, or if "pay" has no action, the
    // parent's own does. The search goes one level down, not further.
    return () => {
      const { children } = definition;
      if (!children?.length) return run(definition);
      combineLatest(children.map(({ isEnabled$ }) => isEnabled$))
        .pipe(take(1))
        .subscribe(enabled => {
          const shown = children.filter((_child, index) => enabled[index]);
          run(shown.length === 1 && shown[0].action ? shown[0] : definition);
        });
      return true;
    };
  }

  /** The menu's entry with this id. @public */
  findMenuItemById(id: string, items?: readonly MenuItem[] | null, includeLumenoItems = false): MenuItem | null {
    // A given list replaces the stored ones entirely, and `includeLumenoItems` then has no effect.
    const searched = items ?? [...this.roots, ...(includeLumenoItems ? this.lumenoMenuItems : []), ...this.systemLinks];
    for (const item of searched) {
      const found = item.id === id ? item : item.children?.length ? this.findMenuItemById(id, item.children) : null;
      if (found) return found;
    }
    return null;
  }

  private makeMenuItem(definition: MenuItemDefinition, level: number): MenuItem {
    const { id, label, icon, children, children$ } = definition;
    const item: MenuItem = { id, label, icon, level, action: this.dynamicItemAction(definition) };
    const below$ = children$ ?? (children?.length ? this.makeMenuItems(children, level + 1) : undefined);
    // Keeps a plain copy for `findMenuItemById`, which can't see children that haven't been
    // loaded. Null becomes undefined, so the item then looks like one without children.
    if (below$) item.children$ = below$.pipe(tap(items => (item.children = items ?? undefined)));
    return item;
  }

  private follow(
    pageIds$: Observable<readonly string[]>,
    keep: (items: MenuItem[]) => void,
  ): Observable<MenuItem[] | null> {
    const items$ = pageIds$.pipe(
      switchMap(ids => this.makeMenuItems(ids.map(id => this.menuDefs.get(id) ?? this.define(id)))),
      shareReplay(latest),
    );
    // This subscription lasts as long as the service. It keeps the stored list current and the
    // shared stream alive while no menu is displayed.
    items$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(items => keep(items ?? []));
    return items$;
  }

  private define(id: string): MenuItemDefinition {
    const page = this.pages.getPageByPageName(id);
    const definition: MenuItemDefinition = {
      id,
      label: page?.label ?? {},
      icon: (page && pageIcon(page)) ?? 'apps',
      isEnabled$: this.pages.isPageEnabled(id),
      // Asks only if necessary, because some pages open in a window, for which Safari needs the user's tap.
      action: () =>
        isFormInUse() ? mayLeavePage().then(mayLeave => mayLeave && this.opener.open(id)) : this.opener.open(id),
    };
    // Stores the definition in `menuDefs`, where `follow` finds it next time.
    this.preprocess([definition]);
    return definition;
  }
}
