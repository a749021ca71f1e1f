/*
 * Defines the routes of the playground and the providers they rely on. Screens are loaded through
 * dynamic imports, so their code is fetched only when a route needs it. The list of page names is
 * imported as a type alone, which lets the compiler check the keys given to pageRoutes without
 * adding anything at run time.
 */
import { makeEnvironmentProviders, type Type } from '@angular/core';
import type { Routes } from '@angular/router';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import performanceTexts from '@tovira/performance/texts.en.json';
import { provideGeolocation } from '@tovira/time';
import timeTexts from '@tovira/time/texts.en.json';
import { provideTexts } from '@tovira/ui/area-kit';
import { GeolocationPlaygroundEffects } from './features/geolocation-playground.effects';
import type { playgroundPages } from './playground.pages';
import texts from './texts.en.json';

/**
 * Each of these modules holds both a page and its child page. Two routes may call the same
 * function: a module is evaluated once, and later imports get the same one.
 */
const components = () => import('./components/components-playground.page');
const features = () => import('./features/features-playground.page');
const recipes = () => import('./recipes/recipes-playground.page');

/** The playground shows nobody's data, so it needs no sign-in. */
const page = (loadComponent: () => Promise<Type<unknown>>) => ({ loadComponent, data: { isPublic: true } });

export * from '@tovira/ui/area-kit';

/**
 * The router takes the first route that matches, so the geolocation route wins over any later one
 * that would also match its path.
 */
export const routes: Routes = [
  {
    path: 'playground/geolocation/usage',
    // Written out by hand with its own path, so it also sets pageId and isPublic itself instead of
    // going through page().
    loadComponent: async () =>
      (await import('./features/geolocation-usage-playground.page')).GeolocationUsagePlaygroundPage,
    data: { pageId: 'GeolocationUsagePlaygroundPage', isPublic: true },
  },
  ...pageRoutes<typeof playgroundPages>({
    PlaygroundPage: page(async () => (await import('./playground.page')).PlaygroundPage),
    FeaturesPlaygroundPage: page(async () => (await features()).FeaturesPlaygroundPage),
    FeaturesPlaygroundChildPage: page(async () => (await features()).FeaturesPlaygroundChildPage),
    ComponentsPlaygroundPage: page(async () => (await components()).ComponentsPlaygroundPage),
    ComponentsPlaygroundChildPage: page(async () => (await components()).ComponentsPlaygroundChildPage),
    RecipesPlaygroundPage: page(async () => (await recipes()).RecipesPlaygroundPage),
    RecipesPlaygroundChildPage: page(async () => (await recipes()).RecipesPlaygroundChildPage),
  }),
];

/**
 * Returns environment providers, which Angular accepts for a route or the application but not in a
 * component's providers.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(performanceTexts, timeTexts, texts),
    provideGeolocation(),
    provideEffects(GeolocationPlaygroundEffects),
  ]);
