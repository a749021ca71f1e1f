import type { Routes } from '@angular/router';

export const positionFormsRoutes: Routes = [];
