import type { LocalizedString } from '@frame/contracts';
import type { Observable } from 'rxjs';

/** Defines an entry of the app's menus. */
export interface MenuItemDefinition {
  id: string;
  label: LocalizedString;
  icon?: string | null;
  isEnabled$: Observable<boolean>;
  /** Child definitions, or with `children$` child items that already exist; never both. */
  children?: MenuItemDefinition[];
  children$?: Observable<MenuItem[] | null>;
  /** Runs when the user chooses the item. */
  action?: () => unknown;
}

/** A menu entry as menus display it. */
export interface MenuItem extends Omit<MenuItemDefinition, 'children' | 'isEnabled$'> {
  level: number;
  /** The enabled child items, as far as they have loaded. */
  children?: MenuItem[];
  action: () => unknown;
}
