import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { LoggerService, appSenderName, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FeatureFlagsService } from '@frame/feature-flags';
import type { DynamicPage } from '@frame/navigation';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { LumenoCommon } from '@shell/common';
import { Products } from '@shell/common/constants';
import { b64DecodeText } from '@shell/common/utilities';
import {
  BehaviorSubject,
  EMPTY,
  catchError,
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  from,
  map,
  of,
  shareReplay,
  switchMap,
  take,
  type Observable,
} from 'rxjs';
import { PzrUrlProvider } from './pzr-url-provider';
import { workforceConfiguration } from './workforce-configuration';
import {
  EMBEDDED_FEATURES,
  QUICKLINK_FLAGS,
  TILES,
  type AppMenuItem,
  type EmbeddedMenuItem,
  type StoredMenuItem,
  type WorkforceMenuItem,
} from './workforce-menu';

const { DATA, NAV } = LumenoCommon;
const NAME = 'PZR Navigation Service:';
const DEFAULT_FEATURE_NAME = 'ZUV Velquist';
/** User data with the drawer's flat list of entries. */
const STORED_MENU_KEY = 'MENU_ITEMS';
const STORED_ITEM_PREFIX = 'vlq.';

interface WantedAddress {
  /** The company's own single sign-on, if it has one. */
  ssoUrl: string | null;
  /** Whether a tester may see the demonstration instead. */
  mayShowDemo: boolean;
}

/** Opens the workforce product from the main product's app: its phone app, its web pages or its embedded features. */
@Injectable({ providedIn: 'root' })
export class PzrNavigationService {
  private readonly device = inject(DeviceDetailsService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly router = inject(Router);
  private readonly logger = inject(LoggerService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly urls = inject(PzrUrlProvider, { optional: true });
  private readonly configuration = inject(workforceConfiguration);
  private readonly windows = inject(OpenUrlWindowService);

  readonly hasVelquistApp$ = new BehaviorSubject(false);
  readonly pzrMenuItemsMap = new Map<string, WorkforceMenuItem>();
  readonly pzrMenuItems$ = new BehaviorSubject<WorkforceMenuItem[] | null>(null);
  readonly pzrMenuItemsInitialized$ = this.pzrMenuItems$.pipe(map(Boolean), distinctUntilChanged());

  private readonly embeddedFeatures = new Map(
    Object.entries(EMBEDDED_FEATURES).map(([name, { featureFlagKey }]) => [
      name,
      { featureFlagKey, menuItem$: new BehaviorSubject<EmbeddedMenuItem | null>(null) },
    ]),
  );
  private readonly featureNameMap = new Map(
    Object.entries(EMBEDDED_FEATURES).map(([name, { symbolicId }]) => [symbolicId, name]),
  );
  private readonly menuItems = new Map<number, Observable<AppMenuItem[]>>();

  // The product's phone app and web pages

  async detectVelquistApp(): Promise<void> {
    const app = this.device.isIOS()
      ? this.configuration.iosScheme
      : this.device.isAndroid()
        ? this.configuration.androidPackageId
        : null;
    const { appAvailability } = this.page;
    if (!app || !this.device.isCordova() || !appAvailability) return;
    const isInstalled = await new Promise<boolean>(resolve =>
      appAvailability.check(
        app,
        () => resolve(true),
        () => resolve(false),
      ),
    );
    this.hasVelquistApp$.next(isInstalled);
  }

  /** Asks the phone, then emits the result and later changes. */
  hasVelquistApp(): Observable<boolean> {
    return defer(() => from(this.detectVelquistApp())).pipe(switchMap(() => this.hasVelquistApp$));
  }

  openWebUrl(): void {
    const { urls } = this;
    if (!urls) {
      this.logger.debug(`${NAME} openWebUrl() Called without a PzrUrlProvider, most likely executed on the wrong app.`);
      return;
    }
    const reserved = this.windows.reserveWindow();
    this.wantedAddress(urls)
      .pipe(take(1))
      .subscribe(({ ssoUrl, mayShowDemo }) => {
        const address = ssoUrl ?? (mayShowDemo ? this.configuration.demoSsoUrl : null);
        if (address) void reserved.show(address);
        else {
          reserved.close();
          this.logger.error(`${NAME} Could not open Workforce Velquist, no PZR SSO Inititaion Url found.`);
        }
      });
  }

  /** Opens a page of the product, in the product's phone app if there is one. @public */
  openAppLink(destination: string): void {
    const { urls } = this;
    if (!urls) {
      this.logger.error(
        `${NAME} openAppLink('${destination}') Called without a PzrUrlProvider, most likely executed on the wrong app.`,
      );
      return;
    }
    combineLatest([this.hasVelquistApp(), this.wantedAddress(urls)])
      .pipe(take(1))
      .subscribe(([hasApp, { ssoUrl, mayShowDemo }]) => {
        if (!hasApp) {
          this.logger.info(`${NAME} openAppLink detected no velquist app, falling back to web destination.`);
          this.openWebUrl();
        } else if (ssoUrl) {
          this.logger.info(`${NAME} openAppLink launching velquist app.`);
          this.windows.openInSystemBrowser(this.constructAppLink(ssoUrl, destination));
        } else if (mayShowDemo) {
          this.logger.info(`${NAME} openAppLink found no PZR SSO URL, falling back to DEMO mode.`);
          this.windows.openInSystemBrowser(this.constructAppLink(this.configuration.demoSsoUrl, destination));
        }
      });
  }

  /** An address that opens the product's phone app, which signs the user on and then opens the destination. */
  constructAppLink(baseAddress: string, destination: string): string {
    const address = new URL(baseAddress);
    address.searchParams.set('to', destination);
    const { iosScheme, androidPackageId } = this.configuration;
    const withoutScheme = address.href.slice(address.protocol.length + '//'.length);
    if (!this.device.isAndroid()) return iosScheme + withoutScheme;
    return `intent://${withoutScheme}#Intent;scheme=${address.protocol.slice(0, -1)};package=${androidPackageId};end`;
  }

  /** Whether a link can lead to a place in the product's app. */
  canDeeplink(): Observable<boolean> {
    const { urls } = this;
    if (!urls) return of(false);
    return combineLatest([this.hasVelquistApp(), urls.getPzrSsoInitiationUrl()]).pipe(
      map(([hasApp, ssoUrl]) => hasApp && Boolean(ssoUrl)),
      distinctUntilChanged(),
    );
  }

  shouldShowWebQuicklink(): Observable<boolean> {
    return combineLatest([this.flags.hasAny(QUICKLINK_FLAGS), this.canDeeplink()]).pipe(
      map(([hasAnyFlag, canDeeplink]) => hasAnyFlag && !canDeeplink),
      distinctUntilChanged(),
    );
  }

  /** The product's web site as a page of the app, for users without the product's phone app. */
  webSitePage(): DynamicPage {
    return {
      id: 'PzrWebSite',
      label: { translationKey: 'mobile.menu.workforceWebSite' },
      featureFlags: {},
      route: '',
      icon: 'link-external',
      searchable: true,
      isEnabled$Fn: () =>
        combineLatest([this.shouldShowWebQuicklink(), this.urls ? this.wantedAddress(this.urls) : of(null)]).pipe(
          map(([isWanted, address]) => isWanted && Boolean(address?.ssoUrl || address?.mayShowDemo)),
        ),
      navAction: () => this.openWebUrl(),
    };
  }

  // The product's menu

  /** Call it with the menu from the product. */
  setPzrMenu(items: WorkforceMenuItem[]): void {
    items.forEach(item => this.registerMenuItem(item));
    this.pzrMenuItems$.next(items);
  }

  /** Call it when the user signs out. */
  clearPzrMenu(): void {
    this.pzrMenuItemsMap.clear();
    for (const { menuItem$ } of this.embeddedFeatures.values()) menuItem$.next(null);
    this.pzrMenuItems$.next(null);
  }

  registerMenuItem(item: WorkforceMenuItem): void {
    const { symbolicId: id, text: name, uri: url, menu } = item;
    this.pzrMenuItemsMap.set(id, item);
    const feature = this.embeddedFeatures.get(this.featureNameMap.get(id) ?? '');
    feature?.menuItem$.next({ id, name, embeddable: true, url });
    menu?.forEach(child => this.registerMenuItem(child));
  }

  /** The product's menu as entries of the app's menu, at the given level. @public */
  getAllPzrMenuItems(level = 0): Observable<AppMenuItem[]> {
    let items$ = this.menuItems.get(level);
    if (!items$) {
      items$ = this.pzrMenuItems$.pipe(
        filter(items => items !== null),
        map(items => items.flatMap(item => this.convertTopLevelItem(item, level))),
        shareReplay({ bufferSize: 1, refCount: true }),
      );
      this.menuItems.set(level, items$);
    }
    return items$;
  }

  convertPzrMenuItemsToTovMenuItems(items: readonly WorkforceMenuItem[], level = 0): AppMenuItem[] {
    return items.filter(hasUri).map(({ symbolicId, text, uri }) => ({
      id: `pzr-${symbolicId}`,
      label: { value: text },
      level,
      children$: of(null),
      isExternal: false,
      uri,
      action: () => {
        this.openEmbeddedFeature(symbolicId);
        return true;
      },
    }));
  }

  /** The menu's entries as pages for the `PagesService`. */
  generateSharedPZRMenuList(items: readonly WorkforceMenuItem[]): DynamicPage[] {
    return items.filter(hasUri).map(({ symbolicId, text }) => ({
      ...sharedPage(symbolicId, text),
      isEnabled$Fn: () => this.isQDLFeatureEnabled(symbolicId),
      navAction: () => this.openEmbeddedFeature(symbolicId),
    }));
  }

  /**
   * The workforce entries of the drawer's stored menu. Emits nothing if the company doesn't have the product. @public
   */
  setVelquistMenuList(): Observable<DynamicPage[]> {
    return defer(() => from(DATA.getCurrentTenant(this.page, this.sender))).pipe(
      switchMap(({ data }) => (data.value?.products?.includes(Products.VELQUIST) ? this.readStoredMenu() : EMPTY)),
    );
  }

  generateVelquistMenuList(items: readonly StoredMenuItem[]): DynamicPage[] {
    return items
      .filter(({ url }) => url && url !== '#')
      .map(item => ({
        ...sharedPage((item.automationid || item.id).replace(STORED_ITEM_PREFIX, ''), item.label),
        isEnabled$Fn: () => of(true),
        // Opens the entry as if it had been tapped in the drawer.
        navAction: () => void NAV.forward(this.page, this.sender, item).catch(() => undefined),
      }));
  }

  // The product's embedded features

  /** The name of a feature that opens inside the app. @public */
  getEmbeddedFeatureName(id: string): Observable<string> {
    const feature = this.embeddedFeatures.get(id);
    const name$ = feature
      ? feature.menuItem$.pipe(
          filter(item => item !== null),
          map(({ name }) => name),
        )
      : this.pzrMenuItemsInitialized$.pipe(
          filter(Boolean),
          map(() => this.pzrMenuItemsMap.get(id)?.text ?? DEFAULT_FEATURE_NAME),
        );
    return name$.pipe(take(1));
  }

  isSupportedEmbeddedFeature(id: string): Observable<boolean> {
    const feature = this.embeddedFeatures.get(id);
    return this.pzrMenuItemsInitialized$.pipe(
      switchMap(isMenuKnown => {
        if (!isMenuKnown) return feature ? feature.menuItem$.pipe(map(Boolean)) : of(false);
        if (this.pzrMenuItemsMap.has(id) || feature?.menuItem$.value) return of(true);
        return feature ? this.flags.isOn(feature.featureFlagKey) : of(false);
      }),
      distinctUntilChanged(),
    );
  }

  isQDLFeatureEnabled(symbolicId: string): Observable<boolean> {
    return this.isSupportedEmbeddedFeature(symbolicId);
  }

  /** Shows the feature on the app's page for the workforce product. */
  openEmbeddedFeature(symbolicId: string): void {
    void this.router.navigate(['pzr', symbolicId]);
  }

  private wantedAddress(urls: PzrUrlProvider): Observable<WantedAddress> {
    return combineLatest([urls.getPzrSsoInitiationUrl(), this.flags.isOn('HIDDEN_FEATURES')]).pipe(
      map(([ssoUrl, mayShowDemo]) => ({ ssoUrl, mayShowDemo })),
    );
  }

  private convertTopLevelItem({ symbolicId, text, menu = [] }: WorkforceMenuItem, level: number): AppMenuItem[] {
    if (symbolicId === TILES) return this.convertPzrMenuItemsToTovMenuItems(menu, level);
    const children$ = of(this.convertPzrMenuItemsToTovMenuItems(menu, level + 1));
    return [{ id: `pzr-${symbolicId}`, label: { value: text }, level, children$, isExternal: false }];
  }

  private readStoredMenu(): Observable<DynamicPage[]> {
    return from(DATA.getUserData(this.page, this.sender, { key: STORED_MENU_KEY })).pipe(
      map(({ data }) => {
        const items = data.value ? (JSON.parse(b64DecodeText(data.value)) as StoredMenuItem[]) : [];
        return this.generateVelquistMenuList(items.filter(({ id }) => id.startsWith(STORED_ITEM_PREFIX)));
      }),
      catchError(() => of([])),
    );
  }
}

const hasUri = (item: WorkforceMenuItem) => Boolean(item.uri);

const sharedPage = (symbolicId: string, text: string): DynamicPage => ({
  id: `Pzr${symbolicId.replace(/[_ ]/g, '')}`,
  label: { value: text },
  featureFlags: {},
  route: `pzr/${symbolicId}`,
  icon: null,
  searchKeywords: [{ value: text }],
  searchable: true,
});
