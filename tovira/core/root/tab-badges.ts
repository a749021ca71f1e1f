import { InjectionToken, type Injector, type Provider } from '@angular/core';
import type { PageId } from '@frame/navigation';
import type { Observable } from 'rxjs';

/** The text on a tab's icon; null for no badge. */
export type TabBadge = (injector: Injector) => Observable<string | null>;

export const tabBadges = new InjectionToken<readonly [string, TabBadge][]>('tabBadges');

/** Puts a badge on a page's tab, for a feature that counts something. */
export const provideTabBadge = (pageId: PageId, badge: TabBadge): Provider => ({
  provide: tabBadges,
  multi: true,
  useValue: [pageId, badge],
});
