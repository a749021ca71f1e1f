import { InjectionToken, type Injector, type Provider } from '@angular/core';
import type { PageId } from '@frame/navigation';
import type { Observable } from 'rxjs';

/** The text of the badge on a tab's icon, or null for no badge. */
type TabBadge = (injector: Injector) => Observable<string | null>;

export const tabBadges = new InjectionToken<readonly [string, TabBadge][]>('tabBadges');

/** Adds a badge to a page's tab, for features that count something. */
export const provideTabBadge = (pageId: PageId, badge: TabBadge): Provider => ({
  provide: tabBadges,
  multi: true,
  useValue: [pageId, badge],
});
