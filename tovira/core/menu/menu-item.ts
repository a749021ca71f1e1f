import type { LocalizedString } from '@frame/contracts';
import type { Observable } from 'rxjs';

/** An entry of the app's menus, as it is defined. */
export interface MenuItemDefinition {
  id: string;
  label: LocalizedString;
  icon?: string | null;
  isEnabled$: Observable<boolean>;
  /** Definitions below this one, or with `children$` items that are made already; never both. */
  children?: MenuItemDefinition[];
  children$?: Observable<MenuItem[] | null>;
  /** Run when the item is chosen. */
  action?: () => unknown;
}

/** The same as menus show it. */
export interface MenuItem extends Omit<MenuItemDefinition, 'children' | 'isEnabled$'> {
  level: number;
  /** The enabled items below, as far as they are known by now. */
  children?: MenuItem[];
  action: () => unknown;
}
