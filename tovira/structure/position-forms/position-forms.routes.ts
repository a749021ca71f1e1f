/*
 * Maps the paths for adding, editing and moving a position to their page components, each fetched
 * by a dynamic import when its route is first needed. Both edit paths load the same component, so
 * changing it affects both addresses.
 */
import type { Routes } from '@angular/router';
import { BS_POSITIONS_ADD, BS_POSITIONS_EDIT, BS_POSITIONS_EDIT_EFFECTIVE_DATE, BS_POSITIONS_MOVE } from '../core';

export const positionFormsRoutes: Routes = [
  {
    path: BS_POSITIONS_ADD,
    loadComponent: () =>
      import('./add/add-position-container.component').then(file => file.AddPositionContainerComponent),
  },
  ...[BS_POSITIONS_EDIT, BS_POSITIONS_EDIT_EFFECTIVE_DATE].map(path => ({
    path,
    loadComponent: () =>
      import('./edit/edit-position-container.component').then(file => file.EditPositionContainerComponent),
  })),
  {
    path: BS_POSITIONS_MOVE,
    loadComponent: () =>
      import('./move/move-position-container.component').then(file => file.MovePositionContainerComponent),
  },
];
