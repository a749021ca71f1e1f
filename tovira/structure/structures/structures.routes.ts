import type { Routes } from '@angular/router';

export const structuresRoutes: Routes = [];
