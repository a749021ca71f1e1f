import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { providePta, provideVaq } from '@tovira/time';

export const routes = pageRoutes({
  // Shared by the products
  EmployeeSchedulePage: {
    loadComponent: () => import('./employee-schedule.page').then(file => file.EmployeeSchedulePage),
  },
  TeamSchedulePage: { loadComponent: () => import('./team-schedule.page').then(file => file.TeamSchedulePage) },

  // Pta

  // Vaq
});

export const provideArea = () =>
  makeEnvironmentProviders([
    // Pta
    providePta(),

    // Vaq
    provideVaq(),
  ]);
