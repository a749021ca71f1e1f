/*
 * Connects the knowledge base to the app: a map from page names to lazily loaded components, and
 * the providers of the store slice and effects behind them. The pages and the providers are
 * separate exports, so whoever uses the pages has to register the providers too.
 */
import { makeEnvironmentProviders } from '@angular/core';
import type { PageScreens } from '@frame/navigation';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import type { communicationPages } from '../communication.pages';
import { KnowledgeBaseLoadEffects } from './store/knowledge-base-load.effects';
import { KnowledgeBaseWriteEffects } from './store/knowledge-base-write.effects';
import { knowledgeBaseFeature } from './store/knowledge-base.slice';

export const knowledgeBasePages: PageScreens<typeof communicationPages> = {
  HrsdKnowledgeBasePage: {
    // The dynamic import keeps the page out of the initial bundle until it is first needed.
    loadComponent: () => import('./browse/knowledge-base.page').then(file => file.HrsdKnowledgeBasePage),
  },
  HrsdKnowledgeBaseCategoryPage: {
    loadComponent: () => import('./browse/category.page').then(file => file.HrsdKnowledgeBaseCategoryPage),
  },
  HrsdKnowledgeBaseArticlePage: {
    loadComponent: () => import('./browse/article.page').then(file => file.HrsdKnowledgeBaseArticlePage),
  },
  HrsdKnowledgeBaseRequestsPage: {
    loadComponent: () => import('./requests/requests.page').then(file => file.HrsdKnowledgeBaseRequestsPage),
  },
  HrsdKnowledgeBaseRequestDetailPage: {
    loadComponent: () => import('./requests/request-detail.page').then(file => file.HrsdKnowledgeBaseRequestDetailPage),
  },
};

/**
 * The name comes from the feature itself, so the user-data registration can't drift from the key
 * its state has in the store.
 */
export const provideKnowledgeBase = () =>
  makeEnvironmentProviders([
    provideState(knowledgeBaseFeature),
    holdsUserData(knowledgeBaseFeature.name),
    provideEffects(KnowledgeBaseLoadEffects, KnowledgeBaseWriteEffects),
  ]);
