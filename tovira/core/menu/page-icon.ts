import type { DynamicPage } from '@frame/navigation';

/** For pages that have no icon of their own, and would all look alike. */
const ICONS: Record<string, string | undefined> = {
  CareerDevelopmentHubPage: 'trophy-sharp',
  CheckinsHubPage: 'people',
  EmployeeGoalListPage: 'flag',
  FeedbackAboutMeHubPage: 'chat',
  NewsInformationHubPage: 'article',
};
/** The workforce product's menu brings names alone. */
const WORKFORCE_ICONS: readonly [RegExp, string][] = [
  [/^Pzr.*(CALENDAR|SCHEDULE)/, 'calendar-outline'],
  [/^Pzr.*TIMECARD/, 'time-outline'],
  [/^Pzr.*TIMEOFF/, 'airplane-sharp'],
  [/^Pzr.*ATTENDANCE/, 'alarm-outline'],
  [/^Pzr.*DATAVIEW/, 'pie'],
];

export const pageIcon = ({ id, icon }: DynamicPage): string | null =>
  icon ?? ICONS[id] ?? WORKFORCE_ICONS.find(([ids]) => ids.test(id))?.[1] ?? null;
