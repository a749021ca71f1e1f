import type { FeatureFlagId } from '../feature-flags/feature-flag-directory';
import type { LocalizedString } from './localized-string';

export interface PageFlagRule {
  /** Flags that must all be on. */
  required?: readonly FeatureFlagId[];
  /** Flags of which at least one must be on. */
  hasAny?: readonly FeatureFlagId[];
}

/** One page that the apps navigate to by id. */
export interface PageRegistryEntry {
  id: string;
  /** Path from the app's root; ":name" segments are parameters. Empty for pages that a service of their own opens. */
  route: string;
  isTab?: boolean;
  /** Order of the tabs, highest first. */
  tabPriority?: number;
  /** Null: the page is always enabled. */
  featureFlags: PageFlagRule | null;
  icon?: string | null;
  /** Image shown by a page without an icon. */
  iconImageURL?: string;
  label: LocalizedString | null;
  /** Whether the page search finds the page. */
  searchable?: boolean;
  searchKeywords?: LocalizedString[];
  /** Route parameters used when a navigation gives none. */
  defaultParams?: Record<string, string>;
  /** Feature service that supplies more search words at run time; the fetched words are kept here. */
  remoteKeywords?: { service: string; keywords?: LocalizedString[] };
}
