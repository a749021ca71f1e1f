/*
 * Defines the search page's route and the providers that its area needs, the texts and the content
 * search state.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideTexts } from '@tovira/ui/area-kit';
import type { searchPages } from '../core.pages';
import { FOR_ALL_PRODUCTS } from '../root/any-product.guard';
import { provideContentSearch } from './provide-content-search';

export * from '@tovira/ui/area-kit';

export const routes = pageRoutes<typeof searchPages>({
  SearchPage: {
    data: FOR_ALL_PRODUCTS,
    // The dynamic import keeps the page's code out of the bundle that defines the routes.
    loadComponent: () => import('./search.page').then(({ SearchPage }) => SearchPage),
  },
});

export const provideArea = () => makeEnvironmentProviders([provideTexts(), provideContentSearch()]);
