/*
 * Ties the communication pages to their screens and supplies the state and effects that these
 * share. `loadArea` imports it on demand; `areaRoutes` then calls `provideArea` for the parent
 * route and puts `routes` beneath it as children. Most screens are further dynamic imports, so
 * opening the area doesn't load them all. The inbox's own slice is provided at the app's start by
 * `provideCommunicationRoot`, because the tab badge reads it before this area is open.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { provideTexts } from '@tovira/ui/area-kit';
import type { communicationPages } from './communication.pages';
import { InboxDetailsEffects } from './inbox/inbox-details.effects';
import { knowledgeBasePages, provideKnowledgeBase } from './knowledge-base/knowledge-base.routes';
import { TeamInsightsEffects, UsageInsightsEffects } from './insights/insights.effects';
import { insightsFeature } from './insights/insights.slice';
import { TeamNewsEffects } from './team-news/team-news.effects';
import { teamNewsFeature } from './team-news/team-news.slice';
import texts from './texts.en.json';

export * from '@tovira/ui/area-kit';

/**
 * The pages listed in "communication.pages.ts" and the entries here must agree: "areas.spec.ts"
 * compares the two by route. The list is imported as a type only, so it adds nothing to this file
 * at run time.
 */
export const routes = pageRoutes<typeof communicationPages>({
  ...knowledgeBasePages,
  InboxPage: { loadComponent: () => import('./inbox/lists/inbox.page').then(file => file.InboxPage) },
  PendingWorkflowRequestsPage: {
    loadComponent: () =>
      import('./inbox/lists/pending-workflow-requests.page').then(file => file.PendingWorkflowRequestsPage),
  },
  InboxDetailsPage: {
    loadComponent: () => import('./inbox/details/inbox-details.page').then(file => file.InboxDetailsPage),
  },
  UnifiedInboxDetailsPage: {
    loadComponent: () =>
      import('./inbox/details/unified-inbox-details.page').then(file => file.UnifiedInboxDetailsPage),
  },
  CommunityBroadcastInboxDetailsPage: {
    // Loaded as a module, which brings its own routes: its single route has an empty path, so the
    // address is the one of this entry.
    loadChildren: () =>
      import('./inbox/details/community-broadcast-inbox-details.page').then(
        file => file.CommunityBroadcastInboxDetailsPageModule,
      ),
  },
  InsightsPage: { loadComponent: () => import('./insights/insights.page').then(file => file.InsightsPage) },
  EmployeeInsightsPage: {
    loadComponent: () => import('./insights/employee-insights.page').then(file => file.EmployeeInsightsPage),
  },
  TeamInsights: { loadComponent: () => import('./insights/team-insights.page').then(file => file.TeamInsights) },
  TeamNewsListPage: {
    loadComponent: () => import('./team-news/team-news-list.page').then(file => file.TeamNewsListPage),
  },
  EmployeeNewsListPage: {
    // Shares its file with `TeamNewsListPage`: opening either page loads the code of both.
    loadComponent: () => import('./team-news/team-news-list.page').then(file => file.EmployeeNewsListPage),
  },
  TeamNewsDetailsPage: {
    loadComponent: () => import('./team-news/team-news-details.page').then(file => file.TeamNewsDetailsPage),
  },
  CreateTeamNewsTaskPage: {
    loadComponent: () => import('./team-news/create-team-news-task.page').then(file => file.CreateTeamNewsTaskPage),
  },
  TaskAssignmentInboxDetailsPage: {
    loadComponent: () =>
      import('./team-news/task-assignment-inbox-details.page').then(file => file.TaskAssignmentInboxDetailsPage),
  },
  // This module also has the route of `NewsInformationCategoryPage`.
  NewsInformationHubPage: {
    loadChildren: () =>
      import('./news/news-information-feature.module').then(file => file.NewsInformationFeatureModule),
  },
});

/**
 * A function, so that importing the area registers nothing; the features and effects start when
 * the router builds the area's parent route. The names given to `holdsUserData` are read from the
 * features themselves and so match the keys under which the store keeps them.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(texts),
    provideKnowledgeBase(),
    provideState(insightsFeature),
    provideState(teamNewsFeature),
    holdsUserData(insightsFeature.name, teamNewsFeature.name),
    provideEffects(InboxDetailsEffects, TeamInsightsEffects, TeamNewsEffects, UsageInsightsEffects),
  ]);
