import { computed } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';

/** What a user can do from a header. */
export interface AppBarAction {
  label?: LocalizedString;
  icon?: string;
  /** A button of its own; the others lie behind "more". */
  isPrimary?: boolean;
  handler: () => unknown;
  /** What an action without a label is called for screen readers. */
  description?: LocalizedString;
  /** In a section heading, what screen readers say in place of a short label such as "Edit". */
  accessibleLabel?: LocalizedString;
  /** Its `data-automation` in section headings and the page shell. */
  daKey?: string;
}

export type AppBarActions = readonly AppBarAction[] | null | undefined;

/** A header's actions in their two groups, each in the order given. */
export function splitActions(actions: () => AppBarActions) {
  return {
    any: computed(() => !!actions()?.length),
    primary: computed(() => actions()?.filter(action => action.isPrimary) ?? []),
    secondary: computed(() => actions()?.filter(action => !action.isPrimary) ?? []),
  };
}
