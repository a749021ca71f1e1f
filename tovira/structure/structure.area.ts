import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';

export const routes = pageRoutes({
  BusinessStructureHubPage: {
    loadChildren: () => import('./bs-pos-auto-feature.module').then(file => file.BsPosAutoFeatureModule),
  },
});

export const provideArea = () => makeEnvironmentProviders([]);
