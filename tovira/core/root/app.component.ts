import {
  Component,
  DestroyRef,
  Injector,
  SecurityContext,
  afterNextRender,
  computed,
  effect,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { NavigationEnd, Router } from '@angular/router';
import { ZuvTembraShell } from '@bindings/generated/elements';
import { LoggerService, pageWindow, runningInLumeno } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { DEFAULT_LANGUAGE, TranslationService } from '@frame/language';
import { NavigationDataService, PagesService, isSplitViewSupported$ } from '@frame/navigation';
import { TitleService } from '@frame/ui';
import { ModalController } from '@frame/ui/overlays';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Platform } from '@ionic/angular/platform';
import { Store } from '@ngrx/store';
import type { WebViewPackage } from '@plugins/phone-plugins';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { Products } from '@shell/common/constants';
import { filter, firstValueFrom, fromEvent } from 'rxjs';
import { CustomBrandingFacade } from '../branding';
import { HOST_PAGE_URL } from '../environment';
import { englishElementTexts } from '../start/later-elements';
import { AppSetWebViewVersion, PageWithToolbarEntered, PageWithoutToolbarEntered } from '../state/app.actions';
import { getSupportCode } from '../state/app.reducer';
import { AppShellComponent } from './app-shell.component';
import { brandingStyle, themeOf } from './branding-style';
import { IonActivatedRouteService } from './ion-activated-route.service';
import { PageAddresses } from './page-addresses';
import { ShellNavigationService } from './shell-navigation.service';

const CHROME_PACKAGE = 'com.android.chrome';
/** The first version that knows custom properties of CSS. */
const OLDEST_WEB_VIEW = 49;
/** The first version that leaves the page as small as the keyboard made it. */
const FIRST_WITHOUT_REFLOW = 76;
const SYSTEM_LABEL = 'Android System WebView';

/** All pages of the app, and what happens on each page change. */
@Component({
  selector: 'app-root',
  imports: [AppShellComponent, IonRouterOutlet, ZuvTembraShell],
  templateUrl: './app.component.html',
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly navigation = inject(NavigationDataService);
  private readonly pages = inject(PagesService);
  private readonly translation = inject(TranslationService);
  private readonly titleService = inject(TitleService);
  private readonly eventBusService = inject(EventBusService);
  private readonly platform = inject(Platform);
  private readonly modalController = inject(ModalController);
  private readonly device = inject(DeviceDetailsService);
  private readonly activatedRoutes = inject(IonActivatedRouteService);
  private readonly addresses = inject(PageAddresses);
  private readonly page = inject(pageWindow);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly destroyRef = inject(DestroyRef);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly outlet = viewChild.required<IonRouterOutlet>('mainOutlet');

  private readonly pageName = signal('');
  private readonly pageLabel = computed(() => this.pageName() && this.pages.getPageByPageName(this.pageName())?.label);
  private readonly shownPage = signal<HTMLElement | undefined>(undefined);
  /** Names a page that has no name in the registry. */
  private readonly heading = signal('');
  private osVersion = 0;

  protected readonly supportCode = this.store.selectSignal(getSupportCode);
  private readonly colors = toSignal(inject(CustomBrandingFacade).getCustomBrandingColors);
  protected readonly branding = computed(() =>
    this.sanitizer.sanitize(SecurityContext.STYLE, brandingStyle(this.colors())),
  );
  protected readonly theme = computed(() => themeOf(this.colors()));
  protected readonly userLanguage = toSignal(this.translation.currentLang$);
  protected readonly defaultLanguage = DEFAULT_LANGUAGE;
  /** For the other languages the elements fetch their table. */
  protected readonly elementTexts = computed(() =>
    /^en\b/.test(this.userLanguage() ?? DEFAULT_LANGUAGE) ? englishElementTexts() : undefined,
  );

  /** Whether a page is open in the outlet beside the main one. */
  protected readonly hasSplitPage = signal(false);
  private readonly isSplitViewSupported = toSignal(inject(isSplitViewSupported$));
  protected readonly isSplit = computed(() => this.hasSplitPage() && this.isSplitViewSupported() === true);

  constructor() {
    effect(() => {
      const label = this.pageLabel();
      const title = label ? this.translation.fromLocalizedStringInstant(label) : this.heading();
      if (title) this.titleService.setTitle(title);
      else this.titleService.setTitleNoBranding('Tovira');
    });
    // The heading may come with the page's data, and change with it.
    effect(onCleanup => {
      const page = this.shownPage();
      if (!page || this.pageLabel()) return;
      const readHeading = () => this.heading.set(findTitle(page)?.textContent.trim() ?? '');
      readHeading();
      const changes = new MutationObserver(readHeading);
      changes.observe(page, { childList: true, characterData: true, subtree: true });
      onCleanup(() => changes.disconnect());
    });
    if (this.runningInLumeno) {
      inject(ShellNavigationService).start(() => this.completeInPageNavigation());
    }
    void this.watchPhone();

    // Without a new page on the stack, a hub shows another of its pages, and a page another day or search: what had the
    // focus can go with the old content.
    const injector = inject(Injector);
    const navigated$ = inject(Router).events.pipe(filter(event => event instanceof NavigationEnd));
    navigated$.pipe(takeUntilDestroyed()).subscribe(() => {
      const isHub = !!this.shownPage()?.querySelector('router-outlet');
      const { activeElement } = this.page.document;
      afterNextRender(() => (isHub || !activeElement?.isConnected) && this.focusOnLateTitle(), { injector });
    });
  }

  /** A page is in the outlet, though not yet on screen: it can learn its route while it moves in. */
  routeActivated(component: unknown): void {
    const { activatedRoute } = this.outlet();
    this.activatedRoutes.update(component, activatedRoute);
    this.heading.set('');
    this.shownPage.set(undefined);
    this.pageName.set((activatedRoute.snapshot.data['pageId'] as string | undefined) ?? '');
  }

  stackEvent({ enteringView }: { enteringView?: { element?: HTMLElement } }): void {
    const page = enteringView?.element;
    if (!page) return;
    this.shownPage.set(page);
    const hasToolbar = page.querySelector('pla-app-bar, ion-toolbar[color], zuv-nav-header') !== null;
    this.store.dispatch(hasToolbar ? PageWithToolbarEntered() : PageWithoutToolbarEntered());
    // Who has begun to type while the page came goes on.
    if (!page.querySelector('input:focus, textarea:focus')) this.focusOnNewPageTitle(page);
    this.completeInPageNavigation();
  }

  /** Screen readers go on reading at the new page's title. */
  focusOnNewPageTitle(page: HTMLElement): void {
    const title = findTitle(page);
    if (!title) {
      const undrawn = page.querySelector<HTMLZuvNavHeaderElement>('zuv-nav-header:not(.hydrated)');
      void undrawn?.componentOnReady?.().then(() => this.focusOnLateTitle());
      return;
    }
    if (!isVisible(title)) return;
    title.tabIndex = 0;
    title.focus({ preventScroll: true });
    const hasFocus = title.matches(':focus');
    if (hasFocus && !this.platform.is('desktop')) title.setAttribute('style', 'outline: none');
  }

  /**
   * The first page may come before the elements have their texts, until which it stays hidden, and any page before its
   * header is drawn. What the user has begun meanwhile keeps the focus.
   */
  protected focusOnLateTitle(): void {
    const { activeElement, body } = this.page.document;
    const isFree = !activeElement || activeElement === body || !isVisible(activeElement);
    const page = this.shownPage();
    if (page && isFree) this.focusOnNewPageTitle(page);
  }

  /** Tells the shell which page is open, so that its own way back leads here. */
  completeInPageNavigation(): void {
    const pageName = this.pageName();
    if (this.navigation.shouldBlockSendNavComplete || !this.runningInLumeno || !pageName) {
      this.navigation.shouldBlockSendNavComplete = false;
      return;
    }
    const currentPath = this.outlet().activatedRoute.snapshot.routeConfig?.path ?? '';
    this.addresses.remember(`/${currentPath}`, this.page.location.hash.slice(1));
    const menuItem = {
      direction: 'forward',
      menu: {
        id: `tov.${pageName}`,
        type: 'WEB_CORDOVA',
        label: pageName,
        showToolbar: false,
        spa: Products.TOV,
        url: `${HOST_PAGE_URL}?inPageRedirect=${encodeURIComponent(currentPath)}`,
      },
    };
    this.logger.info('inPageNavigation complete', { context: { menuItem, currentPath } });
    this.eventBusService.postMessageWithoutResponse(EventBusAction.NavigationComplete, undefined, menuItem);
  }

  async checkWebViewCompatibility(): Promise<void> {
    const checker = this.page.plugins?.webViewChecker;
    if (!this.platform.is('android') || !checker) return;
    try {
      if (this.osVersion < 7) {
        const system = await checker.getAndroidWebViewPackageInfo?.();
        if (system) this.evaluateWebViewVersion(system, SYSTEM_LABEL);
        return;
      }
      const current = await checker.getCurrentWebViewPackageInfo?.();
      if (!current) return;
      if (current.packageName.includes('chrome')) this.evaluateWebViewVersion(current, 'Chrome WebView');
      else this.evaluateWebViewVersion(await checker.getAndroidWebViewPackageInfo(), SYSTEM_LABEL);
    } catch (error) {
      this.logErrorDeterminingWebViewVersion(error);
    }
  }

  evaluateWebViewVersion(packageInfo: WebViewPackage, label: string): void {
    this.store.dispatch(AppSetWebViewVersion(packageInfo));
    if (!(majorVersionOf(packageInfo) < OLDEST_WEB_VIEW)) return;
    this.logger.warn(
      `AppComponent checkWebViewCompatibility(): ${label} is lower than the minimum version ${OLDEST_WEB_VIEW} needed to support features such as CSS variables which our app needs to work properly. Asking the user to update to the latest version of their enabled WebView.`,
    );
    void this.showUpdateWebViewModal(packageInfo);
  }

  async showUpdateWebViewModal(packageInfo: WebViewPackage): Promise<void> {
    const { UpdateWebViewModalComponent } = await import('../update-web-view/update-web-view-modal.component');
    const modal = await this.modalController.create({
      component: UpdateWebViewModalComponent,
      componentProps: { packageInfo },
    });
    await modal.present();
  }

  logErrorDeterminingWebViewVersion(error: unknown): void {
    this.logger.error('AppComponent checkWebViewCompatibility(): Failed to determine webview version.', { error });
  }

  /** Newer versions leave the lower part of the page blank when the keyboard goes: a change of height draws it again. */
  async resolveWebViewKeyboardIssues(): Promise<void> {
    const checker = this.page.plugins?.webViewChecker;
    if (!this.platform.is('android') || !checker) return;
    try {
      const packageInfo = await checker.getCurrentWebViewPackageInfo();
      if (packageInfo.packageName !== CHROME_PACKAGE) return;
      if (!(majorVersionOf(packageInfo) >= FIRST_WITHOUT_REFLOW)) return;
      this.logger.warn(
        `AppComponent resolveWebViewKeyboardIssues(): Device is using Chrome version ${packageInfo.versionName} Applying force reflow logic on keyboardWillHide() to prevent graphical issues when the keyboard is dismissed.`,
      );
      this.onWindow('keyboardWillHide', () => this.forceReflow());
    } catch (error) {
      this.logger.error(
        'AppComponent resolveWebViewKeyboardIssues(): Failed to determine webview version and apply reflow logic.',
        { error },
      );
    }
  }

  /** Some web views stop scrolling a dialog's content while the keyboard is open, until its overflow changes. */
  fixModalScrolling(): void {
    for (const content of this.page.document.querySelectorAll<HTMLElement>('.keyboard-open ion-modal ion-content')) {
      setTimeout(() => {
        const { overflow } = content.style;
        content.style.overflow = '-webkit-paged-y';
        setTimeout(() => (content.style.overflow = overflow));
      });
    }
  }

  private async watchPhone(): Promise<void> {
    const { classList } = this.page.document.body;
    this.onWindow('keyboardDidShow', () => {
      classList.add('keyboard-open');
      this.fixModalScrolling();
    });
    this.onWindow('keyboardDidHide', () => classList.remove('keyboard-open'));

    const { version } = await firstValueFrom(this.device.deviceDetails);
    this.osVersion = parseInt(version ?? '', 10);
    await Promise.all([this.checkWebViewCompatibility(), this.resolveWebViewKeyboardIssues()]);
  }

  private forceReflow(): void {
    const frame = this.page.document.querySelector('ion-app')?.parentElement?.parentElement;
    if (!frame) return;
    this.page.requestAnimationFrame(() => {
      frame.style.height = '99.9%';
      this.page.requestAnimationFrame(() => (frame.style.height = '100%'));
    });
  }

  private onWindow(event: string, react: () => void): void {
    const subscription = fromEvent(this.page, event).subscribe(react);
    this.destroyRef.onDestroy(() => subscription.unsubscribe());
  }
}

const findTitle = (page: HTMLElement) =>
  page.querySelector<HTMLElement>('[data-page-title]') ??
  page.querySelector<HTMLElement>('pla-app-bar ion-title, pla-app-bar h1') ??
  page.querySelector<HTMLElement>('zuv-nav-header [id^="header-title"]');

const isVisible = (element: Element) =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility === 'visible';

/** Not a number for a version without a point. */
const majorVersionOf = ({ versionName }: WebViewPackage) =>
  versionName.includes('.') ? parseInt(versionName.split('.')[0], 10) : NaN;
