import type { PageScreens } from '@frame/navigation';
import type { performancePages } from '../performance.pages';

export const checkinsPages: PageScreens<typeof performancePages> = {
  CheckinsHubPage: { loadComponent: () => import('./hub/checkins-hub.page').then(file => file.CheckinsHubPage) },
  CheckinsNoAccessPage: {
    loadComponent: () => import('./checkins-no-access.page').then(file => file.CheckinsNoAccessPage),
  },
  MeetingPersonSearchPage: {
    loadComponent: () => import('./hub/meeting-person-search.page').then(file => file.MeetingPersonSearchPage),
  },
  MyMeetingsWithPersonPage: {
    loadComponent: () => import('./meetings/my-meetings-with-person.page').then(file => file.MyMeetingsWithPersonPage),
  },
  MyActionItemsPage: {
    loadComponent: () => import('../action-items/my-action-items.page').then(file => file.MyActionItemsPage),
  },
  MyActionItemsWithPersonPage: {
    loadComponent: () =>
      import('../action-items/my-action-items-with-person.page').then(file => file.MyActionItemsWithPersonPage),
  },
  CompletedActionItemsPage: {
    loadComponent: () =>
      import('../action-items/completed-action-items.page').then(file => file.CompletedActionItemsPage),
  },
};
