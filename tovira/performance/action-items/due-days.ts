import { addDays, dayOfInstant, endOfDay, isoDay, localDay } from '@tovira/ui/formats/local-days';
import type { ActionItem, ActionItemsVariables, OpenSection } from './action-items-api';

export const dueDayOf = (dueDate: string | null | undefined): string | null => (dueDate ? dayOfInstant(dueDate) : null);

/** Items without a due date come last among those due soon. */
export function dueBoundsOf(section: OpenSection): ActionItemsVariables {
  const today = localDay().toISOString();
  if (section === 'OVERDUE') return { dueDateIsBefore: today };
  if (section === 'DUE_TODAY') return { dueDateIsAtOrAfter: today, dueDateIsAtOrBefore: endOfDay(isoDay()) };
  return { dueDateIsAtOrAfter: addDays(new Date(), 1).toISOString(), includeNoDueDate: true };
}

/** An item is overdue from the day after its due date. Without one, it never is. */
export function dueSectionOf({ dueDate }: Pick<ActionItem, 'dueDate'>): OpenSection {
  const day = dueDayOf(dueDate);
  if (!day || day > isoDay()) return 'DUE_SOON';
  return day === isoDay() ? 'DUE_TODAY' : 'OVERDUE';
}
