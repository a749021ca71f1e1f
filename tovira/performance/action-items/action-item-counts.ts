/*
 * Sums up action items for display. A banner is made in two steps: first the section and its count
 * are chosen from the open items, then a translation key is chosen from these. The text with names
 * and numbers is independent of that.
 */
import { OPEN_SECTIONS, type ActionItem, type ActionItemDueSection } from './action-items-api';
import { dueSectionOf } from './due-days';

interface ActionItemBanner {
  status: ActionItemDueSection;
  count: number;
}

/**
 * Both forms of COMPLETED are the same key, so the choice by count below needs no special case.
 */
const BANNER_TEXTS: Record<ActionItemDueSection, [singular: string, plural: string]> = {
  OVERDUE: ['mobile.perf.actionItems.overdueBanner.singular', 'mobile.perf.actionItems.overdueBanner.plural'],
  DUE_TODAY: ['mobile.perf.actionItems.dueTodayBanner.singular', 'mobile.perf.actionItems.dueTodayBanner.plural'],
  DUE_SOON: ['mobile.perf.actionItems.dueSoonBanner.singular', 'mobile.perf.actionItems.dueSoonBanner.plural'],
  COMPLETED: ['mobile.perf.actionItems.completedBanner', 'mobile.perf.actionItems.completedBanner'],
};

/** The most urgent section that isn't empty. */
export function bannerOf(openItems: readonly Pick<ActionItem, 'dueDate'>[], completedCount: number): ActionItemBanner {
  const sections = openItems.map(dueSectionOf);
  // The order of OPEN_SECTIONS decides what is urgent, not the order of the items. One overdue
  // item among five due today gives OVERDUE with a count of 1.
  const status = OPEN_SECTIONS.find(section => sections.includes(section));
  if (!status) return { status: 'COMPLETED', count: completedCount };
  return { status, count: sections.filter(section => section === status).length };
}

export function bannerTextKey({ status, count }: ActionItemBanner): string {
  // Only the completed count can be 0 in a result of bannerOf, as an open section is chosen only
  // if an item is in it.
  return count ? BANNER_TEXTS[status][count === 1 ? 0 : 1] : 'mobile.perf.actionItems.emptyBanner';
}

/** "Me — 2, Tom — 1", without those who have nothing to do. No line ends between a name and its number. */
export function openItemsText(...people: { name: string; count: number }[]): string {
  return people
    .filter(({ count }) => count > 0)
    .map(({ name, count }) => `${name}\u00a0—\u00a0${count}`)
    .join(', ');
}
