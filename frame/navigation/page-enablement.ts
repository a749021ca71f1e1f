import { inject, Injectable, Injector } from '@angular/core';
import type { PageFlagRule } from '@frame/contracts/page-registry-entry';
import { FeatureFlagsService } from '@frame/feature-flags';
import { combineLatest, distinctUntilChanged, map, of, type Observable } from 'rxjs';
import { staticPages, type DynamicPage } from './page-inputs';
import type { CheckedPageId } from './page-registry';

/** Evaluates a page's feature flags. Null if it has none. */
export function enablementByRule(
  page: DynamicPage,
  { required, hasAny }: PageFlagRule,
  flags: FeatureFlagsService,
  injector: Injector,
): Observable<boolean> | null {
  if (required && hasAny) {
    return combineLatest([flags.hasAny(hasAny), flags.isOn(required)]).pipe(
      map(([any, all]) => any && all),
      distinctUntilChanged(),
    );
  }
  if (hasAny) return flags.hasAny(hasAny);
  if (required) return flags.isOn(required);
  return page.isEnabled$Fn?.(injector) ?? null;
}

/** Whether pages are enabled. For the drawer's menu, which doesn't need the search of `PagesService`. */
@Injectable({ providedIn: 'root' })
export class PageEnablementService {
  private readonly pages = inject(staticPages);
  private readonly flags = inject(FeatureFlagsService);
  private readonly injector = inject(Injector);

  /** The flags that decide whether the page is there. @public */
  getFeatureFlags<Id extends string>(pageId: CheckedPageId<Id>): PageFlagRule | null {
    return this.pages.find(({ id }) => id === pageId)?.featureFlags ?? null;
  }

  /** What the page's flag rule says. Unlike in `PagesService`, a page that is unknown or has no rule is off. */
  isPageEnabled<Id extends string>(pageId: CheckedPageId<Id>): Observable<boolean> {
    const page = this.pages.find(({ id }) => id === pageId);
    if (!page?.featureFlags) return of(false);
    return enablementByRule(page, page.featureFlags, this.flags, this.injector) ?? of(false);
  }
}
