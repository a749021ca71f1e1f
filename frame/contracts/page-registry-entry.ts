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
  /** Path from the app's root, with ":name" segments for parameters. Empty for pages that a service opens. */
  route: string;
  isTab?: boolean;
  /** Order of the tabs, highest first. */
  tabPriority?: number;
  /** If null, the page is always enabled. */
  featureFlags: PageFlagRule | null;
  icon?: string | null;
  /** Image shown by a page without an icon. */
  iconImageURL?: string;
  label: LocalizedString | null;
  /** Whether the page search finds the page. */
  searchable?: boolean;
  searchKeywords?: LocalizedString[];
  /** Route parameters for navigations without any. */
  defaultParams?: Record<string, string>;
  /** A service that loads more search words, which are then kept here. See `provideSearchableService`. */
  remoteKeywords?: { service: string; keywords?: LocalizedString[] };
}
