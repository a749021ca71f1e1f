import type { PageId } from '@frame/navigation';

/** The pages of "playground.area.ts". The app reads them at its start: no imports of screens. */
export const playgroundPages: readonly PageId[] = [
  'PlaygroundPage',
  'GeolocationUsagePlaygroundPage',
  'FeaturesPlaygroundPage',
  'FeaturesPlaygroundChildPage',
  'ComponentsPlaygroundPage',
  'ComponentsPlaygroundChildPage',
  'RecipesPlaygroundPage',
  'RecipesPlaygroundChildPage',
];
