import { makeEnvironmentProviders } from '@angular/core';
import type { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: 'support',
    data: { pageId: 'SupportPage', isPublic: true },
    loadComponent: () => import('./support.page').then(({ SupportPage }) => SupportPage),
  },
];

export const provideArea = () => makeEnvironmentProviders([]);
