/** Followed by the name of the application. Returns a list whose first element is the user's `NavMenu`. */
export const USER_MENU_PATH = '/nav/navigation/v1/user-menu/';

export interface NavMenuItem {
  /** Also the id of the entry's element. */
  uniqueId: string;
  label?: string;
  /** Rich text in place of `label`. */
  htmlLabel?: string;
  /** Copied onto the element. With `href` or `routerLink` the entry leads somewhere. */
  attributes?: Record<string, unknown>;
  /** An entry with children is a group. */
  children?: NavMenuItem[];
  onClick?: () => void;
  hide?: boolean;
  /** The initial count; only an entry that has one can get another count later. */
  badge?: { value: number };
  /** The group starts open and stays open. */
  setExpandOverride?: boolean;
  /** Index path of the entry; the menu sets it on its own copy. */
  path?: number[];
}

export interface NavMenuAction {
  text: string;
  onClick?: () => void;
}

export interface NavMenuSection extends Pick<NavMenuItem, 'uniqueId' | 'label' | 'path'> {
  children: NavMenuItem[];
}

export interface NavMenuTab extends NavMenuSection, Pick<NavMenuItem, 'attributes'> {
  icon?: string;
  /** Shown when the tab has no entry to show. */
  tabEmptyState?: { text: string; actionButton?: NavMenuAction };
  /** A button under the entries. */
  actionButton?: NavMenuAction;
  /** On the first tab: the entries are the results of a search, so the list is not scrolled to the selected one. */
  isFiltering?: boolean;
}

/** The gateway's menu and the host's own have the same form. */
export interface NavMenu {
  tabMenus?: NavMenuTab[];
  /** Shown below the entries of whichever tab is chosen. */
  staticMenus?: NavMenuSection[];
}

export interface NavMenuSettings {
  /** The main heading of a menu without tabs. */
  heading?: string;
}
