import type { PageId } from '@frame/navigation';

/** The pages of "playground.area.ts". The app reads them at its start: no imports of screens. */
export const playgroundPages = [
  'PlaygroundPage',
  'GeolocationUsagePlaygroundPage',
  'FeaturesPlaygroundPage',
  'FeaturesPlaygroundChildPage',
  'ComponentsPlaygroundPage',
  'ComponentsPlaygroundChildPage',
  'RecipesPlaygroundPage',
  'RecipesPlaygroundChildPage',
] as const satisfies readonly PageId[];
