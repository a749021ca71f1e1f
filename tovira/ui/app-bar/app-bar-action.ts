import { computed } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';

/** What a user can do from a header. */
export interface AppBarAction {
  label?: LocalizedString;
  icon?: string;
  /** A button of its own; the others lie behind "more", if there are several. */
  isPrimary?: boolean;
  handler: () => unknown;
  /** It opens a window or the file chooser: Safari allows that only during the tap, not once the menu has closed. */
  needsTap?: boolean;
  /** The user has chosen it, and it waits for something else to end. */
  isBusy?: boolean;
  /** What an action without a label is called for screen readers. */
  description?: LocalizedString;
  /** In a section heading, what screen readers say in place of a short label such as "Edit". */
  accessibleLabel?: LocalizedString;
  /** Its `data-automation` in section headings and the page shell. */
  daKey?: string;
}

/** Of a record's page or form: there, and only there, it is edited and deleted. */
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

export type AppBarActions = readonly AppBarAction[] | null | undefined;

/** A header's buttons, and what lies behind "more", each in the order given. A menu of one entry is a button instead. */
export function splitActions(actions: () => AppBarActions) {
  const secondary = computed(() => actions()?.filter(action => !action.isPrimary) ?? []);
  const hasMenu = computed(() => secondary().length > 1);
  return {
    primary: computed(() => actions()?.filter(action => action.isPrimary || !hasMenu()) ?? []),
    secondary: computed(() => (hasMenu() ? secondary() : [])),
  };
}
