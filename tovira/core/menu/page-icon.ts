import type { DynamicPage } from '@frame/navigation';

/** Icons for pages that don't define one: otherwise they would all look the same. */
const ICONS: Record<string, string | undefined> = {
  CareerDevelopmentHubPage: 'trophy-sharp',
  CheckinsHubPage: 'people',
  EmployeeGoalListPage: 'flag',
  FeedbackAboutMeHubPage: 'chat',
  NewsInformationHubPage: 'article',
};
/** The workforce product's menu contains names, but no icons. */
const WORKFORCE_ICONS: readonly [RegExp, string][] = [
  [/^Pzr.*(CALENDAR|SCHEDULE)/, 'calendar-outline'],
  [/^Pzr.*TIMECARD/, 'time-outline'],
  [/^Pzr.*TIMEOFF/, 'airplane-sharp'],
  [/^Pzr.*ATTENDANCE/, 'alarm-outline'],
  [/^Pzr.*DATAVIEW/, 'pie'],
];

export const pageIcon = ({ id, icon }: DynamicPage): string | null =>
  icon ?? ICONS[id] ?? WORKFORCE_ICONS.find(([ids]) => ids.test(id))?.[1] ?? null;
