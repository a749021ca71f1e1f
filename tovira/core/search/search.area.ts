import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';

export const routes = pageRoutes({
  SearchPage: { loadComponent: () => import('./search.page').then(({ SearchPage }) => SearchPage) },
});

/** The app has from the start what this screen needs. */
export const provideArea = () => makeEnvironmentProviders([]);
