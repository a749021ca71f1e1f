import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { InboxDetailsEffects } from './inbox/inbox-details.effects';

export const routes = pageRoutes({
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
    loadChildren: () =>
      import('./inbox/details/community-broadcast-inbox-details.page').then(
        file => file.CommunityBroadcastInboxDetailsPageModule,
      ),
  },
});

export const provideArea = () => makeEnvironmentProviders([provideEffects(InboxDetailsEffects)]);
