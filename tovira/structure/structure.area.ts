import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideTexts } from '@tovira/ui/area-kit';
import texts from './texts.en.json';

export * from '@tovira/ui/area-kit';

export const routes = pageRoutes({
  BusinessStructureHubPage: {
    loadChildren: () => import('./bs-pos-auto-feature.module').then(file => file.BsPosAutoFeatureModule),
  },
});

export const provideArea = () => makeEnvironmentProviders([provideTexts(texts)]);
