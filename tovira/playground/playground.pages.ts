import type { PageId } from '@frame/navigation';

/** The pages of "playground.area.ts". Plain data: the drawer reads it without loading the app. */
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
