/*
 * Builds one tab for each page that `PagesService` lists, and opens a page when its tab is chosen.
 * A plain click goes through `follow` to `selectTab`, which first asks whether the current page
 * may be left. The active tab follows the router state, and badges come from the features that
 * provide one.
 */
import { AsyncPipe } from '@angular/common';
import { Component, Injector, inject } from '@angular/core';
import { ZuvBadge, ZuvIcon } from '@bindings/generated/elements';
import { mayLeavePage } from '@bindings/open-overlays';
import type { LocalizedString } from '@frame/contracts';
import { NavigationDataService, PagesService, type DynamicPage } from '@frame/navigation';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { NEVER, map, type Observable } from 'rxjs';
import { LocalizedStringPipe } from '../../ui/localized-string/localized-string.pipe';
import { RouterStateFacade } from '../../ui/navigation/router-state.facade';
import { tabBadges } from './tab-badges';

interface Tab {
  id: string;
  label: LocalizedString;
  /** The page's URL, so that users can open it in another browser tab. */
  href: string;
  icon: string;
  iconBadge: Observable<string | null>;
  active$: Observable<boolean>;
  available$: Observable<boolean>;
}

/** Tabs for the main pages, where there is no shell with a footer. */
@Component({
  selector: 'pla-tab-bar',
  imports: [AsyncPipe, IonRippleEffect, LocalizedStringPipe, ZuvBadge, ZuvIcon],
  templateUrl: './tab-bar.component.html',
  styleUrl: './tab-bar.component.css',
  host: { role: 'navigation' },
})
export class TabBarComponent {
  private readonly navigation = inject(NavigationDataService);
  private readonly pages = inject(PagesService);
  private readonly injector = inject(Injector);
  /**
   * Without any provider this is an empty map. If two features provide a badge for the same page,
   * the later one wins.
   */
  private readonly badges = new Map(inject(tabBadges, { optional: true }));
  // Read from the store, because the bar is created after the first navigation, when the user has signed in.
  private readonly currentPage$ = inject(RouterStateFacade).state.pipe(map(state => state?.primaryRoute?.component));

  /**
   * Created once, with the component. `tabOf` reads the fields above, so they must be initialized
   * first.
   */
  protected readonly tabs = this.pages.getTabPages().map(page => this.tabOf(page));

  async selectTab(tab: Tab): Promise<void> {
    // If the user stays, nothing changes, and the active tab remains as it was.
    if (await mayLeavePage()) this.navigation.setRootPage(tab.id);
  }

  protected follow(event: MouseEvent, tab: Tab): void {
    // With these keys the browser handles the link itself, for instance to open `href` in another
    // tab.
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    void this.selectTab(tab);
  }

  /**
   * A page without a badge gets `NEVER`, which doesn't emit, so the async pipe yields null.
   */
  private tabOf({ id, route, label, icon }: DynamicPage): Tab {
    return {
      id,
      label: label ?? {},
      href: `#/${route}`,
      icon: icon ?? '',
      iconBadge: this.badges.get(id)?.(this.injector) ?? NEVER,
      active$: this.currentPage$.pipe(map(pageId => pageId === id)),
      available$: this.pages.isPageEnabled(id),
    };
  }
}
