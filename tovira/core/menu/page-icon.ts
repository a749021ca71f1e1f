import type { DynamicPage } from '@frame/navigation';

/** For pages that have no icon of their own, and would all look alike. */
const ICONS: Record<string, string | undefined> = {
  CareerDevelopmentHubPage: 'trophy-sharp',
  CheckinsHubPage: 'people',
  EmployeeGoalListPage: 'flag',
  FeedbackAboutMeHubPage: 'chat',
  NewsInformationHubPage: 'newspaper',
};

export const pageIcon = ({ id, icon }: DynamicPage): string | null => icon ?? ICONS[id] ?? null;
