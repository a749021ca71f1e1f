import { computed } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';

/** An action in a header. */
export interface AppBarAction {
  label?: LocalizedString;
  icon?: string;
  /** Gets its own button. The other actions are in the "more" menu, if there are several. */
  isPrimary?: boolean;
  /** In the menu, its text is red. With the icon "trash", it always is. */
  isDestructive?: boolean;
  handler: () => unknown;
  /**
   * Set this if the action opens a window or the file chooser: Safari allows that only while the tap is handled. In a
   * menu, the other actions run right after it.
   */
  needsTap?: boolean;
  /** Whether the action is in progress. A tap then does nothing, and the header's other actions are disabled. */
  isBusy?: boolean;
  /** The name of an action without a label, for screen readers. */
  description?: LocalizedString;
  /** In a section heading, what screen readers read instead of a short label such as "Edit". */
  accessibleLabel?: LocalizedString;
  /** Its `data-automation` in section headings and the page shell. */
  daKey?: string;
}

/** For the page or form of a record: records are edited and deleted only there. */
export const editAction = (handler: () => unknown): AppBarAction => ({
  label: { translationKey: 'pellora.Edit' },
  icon: 'edit',
  isPrimary: true,
  handler,
});

/** Ask the user first: `DialogService.confirm`. */
export const deleteAction = (handler: () => unknown): AppBarAction => ({
  label: { translationKey: 'pellora.Delete' },
  icon: 'trash',
  isPrimary: true,
  handler,
});

/**
 * For the heading of a section that shows only some of its records. By default, screen readers read "View all" with the
 * heading; `description` is the translation key of another text.
 */
export const viewAllAction = (handler: () => unknown, description?: string): AppBarAction => ({
  label: { translationKey: 'pellora.ViewAll' },
  accessibleLabel: description ? { translationKey: description } : undefined,
  isPrimary: true,
  handler,
});

export type AppBarActions = readonly AppBarAction[] | null | undefined;

/**
 * Splits a header's actions into buttons and the "more" menu, in the given order. If the menu would have only one
 * entry, that becomes a button.
 *
 * All are disabled while one is in progress or `isSending`: a record that is being deleted can't be edited, and "Delete"
 * can't be confirmed for a form that is being sent.
 */
export function splitActions(actions: () => AppBarActions, isSending = () => false) {
  const secondary = computed(() => actions()?.filter(action => !action.isPrimary) ?? []);
  const hasMenu = computed(() => secondary().length > 1);
  return {
    primary: computed(() => actions()?.filter(action => action.isPrimary || !hasMenu()) ?? []),
    secondary: computed(() => (hasMenu() ? secondary() : [])),
    areResting: computed(() => isSending() || !!actions()?.some(({ isBusy }) => isBusy)),
  };
}
