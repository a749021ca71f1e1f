import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { FOR_ALL_PRODUCTS } from '../root/any-product.guard';

export const routes = pageRoutes({
  SearchPage: {
    data: FOR_ALL_PRODUCTS,
    loadComponent: () => import('./search.page').then(({ SearchPage }) => SearchPage),
  },
});

/** The app has from the start what this screen needs. */
export const provideArea = () => makeEnvironmentProviders([]);
