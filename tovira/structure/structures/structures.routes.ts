/*
 * Maps the paths of the structure pages to components that are loaded by dynamic import when a
 * route is opened. Only the home page has a guard that runs on leaving it.
 */
import type { Routes } from '@angular/router';
import { BS_HOME, BS_STRUCTURES_LIST, BS_STRUCTURE_SETTINGS, BS_TREE_STRUCTURE, finishActivation } from '../core';

/**
 * With 'full', the home path must match all that is left of the URL.
 */
export const structuresRoutes: Routes = [
  {
    path: BS_HOME,
    pathMatch: 'full',
    canDeactivate: [finishActivation],
    loadComponent: () => import('./home/home-page-container.component').then(file => file.BsPaHomePageComponent),
  },
  {
    path: BS_STRUCTURES_LIST,
    loadComponent: () => import('./list/structures-list.page').then(file => file.StructuresListPage),
  },
  {
    path: BS_STRUCTURE_SETTINGS,
    loadComponent: () => import('./settings/add-tree-container.component').then(file => file.AddTreeContainerComponent),
  },
  {
    path: BS_TREE_STRUCTURE,
    loadComponent: () =>
      import('../tree/tree-container.component').then(file => file.BusinessStructureTreeContainerComponent),
  },
];
