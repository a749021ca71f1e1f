import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';

export const routes = pageRoutes({
  HomePage: { loadComponent: () => import('./home.page').then(({ HomePage }) => HomePage) },
  ManageShortcutsPage: {
    loadComponent: () => import('./manage-shortcuts.page').then(({ ManageShortcutsPage }) => ManageShortcutsPage),
  },
});

/** The app has from the start what these screens need. */
export const provideArea = () => makeEnvironmentProviders([]);
