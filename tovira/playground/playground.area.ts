import { makeEnvironmentProviders, type Type } from '@angular/core';
import type { Routes } from '@angular/router';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { provideGeolocation } from '@tovira/time';
import { GeolocationPlaygroundEffects } from './features/geolocation-playground.effects';

const components = () => import('./components/components-playground.page');
const features = () => import('./features/features-playground.page');
const recipes = () => import('./recipes/recipes-playground.page');

/** The playground shows nobody's data, so it needs no sign-in. */
const page = (loadComponent: () => Promise<Type<unknown>>) => ({ loadComponent, data: { isPublic: true } });

export const routes: Routes = [
  {
    path: 'playground/geolocation/usage',
    loadComponent: async () =>
      (await import('./features/geolocation-usage-playground.page')).GeolocationUsagePlaygroundPage,
    data: { pageId: 'GeolocationUsagePlaygroundPage', isPublic: true },
  },
  ...pageRoutes({
    PlaygroundPage: page(async () => (await import('./playground.page')).PlaygroundPage),
    FeaturesPlaygroundPage: page(async () => (await features()).FeaturesPlaygroundPage),
    FeaturesPlaygroundChildPage: page(async () => (await features()).FeaturesPlaygroundChildPage),
    ComponentsPlaygroundPage: page(async () => (await components()).ComponentsPlaygroundPage),
    ComponentsPlaygroundChildPage: page(async () => (await components()).ComponentsPlaygroundChildPage),
    RecipesPlaygroundPage: page(async () => (await recipes()).RecipesPlaygroundPage),
    RecipesPlaygroundChildPage: page(async () => (await recipes()).RecipesPlaygroundChildPage),
  }),
];

export const provideArea = () =>
  makeEnvironmentProviders([provideGeolocation(), provideEffects(GeolocationPlaygroundEffects)]);
