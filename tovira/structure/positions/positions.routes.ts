import type { Routes } from '@angular/router';
import { BS_ALL_POSITIONS, BS_POSITIONS, BS_POSITIONS_HISTORY } from '../core';

export const positionsRoutes: Routes = [
  {
    path: BS_ALL_POSITIONS,
    loadComponent: async () => (await import('./all/all-positions-container.component')).AllPositionsContainerComponent,
  },
  {
    path: BS_POSITIONS,
    loadComponent: async () => (await import('./node/positions-container.component')).PositionsContainerComponent,
  },
  {
    path: BS_POSITIONS_HISTORY,
    loadComponent: async () =>
      (await import('./history/position-history-container.component')).PositionHistoryContainerComponent,
  },
];
