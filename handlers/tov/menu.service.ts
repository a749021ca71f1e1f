import { Injectable, inject } from '@angular/core';
import { pageWindow, type PageRegistryEntry } from '@frame/contracts';
import { FeatureFlagsDataService, FeatureFlagsService } from '@frame/feature-flags';
import { LanguageService, TranslationService, WebTranslateLoader } from '@frame/language';
import { PageEnablementService } from '@frame/navigation/page-enablement';
import { staticPages } from '@frame/navigation/page-inputs';
import { fillRoute } from '@frame/navigation/route-segments';
import { StateSyncService } from '@frame/state';
import { Store } from '@ngrx/store';
import { authFeature } from '@session/auth/auth.slice';
import { MenuItemLocation, MenuType, type MenuItem, type MenuModule } from '@shell/chrome/menu-model';
import { appOrigin } from '@shell/chrome/addresses';
import { LumenoCommonHelperService } from '@shell/common/client';
import { DataKeys, Products } from '@shell/common/constants';
import { pageMenu } from '@tovira/core/menu/page-menu';
import { filter, firstValueFrom, timeout } from 'rxjs';

/** Where a menu item comes from. */
export const MenuItemSource = { Pellora: 'Pellora', Lumeno: 'Lumeno', SystemLink: 'SystemLink' } as const;
export type MenuItemSource = (typeof MenuItemSource)[keyof typeof MenuItemSource];

/** The drawer has entries of its own for these. */
const DRAWER_PAGES = ['SettingsPage', 'SupportPage'];

const PAGES: Partial<Record<MenuItemSource, readonly string[]>> = {
  [MenuItemSource.Pellora]: pageMenu.main,
  [MenuItemSource.SystemLink]: pageMenu.system.filter(id => !DRAWER_PAGES.includes(id)),
};

/** How the footer shows the product's tabs. */
const TABS: Record<string, { icon: string; automationid?: string }> = {
  HomePage: { icon: 'home', automationid: 'zuv.footer.Home' },
  InboxPage: { icon: 'notifications-outline', automationid: 'zuv.footer.Inbox' },
  TeamPage: { icon: 'people' },
  SearchPage: { icon: 'search', automationid: 'zuv.footer.Search' },
};

/** How long to wait for the user's session, in milliseconds. */
const SESSION_TIMEOUT = 10_000;

/** Builds the product's menu from the existing pages that the user may open. */
@Injectable({ providedIn: 'root' })
export class MenuService {
  private readonly store = inject(Store);
  private readonly page = inject(pageWindow);
  private readonly pages = inject(staticPages);
  private readonly enablement = inject(PageEnablementService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly flagValues = inject(FeatureFlagsDataService);
  private readonly languages = inject(LanguageService);
  private readonly translation = inject(TranslationService);
  private readonly texts = inject(WebTranslateLoader);
  private readonly stateSync = inject(StateSyncService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);

  /** Fails if the user may open no page, or if their permissions can't be loaded. */
  async buildMenu(): Promise<MenuModule> {
    const [, isInEnglish] = await Promise.all([this.learnFlags(), this.useDrawerLanguage()]);
    const tabs = this.pages.filter(({ isTab }) => isTab).sort((a, b) => (b.tabPriority ?? 0) - (a.tabPriority ?? 0));
    const listed = Object.values(PAGES).flatMap(ids =>
      ids.flatMap(id => this.pages.find(candidate => candidate.id === id) ?? []),
    );
    const menuItems = [
      ...(await this.enabled(tabs)).map(page => this.tabOf(page)),
      ...(await this.enabled(listed)).map(page => this.entryOf(page)),
    ];
    if (!menuItems.length) throw new Error('There is no page that the user may open.');
    return { moduleID: Products.TOV, moduleName: 'Tovira', menuItems, ...(isInEnglish && { isInEnglish }) };
  }

  /**
   * If the gateway can't be reached, the stored feature flags are used, which are there after a restart. After a sign-in
   * there are none: without an answer, the drawer keeps its saved menu and asks again.
   */
  private async learnFlags(): Promise<void> {
    await firstValueFrom(this.stateSync.stateRestored$);
    try {
      // The request needs the user's token.
      await firstValueFrom(
        this.store.select(authFeature.selectIsLoggedIn).pipe(filter(Boolean), timeout(SESSION_TIMEOUT)),
      );
      await firstValueFrom(this.flags.loadPostLoginFeatureFlags());
    } catch (error) {
      if (!(await firstValueFrom(this.flagValues.getFeatureFlagValues$()))) throw error;
    }
  }

  /**
   * Uses the drawer's language, as the entries appear beside its own. Returns whether they are English instead, because
   * the language isn't known or its texts can't be loaded.
   */
  private async useDrawerLanguage(): Promise<boolean> {
    try {
      const i18n = await firstValueFrom(
        this.lumenoCommonHelperService.getUserData<{ locale?: string }>(DataKeys.COMMON.i18n),
      );
      const language = this.languages.normalizeToSupportedLanguage(i18n?.locale?.replace('_', '-'));
      if (this.texts.inEnglish.has(language)) await firstValueFrom(this.translation.reload(language));
      await firstValueFrom(this.translation.use(language));
      return this.texts.inEnglish.has(language);
    } catch {
      return true;
    }
  }

  private async enabled(pages: readonly PageRegistryEntry[]): Promise<PageRegistryEntry[]> {
    const answers = await Promise.all(pages.map(page => this.isEnabled(page)));
    return pages.filter((_page, index) => answers[index]);
  }

  private async isEnabled({ id, featureFlags }: PageRegistryEntry): Promise<boolean> {
    // A page without feature flags is for everybody.
    return !featureFlags || firstValueFrom(this.enablement.isPageEnabled(id));
  }

  private tabOf(page: PageRegistryEntry): MenuItem {
    const { icon, automationid } = TABS[page.id] ?? { icon: page.icon ?? '' };
    return {
      ...this.itemOf(page),
      // The app reports the open page by this id, so that the footer can mark its tab.
      id: `tov.${page.id}`,
      ...(automationid && { automationid }),
      icon,
      location: MenuItemLocation.BottomToolbar,
      clearPageStack: true,
    };
  }

  /** Needs another id than a tab for the same page, because the drawer keeps only one item for each id. */
  private entryOf(page: PageRegistryEntry): MenuItem {
    return { ...this.itemOf(page), id: `tov.menu.${page.id}` };
  }

  private itemOf({ id, label, route, defaultParams }: PageRegistryEntry): MenuItem {
    const path = encodeURIComponent(fillRoute(route, defaultParams).join('/'));
    return {
      id,
      type: MenuType.CORDOVA,
      label: this.translation.fromLocalizedStringInstant(label) ?? id,
      url: `${appOrigin(this.page)}/tovira/index.html?inPageRedirect=${path}`,
      showToolbar: false,
      spa: Products.TOV,
    };
  }
}
