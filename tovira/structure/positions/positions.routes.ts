import type { Routes } from '@angular/router';

export const positionsRoutes: Routes = [];
