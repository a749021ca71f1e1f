/*
 * Connects the area to the app: the hub page's module is imported when its route is loaded, while
 * provideArea supplies the area's texts at environment level.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideTexts } from '@tovira/ui/area-kit';
import type { structurePages } from './structure.pages';
import texts from './texts.en.json';

export * from '@tovira/ui/area-kit';

export const routes = pageRoutes<typeof structurePages>({
  BusinessStructureHubPage: {
    loadChildren: () => import('./bs-pos-auto-feature.module').then(file => file.BsPosAutoFeatureModule),
  },
});

export const provideArea = () => makeEnvironmentProviders([provideTexts(texts)]);
