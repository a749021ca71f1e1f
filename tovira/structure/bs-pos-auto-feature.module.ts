/*
 * Registers the feature's routes under the hub page and provides its store, all in the injector of
 * a lazily loaded module. Creating the module also connects the user's language to the structure
 * rules, for as long as that injector lives.
 */
import { NgModule, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ROUTES, type Routes } from '@angular/router';
import { ContextService } from '@tovira/core/context/context.service';
import { BusinessStructureHubPage } from './business-structure-hub.page';
import { StructureRulesService } from './core';
import { provideStructureStore } from './core/store/provide-structure-store';
import { JOB_MAPPING } from './job-mapping/core/routes';
import { positionFormsRoutes } from './position-forms/position-forms.routes';
import { positionsRoutes } from './positions/positions.routes';
import { structuresRoutes } from './structures/structures.routes';

const routes: Routes = [
  {
    path: '',
    component: BusinessStructureHubPage,
    children: [
      ...structuresRoutes,
      ...positionsRoutes,
      ...positionFormsRoutes,
      {
        path: JOB_MAPPING,
        // Job mapping is a separate chunk, fetched when its path is first opened.
        loadChildren: () => import('./job-mapping/job-mapping.routes').then(file => file.jobMappingRoutes),
      },
    ],
  },
];

@NgModule({ providers: [{ provide: ROUTES, multi: true, useValue: routes }, provideStructureStore()] })
export class BsPosAutoFeatureModule {
  constructor() {
    // `skipSelf` starts the search in the parent injector, so an instance found there means that
    // the module was loaded before. `optional` turns the normal case, finding none, into null
    // instead of an error.
    if (inject(BsPosAutoFeatureModule, { optional: true, skipSelf: true }))
      throw new Error('BsPosAutoFeatureModule is already loaded. This module should be lazy loaded.');
    const rulesService = inject(StructureRulesService);
    inject(ContextService)
      .getContext()
      .pipe(takeUntilDestroyed())
      .subscribe(({ Language }) => rulesService.setLocaleDataForTenant({ language: Language, localeCode: '' }));
  }
}
