import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import type { homePages } from '../core.pages';
import { HomePage } from './home.page';

export const routes = pageRoutes<typeof homePages>({
  HomePage: { component: HomePage },
  ManageShortcutsPage: {
    loadComponent: () => import('./manage-shortcuts.page').then(({ ManageShortcutsPage }) => ManageShortcutsPage),
  },
});

/** These screens need no providers beyond those that the app has from the start. */
export const provideArea = () => makeEnvironmentProviders([]);
