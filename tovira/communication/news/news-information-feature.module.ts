/*
 * Registers the routes, store slice, effects and content search of the news feature in the
 * injector of one lazily loaded module. Creating the module beneath an injector that already
 * provides it throws, so it has to be reached through lazy loading alone.
 */
import { NgModule, inject } from '@angular/core';
import { ROUTES, type Routes } from '@angular/router';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { provideContentSearch } from '@tovira/core/search/provide-content-search';
import { NewsInformationCategoryPage } from './news-information-category.page';
import { NewsInformationHubPage } from './news-information-hub.page';
import { NewsInformationEffects } from './news-information.effects';
import { newsFeature } from './news.slice';

/**
 * The name categoryId must match the key that the category page reads and the one that
 * openContentBox$ passes when it navigates.
 */
const routes: Routes = [
  { path: '', pathMatch: 'full', component: NewsInformationHubPage, data: { pageId: 'NewsInformationHubPage' } },
  {
    path: 'category/:categoryId',
    pathMatch: 'full',
    component: NewsInformationCategoryPage,
    data: { pageId: 'NewsInformationCategoryPage' },
  },
];

@NgModule({
  providers: [
    { provide: ROUTES, multi: true, useValue: routes },
    provideState(newsFeature),
    holdsUserData(newsFeature.name),
    provideEffects(NewsInformationEffects),
    provideContentSearch(),
  ],
})
export class NewsInformationFeatureModule {
  constructor() {
    // The lookup starts at the parent injector, because this module is itself still being created.
    // Finding nothing there gives null, which is the normal case.
    if (inject(NewsInformationFeatureModule, { optional: true, skipSelf: true })) {
      throw new Error('NewsInformationFeatureModule is already loaded. This module should be lazy loaded.');
    }
  }
}
